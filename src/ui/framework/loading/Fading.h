#pragma once

#include "canvas/CanvasGroup.h"
#include "engine/time/Clock.h"

namespace UI {

// Changes the group's opacity by `perSecond` in each second of game time, until it reaches the goal.
inline Engine::Routine FadeTo(Engine::Handle<Engine::CanvasGroup> group, float goal, float perSecond)
{
    while (group && group.Get()->Alpha() != goal) {
        co_await Engine::NextFrame();
        if (Engine::CanvasGroup* living = group.Get()) {
            const float step = perSecond * static_cast<float>(Engine::Clock::Instance().FrameTime());
            living->SetAlpha(std::clamp(goal, living->Alpha() - step, living->Alpha() + step));
        }
    }
}

} // namespace UI
