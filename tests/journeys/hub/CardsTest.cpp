#include "../player/TestPlayer.h"
#include "battle/game/KrelGame.h"
#include "canvas/controls/Slider.h"
#include "data/gamedata/LoadContent.h"
#include "data/player/CardManager.h"
#include "engine/device/Screen.h"
#include "foundation/events/GameEventsManager.h"
#include "graphics/Graphics.h"
#include "modes/GameModeManager.h"
#include "server/rules/Rewards.h"
#include "support/Folders.h"
#include "ui/cards/collection/LoadoutTabController.h"
#include "ui/cards/popups/CardPopups.h"
#include "ui/cards/stats/StatsTooltipController.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/framework/windows/WindowsManager.h"

#include <gmock/gmock.h>

#include <set>

namespace Journeys {

using Krel::CardManager;
using Krel::UI::CardProgress;
using Krel::UI::LoadoutSlotController;
using testing::HasSubstr;
using Tzor::Server::Account;

namespace {

// A player on the page of cards.
class Collector : public TestPlayer
{
public:
    using TestPlayer::TestPlayer;

    void Arrive()
    {
        StartInMenu();
        Tap("Tab_loadout");
        WaitFor("Deck/Cards");
        Wait(1);
    }

    void Give(const std::string& id, int level, int duplicates)
    {
        EditAccount([&](Account& account) {
            account.cards.Change();
            *FindCard(account, id) = {.id = id, .level = level, .accumulated = duplicates};
        });
    }

    void Take(const std::string& id)
    {
        EditAccount([&](Account& account) {
            std::erase_if(account.cards.Change().userCards, [&](const auto& card) { return card->id == id; });
        });
    }

    // Scrolls down until the card is in view.
    Engine::SceneObject& SlotOf(const std::string& id)
    {
        Wait(0.5); // a window may be on its way in
        for (int drags = 0; drags < 12; drags++) {
            for (Engine::SceneObject* object : FindAll("*CardSlot"))
                if (const auto* slot = object->Get<LoadoutSlotController>();
                    slot && slot->Card()->id == id && IsWellInView(*object))
                    return *object;
            Drag(Sees("*SelectTower") ? "ScrollView" : "CardList", {0, 170});
        }
        throw std::runtime_error("the list doesn't show " + id);
    }

    void Choose(const std::string& id, const std::string& button)
    {
        Tap(SlotOf(id));
        Tap("Sheet/" + button);
    }

    // Scrolls the list down and taps each new card.
    void LookAtNewCards(std::string_view list)
    {
        const auto isNew = [](Engine::SceneObject* object) {
            const auto* slot = object->Get<LoadoutSlotController>();
            return slot && CardManager::Instance().IsCardNew(slot->Card()->id) && IsWellInView(*object);
        };
        Wait(1);
        for (int drags = 0; drags < 14; ++drags, Drag(list, {0, 170}))
            for (auto slots = FindAll("*CardSlot"); std::ranges::any_of(slots, isNew); slots = FindAll("*CardSlot"))
                Tap(**std::ranges::find_if(slots, isNew));
    }

    float Scrolled() { return WaitFor("CardList").Get<Tzor::Trevane::UI::SimpleScrollView>()->GetMinVisibleBound(); }

