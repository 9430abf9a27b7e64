/*
 * Leads the player from the first question to a rating, to feedback or to a refusal. OnHavingFun
 * swaps the groups and starts the answer path. The other buttons and Close end in Conclude, which
 * applies the effect, reports the path and closes the window.
 */
#include "ui/hub/rating/RateMyAppController.h"

#include "engine/scene/ComponentClass.h"
#include "net/telemetry/TelemetryManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/hub/rating/RateMyAppUtil.h"

namespace Krel::UI {

using ::UI::RateMyAppUtil;

static const Engine::ComponentClasses<RateMyAppController> rateMyAppClass;

void RateMyAppController::OnHavingFun(bool yes)
{
    answers += yes ? "Yes/" : "No/";
    SafeSetActive(mainGroup, false);
    SafeSetActive(yes ? rateUsGroup : feedbackGroup, true);
}

void RateMyAppController::OnButtonRate()
{
    Conclude("Rate", RateMyAppUtil::GoToRateApp);
}

void RateMyAppController::OnGiveFeedback()
{
    Conclude("Feedback", RateMyAppUtil::GoToGiveFeedback);
}

void RateMyAppController::OnButtonLater()
{
    Conclude("Later", [] { RateMyAppUtil::UpdateRMAProgress(false); });
}

void RateMyAppController::OnButtonNever()
{
    Conclude("Never", [] { RateMyAppUtil::UpdateRMAProgress(true); });
}

void RateMyAppController::Close()
{
    Conclude("Close", [] { RateMyAppUtil::UpdateRMAProgress(false); });
}

void RateMyAppController::Conclude(std::string_view answer, void (*effect)())
{
    // A second tap during the closing must not apply another effect or send a second report.
    if (IsClosing())
        return;
    effect();
    // The path joins both answers, such as "Yes/Rate". It is just "Close" if the first question
    // was skipped.
    Tzor::Client::TelemetryManager::Instance().Send({"RATE_MY_APP", {}, answers.append(answer)});
    // The base's Close is named explicitly, because this class's own Close calls Conclude.
    WindowController::Close();
}

} // namespace Krel::UI
