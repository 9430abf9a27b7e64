#pragma once
// Beside a button: says why it is disabled when it is tapped all the same.
//
//     DisabledNotice::Explain(upgradeButton, "ID_CARD_NEEDS_COPIES");
//
// A template can have it with a fixed reason. Without one, such a button only sounds refused.

#include "canvas/pointer/PointerEvent.h"
#include "ui/framework/controls/ButtonBaseController.h"

namespace Krel::UI {

class DisabledNotice : public Engine::Component, public Engine::IPointerDownHandler, public Engine::IPointerClickHandler
{
public:
    // Empty where the reason can be read already.
    static void Explain(const Engine::Handle<Tzor::Trevane::UI::ButtonBaseController>& button, std::string textId);

    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerClick(Engine::PointerEvent& event) override;

    template <class F> static void Fields(F& f) { f("reason", &DisabledNotice::reason); }

private:
    std::string reason; // a text's key
    bool wasDisabled = false;
};

} // namespace Krel::UI
