/*
 * Stands in for a real ad network by sending its events itself. Loading answers before the call
 * returns; showing an ad sends the display events at once, and the closing and the reward when the
 * test screen reports back.
 */
#include "foundation/Neighbour.h"
#include "store/ITestStoreScreens.h"
#include "store/ads/AdNetwork.h"

namespace Krel {

namespace {

class TestAds : public AdNetwork
{
    void Initialize() override
    {
        if (subscriber)
            subscriber->OnConfigLoaded();
    }

    void LoadRewardedVideo(const std::string& tag) override
    {
        if (subscriber)
            subscriber->OnAdAvailable("REWARD_AD", tag);
    }

    bool IsRewardedVideoReady(const std::string&) override { return true; }

    void ShowRewardedVideo(const std::string&, const std::string&) override
    {
        // Without a subscriber, no ad is played.
        if (!subscriber)
            return;
        subscriber->OnAdWillDisplay();
        subscriber->OnAdDidDisplay();
        Tzor::Client::Neighbour<ITestStoreScreens>().PlayTestAd([this](bool wasWatched) {
            if (subscriber)
                subscriber->OnAdClosed();
            // Checked again, because the subscriber may have unsubscribed while handling
            // OnAdClosed.
            if (subscriber)
                subscriber->OnRewardValidated("test", wasWatched);
        });
    }

    void SetPaused(bool) override {}
};

} // namespace

std::unique_ptr<AdNetwork> AdNetwork::Desktop()
{
    return std::make_unique<TestAds>();
}

} // namespace Krel
