/*
 * Sets up the screen, clock, world and camera that a drawing test starts from, and puts global
 * settings back afterwards. Tests derive from Stage, add quads and compare pixels through Middle
 * or a whole picture. Vectors get a printer for readable failures.
 */
#pragma once
// A small screen with a camera that sees x and y from -1 to 1, for tests of drawing.

#include "engine/device/Screen.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "graphics/Graphics.h"
#include "graphics/Quality.h"
#include "graphics/cameras/Camera.h"
#include "graphics/cameras/MeshRenderer.h"

#include <gtest/gtest.h>

namespace Engine {

class Stage : public testing::Test
{
protected:
    static constexpr Pixel BLACK{0, 0, 0, 255}, RED{255, 0, 0, 255}, GREEN{0, 255, 0, 255}, BLUE{0, 0, 255, 255};

    Stage()
    {
        Screen::SetNativeSize({32, 32});
        camera.orthographic = true;
        camera.orthographicSize = 1;
        // The camera looks along z, so a smaller z is nearer to it.
        camera.Object().SetPosition({0, 0, -10});
    }

    // These settings are global and would otherwise carry over into the next test.
    ~Stage() override
    {
        Screen::Reset();
        ShaderGlobals::Instance().Reset();
        Quality::SetLevel(Quality::DEFAULT_LEVEL);
        Graphics::skipsFrames = false;
    }

    // The quad fills the screen until it is moved or scaled.
    MeshRenderer& AddQuad(const Color& color, std::string_view shader = "Tzor/UI/Regular")
    {
        auto& renderer = world.Create("Quad").Add<MeshRenderer>();
        renderer.Object().SetScale({2, 2, 2});
        renderer.mesh = Mesh::Quad();
        // A material of its own lets a test change one quad alone.
        renderer.SetMaterial(Material::Create(shader));
        renderer.FirstMaterial()->SetColor("_Color", color);
        return renderer;
    }

    static Pixel Middle() { return Graphics::TakePicture().At(16, 16); }

    // The order matters: the camera is created in the world, so the world must come first.
    ManualClock clock;
    World world;
    Camera& camera = world.Create("Camera").Add<Camera>();
};

} // namespace Engine

namespace glm {

// GoogleTest finds this by its argument's namespace, so it has to be in glm. The plus prints bytes
// as numbers.
template <int Length, class T> void PrintTo(const vec<Length, T>& vector, std::ostream* out)
{
    for (int index = 0; index < Length; ++index)
        *out << (index ? ", " : "(") << +vector[index];
    *out << ")";
}

} // namespace glm
