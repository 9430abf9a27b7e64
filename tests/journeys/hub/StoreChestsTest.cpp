// Chests from their slot to their last treasure, free chests, and the ads that improve chests.

#include "../player/Fighter.h"
#include "data/player/CardManager.h"
#include "data/player/InventoryManager.h"
#include "engine/scene/World.h"
#include "extras/ui/store/RewardChest.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "modes/MenuMode.h"
#include "net/client/ClientManager.h"
#include "net/requests/Endpoints.h"
#include "store/ProductsManager.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/events/tournaments/OneTimeRewardPip.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/store/cells/StoreItemCell.h"
#include "ui/store/cells/StoreLabelsAndIcons.h"
#include "ui/store/chests/ChestGroupController.h"
#include "ui/store/chests/ChestTooltips.h"
#include "ui/store/reveal/TreasureRevealController.h"
#include "ui/store/rewards/RewardClaim.h"
#include "ui/store/rewards/RewardGroupController.h"

#include <gmock/gmock.h>

namespace Journeys {

using namespace Krel::UI;
using testing::HasSubstr;
using Tzor::Client::Consumables::Types;
using Tzor::Server::Account;

namespace {

constexpr char REVEAL[] = "*2.2.2_ChestOpening";
constexpr char CHEST_INFO[] = "*2.2.1_ChestInfo";
// Seconds. Clock().Advance takes it, and the slots' countdown is compared with it too, so both
// must count in seconds.
constexpr double HOUR = 3600;

// A fighter who starts in the menu with given chests. The account is changed before StartInMenu,
// so the first thing the menu loads already holds the chests. The constructor returns once the
// last slot, ChestSlot3, is found, so a test may read Slots() right away.
class ChestOwner : public Fighter
{
public:
    // Chests fill the slots in the order given, from slot 0 on. prepare runs after they were
    // added, within the same edit, so it sees them and may override anything in the account.
    explicit ChestOwner(std::vector<std::string> chests = {}, PlayerOptions options = {},
                        const std::function<void(Account&)>& prepare = {})
        : Fighter({}, std::move(options))
    {
        EditAccount([&](Account& account) {
            for (const std::string& chest : chests)
                account.inventory.Change().recipes.push_back({.id = chest, .quantity = 1});
            if (prepare)
                prepare(account);
        });
        StartInMenu();
        WaitFor("ChestSlot3");
    }

    // The client's own copy of the amounts, not the server's account. It is a reference, so a test
    // that wants to compare later has to store a copy or the single number.
    static const Tzor::Client::Model::UserStat& Stat() { return *Tzor::Client::ClientManager::Instance().UserStat(); }

    // What the slot with this number holds, also while a popup hides it.
    static const ChestSlotConfig& ChestIn(int index)
    {
        // The results of Find and Get are used unchecked, so the menu must be loaded and the index
        // must lie between 0 and SLOT_COUNT - 1. Waiting conditions therefore ask IsInMenu()
        // first.
        return *Engine::World::Instance()
                    .Find(fmt::format("ChestSlot{}", index))
                    ->Get<ChestSlotController>()
                    ->SlotConfig();
    }

    // The states in slot order, so that one comparison with a vector checks the whole row,
    // including the slots that should not have changed.
    static std::vector<SlotState> Slots()
    {
        std::vector<SlotState> states;
        for (int i = 0; i < ChestGroupController::SLOT_COUNT; ++i)
            states.push_back(ChestIn(i).state);
        return states;
    }

    void TapScreen()
    {
        TapAt({40, 200});
        Step();
    }

    // Taps until the reveal is gone, however many treasures it has. The limit of 300 taps keeps a
    // reveal that never closes from looping forever; the wait after the loop then finds it still
    // there.
    void TapThroughOpening()
    {
        WaitFor(REVEAL);
        for (int taps = 0; Sees(REVEAL) && taps < 300; ++taps)
            TapScreen();
        WaitUntilGone(REVEAL, 1);
    }

