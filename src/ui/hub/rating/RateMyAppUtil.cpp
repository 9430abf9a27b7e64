/*
 * Holds the rules for when the rating question may appear and carries out the answers. Trigger
 * uses up the flag and opens the popup if the league and the pause allow it. The popup's answers
 * come back through UpdateRMAProgress, which either ends the question for good or starts a new
 * pause.
 */
#include "ui/hub/rating/RateMyAppUtil.h"

#include "data/player/SettingsManager.h"
#include "engine/Port.h"
#include "engine/device/Preferences.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/text/Text.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/common/hub/DeepLinksManager.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/hub/SupportAndRating.h"

namespace UI {

using Tzor::Client::Gamedata::ConstantWrapper;

namespace {

std::string RatingPauseKey()
{
    // The key contains the user's id, so accounts on one device have separate pauses.
    return "RMA_USER_PREFS_TIMER_KEY" + Krel::LocalPlayer::User().id.value_or("");
}

bool OpenAddress(const std::string& address)
{
    if (!address.empty())
        Krel::DeepLinksManager::OpenOutside(address);
    // True means that an address was configured, not that a page was really opened.
    return !address.empty();
}

} // namespace

bool RateMyAppUtil::Enabled()
{
    return ConstantWrapper().IsRMAEnabled() && !Krel::SettingsManager::Instance().settings.rateMyAppComplete;
}

void RateMyAppUtil::Trigger()
{
    // The order matters: while Enabled() is false the flag is left alone, but once it is true the
    // flag is cleared even if CanStartRMASequence then refuses.
    if (Enabled() && std::exchange(flagged, false) && CanStartRMASequence())
        Krel::UI::OpenPopup("Krel/0.0_Global/12_RateMyApp");
}

bool RateMyAppUtil::CanStartRMASequence()
{
    if (!Enabled())
        return false;
    const ConstantWrapper constants;
    return Krel::LocalPlayer::Stat().league >= constants.GetRMAMinLeague() &&
           (!Engine::Preferences::Instance().HasKey(RatingPauseKey()) ||
            GetExpireTime() <= Krel::LocalPlayer::ServerTime());
}

double RateMyAppUtil::GetExpireTime()
{
    const auto& preferences = Engine::Preferences::Instance();
    const double begin =
        preferences.HasKey(RatingPauseKey()) ? preferences.GetFloat(RatingPauseKey()) : Krel::LocalPlayer::ServerTime();
    // The amount is in hours: 48 gives an end 172800 seconds after the begin. Without a stored
    // pause the begin is the present time, so the result always lies ahead for a positive amount.
    // That is why CanStartRMASequence checks the key first.
    return begin + ConstantWrapper().GetRMATimerAmount() * 3600.0;
}

void RateMyAppUtil::UpdateRMAProgress(bool isComplete)
{
    if (isComplete)
        Krel::SettingsManager::Instance().CompleteRateMyApp();
    else
        Engine::Preferences::Instance().SetFloat(RatingPauseKey(), static_cast<float>(Krel::LocalPlayer::ServerTime()));
}

void RateMyAppUtil::GoToRateApp()
{
    UpdateRMAProgress(true);
    // The configured address comes first, then the store's own page, and the message appears only
    // if neither is available.
    if (!OpenAddress(ConstantWrapper().GetRMARateUrl()) && !Engine::Port<Krel::AppStore>::Get().OpenRatingPage())
        Krel::UI::GlobalCalloutsController::ShowMessage(Tzor::Trevane::Localize("ID_RMA_NO_STORE"));
}

void RateMyAppUtil::GoToGiveFeedback()
{
    UpdateRMAProgress(false);
    if (!OpenAddress(ConstantWrapper().GetRMAFeedbackUrl()))
        Krel::OpenSupport();
}

} // namespace UI