    static std::vector<std::string> DeckCards() { return CardManager::Instance().SelectedDeck()->cards; }
    static const Krel::UserCard& Owned(const std::string& id) { return *CardManager::Instance().GetUserCardById(id); }

private:
    static bool IsWellInView(const Engine::SceneObject& slot)
    {
        using Windows = Krel::UI::WindowsManager;
        const float y = Windows::ScreenPointToUIRect(Windows::WorldToUIScreen(slot.WorldPosition())).y;
        return std::abs(y) < Windows::ViewSize().y / 2 - 110;
    }
};

// The game's content with other release dates for these cards.
PlayerOptions WithReleaseDates(const std::map<std::string, int>& dates)
{
    PlayerOptions options;
    auto& content = options.server.content.emplace(Tzor::Client::Gamedata::LoadContent(SourcePath("content")));
    auto tables = Json::Parse<Tzor::Client::Gamedata::GamedataWrapper>(content.gamedata);
    for (auto& card : tables.cards.items)
        if (dates.contains(card.id))
            card.availableDate = dates.at(card.id);
    content.gamedata = Json::WriteText(tables);
    return options;
}

} // namespace

TEST(Cards, BuildsADeckAndFindsItAgainAfterANewStart)
{
    Collector player;
    player.Arrive();
    player.Picture("cards-page");
    const auto firstDeck = player.DeckCards();

    player.Tap("Tabs/Tab2");
    player.Tap("Rename");
    player.WaitFor("Name/Field"); // the field has the focus
    for (int letter = 0; letter < 6; letter++)
        player.PressKey(Engine::Key::BACKSPACE);
    player.Type("Bramble Band");
    player.Picture("cards-rename");
    player.PressKey(Engine::Key::ENTER);
    player.WaitUntilGone("*NameDeck");

    player.Tap(player.SlotOf("card_broodtoad"));
    player.Picture("cards-menu");
    player.Tap("Sheet/Use");
    player.Picture("cards-equip");
    player.Tap("Cards/Place6");
    player.WaitUntilGone("CardSwapGroup");
    player.Choose(firstDeck[5], "Use"); // the replaced card, now in the collection
    player.Tap("Cards/Place1");
    player.WaitUntilGone("CardSwapGroup");

    player.Tap("TowerSlot/Change");
    player.Tap(player.SlotOf("card_tower_dew"));
    player.Picture("cards-towers");
    player.Tap("Sheet/Use");
    player.WaitUntilGone("*SelectTower");

    player.Tap("AbilitySlot/Change");
    player.Choose("card_dusk_gate", "Info");
    player.Picture("cards-ability");
    EXPECT_FALSE(player.Sees("TournamentToggle"));
    player.Tap("Buttons/Use");
    player.WaitUntilGone("*SelectTower");
    player.Picture("cards-built");

    player.Tap("Tab_battle");
    player.Wait(1);
    player.Tap("RightButtons/Settings");
    player.Wait(0.5);
    player.Tap("Music/Slider");
    player.PressBack();
    player.Wait(1);

    player.Quit();
    player.Arrive();
    auto expected = firstDeck;
    expected[0] = std::exchange(expected[5], "card_broodtoad");
    const CardManager& cards = CardManager::Instance();
    EXPECT_EQ(player.TextOf("DeckName"), "Bramble Band");
    EXPECT_EQ(player.DeckCards(), expected);
    EXPECT_EQ(cards.GetEquippedArenaTower()->id, "card_tower_dew");
    EXPECT_EQ(cards.GetEquippedAbilityCard()->id, "card_dusk_gate");
    EXPECT_EQ(cards.GetDeckById(0)->cards, firstDeck);

    player.Tap("Tab_battle");
    player.Wait(1);
    player.Tap("Panels/Player");
    player.WaitFor("PlayerName");
    EXPECT_THAT(player.TextOf("Profile/Details"), HasSubstr("Bramble Band"));
    player.PressBack();
    player.WaitUntilGone("*PlayerInfo");
    player.Tap("RightButtons/Settings");
    player.Wait(0.5);
    EXPECT_NEAR(player.WaitFor("Music/Slider").Get<Engine::Slider>()->Value(), 0.5, 0.05);
}

TEST(Cards, EachStatOfACardHasANameOfItsOwnAndAValue)
{
    using Krel::UI::StatInfoUtility::GetStatsForCard;
    Collector player({.language = "ru"});
    player.StartInMenu();
    EXPECT_EQ(Krel::UI::StatInfoUtility::SecondsText(1500), "1,5 с");
    const auto cards = CardManager::Instance().GetAllCardsAvailable();
    ASSERT_THAT(cards, testing::Contains("card_broodtoad"));
    for (const std::string& id : cards) {
        std::set<std::string> names;
        for (const auto& line : GetStatsForCard(Krel::UI::CardRules::Find(id), 1, false)) {
            EXPECT_TRUE(names.insert(line.parsedName).second) << id << ": " << line.parsedName;
            EXPECT_FALSE(line.parsedValue == "0" || line.parsedValue.starts_with("-")) << id << ": " << line.parsedName;
        }
        EXPECT_FALSE(names.empty()) << id;
        if (id == "card_broodtoad") {
            EXPECT_THAT(names, testing::IsSupersetOf({"Головастики: Число", "Головастики: Ур."}));
        }
    }
}

TEST(Cards, WhileACardWaitsTheDeckStaysAndAnyOtherTapCancels)
{
    for (const glm::ivec2 screen : {glm::ivec2(450, 975), glm::ivec2(540, 720)}) {
        Collector player({.screen = screen});
        player.Arrive();
        const auto deck = player.DeckCards();

        for (const char* target : {"ID_BUTTON_CANCEL", "CardSwapGroup/Above"}) {
            player.Choose("card_broodtoad", "Use");
            player.Wait(0.5);
            EXPECT_FALSE(player.CanTap("Tabs/Tab2"));
            EXPECT_FALSE(player.CanTap("TowerSlot/Change"));
            player.Drag("Deck/Cards", {0, 120});
            EXPECT_EQ(player.Scrolled(), 0);
            player.Tap(target);
            player.WaitUntilGone("CardSwapGroup");
        }
        EXPECT_EQ(player.DeckCards(), deck);
    }
}

// In a window of another shape, another deck takes the place of the one whose cards are just coming in.
TEST(Cards, TheDeckComesInAlsoIfTheWindowChangesItsShapeMeanwhile)
{
    Collector player;
    player.StartInMenu();
    player.Tap("Tab_loadout");
    player.Wait(0.2);
    for (const glm::ivec2 screen : {glm::ivec2(675, 900), glm::ivec2(450, 975)}) {
        Engine::Screen::SetNativeSize(screen);
        player.Wait(0.5);
        for (int place = 1; place <= 8; ++place)
            EXPECT_TRUE(player.CanTap(fmt::format("Cards/Place{}/*CardSlot", place))) << place << ", " << screen.x;
    }
}

TEST(Cards, UpgradesACardAndThePlayerWithIt)
{
    Collector player;
    player.Give("card_acorn_slingers", 3, 1000);
    player.EditAccount([](Account& account) { account.stat.Change().xp = 999; });
    player.Arrive();
    const CardProgress before = CardProgress::Of(player.Owned("card_acorn_slingers"));
    const auto statBefore = Krel::LocalPlayer::Stat();

    player.Choose("card_acorn_slingers", "Upgrade");
    player.Picture("cards-info");
    EXPECT_THAT(player.TextOf("Stats"), HasSubstr(" + "));
    player.Tap("Buttons/Upgrade");
    player.Wait(0.2);
    player.PressBack(); // too early to close the screen
    player.Picture("cards-level-up-flash", 1.4);
    player.TapAt({200, 150}); // hurries the animation
    player.Wait(0.3);
    EXPECT_EQ(player.WaitFor("*CardLevelUpScreen").Get<Engine::CanvasGroup>()->Alpha(), 1);
    player.WaitFor("Stage/Continue");
    player.Picture("cards-level-up");
    EXPECT_EQ(player.TextOf("CardView/MainText"), "Lv. 4");
    player.Tap("Stage/Continue");
    player.WaitUntilGone("*CardLevelUpScreen");
    EXPECT_EQ(player.TextOf("Place2/*CardSlot/Card/CardContainer"), "3 Lv. 4");
    player.WaitFor("*PlayerLevelUp");

    player.Quit();
    player.StartInMenu();
    EXPECT_EQ(player.Owned("card_acorn_slingers").level, 4);
    EXPECT_EQ(player.Owned("card_acorn_slingers").accumulated, 1000 - before.required);
    EXPECT_EQ(Krel::LocalPlayer::Stat().softCurrency, statBefore.softCurrency - before.cost);
}

TEST(Cards, AnUpgradeThatFailsOrCantBePaidChangesNothing)
{
    Collector player;
    player.Give("card_thornguard", 2, 1000);
    player.Give("card_mossback", 6, 1000);
    player.EditAccount([](Account& account) { account.stat.Change().softCurrency = 100; });
    player.Arrive();

    player.Choose("card_mossback", "Upgrade");
    player.Picture("cards-info-poor");
    player.Tap("Buttons/Upgrade");
    player.WaitFor("*Upsell");
    player.PressBack();
    player.WaitUntilGone("*Upsell");
    EXPECT_EQ(player.Owned("card_mossback").level, 6);
    player.PressBack();

    auto refusal = Tzor::Client::ResponseError::ServerUnavailable(400);
    refusal.silent = true;
    refusal.retriable = false;
    player.Server().FailNext("/user/cards/level-up", refusal);
    player.Choose("card_thornguard", "Upgrade");
    player.Tap("Buttons/Upgrade");
    player.Wait(1);
    EXPECT_FALSE(player.Sees("*CardLevelUpScreen"));
    EXPECT_EQ(player.Owned("card_thornguard").level, 2);
    player.WaitFor("Deck/Cards");

    player.Choose("card_thornguard", "Upgrade");
    player.Tap("Buttons/Upgrade");
    player.WaitFor("*CardLevelUpScreen");
    const double begin = player.Clock().RealTime();
    while (player.Sees("*CardLevelUpScreen") && player.Clock().RealTime() < begin + 3) // each tap hurries a stage
        player.TapAt({200, 150});
    EXPECT_FALSE(player.Sees("*CardLevelUpScreen")) << "it takes more than four seconds for whoever only watches";
    EXPECT_EQ(player.Owned("card_thornguard").level, 3);
    const auto& shown = Krel::UI::GlobalHudController::TopBar()->ShownStats();
    player.WaitUntil([&] { return shown.xp == Krel::LocalPlayer::Stat().xp; }, "the experience to arrive");
    EXPECT_LT(shown.softCurrency, 100);
}

TEST(Cards, InspectsCards)
{
    Collector player;
    player.Give("card_dusk_moths", 11, 40);
    player.Arrive();

    player.Press(player.PlaceOf("Cards/Place5"));
    player.Wait(1.2);
    player.Picture("cards-held");
    EXPECT_THAT(player.TextOf("*CardStatsTooltip"), HasSubstr("Health"));
    player.Release();
    EXPECT_FALSE(Krel::UI::StatsTooltipController::TooltipOpen());
    player.PressBack(); // closes the menu, and doesn't offer to quit
    player.WaitUntilGone("*CharacterCardMenu");
    EXPECT_FALSE(player.Sees("ID_QUITGAME_TITLE"));

    player.Choose("card_dusk_moths", "Info");
    player.Picture("cards-info-max");
    player.Tap("Buttons/Upgrade");
    EXPECT_TRUE(player.Sees("MaxLevelGroup")) << "a disabled button does nothing";
    EXPECT_FALSE(player.Sees("Buttons/Use"));
    const std::string ownStats = player.TextOf("Stats");
    player.Tap("TournamentToggle");
    player.Picture("cards-info-tournament");
    EXPECT_NE(player.TextOf("Stats"), ownStats);
    EXPECT_FALSE(player.Sees("Buttons/Upgrade"));
    player.Tap("TournamentToggle");
    EXPECT_EQ(player.TextOf("Stats"), ownStats);
    player.PressBack();

    player.Tap("TowerSlot/Card");
    player.Picture("cards-tower");
    EXPECT_FALSE(player.Sees("Buttons/Use"));
    player.PressBack();

    player.Choose("card_wasp_nest", "Info");
    player.Tap("InfoButton");
    player.Picture("cards-spawn");
    EXPECT_THAT(player.TextOf("*SpawnUnitInfoTooltip"), HasSubstr("Damage"));
    player.Tap("InfoButton");
    EXPECT_FALSE(player.Sees("*SpawnUnitInfoTooltip"));
    player.Tap("Buttons/Use");
    player.WaitFor("CardSwapGroup");
}

TEST(Cards, SortsInPlaceAndExplainsWhatIsStillToCome)
{
    Collector player(WithReleaseDates({{"card_undertow", -1}, {"card_gulping_bog", 2099010100}}));
    for (const char* id : {"card_mirror_pool", "card_bogleech", "card_tower_dew"})
        player.Take(id);
    player.Arrive();

    player.Drag("CardList", {0, 250});
    player.Wait(2); // until the list has come to rest
    const float position = player.Scrolled();
    std::vector<std::string> orders;
    for (const char* mode : {"ID_SORT_LEAGUE", "ID_SORT_COST", "ID_SORT_RARITY", "ID_SORT_LEAGUE"}) {
        orders.push_back(player.TextOf("CardList/Content"));
        player.Tap(mode);
        EXPECT_NEAR(player.Scrolled(), position, 1);
    }
    EXPECT_NE(orders[0], orders[1]);
    EXPECT_EQ(orders[0], orders[3]);

    player.Tap(player.SlotOf("card_mirror_pool"));
    player.Picture("cards-info-not-found");
    EXPECT_FALSE(player.Sees("Buttons"));
    player.PressBack();
    player.WaitUntilGone("*CardInfo");
    player.Tap(player.SlotOf("card_undertow"));
    player.WaitFor("ID_CARD_SLOT_AVAILABLESOON");
    player.Picture("cards-to-come");
}

TEST(Cards, ANameThatIsInvalidOrRefusedIsntTaken)
{
    Collector player;
    player.Arrive();
    player.Tap("Rename");
    player.Tap("Name/Field");
    player.PressKey(Engine::Key::END);
    player.Type("<");
    player.WaitFor("ID_17_NAME_WARNING_INVALID_CHARACTERS");
    player.Tap("ID_BUTTON_CONFIRM");
    player.Tap("Name/Field");
    player.PressKey(Engine::Key::END);
    player.PressKey(Engine::Key::BACKSPACE);
    player.Type("a");

    auto refusal = Tzor::Client::ResponseError::ServerUnavailable(400);
    refusal.silent = true;
    refusal.retriable = false;
    player.Server().FailNext("/user/update-decks", refusal);
    player.Tap("ID_BUTTON_CONFIRM");
    player.Wait(1);
    EXPECT_TRUE(player.Sees("*NameDeck"));
    EXPECT_EQ(CardManager::Instance().SelectedDeck()->name, "");

    player.Tap("ID_BUTTON_CONFIRM");
    player.WaitUntilGone("*NameDeck");
    EXPECT_EQ(player.TextOf("DeckName"), "Deck 1a");

    // A deck keeps its name if the player clears the field.
    player.Tap("Rename");
    player.Tap("Name/Field");
    player.PressKey(Engine::Key::END);
    for (size_t letter = 0; letter < std::string_view("Deck 1a").size(); ++letter)
        player.PressKey(Engine::Key::BACKSPACE);
    player.PressKey(Engine::Key::ENTER);
    player.Tap("ID_BUTTON_CONTINUE");
    player.WaitUntilGone("*NameDeck");
    EXPECT_EQ(player.TextOf("DeckName"), "Deck 1a");
}

TEST(Cards, TheDeckThatThePageIsLeftWithIsTheOneToFightWith)
{
    Collector player;
    player.EditAccount([](Account& account) { account.deck.Change().userDecks[1]->cards[0] = "card_bogleech"; });
    player.Arrive();
    std::array<std::vector<std::string>, 2> shown;
    for (const int deck : {1, 0, 1}) {
        player.Tap("Tab_loadout");
        player.Tap(fmt::format("Tabs/Tab{}", deck + 1));
        shown[deck] = player.DeckCards();
        player.Tap("Tab_battle");
        player.Wait(1);
        player.EditAccount([deck](Account& account) { EXPECT_EQ(account.deck->selectedDeckId, deck); });
    }
    ASSERT_THAT(shown[0], testing::Not(testing::UnorderedElementsAreArray(shown[1])));

    player.Tap("Bottom/Battle");
    player.Tap("ConfirmButton");
    player.WaitUntil([] { return Krel::KrelGame::Existing() && Krel::KrelGame::Instance().IsRunning(); }, "the battle",
                     90);
    std::vector<std::string> brought;
    for (const auto& card : Krel::KrelGame::Instance().Player().Hand().Cards())
        brought.push_back(card.model->id);
    EXPECT_THAT(brought, testing::IsSupersetOf(shown[1]));
}

TEST(Cards, ThePageFollowsADeckThatWasChosenForABattle)
{
    Collector player;
    player.Arrive();
    player.Tap("Tab_battle");
    player.Wait(1);
    player.Tap("Bottom/Battle");
    player.Tap("Decks/Tab2");
    player.Tap("ConfirmButton");
    player.Tap("ID_BUTTON_CANCEL");
    player.WaitUntilGone("Tip/Next");
    player.Wait(1);
    player.Tap("Tab_loadout");
    player.Wait(1);
    EXPECT_EQ(player.TextOf("DeckName"), "Deck 2");
}

TEST(Cards, SlotsFollowNewCardsAndDonations)
{
    Collector player;
    player.Take("card_bogleech");
    player.Arrive();
    CardManager::Instance().UpdateCardAmounts({{"card_bogleech", 1}});
    player.Tap("Tab_battle");
    player.Wait(1);
    player.Tap("Tab_loadout");
    player.Picture("cards-new");
    EXPECT_TRUE(player.Sees("NewLabel/New"));
    player.Tap(player.SlotOf("card_bogleech"));
    EXPECT_FALSE(player.Sees("NewLabel/New"));
    EXPECT_FALSE(CardManager::Instance().IsCardNew("card_bogleech"));
    player.Drag("CardList", {0, -300});
    EXPECT_FALSE(player.Sees("*CharacterCardMenu"));

    const std::string given = player.DeckCards()[0];
    CardManager::Instance().DecrementAccumulated(given);
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage("ON_CARD_DONATED", given);
    EXPECT_THAT(player.TextOf("Cards/Place1"), HasSubstr(fmt::format(" {}/", player.Owned(given).accumulated)));
}

// Every card that a player can get must be on the page, or its badge would never go away.
TEST(Cards, EveryNewCardLosesItsBadgeOnceItHasBeenLookedAt)
{
    Collector player({.draws = false});
    player.Arrive();
    Krel::UserCards others;
    player.EditAccount([&](Account& account) {
        for (const auto& card : account.cards.Change().userCards)
            if (!CardManager::Instance().IsCardEquipped(card->id))
                others.push_back(card);
        std::erase_if(account.cards.Change().userCards,
                      [&](const auto& card) { return std::ranges::count(others, card) > 0; });
    });
    player.WaitUntil([&] { return !CardManager::Instance().IsCardUnlocked(others.back()->id); }, "the loss", 120);
    player.EditAccount([&](Account& account) {
        account.cards.Change().userCards.insert(account.cards->userCards.end(), others.begin(), others.end());
    });
    player.WaitUntil([&] { return CardManager::Instance().IsCardNew(others.back()->id); }, "the cards", 120);

    player.LookAtNewCards("CardList");
    for (const char* slot : {"TowerSlot/Change", "AbilitySlot/Change"}) {
        player.Drag("CardList", {0, -2000});
        player.Tap(slot);
        player.LookAtNewCards("ScrollView");
        player.Tap("Header/Close");
        player.WaitUntilGone("*SelectTower");
    }
    for (const auto& card : others)
        EXPECT_FALSE(CardManager::Instance().IsCardNew(card->id)) << card->id;
}

TEST(Cards, ScrollsThroughTheCollectionInFewDrawCalls)
{
    Collector player;
    player.Arrive();
    int most = 0;
    for (int stroke = 0; stroke < 3; stroke++) {
        player.Press({225, 200});
        for (float y = 200; y < 800; y += 20) {
            player.MoveTo({225, y});
            most = std::max(most, Engine::Graphics::Counts().drawCalls);
        }
        player.Release();
    }
    EXPECT_GT(player.Scrolled(), 600);
    EXPECT_THAT(most, testing::AllOf(testing::Gt(0), testing::Le(40)));
}

TEST(Cards, TrainingStartsABattle)
{
    Collector player;
    player.Arrive();
    player.Tap("Deck/Training");
    player.Picture("cards-training");
    player.Tap("OK");
    using Tzor::Trevane::GameModeManager;
    player.WaitUntil(
        [] { return GameModeManager::Existing()->CurrentModeType == Tzor::Trevane::GameModeType::KrelMode; },
        "the battle");
}

// A TestPlayer fails on any text that is missing or doesn't fit.
TEST(Cards, EveryCardFitsItsPopupInEveryLanguage)
{
    for (const PlayerOptions& device : AndOtherLanguages({{.language = "en", .screen = {420, 980}},
                                                          {.language = "de", .screen = {600, 800}},
                                                          {.language = "ru", .screen = {450, 975}}})) {
        Collector player(device);
        player.Give("card_thornguard", 10, 5000);
        player.Arrive();
        player.Picture("cards-page-" + device.language);
        player.Tap(player.SlotOf("card_thornguard"));
        player.Picture("cards-menu-" + device.language);
        for (const auto& card : CardManager::Instance().Cards()->userCards) {
            Krel::UI::CardPopups::ShowInfo(
                card, [](const auto&) {}, [](const auto&) {});
            if (card->id == "card_broodtoad")
                player.Picture("cards-info-" + device.language);
            player.Tap("Header/Close");
            player.WaitUntilGone("Header/Close");
        }
        player.Choose("card_broodtoad", "Use");
        player.Picture("cards-equip-" + device.language);
    }
}

} // namespace Journeys