    // Compares what the client shows with what the server's account holds, after rewards and
    // payments should have settled. EditAccount is used here just to read the account.
    void ExpectTrueTopBar()
    {
        const auto& shown = GlobalHudController::TopBar()->ShownStats();
        EditAccount([&](Account& account) {
            EXPECT_EQ(shown.softCurrency, account.stat->softCurrency);
            EXPECT_EQ(shown.hardCurrency, account.stat->premiumCurrency);
            for (const auto& card : account.cards->userCards) {
                const auto held = Krel::CardManager::Instance().GetUserCardById(card->id);
                // A card the client doesn't know counts as 0. So an account with 3 of a card fails
                // here if the client never received it, while a card with 0 on the account passes.
                EXPECT_EQ(held ? held->accumulated : 0, card->accumulated) << card->id;
            }
        });
    }
};

// Takes the first card of the collection with this rarity, so that tests needn't name cards. The
// result is empty if no card has it. Each card looked at must have rules, as the result of Find is
// used unchecked.
std::string CardOfRarity(int rarity)
{
    for (const auto& card : Krel::CardManager::Instance().GetCardCollection())
        if (CardRules::Find(card->id)->rarity == rarity)
            return card->id;
    return {};
}

} // namespace

// The whole way of one chest: a won battle puts it in slot 0, its timer is started, and the rest
// of the time is bought off at once.
TEST(Store, AChestIsWonInBattleUnlockedAndHurried)
{
    using enum SlotState;
    ChestOwner player;
    player.Search();
    player.WaitForCards();
    player.AttackUntilTheEnd();
    player.Tap("ContinueButton");
    // The order of the conditions matters: the slots can be looked up only once the menu is there,
    // and && keeps Slots() from running before that.
    player.WaitUntil([&] { return player.IsInMenu() && player.Slots()[0] == IDLE; }, "the chest to arrive");
    EXPECT_EQ(player.Slots(), (std::vector{IDLE, EMPTY, EMPTY, EMPTY}));

    // A copy, since Stat() returns a reference that could follow the payment. The price is also
    // read now, because the slot is empty once the chest has been opened.
    const auto before = player.Stat();
    const auto price = static_cast<int>(player.ChestIn(0).product->price);
    player.Tap("ChestSlot0");
    player.Tap("ID_2_2_START_UNLOCK");
    player.WaitUntilGone(CHEST_INFO);
    // Starting the timer closed the popup, so it is opened again; for a chest that is being
    // unlocked it offers the BuyButton.
    player.Tap("ChestSlot0");
    player.Tap("BuyButton");
    player.TapThroughOpening();
    EXPECT_EQ(player.Slots()[0], EMPTY);
    EXPECT_EQ(player.Stat().premiumCurrency, before.premiumCurrency - price);
    EXPECT_GT(player.Stat().softCurrency, before.softCurrency);
    player.ExpectTrueTopBar();
}

// The patient way: no dewdrops are spent, the time passes partly while the game is closed, and the
// chest is opened when it is ready.
TEST(Store, AChestIsUnlockedWaitedForAndOpened)
{
    using enum SlotState;
    ChestOwner player({"pvp_chest_bark_2", "pvp_chest_amber_2", "pvp_chest_moon_2"});
    EXPECT_EQ(player.Slots(), (std::vector{IDLE, IDLE, IDLE, EMPTY}));
    player.Tap("ChestSlot3");
    player.WaitFor("ID_2_2_EMPTY_SLOT_CALLOUT");
    player.WaitUntilGone("ID_2_2_EMPTY_SLOT_CALLOUT");

    player.Tap("ChestSlot0");
    player.Picture("chest-info");
    player.Tap("ID_2_2_START_UNLOCK");
    player.WaitUntilGone(CHEST_INFO);
    // One running timer locks the other filled slots: two IDLE chests become LOCKED, while the
    // empty slot stays EMPTY.
    EXPECT_EQ(player.Slots(), (std::vector{OPENING, LOCKED, LOCKED, EMPTY}));
    player.Clock().Advance(HOUR);
    player.Picture("chest-slots", 1.5);

    // The timer must survive a restart. One hour has passed before it, and the popup must still
    // show time left afterwards.
    player.Quit();
    player.StartInMenu();
    player.Tap("ChestSlot0");
    player.WaitFor("ID_2_2_TIMELEFT");
    // With the hour from before the restart this makes 3 hours, enough for this chest. The popup
    // is open at that moment and must close by itself.
    player.Clock().Advance(2 * HOUR);
    player.WaitUntilGone(CHEST_INFO);
    player.Picture("chest-slots-ready", 1.2);
    EXPECT_EQ(player.Slots(), (std::vector{READY, LOCKED, LOCKED, EMPTY}));
    // A chest that is READY but not yet opened still blocks the others, so slot 1 has to say that
    // another chest comes first.
    player.Tap("ChestSlot1");
    EXPECT_EQ(player.TextOf("UnlockingMessageGroup"), "Another chest comes first.");
    player.Tap("Close");
    player.WaitUntilGone(CHEST_INFO);

    const int goldBefore = player.Stat().softCurrency, hardBefore = player.Stat().premiumCurrency;
    // A READY chest skips the info popup: the tap on its slot leads straight to the reveal.
    player.Tap("ChestSlot0");
    player.WaitFor(REVEAL);
    player.Picture("chest-opening-1", 1);
    player.Picture("chest-opening-2", 0.4);
    player.Picture("chest-opening-3", 0.55);
    player.WaitFor("ID_CHEST_TAP");
    player.Picture("chest-opening-gold");
    player.TapScreen();
    player.Picture("chest-opening-card", 2.2);
    player.TapThroughOpening();

    // Opening the chest empties its slot and frees the others, which go from LOCKED back to IDLE.
    EXPECT_EQ(player.Slots(), (std::vector{EMPTY, IDLE, IDLE, EMPTY}));
    // A lower bound, as the test fixes no exact amount of gold. The dewdrops below must be exactly
    // the same, since waiting costs nothing.
    EXPECT_GE(player.Stat().softCurrency, goldBefore + 80);
    EXPECT_EQ(player.Stat().premiumCurrency, hardBefore);
    player.ExpectTrueTopBar();
}

// Follows 100 dewdrops through two hurried chests, 100 - 48 - 9 = 43, to a third that costs more
// than what is left.
TEST(Store, ChestsAreHurriedForDewdropsUntilTheseRunOut)
{
    ChestOwner player({"pvp_chest_bark_2", "pvp_chest_amber_2", "pvp_chest_moon_2"}, {.language = "ru"},
                      [](Account& account) { account.stat.Change().premiumCurrency = 100; });
    player.Tap("ChestSlot0");
    player.WaitFor("ID_2_2_START_UNLOCK");
    player.Wait(0.5);
    // The place is remembered while the start button is there, because the next popup, that of a
    // locked chest, is tapped at the same place. That imitates a player who taps again out of
    // habit, and it must not buy anything.
    const glm::vec2 startButton = player.PlaceOf("ID_2_2_START_UNLOCK");
    player.Tap("ID_2_2_START_UNLOCK");
    player.Tap("ChestSlot1");
    player.Picture("chest-info-locked");
    // A locked chest has no running timer that an ad could shorten, so no ad is offered.
    EXPECT_FALSE(player.Sees("WatchButton"));
    player.TapAt(startButton);
    player.WaitUntilGone(CHEST_INFO);
    EXPECT_EQ(player.Stat().premiumCurrency, 100) << "whoever means to start the timer pays nothing";
    player.Tap("ChestSlot1");
    player.Tap("BuyButton");
    player.TapThroughOpening();
    EXPECT_EQ(player.Stat().premiumCurrency, 100 - 48);

    player.Tap("ChestSlot0");
    player.Clock().Advance(1.55 * HOUR);
    player.Picture("chest-info-unlocking", 1.5);
    // The price falls with the time left: after 1.55 hours 9 dewdrops remain to be paid. The text
    // is checked before the purchase, so that the price shown and the price charged below are the
    // same.
    EXPECT_THAT(player.TextOf("Lines/PriceText"), testing::EndsWith("9"));
    player.Tap("BuyButton");
    player.TapThroughOpening();
    EXPECT_EQ(player.Stat().premiumCurrency, 100 - 48 - 9);
    player.ExpectTrueTopBar();

    player.Tap("ChestSlot2");
    player.Tap("ID_2_2_START_UNLOCK");
    player.WaitUntilGone(CHEST_INFO);
    player.Tap("ChestSlot2");
    player.Tap("BuyButton");
    // 43 dewdrops don't cover the third chest, so the tap leads to the upsell instead of a
    // purchase. Going back must leave both the running timer and the 43 dewdrops as they were.
    player.WaitFor("*4.3_Upsell");
    player.Wait(0.5);
    player.PressBack();
    player.WaitUntilGone(CHEST_INFO);
    EXPECT_EQ(player.Slots()[2], SlotState::OPENING);
    EXPECT_EQ(player.Stat().premiumCurrency, 100 - 48 - 9);
}

TEST(Store, ARefusedChestStaysAndItsPopupOnlyCloses)
{
    ChestOwner player({"pvp_chest_bark_2", "pvp_chest_amber_2"});
    player.Tap("ChestSlot0");
    player.Tap("ID_2_2_START_UNLOCK");
    player.Tap("ChestSlot1");
    // Changed silently so that the client still believes it can pay and sends the request. The
    // server then refuses it with 402, which has to be allowed before the tap or it would count as
    // an error of the test.
    player.EditAccount([](Account& account) { account.stat.ChangeSilently().premiumCurrency = 0; });
    player.AllowError("402");
    player.Tap("BuyButton");
    player.WaitFor("ID_ERROR_NOT_AFFORDABLE");
    player.Tap("ID_BUTTON_CONTINUE");
    // Now the chest would be affordable, as 50 covers the 48 an amber chest costs in the test
    // above. So if the button does nothing, the reason is the refusal and not the price.
    player.EditAccount([](Account& account) { account.stat.Change().premiumCurrency = 50; });
    player.Tap("BuyButton"); // is disabled
    player.Picture("chest-info-refused", 1);
    player.PressBack();
    player.WaitUntilGone(CHEST_INFO);
    EXPECT_EQ(player.Slots()[1], SlotState::LOCKED);

    // The block belongs to the refused popup, not to the chest: a freshly opened popup can buy it.
    player.Tap("ChestSlot1");
    player.Tap("BuyButton");
    player.TapThroughOpening();
    player.ExpectTrueTopBar();
}

TEST(Store, AWonChestIsHeldBackOnlyWhileTheBattlesRewardsAreToCome)
{
    ChestOwner player({"pvp_chest_bark_2"});
    auto& group = *player.Find("ChestSlot0")->GetAbove<ChestGroupController>();
    // Gives the client a chest as a battle's reward would, without the server's account knowing of
    // it. Refresh comes last, so that the group decides with the new chest already in the
    // inventory and announced.
    const auto win = [&](const std::string& chest) {
        Krel::InventoryManager::Instance().UpdateInventoryRecipes({{chest, 1}});
        Krel::InventoryManager::Instance().NewChestReceived(chest);
        group.Refresh();
        player.Step();
    };
    // With LoggingIn false, the new chest must stay out of its slot until
    // PlayChestReceivedAnimation has run. With true, further below, there is no animation to wait
    // for, and the chest must appear with the first Refresh.
    Krel::MenuMode::CurrentConfig()->LoggingIn = false;
    win("pvp_chest_moon_2");
    EXPECT_EQ(player.Slots()[1], SlotState::EMPTY);
    group.PlayChestReceivedAnimation();
    player.Wait(1);
    group.Refresh();
    EXPECT_EQ(player.Slots()[1], SlotState::IDLE);

    Krel::MenuMode::CurrentConfig()->LoggingIn = true;
    win("pvp_chest_amber_2");
    EXPECT_EQ(player.Slots()[2], SlotState::IDLE);
}

TEST(Store, ChestsAreInTheirSlotsAlsoIfTheStoreComesLate)
{
    ChestOwner player({"pvp_chest_bark_2"});
    for (const int league : {2, 0}) { // in league 0 the store's page is locked, and fetches nothing
        player.EditAccount([&](Account& account) { account.stat.Change().league = league; });
        // Has to be set before the start, which is when the store is fetched. The chest must then
        // be usable without any answer from the store.
        player.Server().FailNext(Tzor::Client::Endpoints::STORE.path, {.message = "No", .statusCode = 400});
        player.StartInMenu();
        player.Tap("ChestSlot0");
        player.WaitFor("ID_2_2_START_UNLOCK");
    }
}

// One chest sees an abandoned ad, a finished ad and the pause before the next one. The countdown
// is compared exactly throughout, so it must change through rewards and refreshes, not by itself.
TEST(Store, AnAdShortensAChestsTimeUnlessItIsAbandoned)
{
    ChestOwner player({"pvp_chest_bark_2"}, {.language = "de"});
    player.Tap("ChestSlot0");
    player.Tap("WatchButton");
    player.WaitFor("ID_TEST_AD_TITLE");
    player.Picture("test-ad", 2);
    // Read while the ad is running: the tap on WatchButton has already started the chest's timer,
    // as the OPENING state below confirms, so there is a countdown to compare with.
    const int unhurried = player.ChestIn(0).countdown;
    player.PressBack();
    player.WaitFor("ID_ERROR_PROCESSING_FYBER_REQUEST");
    player.Tap("ID_BUTTON_CONTINUE");
    EXPECT_EQ(player.Slots()[0], SlotState::OPENING);
    EXPECT_EQ(player.ChestIn(0).countdown, unhurried);
    player.Tap("WatchButton"); // is disabled
    player.Picture("chest-info-ad-failed", 1);
    EXPECT_FALSE(player.Sees("ID_TEST_AD_TITLE"));
    player.Tap("Close");
    player.WaitUntilGone(CHEST_INFO);

    player.Tap("ChestSlot0");
    player.Tap("WatchButton");
    // Nobody presses back this time, so the ad runs to its end. The reward takes one hour, 3600
    // seconds, off the countdown.
    player.WaitUntil([&] { return player.ChestIn(0).countdown != unhurried; }, "the ad's reward");
    EXPECT_EQ(player.ChestIn(0).countdown, unhurried - HOUR);

    // The answer to an ad needn't bring the shortened time.
    player.EditAccount([](Account& account) { account.inventory.ChangeSilently().tokens.front().expiresAt -= 60; });
    using namespace Tzor::Trevane;
    // The silent change doesn't reach the slot by itself; this message makes it fetch the time
    // again. The expected value is 3600 + 60 = 3660 seconds below the first one.
    GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::REFRESH_CHEST_SLOTS);
    player.WaitUntil([&] { return player.ChestIn(0).countdown == unhurried - HOUR - 60; }, "the slot's new time");

