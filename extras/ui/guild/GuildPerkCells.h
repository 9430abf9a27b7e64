#pragma once
// The sizes of the cells in a list of a guild's levels, for games whose list creates only the visible cells and so must
// know all sizes beforehand. This game has few levels: it makes a cell for each and lets the layout measure them.

#include "ui/guild/progress/GuildPerksController.h"

#include <functional>

namespace Krel::UI {

int GetPerkCount(const PerksManager::GuildPerks& perks); // the number of lines in the level's cell

// The cell's size in canvas units; 0 if a template is missing.
glm::vec2 GetCellSizeForPerkCount(const PerksManager::GuildPerks& perks);

// Makes a cell clickable. Put it on the GuildPerkCellController's object; a button must call OnClickPerkCell.
class GuildPerkCellClick : public Engine::Component
{
public:
    std::function<void()> onClickPerkCell;

    void OnClickPerkCell();

    template <class F> static void Fields(F& f) { f.Method("OnClickPerkCell", &GuildPerkCellClick::OnClickPerkCell); }
};

} // namespace Krel::UI
