/*
 * Checks helpers that ask the bars, the card page and the tables of the hub for sizes, texts,
 * positions and links. Bars and pages are loaded from their real prefabs, so the tests also notice
 * when a prefab no longer fits the code.
 */
#include "extras/ui/hub/HubTools.h"

#include "../../../ui/cards/CardScene.h"
#include "data/player/CardManager.h"
#include "engine/device/Preferences.h"
#include "ui/cards/collection/LoadoutTabController.h"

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
    // Without a top bar nothing can fly, but the callback must still run, and at once: no step
    // passes before the check. A caller that waits for it would otherwise hang.
    PlayCurrencyFlySequenceForTopBar(nullptr, 5, Engine::Color::White(), {}, FXStatType::XP, Note("flown"));
    EXPECT_THAT(calls, testing::ElementsAre("flown"));

    auto& bottomBar = Load<GlobalBottomBarController>("Krel/0.0_Global/GlobalBottomBar");
    bottomBar.Init({{.id = "loadout"}, {.id = "battle"}});
    // Indices start at 0, so 1 is the second tab.
    EXPECT_EQ(GetTextForIndex(bottomBar, 1), "battle");
}

TEST_F(HubTools, ThePageOfCardsTellsHowFarItIsScrolled)
{
    const Krel::CardManager owned;
    const auto& page = Load<LoadoutTabController>("Krel/2.0_MainHub/MainHubTabs/MainHubTab_loadout");
    const auto& cards = *page.Object().GetBelow<CardCollectionScrollViewController>();
    // Moves the content directly, as scrolling would, so no touches or steps are needed.
    cards.ScrollView()->ScrollRect()->content.Get()->SetAnchoredPosition({0, 120});
    EXPECT_EQ(GetScrollPosition(cards), 120);
}

TEST_F(HubTools, TheRatingPromptHasLinksForOtherPhones)
{
    // Without a row in the constants the rating link falls back to a built-in address, while the
    // feedback link is empty. A row with the matching id replaces either.
    EXPECT_THAT(UI::GetRateLinkIOS(), testing::StartsWith("https://"));
    EXPECT_EQ(UI::GetFeedbackLinkIOS(), "");
    EditTables([](GamedataWrapper& data) {
        data.constants.items.push_back({.id = "rma_url_ios_rate", .value = "rate"});
        data.constants.items.push_back({.id = "rma_url_ios_feedback", .value = "feedback"});
    });
    EXPECT_EQ(UI::GetRateLinkIOS(), "rate");
    EXPECT_EQ(UI::GetFeedbackLinkIOS(), "feedback");
}
