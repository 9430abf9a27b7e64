/*
 * Keeps released cells in a queue for each template path and hands out the oldest first. They stay
 * active but far outside the view, until they are used again or Destroy removes them.
 */
#include "ui/framework/lists/ScrollViewCellPool.h"

namespace Tzor::Trevane::UI {

ScrollViewCell* ScrollViewCellPool::GetCell(const std::string& key)
{
    ScrollViewCell* cell = nullptr;
    // Handles whose cell has been destroyed meanwhile are dropped on the way.
    for (auto& cells = freeCells[key]; !cell && !cells.empty(); cells.pop_front())
        cell = cells.front().Get();
    return cell;
}

void ScrollViewCellPool::ReleaseCell(const std::string& key, ScrollViewCell* cell)
{
    const glm::vec3 limbo(99999, 99999, 0);
    if (!cell)
        return;
    cell->Object().SetWorldPosition(limbo);
    freeCells[key].push_back(cell);
}

void ScrollViewCellPool::Destroy()
{
    for (const auto& [key, cells] : std::exchange(freeCells, {}))
        for (const auto& cell : cells)
            if (cell)
                cell.Get()->Object().Destroy();
}

} // namespace Tzor::Trevane::UI
