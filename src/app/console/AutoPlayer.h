#pragma once
// Plays the local side of a battle: always the first card in hand that there is enough mana for, on the left and right
// lanes in turn. It is destroyed with the battle's object.

#include "battle/game/KrelGame.h"
#include "engine/scene/Component.h"

namespace Krel {

class AutoPlayer : public Engine::Component
{
public:
    KrelGame* battle = nullptr; // a component of the same object

private:
    void OnUpdate() override;
    void Play(const Tzor::Simulation::AICardData& card);

    bool isWaiting = false; // waits until the last card has been played or refused
    bool isOnLeftLane = true;
};

} // namespace Krel
