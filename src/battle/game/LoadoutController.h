#pragma once
// Tells the HUD which cards a side has in hand. The simulation names them by id; this class returns their game data and
// units. Lives as long as its side, and so do the cards that it points to.

#include "data/simulation/CardData.h"
#include "simulation/AISystem.h"

#include <array>
#include <string_view>

namespace Krel {

class LoadoutController
{
public:
    using CardData = Tzor::Client::Gamedata::CardData;
    static constexpr int MAX_TRAY_COUNT = Tzor::Simulation::AICardLoadout::MAX_TRAY_COUNT;

    LoadoutController() = default;
    LoadoutController(Tzor::Simulation::AISystem& simulation, int slot);

    const std::vector<CardData>& Cards() const { return cards; } // abilities first; levels are those of this battle

    // The cards in hand. Null if the slot is empty, or if Cards() has no card of that id.
    std::array<const CardData*, MAX_TRAY_COUNT> Tray() const;
    const CardData* GetCardFromTray(int index) const;
    const CardData* NextCard() const;
    const CardData* SpecialCard() const;
    const CardData* GetCardById(std::string_view id) const;

private:
    Tzor::Simulation::AISystem* simulation = nullptr;
    int slot = 0;
    std::vector<CardData> cards;
};

} // namespace Krel