    player.Tap("ChestSlot0");
    player.Picture("chest-info-ad-paused", 2);
    // The popup stays open from here on, so that this pointer remains valid and the same button is
    // seen to wake up after half an hour, without being opened anew.
    const auto* watch = player.WaitFor("WatchButton").Get<Tzor::Trevane::UI::ButtonBaseController>();
    EXPECT_FALSE(watch->interactable);
    player.Clock().Advance(0.5 * HOUR);
    player.Wait(1.5);
    EXPECT_TRUE(watch->interactable);
}

// Quits at three awkward moments, and after each restart the server's state has to be the one that
// counts.
TEST(Store, QuittingBeforeTheAnswerDuringAnAdOrAnOpeningLosesNothing)
{
    ChestOwner player({"pvp_chest_bark_2"});
    // The answer to the start request gets lost, but the request itself has its effect: after the
    // restart the chest is OPENING. Hostility is switched off again before that start, so that it
    // goes through undisturbed.
    player.Server().SetHostility({.lost = 1});
    player.Tap("ChestSlot0");
    player.Tap("ID_2_2_START_UNLOCK");
    player.Wait(1);
    player.Quit();
    player.Server().SetHostility({});

    player.StartInMenu();
    EXPECT_EQ(player.ChestIn(0).state, SlotState::OPENING);
    player.Tap("ChestSlot0");
    player.Tap("WatchButton");
    player.WaitFor("ID_TEST_AD_TITLE");
    player.Quit();

    player.StartInMenu();
    const int goldBefore = player.Stat().softCurrency;
    player.Tap("ChestSlot0");
    // The ad was cut off by quitting, yet the chest can still be opened from its popup afterwards.
    player.Tap("ID_2_2_BUTTON_OPENNOW");
    player.WaitFor(REVEAL);
    player.Wait(2);
    // Quits in the middle of the reveal. The rewards must have been booked before the animation,
    // so the next start finds the slot empty and at least 80 more gold.
    player.Quit();

    player.StartInMenu();
    EXPECT_EQ(player.ChestIn(0).state, SlotState::EMPTY);
    EXPECT_GE(player.Stat().softCurrency, goldBefore + 80);
    player.ExpectTrueTopBar();
}

