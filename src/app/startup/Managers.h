#pragma once
// The components that start-up adds to Core's object for the whole run, stage by stage and in the order in which they
// need each other. Each is added only once. The managers that aren't components are members of Core.

#include "engine/scene/SceneObject.h"

namespace Tzor::Trevane {

void AddDeviceManagers(Engine::SceneObject& core); // before any bundle
void AddModeManagers(Engine::SceneObject& core);   // with "ui_bundle", before the title screen
void AddGameManagers(Engine::SceneObject& core);   // behind the title screen, before the login
void AddBattleManagers(Engine::SceneObject& core); // after each login, with all bundles

} // namespace Tzor::Trevane
