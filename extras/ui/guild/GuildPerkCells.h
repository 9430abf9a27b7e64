#pragma once
// The cells of a guild's levels in a list that makes only those that can be seen, and so must know their sizes before.
// This game has few levels: it makes a cell for each and lets the layout measure them.

#include "ui/guild/progress/GuildPerksController.h"

#include <functional>

namespace Krel::UI {

int GetPerkCount(const PerksManager::GuildPerks& perks); // as many lines as the level's cell has

// The cell's size in canvas units; 0 if a template is missing.
glm::vec2 GetCellSizeForPerkCount(const PerksManager::GuildPerks& perks);

// Makes a cell one that can be picked. It stands beside the GuildPerkCellController, and a button is bound to it.
class GuildPerkCellClick : public Engine::Component
{
public:
    std::function<void()> onClickPerkCell;

    void OnClickPerkCell();

    template <class F> static void Fields(F& f) { f.Method("OnClickPerkCell", &GuildPerkCellClick::OnClickPerkCell); }
};

} // namespace Krel::UI
