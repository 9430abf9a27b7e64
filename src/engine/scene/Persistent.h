#pragma once
// Keeps its object, which must be a root, when the scene is left.

#include "engine/scene/SceneObject.h"

namespace Engine {

class Persistent : public Component
{
    void OnCreate() override;
};

} // namespace Engine
