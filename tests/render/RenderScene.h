#pragma once
// A world for tests of the render layer, which restores all global state afterwards.

#include "engine/device/Input.h"
#include "engine/device/Preferences.h"
#include "engine/device/Screen.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "graphics/Quality.h"
#include "graphics/cameras/MeshRenderer.h"
#include "render/RenderGlobals.h"
#include "render/materials/MaterialProperties.h"
#include "render/post/PostEffectsController.h"
#include "render/profiles/RenderProfileManager.h"

#include <gmock/gmock.h>

struct RestoredRenderState
{
    ~RestoredRenderState()
    {
        RenderGlobals::HudIsUp(false);
        RenderProfileManager::gfxQualitySetting = RenderProfileManager::GFXQualitySetting::SERVER;
        MaterialProperties::normalizeFresnelIntensity = false;
        for (Engine::Shader* shader : Engine::Shader::All())
            shader->maximumLod = Engine::ShaderGlobals::NO_LOD_LIMIT;
        Engine::ShaderGlobals::Instance().Reset();
        Engine::Quality::SetLevel(Engine::Quality::DEFAULT_LEVEL);
        Engine::Screen::Reset();
        Engine::Input::Reset();
    }
};

struct RenderScene : RestoredRenderState, testing::Test
{
    Engine::ShaderGlobals& globals = Engine::ShaderGlobals::Instance();
    Engine::ManualClock clock;
    Engine::Preferences preferences;
    Engine::World world;

    void Step(double seconds = 0.02)
    {
        clock.Advance(seconds);
        world.Step();
    }

    template <class T> T& Add(std::string name = "Object", Engine::SceneObject* parent = nullptr)
    {
        return world.Create(std::move(name), parent).Add<T>();
    }

    Engine::Camera& AddSceneCamera()
    {
        auto& camera = Add<Engine::Camera>("SuperCam");
        camera.Object().Add<PostEffectsController>();
        return camera;
    }

    RenderProfileManager& UseProfile(const RenderProfile& profile)
    {
        auto& manager = Add<RenderProfileManager>();
        manager.activeProfile = profile;
        return manager;
    }

    Engine::MeshRenderer& AddMesh(std::string_view shader, Engine::SceneObject* parent = nullptr)
    {
        auto& renderer = Add<Engine::MeshRenderer>("Mesh", parent);
        renderer.mesh = Engine::Mesh::Quad();
        renderer.SetMaterial(Engine::Material::Create(shader));
        return renderer;
    }
};

MATCHER_P4(IsNear, x, y, z, w, "")
{
    *result_listener << fmt::format("which is ({}, {}, {}, {})", arg.x, arg.y, arg.z, arg.w);
    return glm::distance(glm::vec4(arg), glm::vec4(x, y, z, w)) < 0.003f;
}