TEST(Store, TheFreeChestComesBackAndAnAdImprovesEveryFourth)
{
    // With 2 free chests used, the first tap opens the third one plainly, and the next chest is
    // the fourth, which comes with the offer of an ad.
    ChestOwner player({}, {.language = "ru"}, [](Account& account) { account.store.freeChests.used = 2; });
    player.Tap("FreeChest");
    player.TapThroughOpening();
    player.ExpectTrueTopBar();
    player.Tap("FreeChest");
    player.WaitFor("ID_CHEST_FREE_WAIT");
    player.Picture("free-chest-waiting");
    player.TapScreen();

    // Four hours bring the next free chest. The wait after it gives the menu time to notice that
    // before the tap.
    player.Clock().Advance(4 * HOUR);
    player.Wait(1.5);
    player.Tap("FreeChest");
    player.Picture("free-chest-upgrade");
    const int goldBefore = player.Stat().softCurrency;
    player.Tap("ID_CHEST_AD_WATCH");
    player.Tap("*TestAd/Close");
    player.Tap("ID_BUTTON_CONTINUE");
    // Closing the ad early gives nothing and also uses nothing up: the same offer is there again
    // at the next tap.
    EXPECT_EQ(player.Stat().softCurrency, goldBefore);

    player.Tap("FreeChest");
    player.Tap("ID_CHEST_AD_WATCH");
    player.TapThroughOpening();
    // The improved chest must bring at least 70 + 140 = 210 gold, counted from before the
    // abandoned ad.
    EXPECT_GE(player.Stat().softCurrency, goldBefore + 70 + 140);
    player.ExpectTrueTopBar();
}

