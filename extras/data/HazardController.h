#pragma once
// Counts how often a hazard of a battle has struck. The hazard's row must outlive the controller. For our other games:
// battles in this game have no hazards.

#include "model/gamedata/Characters.h"

namespace Tzor::Client::Gamedata {

class HazardController
{
public:
    explicit HazardController(const HazardData& hazard) : hazard(hazard) {}

    void Count() { ++counter; }
    bool Enabled() const { return IsEndless() || hazard.triggerCount >= counter; }
    int GetRemaining() const { return IsEndless() ? -1 : hazard.triggerCount - counter + 1; }

private:
    bool IsEndless() const { return hazard.triggerCount < 1; }

    const HazardData& hazard;
    int counter = 0;
};

} // namespace Tzor::Client::Gamedata
