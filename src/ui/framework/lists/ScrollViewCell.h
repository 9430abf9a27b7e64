#pragma once
// A row or tile of a list. One object shows many items in turn, so the code that fills it must set all that it shows.
// The list adds this component to a template that lacks it.

#include "canvas/RectTransform.h"
#include "ui/framework/UIComponentBase.h"

#include <deque>
#include <map>

namespace Tzor::Trevane::UI {

class ScrollViewCell : public UIComponentBase
{
public:
    std::string reuseId; // the path of its template

    Engine::RectTransform& RectTransform() const { return Engine::RectTransform::Of(Object()); }
};

// The free cells of one list. They stay active, parked far off the screen.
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