TEST(Store, TheStarChestIsClaimedAndSummedUp)
{
    ChestOwner player({}, {.screen = {600, 800}}, [](Account& account) { account.store.stars = 10; });
    int shown = 0;
    // Begin() turns the claim into the callback that takes the server's answer. onShown is counted
    // rather than noted as a flag, so that a second call would be seen.
    const RewardClaim claim{
        .owner = GlobalHudController::Find(), .chestId = "star_chest_2", .onShown = [&] { ++shown; }};
    const int goldBefore = player.Stat().softCurrency;
    Krel::ProductsManager::Existing()->ClaimStarChest(claim.Begin());
    player.WaitFor(REVEAL);
    // The top bar must not give the reward away: while the treasures are being revealed, it keeps
    // the amount from before the claim.
    EXPECT_EQ(GlobalHudController::TopBar()->ShownStats().softCurrency, goldBefore);
    // Stops at the summary, and also if the reveal disappears without one, as the loop would
    // otherwise never end.
    while (!player.Sees("ID_CHEST_SUMMARY") && player.Sees(REVEAL)) {
        player.TapScreen();
        player.Wait(0.3);
    }
    // This tap comes while the summary is still arriving, and must not close it.
    player.TapScreen();
    player.Picture("chest-summary", 1.2);
    EXPECT_EQ(shown, 0) << "the summary must have come in before a tap closes it";

    WindowsManager::CloseAllOnLayer(UILayer::POPUP);
    player.WaitUntilGone(REVEAL);
    EXPECT_EQ(shown, 1) << "also when it is closed from outside";
    player.ExpectTrueTopBar();
}

