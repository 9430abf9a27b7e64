#pragma once
// For tools that make and light scenes. In the game, lights register themselves, and RenderGlobals chooses a scene's
// water by the render profile.

#include "engine/scene/World.h"
#include "render/RenderGlobals.h"

namespace SceneTools {

// Registers all point lights of the scene with `globals`.
void GatherPointLightsInScene(RenderGlobals& globals);

// Copies colours, intensity and pose.
void CopyLightValuesTo(const DirectionalLightController& source, DirectionalLightController& target);

// To be called before a scene is saved. Gives the scene the water of the highest render profile, and removes the
// warning of low performance.
void PrepareForBuild();

// The component T on the first camera with "UICamera" in its name. Without such a camera, the one on the object
// "MainUI/UICamera". May be null.
template <class T> T* FindUICameraComponent()
{
    for (const Engine::Camera* camera : Engine::Camera::All())
        if (camera->Object().name.find("UICamera") != std::string::npos)
            return camera->Object().Get<T>();
    const Engine::SceneObject* object = Engine::World::Instance().Find("MainUI/UICamera");
    return object ? object->Get<T>() : nullptr;
}

} // namespace SceneTools
