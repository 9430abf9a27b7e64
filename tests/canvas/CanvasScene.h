#pragma once
// A canvas in front of a camera, on a screen of 400 by 800 pixels with two pixels to the unit, and a finger to use it.

#include "canvas/Canvas.h"
#include "canvas/Image.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "graphics/cameras/Camera.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

MATCHER_P2(IsAt, x, y, "")
{
    *result_listener << "is " << arg.x << ", " << arg.y;
    return std::abs(arg.x - x) < 0.02f && std::abs(arg.y - y) < 0.02f;
}

struct CanvasScene : testing::Test
{
    Engine::ManualClock clock;
    Engine::World world;
    Engine::SceneObject& root = world.Create("Canvas");
    Engine::Canvas& canvas = root.Add<Engine::Canvas>();

    CanvasScene()
    {
        Engine::Screen::SetNativeSize({400, 800});
        auto& camera = world.Create("Camera").Add<Engine::Camera>();
        camera.orthographic = true;
        camera.allowMultisampling = false;
        canvas.camera = &camera;
        root.Add<Engine::CanvasScaler>().referenceSize = {200, 300};
        root.Add<Engine::Raycaster>();
        Step();
    }

    ~CanvasScene() override
    {
        Engine::Input::Reset();
        Engine::Screen::Reset();
    }

    void Step(int frames = 1)
    {
        for (int i = 0; i < frames; i++) {
            clock.Advance(0.02);
            world.Step();
        }
    }

    // Adds a rectangle whose middle is at this position, counted from the parent's middle.
    Engine::RectTransform& Box(Engine::SceneObject& parent, glm::vec2 size, glm::vec2 position = {0, 0})
    {
        auto& rect = world.Create("Box", &parent).Add<Engine::RectTransform>();
        rect.SetSizeDelta(size);
        rect.SetAnchoredPosition(position);
        return rect;
    }

    Engine::Image& Paint(Engine::RectTransform& rect, Engine::Color color = {})
    {
        auto& image = rect.Object().Add<Engine::Image>();
        image.SetColor(color);
        image.hitTarget = true;
        return image;
    }

    // Points are in canvas units, from the middle of the screen.
    static glm::vec2 PixelOf(glm::vec2 point) { return point * 2.f + glm::vec2(200, 400); }

    void Touch(Engine::InputEvent::Kind kind, glm::vec2 point, int finger = 0)
    {
        Engine::InputEvent event;
        event.kind = kind;
        event.position = PixelOf(point);
        event.finger = finger;
        Engine::Input::Feed(event);
        Step();
    }
    void Press(glm::vec2 point) { Touch(Engine::InputEvent::POINTER_DOWN, point); }
    void MoveTo(glm::vec2 point) { Touch(Engine::InputEvent::POINTER_MOVE, point); }
    void Release(glm::vec2 point) { Touch(Engine::InputEvent::POINTER_UP, point); }

    void Tap(glm::vec2 point)
    {
        Press(point);
        Release(point);
    }

    // Presses at `from` and drags by `way`, over several frames. The finger stays down, at the returned point.
    glm::vec2 Pull(glm::vec2 from, glm::vec2 way, int frames)
    {
        Press(from);
        from += glm::normalize(way) * 6.f; // over the threshold that makes it a drag
        for (int i = 0; i <= frames; i++)
            MoveTo(from + way * static_cast<float>(i) / static_cast<float>(frames));
        return from + way;
    }
};