TEST(Store, SkippingEndsOnTheTrueAmountsButPassesNoLegendaryCard)
{
    ChestOwner player({}, {.language = "de", .screen = {420, 980}});
    const std::string common = CardOfRarity(0), legendary = CardOfRarity(3);
    Krel::CardManager::Instance().StorePreviousCardIds();
    std::vector<std::string> revealed;
    // The legendary card is listed first but expected last, after the common one. onReveal records
    // the keys, which shows both the order and how far the taps have got.
    TreasureRevealController::Open({.treasures = {{Types::CARD, legendary, 1}, {Types::CARD, common, 3, 0, 2, 40}},
                                    .onReveal = [&](const auto& treasure) { revealed.push_back(treasure.key); },
                                    .chestId = "tournament",
                                    .tournamentWins = 9,
                                    .tournamentName = "Laternenpokal"});
    player.Wait(0.3);
    player.TapScreen();
    player.Wait(1);
    EXPECT_EQ(player.TextOf("LayoutsContainer"), "") << "the chest opens, whoever taps";
    player.Wait(0.5);
    for (int step = 0; step < 2; ++step) // skips the flight and the count
        player.TapScreen();
    // Two treasures, one of them out: 1 is left. Skipping must land on the final amounts, the same
    // ones that an unskipped count would reach.
    EXPECT_EQ(player.TextOf("DropAmount"), "1") << "what is still in the chest";
    EXPECT_TRUE(player.Sees("ID_CHEST_TAP"));
    player.Picture("chest-opening-overflow", 0.8);
    EXPECT_EQ(player.TextOf("CurrencyContainer/AmountText"), "24800");
    EXPECT_THAT(player.TextOf("LayoutsContainer"),
                HasSubstr(fmt::format("{}/", Krel::CardManager::Instance().GetUserCardById(common)->accumulated)));

    // Far more taps than one treasure needs to be skipped, yet the legendary card must not have
    // been passed: up to here only the common one is reported.
    for (int step = 0; step < 4; ++step)
        player.TapScreen();
    EXPECT_EQ(revealed, std::vector{common});
    player.Picture("chest-opening-legendary", 0.7);
    player.TapThroughOpening();
    EXPECT_EQ(revealed, (std::vector{common, legendary}));
}

