// A new player's way through the tutorial.

#include "server/rules/Tutorial.h"
#include "../player/Fighter.h"
#include "../player/Provided.h"
#include "data/player/CardManager.h"
#include "data/player/SettingsManager.h"
#include "engine/device/Screen.h"
#include "foundation/events/GameEventsManager.h"
#include "net/requests/Endpoints.h"
#include "server/rules/Rewards.h"
#include "simulation/SandboxAISystemHelper.h"
#include "tutorial/FtueManager.h"
#include "ui/common/LocalPlayer.h"

#include <gmock/gmock.h>

namespace Journeys {

namespace {

using Tzor::FTE::FtueManager;

// A new player who does what the presenter says. A `moment` is a point in the tutorial at which a test may take a
// picture or end the program.
class Pupil : public Fighter
{
public:
    explicit Pupil(BattleRules rules = {}, std::string language = "en", glm::ivec2 screen = {450, 975})
        : Fighter(rules, {.veteran = false, .language = std::move(language), .screen = screen})
    {
    }

    void Install()
    {
        Start();
        Tap("ConsentToggle");
        Tap("ConsentButton");
    }

    void Restart()
    {
        Wait(0.2);
        Quit();
        Start();
    }

    void Hear(const std::string& key, const std::string& picture = {})
    {
        WaitUntil([&] { return Sees(key) && Sees("ButtonHitBox"); }, key);
        if (!picture.empty())
            Picture(picture);
        Tap("ButtonHitBox");
    }

    void Follow(std::string_view target)
    {
        WaitFor(fmt::format("{}/*ArrowDown", target));
        Tap(target);
    }

    void FollowToBattle()
    {
        WaitFor("Bottom/Battle/*ArrowRight");
        Tap("Bottom/Battle");
    }

    void PlayTroop()
    {
        WaitForCards();
        WaitForMana(7);
        DragCard(TroopSlot(), {3, 12});
        Wait(2);
    }

    void Win()
    {
        AttackUntilTheEnd();
        ASSERT_EQ(Game().GameResult(), Krel::KrelGame::GameResults::PLAYER_WIN);
    }

    void FirstLesson()
    {
        Hear("ID_FTE_BATTLE_01_1");
        PlayTroop();
        WaitFor("ID_FTE_BATTLE_01_3"); // this line needs no tap
        Win();
    }

    void SecondLesson()
    {
        Hear("ID_FTE_BATTLE_02_1");
        PlayTroop();
        PlayTroop();
        WaitFor("ID_FTE_BATTLE_02_2");
        Win();
    }

    void UnlockChest()
    {
        Wait(2);
        Follow("ChestSlot0");
        Tap("ID_2_2_START_UNLOCK");
        WaitUntilGone("ID_2_2_START_UNLOCK");
    }

    void OpenChest()
    {
        Wait(6);
        Follow("ChestSlot0");
        WaitFor("*ChestOpening");
    }

    void SeeReveal()
    {
        WaitFor("*ChestOpening");
        for (int taps = 0; taps < 100 && Sees("*ChestOpening") && !Sees("ButtonHitBox"); ++taps) {
            TapAt({225, 500});
            Wait(0.5);
        }
    }

    void TakeChestToNextBattle()
    {
        UnlockChest();
        OpenChest();
        SeeReveal();
        Hear("ID_FTE_HUB_01_2");
        Wait(4); // for the rewards that are still flying
        FollowToBattle();
    }

    void Upgrade(const std::string& picture = {})
    {
        Follow("Tab_loadout");
        Wait(1);
        const auto follow = [&](const char* where) {
            Wait(0.6);
            Engine::SceneObject& target = *WaitFor("*ArrowUp").Parent();
            if (!picture.empty())
                Picture(picture + where);
            Tap(target);
        };
        follow("-card");
        follow("-menu");
        Tap("Close"); // the tutorial must go on anyway
        follow("-again");
        Tap("Sheet/Upgrade");
        follow("-popup");
        WaitUntil([] { return Krel::CardManager::Instance().GetUserCardById("card_thornguard")->level == 2; },
                  "the upgrade");
    }

