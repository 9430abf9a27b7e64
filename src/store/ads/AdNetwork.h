#pragma once
// Rewarded video ads of a third party, as a port. Its events arrive on the main thread. The network tells the game
// server of a watched ad by itself; the client never does.
//
// The desktop's network shows a picture of our own for a few seconds (ITestStoreScreens), and always has an ad ready.

#include <memory>
#include <string>

namespace Krel {

class AdNetwork
{
public:
    // A network's events. The desktop's network always has an ad, which can't be clicked, so it never sends some of
    // them.
    class Events
    {
    public:
        virtual ~Events() = default;
        virtual void OnConfigLoaded() = 0;
        virtual void OnConfigFailed(const std::string& error) = 0;
        virtual void OnAdAvailable(const std::string& adType, const std::string& tag) = 0;
        virtual void OnAdNotAvailable() = 0;
        virtual void OnAdWillDisplay() = 0;
        virtual void OnAdDidDisplay() = 0;
        virtual void OnAdClicked() = 0;
        virtual void OnAdClosed() = 0;
        virtual void OnRewardValidated(const std::string& rewardName, bool isValid) = 0; // may follow OnAdClosed
    };

    virtual ~AdNetwork() = default;

    Events* subscriber = nullptr; // must be set to null before the subscriber is destroyed

    virtual void Initialize() = 0;
    virtual void LoadRewardedVideo(const std::string& tag) = 0;
    virtual bool IsRewardedVideoReady(const std::string& tag) = 0;
    virtual void ShowRewardedVideo(const std::string& tag, const std::string& customData) = 0;
    virtual void SetPaused(bool paused) = 0;

    static std::unique_ptr<AdNetwork> Desktop();
};

} // namespace Krel
