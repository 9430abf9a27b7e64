#include "engine/ports/Analytics.h"
#include "engine/ports/GamePlatform.h"
#include "engine/ports/Notifications.h"
#include "engine/ports/Reachability.h"
#include "engine/ports/SocialNetwork.h"

namespace Engine {

namespace {

class NoNotifications : public Notifications
{
    void Register(std::function<void(std::string)> done) override { done(""); }
    void Schedule(const LocalNotification&) override {}
    void CancelAll() override {}
};

class NoSocialNetwork : public SocialNetwork
{
    void Activate() override {}
    void LogIn(const std::vector<std::string>&, std::function<void(std::string, std::string)> done) override
    {
        done("not available on this device", "");
    }
    void LogPurchase(double, const std::string&, const boost::json::object&) override {}
};

class NoAnalytics : public Analytics
{
    void SetUserId(const std::string&) override {}
    void LogEvent(const std::string&, const boost::json::object&) override {}
};

class NoGamePlatform : public GamePlatform
{
    void GetServerAuthCode(std::function<void(std::string)> done) override { done(""); }
    void ReportAchievement(const std::string&, double) override {}
    void LoadAchievements(std::function<void(bool)> done) override { done(false); }
};

class AlwaysReachable : public Reachability
{
    bool IsReachable() override { return true; }
};

} // namespace

std::unique_ptr<Notifications> Notifications::Desktop()
{
    return std::make_unique<NoNotifications>();
}

std::unique_ptr<SocialNetwork> SocialNetwork::Desktop()
{
    return std::make_unique<NoSocialNetwork>();
}

std::unique_ptr<Analytics> Analytics::Desktop()
{
    return std::make_unique<NoAnalytics>();
}

std::unique_ptr<GamePlatform> GamePlatform::Desktop()
{
    return std::make_unique<NoGamePlatform>();
}

std::unique_ptr<Reachability> Reachability::Desktop()
{
    return std::make_unique<AlwaysReachable>();
}

} // namespace Engine
