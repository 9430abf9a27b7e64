#pragma once
// A row or tile of a list. One object shows many items in turn, so the code that fills it must set all that it shows.
// The list adds this component to a template that lacks it.

#include "canvas/RectTransform.h"
#include "ui/framework/UIComponentBase.h"

#include <string>

namespace Tzor::Trevane::UI {

class ScrollViewCell : public UIComponentBase
{
public:
    std::string reuseId; // the path of its template

    Engine::RectTransform& RectTransform() const { return Engine::RectTransform::Of(Object()); }
};

} // namespace Tzor::Trevane::UI
