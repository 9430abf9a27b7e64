#pragma once
// The free cells of one list. They stay active, parked far off the screen.

#include "ui/framework/lists/ScrollViewCell.h"

#include <deque>
#include <map>

namespace Tzor::Trevane::UI {

class ScrollViewCellPool
{
public:
    ScrollViewCell* GetCell(const std::string& key); // the free cell that was released first; null if there is none
    void ReleaseCell(const std::string& key, ScrollViewCell* cell);
    void Destroy();

private:
    std::map<std::string, std::deque<Engine::Handle<ScrollViewCell>>> freeCells;
};

} // namespace Tzor::Trevane::UI
