#include "ui/common/callouts/DisabledNotice.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/common/callouts/GlobalCalloutsController.h"

namespace Krel::UI {

static const Engine::ComponentClasses<DisabledNotice> disabledNoticeClass;

void DisabledNotice::Explain(const Engine::Handle<Tzor::Trevane::UI::ButtonBaseController>& button, std::string textId)
{
    if (button)
        button.Get()->Object().GetOrAdd<DisabledNotice>().reason = std::move(textId);
}

// Notes whether the button was disabled at the press: OnPointerClick also runs for the click that disables the button.
void DisabledNotice::OnPointerDown(Engine::PointerEvent&)
{
    const auto* button = Object().Get<Tzor::Trevane::UI::ButtonBaseController>();
    wasDisabled = button && !button->interactable && !button->IsLocked();
}

void DisabledNotice::OnPointerClick(Engine::PointerEvent&)
{
    if (std::exchange(wasDisabled, false) && !reason.empty())
        GlobalCalloutsController::ShowMessage(Tzor::Trevane::Localize(reason));
}

} // namespace Krel::UI
