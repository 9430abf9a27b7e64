#pragma once
// The components that start-up adds to Core's object for the whole run, stage by stage and in the order in which they
// need each other. Each is added only once. The managers that aren't components are members of Core.

#include "engine/scene/SceneObject.h"

namespace Tzor::Trevane {

void AddDeviceManagers(Engine::SceneObject& core); // called before any bundle is loaded
void AddModeManagers(Engine::SceneObject& core);   // called with the bundle of the screens loaded
void AddGameManagers(Engine::SceneObject& core);   // called behind the title screen, before the login
void AddBattleManagers(Engine::SceneObject& core); // called after each login, with all bundles loaded

} // namespace Tzor::Trevane
