#pragma once
// Opens the links in the label on its object when they are clicked. The label must take hits. Only addresses of the web
// and of the game itself are opened.

#include "canvas/pointer/PointerEvent.h"

namespace UI {

class RichTextLink : public Engine::Component, public Engine::IPointerClickHandler
{
public:
    static bool IsAllowed(std::string_view url);

    void OnPointerClick(Engine::PointerEvent& event) override;
};

} // namespace UI
