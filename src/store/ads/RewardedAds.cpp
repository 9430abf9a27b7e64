/*
 * Takes a request through the video, the network's verdict and the server's confirmation, and
 * answers its callback at the end. Request stores the callback and shows the video; the network
 * reports back through the event handlers, and a valid reward starts WaitForAdRewards. The answers
 * all go through Finish. A set callback means that a request is open, and a running polling that
 * its verdict was good; OnAdNotAvailable and OnAdClosed tell by these two whether the event ends
 * the request.
 */
#include "store/ads/RewardedAds.h"

#include "BuildSettings.h"
#include "audio/AudioManager.h"
#include "data/player/AnalyticsManager.h"
#include "engine/Port.h"
#include "engine/ports/Analytics.h"
#include "engine/time/Awaited.h"
#include "foundation/AnalyticsNames.h"
#include "net/client/ClientManager.h"
#include "net/ports/Attribution.h"
#include "net/services/ProductService.h"
#include "store/ads/AdSettings.h"

namespace Krel {

using namespace Tzor::Client;
using Engine::Port;

namespace {

constexpr char PLACEMENT[] = "rewarded-video";

void LogAdEvent(const char* name)
{
    using namespace Constants;
    Port<Engine::Analytics>::Get().LogEvent(name, {{ANALYTICS_PARAMETER_AD_TYPE, ANALYTICS_VALUE_REWARDED_VIDEO},
                                                   {ANALYTICS_PARAMETER_AD_PLACEMENT, PLACEMENT}});
}

void ReportAdActivity(const char* action)
{
    if (const AnalyticsManager* analytics = AnalyticsManager::Existing())
        analytics->ReportActivityEvent(action, "placeholder");
}

void ResumeMusic()
{
    if (AudioManager* audio = AudioManager::Existing())
        audio->ResumeLastMusicAudio();
}

} // namespace

void RewardedAds::OnEnable()
{
    Port<AdNetwork>::Get().subscriber = this;
}

void RewardedAds::OnStart()
{
    Port<AdNetwork>::Get().Initialize();
}

void RewardedAds::OnDisable()
{
    Port<AdNetwork>::Get().subscriber = nullptr;
}

void RewardedAds::OnPause(bool paused)
{
    Port<AdNetwork>::Get().SetPaused(paused);
}

void RewardedAds::Request(const std::string& productId, Done newCallback)
{
    // The earlier caller must get its answer before its callback and product are overwritten.
    Finish(ResponseError::Aborted());
    requestProductId = productId;
    callback = std::move(newCallback);

    AdNetwork& network = Port<AdNetwork>::Get();
    const Model::User* user = ClientManager::Instance().User();
    // Without a user or a loaded video this request ends at once, but it asks for a video so that
    // a later one may find it ready.
    if (!user || !network.IsRewardedVideoReady(PLACEMENT)) {
        network.LoadRewardedVideo(PLACEMENT);
        return Finish(ResponseError::Aborted());
    }
    // The music stops only after the checks above, whose early return wouldn't resume it.
    if (AudioManager* audio = AudioManager::Existing())
        audio->StopMusic();
    Port<Engine::Analytics>::Get().LogEvent(Constants::ANALYTICS_AD_REQUESTED,
                                            {{Constants::ANALYTICS_PARAMETER_AD_PLACEMENT, PLACEMENT}});
    // The network gets both ids in one text: user "42" and product "chest" give "42###chest".
    network.ShowRewardedVideo(PLACEMENT, user->id.value_or("") + "###" + productId);
}

void RewardedAds::OnConfigLoaded()
{
    Port<AdNetwork>::Get().LoadRewardedVideo(PLACEMENT);
}

void RewardedAds::OnConfigFailed(const std::string& error)
{
    Engine::LogWarning("ads aren't available: {}", error);
}

void RewardedAds::OnAdNotAvailable()
{
    // If nobody waits for an ad, or the last one's reward is being fetched, this is about the next ad, which loads in
    // advance.
    if (callback && !polling.IsRunning())
        Abort();
}

void RewardedAds::OnAdWillDisplay()
{
    ReportAdActivity("nx_ad_impression");
    LogAdEvent(Constants::ANALYTICS_AD_IMPRESSION_SEEN);
}

void RewardedAds::OnAdDidDisplay()
{
    LogAdEvent(Constants::ANALYTICS_AD_ON_SCREEN);
}

void RewardedAds::OnAdClicked()
{
    LogAdEvent(Constants::ANALYTICS_AD_CLICK);
}

void RewardedAds::OnAdClosed()
{
    // The verdict may come after the ad has closed, so the request gets VERDICT_SECONDS before it
    // is aborted. With polling running, the verdict is already in and no limit is needed.
    if (callback && !polling.IsRunning())
        CallAfter(VERDICT_SECONDS, &RewardedAds::Abort);
}

void RewardedAds::OnRewardValidated(const std::string& rewardName, bool isValid)
{
    // This cancels the Abort that OnAdClosed may have scheduled; otherwise it would end the
    // request in the middle of polling.
    StopTimedCalls();
    ResumeMusic();
    ReportAdActivity("nx_ad_engagement");
    if (!isValid) {
        LogAdEvent(Constants::ANALYTICS_AD_CANCEL);
        return Finish(ResponseError::Aborted());
    }
    Port<Attribution>::Get().TrackEvent(BuildSettings::AD_WATCHED_TOKEN, {{"ad_type", rewardName}});
    LogAdEvent(Constants::ANALYTICS_AD_REWARD_GRANTED);
    polling.Stop();
    polling = StartRoutine(WaitForAdRewards());
}

Engine::Routine RewardedAds::WaitForAdRewards()
{
    // With both settings at 5 the loop asks six times, for attempts 0 to 5, each after 5 seconds,
    // so TimedOut comes after at least 30 seconds.
    for (int attempt = 0; attempt <= ::UI::FyberUtils::MaxServerAttempts(); ++attempt) {
        co_await Engine::Seconds(::UI::FyberUtils::WaitSeconds());
        Engine::Awaited<Error> answer;
        ClientManager::Instance().Get<ProductService>().IsTapdaqRewardsReady(requestProductId, answer);
        const auto [error] = co_await answer;
        // Any error, whatever its kind, counts as not ready yet and costs one attempt.
        if (error)
            continue;
        Port<Attribution>::Get().TrackEvent(BuildSettings::AD_REWARDED_TOKEN, {});
        LogAdEvent(Constants::ANALYTICS_AD_REWARD_GRANTED); // for the second time: OnRewardValidated has logged it, too
        Finish({});
        co_return;
    }
    Finish(ResponseError::TimedOut(false));
}

void RewardedAds::Abort()
{
    ResumeMusic();
    Finish(ResponseError::Aborted());
}

void RewardedAds::Finish(const Error& error)
{
    StopTimedCalls();
    polling.Stop();
    // The callback is emptied before it is called, so a second Finish answers nobody, and a
    // callback that calls Request at once doesn't lose its new one. For the same reason the timers
    // and the polling are stopped first.
    if (const Done waiting = std::exchange(callback, nullptr))
        waiting(error);
}

} // namespace Krel