    void SeeLevelUp()
    {
        for (int taps = 0; taps < 40 && !Sees("ButtonHitBox"); ++taps) {
            TapAt({225, 120});
            Wait(0.5);
        }
    }

    void ChooseCard(const std::string& picture = {})
    {
        Wait(6); // until the rewards of the last battle have been shown
        EXPECT_FALSE(Sees("*SearchArenaList")) << "the promotion waits for the tutorial's end";
        EXPECT_TRUE(Sees("52-114")) << "the first one's bite grows";
        Tap("Choice2");
        if (!picture.empty())
            Picture(picture);
        Tap("ID_FTE_CHOOSE_BUTTON");
        WaitFor("ID_BUTTON_CONFIRM");
        if (!picture.empty())
            Picture(picture + "-sure");
        Tap("Close"); // the player isn't sure, and chooses again
        WaitUntilGone("ID_BUTTON_CONFIRM");
        Tap("Choice1");
        Tap("Choice2");
        Tap("ID_FTE_CHOOSE_BUTTON");
        Tap("ID_BUTTON_CONFIRM");
        WaitFor("*ChestOpening");
    }

    void GiveName()
    {
        WaitFor("Name/Field"); // the field has the focus
        Wait(0.5);
        Type("Sprout");
        PressKey(Engine::Key::ENTER);
        Tap("ID_BUTTON_YES");
    }

    // Does what the screen asks for, and returns what that was. Empty if the screen asks for nothing more.
    std::string DoNextStep()
    {
        const std::vector<std::pair<std::string, std::function<void()>>> requests{
            {"Skip", [&] { Tap("Skip"); }},
            {"ButtonHitBox", [&] { Tap("ButtonHitBox"); }},
            {"Name/Field", [&] { GiveName(); }},
            {"ID_FTE_CHOOSE_BUTTON", [&] { ChooseCard(); }},
            {"*ChestOpening", [&] { TapAt(glm::vec2(225, 500)); }},
            {"*CardLevelUpScreen", [&] { TapAt(glm::vec2(225, 120)); }},
            {"ID_2_2_START_UNLOCK", [&] { Tap("ID_2_2_START_UNLOCK"); }},
            {"Sheet/Upgrade", [&] { Tap("Sheet/Upgrade"); }},
            {"ContinueButton", [&] { Tap("ContinueButton"), WaitUntil([&] { return IsInMenu(); }, "the menu"); }},
            {"*ArrowDrag", [&] { PlayTroop(); }},
            {"Slot3/Holder/Card/Body/Picture", [&] { AttackUntilTheEnd(); }},
            {"*ArrowDown", [&] { Tap(*WaitFor("*ArrowDown").Parent()); }},
            {"*ArrowUp", [&] { Tap(*WaitFor("*ArrowUp").Parent()); }},
            {"Bottom/Battle/*ArrowRight", [&] { FollowToBattle(); }},
        };
        const auto next = [&] { return std::ranges::find_if(requests, [&](auto& each) { return Sees(each.first); }); };
        WaitUntil([&] { return next() != requests.end() || (IsInMenu() && !FtueManager::InTutorial()); }, "a request");
        Wait(0.5);
        const auto request = next();
        if (request == requests.end())
            return {};
        const bool isArrow = request->first == "*ArrowDown" || request->first == "*ArrowUp";
        const std::string seen = request->first == "ButtonHitBox" ? TextOf("FteDialog/Stage/Panel")
                                 : isArrow                        ? Find(request->first)->Parent()->name
                                                                  : request->first;
        request->second();
        return seen;
    }

