#pragma once
// Tells the player why the button on its object is disabled, when they tap it.
//
//     DisabledNotice::Explain(upgradeButton, "ID_CARD_NEEDS_COPIES");
//
// A template can add this component with a fixed reason. A disabled button without a reason only plays the sound of a
// refusal.

#include "canvas/pointer/PointerEvent.h"
#include "ui/framework/controls/ButtonBaseController.h"

namespace Krel::UI {

class DisabledNotice : public Engine::Component, public Engine::IPointerDownHandler, public Engine::IPointerClickHandler
{
public:
    // Pass an empty text if the player can already read the reason. A tap then shows no message.
    static void Explain(const Engine::Handle<Tzor::Trevane::UI::ButtonBaseController>& button, std::string textId);

    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerClick(Engine::PointerEvent& event) override;

    template <class F> static void Fields(F& f) { f("reason", &DisabledNotice::reason); }

private:
    std::string reason; // a text's key
    bool wasDisabled = false;
};

} // namespace Krel::UI
