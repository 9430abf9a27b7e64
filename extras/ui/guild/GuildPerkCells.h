#pragma once
// The cells of a guild's levels in a list that makes only those that can be seen, and so must know their sizes before.
// This game has few levels: it makes a cell for each and lets the layout measure them.

#include "ui/guild/progress/GuildPerksController.h"

#include <functional>

namespace Krel::UI {

int GetPerkCount(const PerksManager::GuildPerks& perks); // the lines of its cell

// In canvas units. A part whose template is missing counts as nothing.
glm::vec2 GetCellSizeForPerkCount(const PerksManager::GuildPerks& perks);

// For cells in which a level is picked; beside the GuildPerkCellController and a button that is bound to it.
class GuildPerkCellClick : public Engine::Component
{
public:
    std::function<void()> onClickPerkCell;

    void OnClickPerkCell();

    template <class F> static void Fields(F& f) { f.Method("OnClickPerkCell", &GuildPerkCellClick::OnClickPerkCell); }
};

} // namespace Krel::UI