TEST(Store, ClaimedCurrenciesFlyInWithoutEverShowingTooMuch)
{
    ChestOwner player;
    const auto& bar = GlobalHudController::TopBar()->ShownStats();
    // bar follows the display while before is a copy of its first state; the checks below need
    // both.
    const auto before = bar;
    bool isShown = false;
    const auto answer = RewardClaim{.owner = GlobalHudController::Find(), .onShown = [&] { isShown = true; }}.Begin();
    // The account gets exactly the currencies that the drops below announce, 100 and 5. The top
    // bar can thus agree with it once the flights are over.
    player.EditAccount([](Account& account) {
        account.stat.Change().softCurrency += 100;
        account.stat.Change().premiumCurrency += 5;
    });
    // The answer is given only after the inventory has been fetched, so the client already knows
    // the new totals when the flights start. This is the case in which a reward could be counted
    // twice.
    Krel::InventoryManager::Instance().GetInventory([&](const Tzor::Client::Error& error) {
        const std::vector<ProductDrop> drops = {
            {Types::SOFT_CURRENCY, "sc", 100}, {Types::CARD, CardOfRarity(0), 3}, {Types::HARD_CURRENCY, "hc", 5}};
        answer(error, {.drops = drops});
    });
    int mostHard = 0;
    player.WaitUntil(
        [&] {
            // Keeps the highest amount seen at any check, not just the last. If the fetched total
            // and the flight were both added, 20 dewdrops would briefly show as 30 instead of 25.
            mostHard = std::max(mostHard, bar.hardCurrency);
            return isShown;
        },
        "the end of the flights");
    EXPECT_EQ(mostHard, before.hardCurrency + 5);
    player.ExpectTrueTopBar();
    // After the flights nothing may be left over the menu that catches taps.
    EXPECT_TRUE(player.CanTap("ChestSlot0"));
}

