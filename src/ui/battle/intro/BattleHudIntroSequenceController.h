#pragma once
// Plays the title cards of the current battle, one after the other. They can't be skipped, and close when this
// component is destroyed.

#include "engine/scene/Component.h"

#include <functional>

namespace Krel::UI {

class BattleHudIntroBaseScreenController;

class BattleHudIntroSequenceController : public Engine::Component
{
public:
    void StartSequence(std::function<void()> onComplete); // calls back once, when the last card has closed

private:
    void OnDestroy() override;
    Engine::Routine PlayScreens(std::function<void()> onComplete);

    std::vector<Engine::Handle<BattleHudIntroBaseScreenController>> screens;
};

} // namespace Krel::UI