    void ExpectGraduated()
    {
        WaitUntilGone("Skip");
        EXPECT_FALSE(FtueManager::InTutorial());
        EXPECT_FALSE(FtueManager::InFteBattles());
        EXPECT_EQ(Krel::LocalPlayer::Stat().league, 1);
        EXPECT_THAT(Krel::LocalPlayer::User().nickname.value_or(""), testing::StartsWith("Sprout"));
        EXPECT_TRUE(Krel::CardManager::Instance().IsCardUnlocked("card_emberants"));
        Wait(0.2);
        Quit();
        StartInMenu();
        EXPECT_FALSE(FtueManager::InTutorial());
        Tap("Bottom/Battle");
        WaitFor("ID_BATTLE_CONFIRM_TITLE");
    }
};

// The lesson about chests comes when the hub opens.
void AwaitChestLesson(TestPlayer& player, const std::string& chest = Tzor::Server::TUTORIAL_CHEST)
{
    player.EditAccount([&](Tzor::Server::Account& account) {
        std::erase(*account.settings.fte, "fte_hub_01");
        account.inventory.Change().recipes = {{.id = chest, .quantity = 1}};
    });
}

// The lesson about upgrades comes when the hub opens, and the card that it upgrades is on the first level.
void AwaitUpgradeLesson(TestPlayer& player)
{
    player.EditAccount([](Tzor::Server::Account& account) {
        std::erase(*account.settings.fte, "fte_hub_02");
        account.cards.Change();
        FindCard(account, "card_thornguard")->level = 1;
    });
}

} // namespace

TEST(Tutorial, LeadsANewPlayerFromTheFirstStartToItsEnd)
{
    Pupil player({.startMana = 5});
    player.Install();
    player.WaitFor("ButtonHitBox");
    player.Wait(4);
    EXPECT_EQ(player.Game().GameState(), Krel::KrelGame::GameStates::INTRO) << "the match waits for these words";
    player.Hear("ID_FTE_BATTLE_01_1", "tutorial-welcome");
    const auto* pointedAt = player.WaitFor("*ArrowDrag").Parent()->Get<Krel::UI::BattleHudLoadoutSlot>();
    EXPECT_EQ(pointedAt->Card()->model->cardType, GameplayCommon::CardTypes::TROOP);
    player.Picture("tutorial-drag", 1.6);
    EXPECT_TRUE(player.Sees("Top/Clock")) << "a lesson ends by it like any battle";
    player.PlayTroop();
    EXPECT_FALSE(player.Sees("ID_FTE_DRAG_CARD"));
    player.WaitFor("ID_FTE_BATTLE_01_3");
    player.Picture("tutorial-energy");
    player.WaitFor("ID_FTE_ABILITY");
    EXPECT_NE(player.Hud().Hand().AbilityCard()->CurrentState(),
              Krel::UI::BattleHudLoadoutAbilitySlot::AbilityState::COOLDOWN);
    player.Picture("tutorial-ability");
    player.Win();
    player.Tap("ContinueButton");

    player.Hear("ID_FTE_HUB_01_1", "tutorial-hub");
    EXPECT_FALSE(player.Sees("Tab_battle/Notification/Count/Badge")) << "the quests can't be seen yet";
    player.Picture("tutorial-chest", 2);
    EXPECT_FALSE(player.CanTap("Bottom/Battle"));
    const glm::vec2 slot = player.PlaceOf("ChestSlot0");
    player.Drag("ChestSlot0", {250, 0});
    player.Wait(1);
    EXPECT_EQ(player.PlaceOf("ChestSlot0"), slot) << "a swipe would carry it out of reach";
    player.TakeChestToNextBattle();

    player.SecondLesson();
    player.Tap("ContinueButton");
    player.Hear("ID_FTE_HUB_02_1");
    player.Upgrade("tutorial-upgrade");
    player.SeeLevelUp();
    player.Hear("ID_FTE_HUB_02_2");
    player.WaitFor("Tab_battle/*ArrowDown");
    player.Picture("tutorial-upgraded", 1);
    EXPECT_TRUE(player.CanTap("Place2/*CardSlot")) << "other cards can grow, too";
    player.Follow("Tab_battle");
    player.Wait(4); // for the rewards that are still flying
    player.FollowToBattle();

    player.Hear("ID_FTE_BATTLE_03_1");
    player.Win();
    player.Tap("ContinueButton");
    player.WaitFor("DailyLogin/Count/Badge"); // the first day's reward can be claimed
    player.WaitFor("Tab_battle/Notification/Count/Badge");
    player.Hear("ID_FTE_HUB_03_1");
    player.ChooseCard("tutorial-choose");
    player.SeeReveal();
    player.Hear("ID_FTE_HUB_04_1");
    player.Picture("tutorial-name");
    player.GiveName();
    player.Hear("ID_FTE_HUB_04_2", "tutorial-open-glade");

    for (int line = 1; line <= 4; ++line) {
        player.WaitFor(fmt::format("ID_STORY_OPENING_{}", line));
        player.Picture(fmt::format("tutorial-story{}", line), 3); // by then it is typed, so the tap leads on
        player.Tap("Ground");
    }
    player.WaitFor("thorn_eager");
    EXPECT_TRUE(player.Sees("thorn_guard")) << "one pose fades into the other";
    player.Picture("tutorial-story-fade", 0.1);
    player.Picture("tutorial-story5", 5);
    EXPECT_FALSE(player.Sees("thorn_guard"));
    player.Tap("Ground");
    player.WaitFor("*SearchArenaList");
    player.Picture("tutorial-promotion", 1);
    player.ExpectGraduated();
}

TEST(Tutorial, ShowsAgainHowToPlayWhenAllEnergyIsLeftUnused)
{
    Pupil player;
    player.Install();
    player.Hear("ID_FTE_BATTLE_01_1");
    const auto& hint = player.WaitFor("ID_FTE_DRAG_CARD");
    player.Wait(1);
    player.TapAt(player.PlaceOfCell({9, 8}));
    EXPECT_GT(player.WaitFor("ID_BATTLE_HUD_NOCARDSELECTED").WorldPosition().y, hint.WorldPosition().y);
    player.Picture("tutorial-hasty-tap", 0.4);
    player.WaitUntilGone("ID_FTE_DRAG_CARD");
    player.WaitFor("ID_FTE_DRAG_CARD");

    player.PlayTroop();
    player.WaitForMana(10);
    player.Tap("EmoteButton");
    player.Wait(25);
    EXPECT_FALSE(player.Sees("*ArrowDrag")) << "the panel lies over the hand";
    player.Tap("Sheet/Close");
    player.WaitFor("*ArrowDrag");
    player.Picture("tutorial-reminder", 1.6);
    player.PlayTroop();
    EXPECT_FALSE(player.Sees("*ArrowDrag"));
}

TEST(Tutorial, ExplainsTheAbilityUntilItWasUsed)
{
    Pupil player;
    player.Install();
    player.Hear("ID_FTE_BATTLE_01_1");
    player.WaitFor("*ArrowDrag");
    player.Tap("EmoteButton");
    player.Picture("tutorial-emotes", 1);
    EXPECT_FALSE(player.Sees("*ArrowDrag"));
    EXPECT_FALSE(player.Sees("ID_FTE_DRAG_CARD"));
    player.Tap("Sheet/Close");
    const auto explain = [] { FtueManager::HintInFteBattles("ID_FTE_ABILITY"); };
    player.WaitFor("ID_FTE_ABILITY");
    player.WaitUntilGone("ID_FTE_ABILITY");
    explain();
    player.WaitFor("ID_FTE_ABILITY");
    player.Tap("Ability");
    player.WaitUntil([] { return Krel::SettingsManager::Instance().HasCompletedStep("ID_FTE_ABILITY"); }, "its use");
    player.WaitUntilGone("ID_FTE_ABILITY");
    explain();
    player.Wait(0.5);
    EXPECT_FALSE(player.Sees("ID_FTE_ABILITY"));
}

// The program may also end right after a step was done on the server, before its checkpoint has arrived there.
TEST(Tutorial, GoesOnWhereverTheProgramWasEnded)
{
    Pupil player({.abilitySeconds = 60}, "ru", {720, 960}); // late enough that the ability's hint replaces no other
    player.Install();
    player.Hear("ID_FTE_BATTLE_01_1", "tutorial-welcome-ru");
    player.PlayTroop();
    player.Restart();
    player.Hear("ID_FTE_HUB_FIRST_WIN");
    player.FollowToBattle();
    const auto loseCheckpoint = [&] {
        player.Server().FailNext(Tzor::Client::Endpoints::FTE_BATCH.path, {.statusCode = 404, .silent = true});
    };
    player.WaitFor("*ArrowDrag");
    player.Picture("tutorial-drag-ru", 1);
    loseCheckpoint();
    player.Win();
    player.Restart();

    player.Hear("ID_FTE_HUB_01_1");
    player.UnlockChest();
    player.Restart();
    player.Hear("ID_FTE_HUB_01_1");
    player.OpenChest();
    player.Wait(1);
    player.Restart();
    player.Hear("ID_FTE_HUB_02_1"); // there is no chest to point at any more
    player.Follow("Tab_loadout");
    player.Restart();
    player.Hear("ID_FTE_HUB_02_1");
    loseCheckpoint();
    player.Upgrade();
    player.Wait(1);
    player.Restart();
    player.Hear("ID_FTE_HUB_SECOND_WIN"); // the upgrade was made, so no lesson asks for it again
    player.FollowToBattle();
    player.SecondLesson();
    player.Restart();
    player.Hear("ID_FTE_HUB_THIRD_WIN");
    EXPECT_THAT(player.TextOf("WinsBar"), testing::HasSubstr("2/3"));
    player.FollowToBattle();
    player.Hear("ID_FTE_BATTLE_03_1");
    player.Win();
    player.Restart();
    player.Hear("ID_FTE_HUB_03_1");
    player.Restart();
    player.Hear("ID_FTE_HUB_03_1");
    loseCheckpoint();
    player.ChooseCard("tutorial-choose-ru");
    player.Restart();
    player.Hear("ID_FTE_HUB_04_1");
    player.GiveName();
    player.Hear("ID_FTE_HUB_04_2", "tutorial-open-glade-ru");
    player.WaitFor("ID_STORY_OPENING_1");
    player.Restart();

    player.Hear("ID_FTE_HUB_04_2");
    player.WaitFor("ID_STORY_OPENING_1");
    for (int taps = 0; taps < 7; ++taps) // it takes two taps for each line: the first finishes it
        player.Tap("Ground");
    EXPECT_TRUE(player.Sees("ID_STORY_OPENING_4"));
    player.Picture("tutorial-story-ru");
    player.Tap("Skip");
    player.ExpectGraduated();
}

// The result is sent a few seconds after the end of the battle.
TEST(Tutorial, AVictoryCountsAlsoIfTheProgramIsEndedRightAfterIt)
{
    Pupil player;
    player.Install();
    player.Hear("ID_FTE_BATTLE_01_1");
    player.WaitForCards();
    while (!player.Game().MatchEnded())
        player.Attack(LEFT_LANE);
    player.Restart();
    player.Tap("ContinueButton");
    player.Hear("ID_FTE_HUB_01_1");
    EXPECT_GT(Krel::LocalPlayer::Stat().trophies, 0);
}

TEST(Tutorial, ArrivesAlsoIfTheProgramIsEndedAfterEveryStep)
{
    Pupil player;
    player.Install();
    std::set<std::string> seen;
    for (std::string step = player.DoNextStep(); !step.empty(); step = player.DoNextStep())
        if (seen.insert(step).second)
            player.Restart();
    EXPECT_GT(seen.size(), 20u) << testing::PrintToString(seen);
    player.ExpectGraduated();
}

// Between two lessons players are free, and may leave the hub in another state than the next lesson expects.
TEST(Tutorial, BlocksNobodyWhoHasLeftItsWay)
{
    Fighter player({.seconds = 10, .overtime = 2});
    AwaitUpgradeLesson(player);
    player.Start();
    player.WaitFor("ID_FTE_HUB_02_1");
    FtueManager::ForceCleanUp();

    // Puts another card into the deck in place of the one that the next lesson upgrades. Then starts a battle on the
    // cards page, so that the hub opens on that page afterwards.
    auto& cards = Krel::CardManager::Instance();
    const auto deck = cards.SelectedDeck();
    const auto place = std::ranges::find(deck->cards, "card_thornguard");
    ASSERT_NE(place, deck->cards.end());
    cards.EquipCardInDeck(deck->id, static_cast<int>(place - deck->cards.begin()), "card_broodtoad");
    player.Tap("Tab_loadout");
    player.Wait(1);
    player.Tap("Deck/Training");
    player.Tap("OK");
    player.WaitFor("ContinueButton", 60);
    player.Tap("ContinueButton");

    player.WaitFor("ID_FTE_HUB_02_1");
    player.Tap("ButtonHitBox");
    player.WaitFor("Tab_loadout/*ArrowDown");
    player.Tap("Tab_loadout");
    player.Wait(2);
    EXPECT_FALSE(player.Sees("*FteBlocker"));
    EXPECT_TRUE(player.CanTap("Tab_battle"));

    // In a window of another shape the list is made anew, which closes the card's menu.
    player.Tap(*player.WaitFor("*ArrowUp").Parent());
    player.Wait(1);
    EXPECT_FALSE(player.CanTap("Tab_battle"));
    Engine::Screen::SetNativeSize({600, 800});
    player.Wait(1);
    EXPECT_TRUE(player.CanTap("Tab_battle"));
    player.Tap("WideCardRow/Place1/*CardSlot");
    player.Wait(1);
    for (int taps = 0; taps < 2; ++taps, player.Wait(1)) // taps the menu and its popup
        player.Tap(*player.WaitFor("*ArrowUp").Parent());
    player.WaitUntil([&] { return cards.GetUserCardById("card_thornguard")->level == 2; }, "the upgrade");
}

// The list of cards has other slots in a wide window, with the same ids for the tutorial.
TEST(Tutorial, PointsAtTheCardThatIsShownInAWindowThatHadAnotherShape)
{
    TestPlayer player;
    AwaitUpgradeLesson(player);
    player.Start();
    player.WaitFor("ID_FTE_HUB_02_1");
    for (const glm::ivec2 screen : {glm::ivec2(600, 800), glm::ivec2(450, 975)}) {
        Engine::Screen::SetNativeSize(screen);
        player.Wait(1);
    }
    player.Tap("ButtonHitBox");
    player.Tap("Tab_loadout");
    for (int taps = 0; taps < 3; ++taps, player.Wait(1)) // the card, its menu and its popup
        player.Tap(*player.WaitFor("*ArrowUp").Parent());
    player.WaitUntil([] { return Krel::CardManager::Instance().GetUserCardById("card_thornguard")->level == 2; },
                     "the upgrade");
}

// The tutorial lifts the chest above the hub's pages, but not while a popup is open. A swipe while the popup opens or
// closes mustn't move the chest's page away.
TEST(Tutorial, KeepsTheChestInReachOfSwipesAroundAnErrorPopup)
{
    Pupil player;
    player.Install();
    player.FirstLesson();
    player.Tap("ContinueButton");
    player.Hear("ID_FTE_HUB_01_1");
    player.UnlockChest();
    player.Wait(6);
    const glm::vec2 slot = player.PlaceOf("ChestSlot0");
    const auto swipeAfter = [&](double seconds) {
        player.Wait(seconds);
        player.DragBetween(slot, slot + glm::vec2(330, 0));
        player.Wait(1);
    };
    for (double delay = 0; delay < 0.17; delay += 0.03) {
        player.Server().FailNext(Tzor::Client::Endpoints::BUY_PRODUCT.path, {.message = "No", .statusCode = 400});
        player.Follow("ChestSlot0");
        swipeAfter(delay);
        player.Tap("Action1");
        swipeAfter(delay);
        ASSERT_TRUE(player.CanTap("ChestSlot0")) << "swiped after " << delay << " s";
    }

    FtueManager::ForceCleanUp();
    player.WaitUntilGone("*FteBlocker");
    swipeAfter(0);
    EXPECT_FALSE(player.CanTap("ChestSlot0")) << "the pages are free again";
}

// While the tutorial points at the chest, all else is blocked. So nobody may turn to another page before that.
TEST(Tutorial, PointsAtTheChestHoweverHastyThePlayerIs)
{
    TestPlayer player;
    AwaitChestLesson(player);
    player.Start();
    player.WaitUntil(
        [&] {
            if (player.CanTap("League/Scenery"))
                player.DragBetween({400, 500}, {50, 500});
            return player.Sees("ID_FTE_HUB_01_1");
        },
        "the words about the chest");
    player.Tap("ButtonHitBox");
    player.Tap("ChestSlot0");
    player.Tap("ID_2_2_START_UNLOCK");
    player.WaitUntil(
        [&] {
            EXPECT_FALSE(player.CanTap("Tab_rewards")) << "the popup has closed";
            return player.Sees("*FteBlocker");
        },
        "the chest to be pointed at again");
}

// Not every server knows by itself that the chest was opened.
TEST(Tutorial, HoldsNobodyAtASlotWhoseChestIsGone)
{
    Pupil player({.areLessonsJudged = false});
    player.Install();
    player.FirstLesson();
    player.Tap("ContinueButton");
    player.Hear("ID_FTE_HUB_FIRST_WIN");
    player.FollowToBattle();
    player.PlayTroop();
    player.Win();
    player.Tap("ContinueButton");
    player.Hear("ID_FTE_HUB_01_1");
    player.UnlockChest();
    player.OpenChest();
    player.Restart();

    player.Hear("ID_FTE_HUB_01_1");
    player.Tap("ChestSlot1");
    player.Tap("ID_2_2_START_UNLOCK");
    player.WaitUntilGone("ID_2_2_START_UNLOCK");
    player.Clock().Advance(180);
    player.Tap("Bottom/Battle");
    player.WaitForCards();
    player.Win();
    player.Tap("ContinueButton");
    player.Hear("ID_FTE_HUB_01_1");
    player.Picture("tutorial-chest-waits", 2);
    player.Tap("ChestSlot1"); // the new chest in slot 0 can't be opened before this one
    player.SeeReveal();
    player.Hear("ID_FTE_HUB_01_2");
}

TEST(Tutorial, BlocksNobodyForAChestThatIsOutOfViewOrTakesHours)
{
    Fighter player({.areLessonsJudged = false});
    AwaitChestLesson(player, "pvp_chest_bark_2");
    player.EditAccount([](Tzor::Server::Account& account) { account.stat.Change().league = 0; });
    // The login gives up after three attempts. The hub's second one succeeds, after some seconds.
    player.Server().FailNext(Tzor::Client::Endpoints::STORE.path,
                             {.message = "No", .statusCode = 400, .retriable = true}, 4);
    player.Start();
    player.WaitFor("ID_FTE_HUB_01_1");
    player.Tap("ButtonHitBox");
    player.Tap("Tab_loadout");
    player.Wait(10);
    player.Tap("Tab_battle");
    player.WaitFor("ChestSlot0/*ArrowDown");
    player.Wait(1);
    EXPECT_FALSE(player.CanTap("Tab_loadout"));

    player.Tap("ChestSlot0");
    player.Tap("ID_2_2_START_UNLOCK");
    player.WaitUntilGone("ID_2_2_START_UNLOCK");
    player.Wait(1);
    EXPECT_TRUE(player.CanTap("Tab_loadout"));
    player.Clock().Advance(3 * 3600);
    player.WaitFor("ChestSlot0/*ArrowDown");
}

TEST(Tutorial, OffersToWakeAPlayerWhoseSlotsAreFullIfTheDeviceCan)
{
    const auto fillSlots = [](Tzor::Server::Account& account) {
        std::erase(*account.settings.fte, "fte_pushnotifications");
        for (const char* chest : {"pvp_chest_bark_1", "pvp_chest_bark_2", "pvp_chest_amber_2", "pvp_chest_moon_2"})
            account.inventory.Change().recipes.push_back({.id = chest, .quantity = 1});
    };
    {
        TestPlayer unreachable;
        unreachable.EditAccount(fillSlots);
        unreachable.StartInMenu();
        unreachable.Wait(2);
        EXPECT_FALSE(FtueManager::InTutorial());
    }
    const Provided<Engine::Notifications, ReachableDevice> device;
    TestPlayer player;
    player.EditAccount(fillSlots);
    player.Start();
    player.WaitFor("ID_FTE_PUSHNOTIFICATIONS_1");
    player.Picture("tutorial-wake", 2);
    player.Tap("ButtonHitBox");
    player.WaitFor("ID_PUSH_PROMPT_MESSAGE");
    player.Picture("tutorial-wake-prompt");
    player.Tap("Close");
    player.WaitUntil([] { return Krel::SettingsManager::Instance().HasCompletedStep("fte_pushnotifications"); },
                     "the checkpoint");
}

TEST(Tutorial, LeadsWhoeverDoesNotWinBackToTheBattle)
{
    Pupil player({.seconds = 120, .overtime = 5, .abilitySeconds = 60, .botPlays = true}, "de", {450, 800});
    bool& botIsIdle = Tzor::Simulation::SandboxAISystemHelper::BotInactive;
    const auto standIdle = [&] {
        player.WaitFor("ContinueButton", 200);
        EXPECT_NE(player.Game().GameResult(), Krel::KrelGame::GameResults::PLAYER_WIN);
        player.Tap("ContinueButton");
    };
    player.Install();
    player.Hear("ID_FTE_BATTLE_01_1", "tutorial-welcome-de");
    standIdle();
    player.Hear("ID_FTE_HUB_FIRST_WIN", "tutorial-lost-de");
    player.FollowToBattle();
    standIdle();
    player.Hear("ID_FTE_HUB_02_1", "tutorial-lost-twice-de"); // a player who loses needs stronger cards most
    player.Upgrade("tutorial-upgrade-de");
    player.SeeLevelUp();
    player.Hear("ID_FTE_HUB_02_2", "tutorial-upgraded-de");
    player.Follow("Tab_battle");
    player.FollowToBattle();
    standIdle();
    player.Hear("ID_FTE_HUB_AGAIN", "tutorial-lost-thrice-de");
    player.Picture("tutorial-arrow-de", 0.5);
    player.FollowToBattle();
    botIsIdle = true;
    player.WaitFor("*ArrowDrag");
    player.Picture("tutorial-drag-de", 1.6);
    player.PlayTroop();
    player.Picture("tutorial-energy-de");
    player.Win();
    player.Tap("ContinueButton");
    player.Hear("ID_FTE_HUB_01_1");
    player.TakeChestToNextBattle();

    botIsIdle = false;
    player.Hear("ID_FTE_BATTLE_02_1", "tutorial-second-de");
    standIdle();
    player.Hear("ID_FTE_HUB_SECOND_WIN", "tutorial-lost-again-de");
    player.FollowToBattle();
    botIsIdle = true;
    player.SecondLesson();
    player.Tap("ContinueButton");
    player.Hear("ID_FTE_HUB_THIRD_WIN");
}

TEST(Tutorial, AsksNobodyToPlayCardsOnceTheBattleIsOver)
{
    Pupil player({.seconds = 3, .overtime = 1});
    player.Install();
    player.Hear("ID_FTE_BATTLE_01_1");
    player.WaitFor("ID_FTE_DRAG_CARD");
    player.WaitFor("*Time_MatchOver");
    EXPECT_FALSE(player.Sees("ID_FTE_DRAG_CARD"));
    EXPECT_FALSE(player.Sees("*ArrowDrag"));
    EXPECT_FALSE(player.Sees("ID_BATTLE_HUD_SUDDENDEATH")) << "it would lie behind the result";
    player.Picture("tutorial-over", 0.8);
    EXPECT_FALSE(player.Sees("*Time_ExtraTime"));
}

TEST(Tutorial, ALostLineTakesTheArrowsDown)
{
    Pupil player;
    player.Install();
    player.FirstLesson();
    player.Tap("ContinueButton");
    player.Hear("ID_FTE_HUB_01_1");
    player.WaitFor("*ArrowDown");

    FtueManager::ForceCleanUp();
    player.WaitUntilGone("*FteBlocker");
    EXPECT_FALSE(player.Sees("*ArrowDown"));
    EXPECT_TRUE(FtueManager::CheckAndStartSequence("fte_hub", true));
    EXPECT_FALSE(FtueManager::CheckAndStartSequence("fte_battle", true)) << "one at a time";
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage("hub_chest_reveal_complete");
    player.Hear("ID_FTE_HUB_01_1");
    EXPECT_FALSE(Krel::SettingsManager::Instance().HasCompletedStep("fte_hub_01")) << "the old step's event";
}

} // namespace Journeys
