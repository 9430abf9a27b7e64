#include "extras/ui/hub/HubTools.h"

#include "../../../ui/cards/CardScene.h"
#include "engine/device/Preferences.h"

using namespace Krel::UI;

namespace {

struct HubTools : CardScene
{
    Engine::Preferences preferences;
};

} // namespace

TEST_F(HubTools, TheBarsTellWhatTheyHold)
{
    EXPECT_EQ(GetSize(), glm::vec2(1)) << "there is no HUD";
    EXPECT_GT(GetSize(&Load<GlobalTopBarController>("Krel/0.0_Global/GlobalTopBar")).y, 20);
    PlayCurrencyFlySequenceForTopBar(nullptr, 5, Engine::Color::White(), {}, FXStatType::XP, Note("flown"));
    EXPECT_THAT(calls, testing::ElementsAre("flown"));

    auto& bottomBar = Load<GlobalBottomBarController>("Krel/0.0_Global/GlobalBottomBar");
    bottomBar.Init({{.id = "loadout"}, {.id = "battle"}});
    EXPECT_EQ(GetTextForIndex(bottomBar, 1), "battle");
}

TEST_F(HubTools, TheRatingPromptHasLinksForOtherPhones)
{
    EXPECT_THAT(UI::GetRateLinkIOS(), testing::StartsWith("https://"));
    EXPECT_EQ(UI::GetFeedbackLinkIOS(), "");
    EditTables([](GamedataWrapper& data) {
        data.constants.items.push_back({.id = "rma_url_ios_rate", .value = "rate"});
        data.constants.items.push_back({.id = "rma_url_ios_feedback", .value = "feedback"});
    });
    EXPECT_EQ(UI::GetRateLinkIOS(), "rate");
    EXPECT_EQ(UI::GetFeedbackLinkIOS(), "feedback");
}
