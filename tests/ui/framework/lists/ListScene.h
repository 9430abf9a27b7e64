#pragma once
// A view of 200 by 100 units in the middle of the UI root, and templates for its cells.

#include "../windows/WindowScene.h"
#include "canvas/RectMask.h"
#include "canvas/controls/ScrollRect.h"

struct ListScene : WindowScene
{
    static inline const std::string ROW = "Skin/SampleRow";   // 48 units high
    static inline const std::string TILE = "Skin/SampleTile"; // twice as wide as high

    Engine::RectTransform& view = world.Create("View", Windows::GetLayer(UILayer::SCREEN)).Add<Engine::RectTransform>();
    Engine::RectTransform& content = world.Create("Content", &view.Object()).Add<Engine::RectTransform>();
    Engine::ScrollRect& scroll = view.Object().Add<Engine::ScrollRect>();

    ListScene()
    {
        view.SetSizeDelta({200, 100});
        view.Object().Add<Engine::HitArea>();
        view.Object().Add<Engine::RectMask>();
        scroll.content = &content;
    }

    // Drags the content by this many units. With `flick`, the finger lifts while it is still moving.
    void Swipe(glm::vec2 way, bool flick)
    {
        const float scale = Engine::Canvas::RootOf(view.Object())->ScaleFactor();
        const glm::vec2 press = PixelOf(view.Object()), start = press + glm::normalize(way) * 30.f;
        Touch(Engine::InputEvent::POINTER_DOWN, press);
        for (const float part : {0.f, 0.f, 0.5f, 1.f})
            Touch(Engine::InputEvent::POINTER_MOVE, start + way * scale * part);
        Step(flick ? 0 : 30);
        Touch(Engine::InputEvent::POINTER_UP, start + way * scale);
    }
};
