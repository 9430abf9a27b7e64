/*
 * Checks that a purchase is reported to the chat, the attribution service, analytics and the
 * social network. Each of the test classes appends a piece to one shared text, which thus shows
 * who was told, in what order and with what amount. They are put in place before the manager is
 * created and removed at the end, as ports outlive a single test.
 */
#include "data/player/AnalyticsManager.h"

#include "PlayerTest.h"
#include "engine/Port.h"
#include "engine/ports/Analytics.h"
#include "engine/ports/SocialNetwork.h"
#include "foundation/Setup.h"
#include "net/neighbours/IChat.h"
#include "net/ports/Attribution.h"

using namespace Tzor::Client;

namespace {

std::string reports;

struct TestAnalytics : Engine::Analytics
{
    void SetUserId(const std::string&) override {}
    void LogEvent(const std::string& name, const boost::json::object& parameters) override
    {
        // Other events are passed over, so that they can't upset the comparison of the whole text.
        if (name == "iap_purchase")
            reports += "analytics" + Json::ToText(parameters) + " ";
    }
};

struct TestAttribution : Attribution
{
    void Get(std::function<void(const std::optional<Model::InstallAttribution>&)> done) override { done({}); }
    void TrackGuildJoined() override {}
    void TrackEvent(const std::string&, const std::map<std::string, std::string>&) override {}
    void TrackRevenue(double amount, const std::string& currency) override
    {
        reports += fmt::format("attribution {}{} ", amount, currency);
    }
};

struct TestSocialNetwork : Engine::SocialNetwork
{
    void Activate() override {}
    void LogIn(const std::vector<std::string>&, std::function<void(std::string, std::string)> done) override
    {
        done("no", "");
    }
    void LogPurchase(double amount, const std::string&, const boost::json::object&) override
    {
        reports += fmt::format("social {} ", amount);
    }
};

struct TestChat : IHostedChat
{
    void ReportPurchase(const Model::ProductInfo& product, const std::string& receipt) override
    {
        reports += fmt::format("chat {} {} ", product.id, receipt);
    }
};

} // namespace

TEST_F(PlayerTest, PurchasesAreReportedToAllWhoTakePart)
{
    Engine::Port<Engine::Analytics>::Provide(std::make_unique<TestAnalytics>());
    Engine::Port<Engine::SocialNetwork>::Provide(std::make_unique<TestSocialNetwork>());
    Engine::Port<Attribution>::Provide(std::make_unique<TestAttribution>());
    const Registered<IHostedChat, TestChat> chat;
    Krel::AnalyticsManager analytics;

    Model::Product gems;
    // Each purchase starts from an empty text, so the result holds the reports of that purchase
    // alone.
    const auto buy = [&](float price) {
        gems.productInfo = {.id = "gems", .priceVal = price, .currency = "EUR"};
        reports.clear();
        analytics.ReportRevenueEvent(gems, "r1");
        return reports;
    };
    // Attribution and analytics get the amount rounded to cents, while the social network gets
    // 0.125 as it is. It is told only after the login and while the game isn't offline.
    const std::string known =
        R"(chat gems r1 attribution 0.12EUR analytics{"iap_bundle_id":"gems","platform":"android",)"
        R"("currency":"EUR","amount":0.12} )";
    EXPECT_EQ(buy(0.125f), known) << "before the login";
    LogInWith();
    EXPECT_EQ(buy(0.125f), known + "social 0.125 ");
    Setup::OfflineMode = true;
    EXPECT_EQ(buy(0.125f), known);
    Setup::OfflineMode = false;
    // 0.125 and 0.375 are exact in binary, so they are true halves: 12.5 cents become 12 and 37.5
    // become 38.
    EXPECT_NE(buy(0.375f).find("0.38EUR"), std::string::npos) << "halves go to the even cent";

    Engine::Port<Engine::Analytics>::Provide(nullptr);
    Engine::Port<Engine::SocialNetwork>::Provide(nullptr);
    Engine::Port<Attribution>::Provide(nullptr);
}