TEST(Store, RewardsAndChestContentsAreShownByTheirWidgets)
{
    ChestOwner player({}, {.language = "ru"});
    Engine::SceneObject* layer = WindowsManager::GetLayer(UILayer::DIALOGUE);
    Engine::SceneObject& sample = *UIPrefabsManager::Load("Skin/SampleRewards", layer);
    std::vector<Consumable> rewards;
    for (const ProductDrop& drop : std::vector<ProductDrop>{{Types::SOFT_CURRENCY, "sc", 25},
                                                            {Types::RECIPE, "star_chest_2", 1},
                                                            {Types::RECIPE, "pvp_chest_moon_2", 1}})
        rewards.push_back(ToConsumable(drop));
    // The last argument answers for the replay and always says no, which is why the tap on the
    // replay button at the end must lead to the notice that none is available.
    sample.GetBelow<RewardGroupController>()->Init(rewards, true, [] { return false; });
    player.Wait(0.5);
    EXPECT_EQ(player.FindAll("RewardWidget").size(), 4U) << "replay, gold, chest and the notice";
    EXPECT_TRUE(player.Sees("+25"));

    // No product with this id is listed, but the cell must still find a picture for it. It is
    // destroyed right after, so that it isn't in the way of the later lookups.
    auto& unlisted = StoreItemCell::Create(StoreProductView("store_chest_moon_9", {}), "chest_bundle", layer)->Object();
    EXPECT_TRUE(unlisted.GetBelow<StoreProductIcon>()->Object().Get<Engine::Image>()->GetSprite());
    unlisted.Destroy();

    auto* pip = sample.GetBelow<OneTimeRewardPip>();
    pip->SetReward("store_chest_moon_2");
    pip->SetState(OneTimeRewardPip::State::CLAIMED_FILL);
    const auto chest = Krel::ProductsManager::Existing()->GetProductById("pvp_chest_moon_2");
    sample.GetBelow<ChestInfoButtonController>()->Init(
        {2, chest->name, "icon_chest_moon", GetChestDataForProduct(*chest)});

    player.Tap("SampleChest");
    player.Picture("reward-widgets");
    EXPECT_EQ(player.FindAll("CardRarityAmount").size(), 2U);
    // The second tap on the same button closes the tooltip that the first one opened.
    player.Tap("SampleChest");
    player.Step();
    EXPECT_FALSE(player.Sees("ChestContentsTooltip"));
    player.Tap(pip->Object());
    player.WaitFor("ID_ALREADY_CLAIMED");
    player.Tap("ID_GLOBAL_REPLAY");
    player.WaitFor("ID_ERROR_REPLAY_NOT_AVAILABLE");
}

// Loads the chest on its own, without a claim or a store, and follows it from its fall to the
// handover.
TEST(Store, AChestInASceneDropsInAndHandsItsRewardsOverOnce)
{
    ChestOwner player;
    auto* chest = UIPrefabsManager::Load<ClickableRewardChest>("Krel/2.0_MainHub/ChestPrefabs/RewardChest");
    chest->UpdateModel(chest->Object().Find("Model"));
    chest->Init({.rewards = {{}, {}}, .stage = &Engine::World::Instance().Create("Stage")});
    // No chestId was given to Init, so this is the default.
    EXPECT_EQ(chest->ChestData().chestId, "chest_bronze");
    bool isReady = false;
    chest->Intro([&] { isReady = true; });
    player.WaitUntil([&] { return isReady; }, "the chest's fall", 2);

    std::vector<size_t> received;
    chest->Open([&](const auto& rewards) { received.push_back(rewards.size()); });
    // A second Open while the first is under way must neither replace the first receiver nor be
    // called itself.
    chest->Open([&](const auto&) { ADD_FAILURE() << "the first receiver counts"; });
    EXPECT_TRUE(received.empty());
    player.Wait(2);
    // One entry, 2, means a single handover with both rewards. Before the wait the list was still
    // empty, so the handover comes with the animation and not within the call.
    EXPECT_EQ(received, std::vector<size_t>{2});
}

} // namespace Journeys
