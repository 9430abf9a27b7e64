#pragma once
// Shows a rewarded ad, then asks the server until it has granted the reward. It is on ProductsManager's object. One
// request at a time: a new one aborts the last.

#include "engine/scene/Component.h"
#include "net/requests/Answer.h"
#include "store/ads/AdNetwork.h"

namespace Krel {

class RewardedAds : public Engine::Component, private AdNetwork::Events
{
public:
    // Answers exactly once: without an error when the server has confirmed the reward, Aborted if no ad was shown or it
    // earned nothing, TimedOut if the server never confirmed.
    void Request(const std::string& productId, Tzor::Client::Done callback);

private:
    static constexpr double VERDICT_SECONDS = 3; // how long after OnAdClosed the game waits for OnRewardValidated

    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    void OnPause(bool paused) override;

    void OnConfigLoaded() override;
    void OnConfigFailed(const std::string& error) override;
    void OnAdAvailable(const std::string&, const std::string&) override {}
    void OnAdNotAvailable() override;
    void OnAdWillDisplay() override;
    void OnAdDidDisplay() override;
    void OnAdClicked() override;
    void OnAdClosed() override;
    void OnRewardValidated(const std::string& rewardName, bool isValid) override;

    Engine::Routine WaitForAdRewards();
    void Abort();
    void Finish(const Tzor::Client::Error& error);

    std::string requestProductId;
    Tzor::Client::Done callback;
    Engine::RoutineHandle polling;
};

} // namespace Krel
