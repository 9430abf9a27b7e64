/*
 * Tests the player's cards and decks against a server whose replies are scripted. Answer sets the
 * reply to a request, Receive brings in data from the server, and Seen and LastRequest show what
 * was sent. Edits to decks show at once and travel in the background, so many tests look at the
 * local state first, then wait, then look at the requests. The selection exists twice:
 * SelectedDeck() is what the player has chosen, while Decks()->selectedDeckId changes when the
 * server's data does.
 */
#include "PlayerTest.h"

using namespace Tzor::Client;
using Krel::UserCards;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;
using Tzor::Events::NotificationType;

namespace {

using CardManagerTest = PlayerTest;

// The outer braces are missing, so that a test can join this text to CARDS with a comma or wrap it
// as a reply. The two decks hold the same cards in reverse order, so the first card tells which
// deck is in use.
constexpr char DECKS[] = R"("deck":{"selected_deck":1,"decks":[
    {"id":0,"name":"A","cards":["card1","card2"],"specials":["heal"],"towers":["card_tower_king","tower","tower"]},
    {"id":1,"name":"B","cards":["card2","card1"],"specials":["heal"],"towers":["card_tower_king","tower","tower"]}]})";

constexpr char CARDS[] = R"("cards":{"cards":[
    {"id":"card1","level":1},{"id":"card2","level":2,"acc":3},
    {"id":"card_tower_king"},{"id":"tower"},{"id":"heal"}]})";

std::vector<std::string> Ids(const UserCards& cards)
{
    std::vector<std::string> ids;
    // An empty slot becomes an empty text, so a test can compare it instead of crashing on it.
    for (const auto& card : cards)
        ids.push_back(card ? card->id : "");
    return ids;
}

std::vector<std::string> Ids(const Tzor::Events::Notifications& badges)
{
    std::vector<std::string> ids;
    for (const auto& [id, data] : badges)
        ids.push_back(id);
    return ids;
}

} // namespace

TEST_F(CardManagerTest, RepliesUpdateTheCardsThatScreensHold)
{
    // Amounts that arrive before the first collection are dropped, as there is nothing to add them
    // to.
    cards.UpdateCardAmounts({{"card1", 5}});
    EXPECT_FALSE(cards.Cards()) << "there is no collection yet";

    LogInWith(CARDS);
    const auto badgesOf = [&](NotificationType type) { return Ids(badges.GetNotifications(type)); };
    EXPECT_THAT(badgesOf(NotificationType::NEW_CARDS), IsEmpty());
    const auto held = cards.GetUserCardById("card1");
    cards.StorePreviousCardIds();
    Announcements updates("ON_CARD_COLLECTION_UPDATED");

    // This reply replaces the collection, so the towers and the ability that it doesn't mention
    // are gone. Cards that stay are updated in place, which is why the pointer in held sees the 2
    // copies. card2 is listed before the new card3, although the reply has it last.
    Receive(
        R"("cards":{"cards":[{"id":"card1","level":1,"acc":2},{"id":"card3","level":3,"acc":99},{"id":"card2","level":2}]})");
    EXPECT_EQ(held->accumulated, 2);
    EXPECT_THAT(Ids(cards.Cards()->userCards), ElementsAre("card1", "card2", "card3"));
    EXPECT_THAT(badgesOf(NotificationType::NEW_CARDS), ElementsAre("card3"));
    EXPECT_THAT(badgesOf(NotificationType::UPGRADABLE_CARDS), ElementsAre("card1")) << "card3 has the highest level";

    // Amounts are added to what is there: 2 and 1 make 3. A card that the player didn't have is
    // created at level 1.
    cards.UpdateCardAmounts({{"card1", 1}, {"card4", 2}});
    EXPECT_EQ(held->accumulated, 3);
    EXPECT_EQ(cards.GetUserCardById("card4")->level, 1);
    EXPECT_EQ(updates.count, 2);
    EXPECT_TRUE(cards.IsNewCard("card4"));
    EXPECT_FALSE(cards.IsNewCard("card1"));

    cards.RemoveNewCardNotificationForId("card3");
    EXPECT_FALSE(cards.IsCardNew("card3"));
    // From 3 copies the count goes down to 0 and stays there, where one more step would make it
    // negative.
    for (const int left : {2, 1, 0, 0}) {
        cards.DecrementAccumulated("card1");
        EXPECT_EQ(held->accumulated, left);
    }
}

TEST_F(CardManagerTest, LevelsUpWhatTheServerAgreesTo)
{
    LogInWith(CARDS);
    const auto card = cards.GetUserCardById("card2");
    std::string order;
    Announcements upgrades("ON_CARD_UPGRADED");
    const auto levelUp = [&] {
        return Finish([&](const Done& done) {
            cards.LevelUpCard(*card, [&, done](const Error& error) {
                // Notes how many upgrades had been announced when the caller was told. The refused
                // try adds a 0, and the successful one adds a 0 too, because its announcement
                // comes after the callback.
                order += std::to_string(upgrades.count);
                done(error);
            });
        });
    };

    Answer("/user/cards/level-up", ErrorReply(400));
    EXPECT_TRUE(levelUp());
    // The level isn't raised ahead of the answer, so a refusal leaves nothing to undo.
    EXPECT_EQ(card->level, 2);
    EXPECT_EQ(upgrades.count, 0);

    Answer("/user/cards/level-up", R"({"result":{"id":"card2","level":3,"acc":1}})");
    EXPECT_FALSE(levelUp());
    EXPECT_EQ(card->level, 3);
    EXPECT_EQ(card->accumulated, 1);
    EXPECT_EQ(upgrades.count, 1);
    EXPECT_EQ(order, "00") << "the caller hears of it first";
    EXPECT_EQ(LastRequest("/user/cards/level-up").body(), R"({"id":"card2"})");
}

TEST_F(CardManagerTest, TowersAndAbilitiesShowTheLevelAtWhichTheyPlay)
{
    LogInWith(std::string(CARDS) + "," + DECKS);
    // The cards are stored with level 0, and the level shown here is worked out for display. The
    // same ability shows 4 in the collection and 1 when equipped, so the two views can't stand in
    // for each other.
    EXPECT_EQ(cards.GetTowerCollection().at(0)->level, 4);
    EXPECT_EQ(cards.GetAbilityCollection().at(0)->level, 4);
    EXPECT_EQ(cards.GetEquippedTowers().at(1)->level, 4);
    EXPECT_EQ(cards.GetEquippedArenaTower()->id, "tower");
    EXPECT_EQ(cards.GetEquippedArenaTower()->level, 4);
    EXPECT_EQ(cards.GetEquippedAbilities().at(0)->level, 1);
    EXPECT_EQ(cards.GetEquippedAbilityCard()->level, 1);
    // Writing the shown level into the collection's own objects would overwrite what the server
    // sent, hence the copies. Ordinary cards need no such change and are the same objects as in
    // the collection.
    EXPECT_EQ(cards.GetUserCardById("tower")->level, 0) << "they are copies";
    EXPECT_EQ(cards.GetUserCardById("heal")->level, 0);
    EXPECT_EQ(cards.GetEquippedCards().at(0), cards.GetUserCardById("card2")) << "others aren't";
}

TEST_F(CardManagerTest, KnowsWhichCardsAreOut)
{
    LogInWith(R"("cards":{"cards":[{"id":"hidden"},{"id":"out"},{"id":"soon"},{"id":"unheard of"}]})");
    EXPECT_THAT(Ids(cards.GetCardCollection()), ElementsAre("out")) << "it is 02:40";
    EXPECT_EQ(cards.GetCollectedCountForCollection(cards.Cards()->userCards), 1);
    // The list isn't limited to the player's cards, since "unreleased" isn't among them. "hidden"
    // appears neither here nor in the collection.
    EXPECT_THAT(Ids(cards.GetUnreleasedCards()), ElementsAre("unreleased", "soon"));
    EXPECT_EQ(cards.GetTotalCardCollectionCount(), 10) << "cards 1 to 9, and the one that is out";
    // The number is read as year, month, day and hour, here 03:00 on 14 July 2017. From 02:40 that
    // is 20 minutes, or 1200 seconds, with a minute's tolerance.
    EXPECT_NEAR(Krel::GetTimeSpanToRelease(2017071403), 20 * 60, 60);
    // A number that is too short, 30 February, month 13 and hour 24 all give 0 instead of rolling
    // over to a later date.
    for (const int noHour : {1, 2017023001, 2017130101, 2017010124})
        EXPECT_EQ(Krel::GetReleaseDateTime(noHour), 0) << noHour;
}

TEST_F(CardManagerTest, GivesTheTowersAndAbilitiesOfANewLeague)
{
    LogInWith(CARDS);
    Receive(R"("stat":{"level":4,"league":2})");
    // The tower is already owned and gains a copy, freeze is new and starts at level 1, and heal
    // gets nothing.
    EXPECT_EQ(cards.GetUserCardById("tower")->accumulated, 1);
    EXPECT_EQ(cards.GetUserCardById("freeze")->level, 1);
    EXPECT_EQ(cards.GetUserCardById("heal")->accumulated, 0);
}

// At the first login of an installation, cards and decks arrive before the game data.
TEST_F(CardManagerTest, JudgesCardsAndDecksOnceTheGameDataIsThere)
{
    std::vector<std::string> upgradable;
    std::optional<size_t> deckSize;
    // Takes a snapshot of the state, so it must be called again after each change. It needs deck 0
    // to exist.
    const auto note = [&] {
        upgradable = Ids(badges.GetNotifications(NotificationType::UPGRADABLE_CARDS));
        deckSize = cards.GetDeckById(0)->cards.size();
    };
    cards.UpdateCard(
        Json::Parse<Model::Card>(R"({"cards":[{"id":"card1","level":1,"acc":2},{"id":"card2","level":1}]})"));
    cards.UpdateDeck(Json::Parse<Model::Deck>(R"({"decks":[{"id":0,"cards":["card1"]}]})"));
    ASSERT_FALSE(gamedata.Gamedata());
    note();
    // card1 already has 2 copies, but without the tables nothing says how many it needs.
    EXPECT_THAT(upgradable, IsEmpty());

    gamedata.DownloadAndParse({.version = "1", .hash = Tzor::Trevane::Md5(GAMEDATA), .url = "https://x/gd/data.json"},
                              [&](const Error& error) { EXPECT_FALSE(error); });
    ASSERT_TRUE(Await([&] { return gamedata.Initialized(); }));
    note();
    EXPECT_THAT(upgradable, ElementsAre("card1"));
    // The deck came with card1 alone. It is filled up with card2 now that the game data is there,
    // without another reply.
    EXPECT_EQ(deckSize, 2u);
}

TEST_F(CardManagerTest, RepairsDecksOnceAndKeepsTheSelection)
{
    constexpr char INCOMPLETE[] = R"("cards":{"cards":[{"id":"card1"},{"id":"card2"},{"id":"card3"},{"id":"heal"}]},
        "deck":{"selected_deck":1,"decks":[{"id":0,"cards":["card3"]},{"id":1,"cards":["card1"],"specials":["x"]}]})";
    LogInWith(INCOMPLETE);
    // The reply repeats the incomplete decks. If each such reply caused a new repair, client and
    // server would go round in circles, so a single request is expected after all of them.
    Answer("/user/update-decks", fmt::format("{{{}}}", INCOMPLETE)); // the server refuses the repair
    Receive(INCOMPLETE);
    Receive(INCOMPLETE);
    Pass(1);

    EXPECT_EQ(Seen("/user/update-decks").size(), 1u);
    const auto sent = Json::Read<Model::Deck>(LastBody("/user/update-decks"));
    EXPECT_EQ(sent.selectedDeckId, 1);
    // What a deck already has keeps its place and the missing cards follow. An ability is added
    // where there is none, but "x" stays, although the player doesn't own it.
    EXPECT_THAT(sent.userDecks.at(0)->cards, ElementsAre("card3", "card1", "card2"));
    EXPECT_THAT(sent.userDecks.at(0)->abilities, ElementsAre("heal"));
    EXPECT_THAT(sent.userDecks.at(1)->abilities, ElementsAre("x"));
    EXPECT_EQ(cards.SelectedDeck(), cards.GetDeckById(1));
    EXPECT_EQ(cards.SelectedDeck()->cards.size(), 3u);
}

TEST_F(CardManagerTest, SendsTheLatestDecksAfterTheOnesUnderWay)
{
    LogInWith(std::string(CARDS) + "," + DECKS);
    const auto echo = [](const char* first, const char* second) {
        return fmt::format(R"({{"deck":{{"decks":[{{"id":0,"name":"A","cards":["{}","{}"],"specials":["heal"]}}]}}}})",
                           first, second);
    };
    // The first answer still has card2 in the second slot, as the server knew it before the later
    // edits. The second answer agrees with the final deck.
    Answer("/user/update-decks", echo("card3", "card2"), {echo("card3", "card4")});
    Announcements answers("ON_DECKS_UPDATED");
    // The first edit starts a request. Those made while it is under way are gathered into one
    // more, so three valid edits cost two requests and the short-lived card9 isn't in the last
    // one.
    cards.EquipCardInDeck(0, 0, "card3");
    cards.EquipCardInDeck(0, 1, "card9");
    cards.EquipCardInDeck(0, 7, "card9"); // a deck has no such slot
    cards.EquipCardInDeck(0, 1, "card4");
    EXPECT_EQ(cards.Decks()->selectedDeckId, 1);
    // This update carries a selection but no decks, so it must leave the edited decks alone.
    cards.UpdateDeck({.selectedDeckId = 0});
    EXPECT_EQ(cards.Decks()->selectedDeckId, 0) << "another request has changed the selection";
    EXPECT_THAT(cards.GetDeckById(0)->cards, ElementsAre("card3", "card4"));

    ASSERT_TRUE(Await([&] { return Seen("/user/update-decks").size() == 2; }));
    EXPECT_THAT(cards.GetDeckById(0)->cards, ElementsAre("card3", "card4")) << "the first answer is out of date";
    EXPECT_THAT(Json::Read<Model::Deck>(LastBody("/user/update-decks")).userDecks.at(0)->cards,
                ElementsAre("card3", "card4"));
    ASSERT_TRUE(Await([&] { return answers.count == 2; }));
    Pass(1);
    EXPECT_EQ(Seen("/user/update-decks").size(), 2u);

    // The king in the first slot stays, and the other two slots take the new tower.
    cards.EquipArenaTowerInBothSlots(1, "new tower");
    EXPECT_THAT(cards.GetDeckById(1)->towers, ElementsAre("card_tower_king", "new tower", "new tower"));
    cards.EquipCardInDeck(0, 0, "card1");
    // The tower's request is under way and the edit of card1 waits behind it. Clearing drops the
    // waiting edit, so the count ends at 3 and not at 4.
    cards.ClearCardsAndDecks();
    EXPECT_FALSE(cards.GetDeckById(0));
    EXPECT_TRUE(Await([&] { return Seen("/user/update-decks").size() == 3; }));
    Pass(1);
    EXPECT_EQ(Seen("/user/update-decks").size(), 3u) << "nothing is left to send";
}

TEST_F(CardManagerTest, DecksOfAnEarlierReplyDontUndoEdits)
{
    LogInWith(std::string(CARDS) + "," + DECKS);
    // Writing and reading again makes a deep copy. The decks are held by pointer, so a plain copy
    // would share them and change along with the edit below.
    const Model::Deck before = Json::Read<Model::Deck>(Json::Write(*cards.Decks()));
    cards.EquipCardInDeck(0, 0, "card3");
    cards.UpdateDeck(before); // an answer that was already under way
    cards.EquipCardInDeck(0, 1, "card4");
    ASSERT_TRUE(Await([&] { return Seen("/user/update-decks").size() == 2; }));
    // If the old reply had replaced the deck, the second edit would have been built on it and sent
    // card1 and card4.
    EXPECT_THAT(Json::Read<Model::Deck>(LastBody("/user/update-decks")).userDecks.at(0)->cards,
                ElementsAre("card3", "card4"));
}

TEST_F(CardManagerTest, ASelectionOutlivesRepliesThatDontKnowItYet)
{
    LogInWith(std::string(CARDS) + "," + DECKS);
    // This answer still names deck 1 as selected, because the player chooses deck 0 after the
    // edit. It must not take that choice back.
    Answer("/user/update-decks", fmt::format("{{{}}}", DECKS));
    Answer("/user/update-selected-deck", R"({"deck":{"selected_deck":0}})", {ErrorReply(400)});
    Announcements updates("ON_DECKS_UPDATED");
    cards.EquipCardInDeck(1, 0, "card3");
    cards.ChangeSelectedDeck(0);
    ASSERT_TRUE(Await([&] { return updates.count == 1; }));
    EXPECT_EQ(cards.SelectedDeck()->id, 0);
    // Nobody calls CallUpdateSelectedDeck here, so the selection has to be sent on its own once
    // the decks are answered.
    ASSERT_TRUE(Await([&] { return cards.Decks()->selectedDeckId == 0; })) << "the server must hear of it too";

    cards.ChangeSelectedDeck(1);
    cards.CallUpdateSelectedDeck(false);
    // A refusal is announced as well, because the shown deck jumps back to the one that the server
    // has.
    EXPECT_TRUE(Await([&] { return updates.count == 2; })) << "the page of cards must follow";
    EXPECT_EQ(cards.SelectedDeck()->id, 0) << "the server refuses it";
}

// The selected deck is sent with the decks, so their answer needn't bring it back.
TEST_F(CardManagerTest, ASelectionIsSavedWithTheDecks)
{
    LogInWith(std::string(CARDS) + "," + DECKS);
    const auto editAndLeave = [&](int deck) {
        // The order matters: the choice is made before the edit, so the request with the decks
        // already carries it and the last call has nothing to add.
        cards.ChangeSelectedDeck(deck);
        cards.EquipCardInDeck(deck, 0, "card3");
        cards.CallUpdateSelectedDeck(false);
        ASSERT_TRUE(Await([&] { return !client.CurrentClient()->HasRequests(); }));
    };
    Answer("/user/update-decks", "{}");
    editAndLeave(0);
    EXPECT_EQ(cards.SelectedDeck()->id, 0);
    EXPECT_THAT(Seen("/user/update-selected-deck"), IsEmpty());

    // When the decks are refused, the selection that travelled with them is lost too.
    Answer("/user/update-decks", ErrorReply(400));
    Answer("/user/update-selected-deck", R"({"deck":{"selected_deck":1}})");
    editAndLeave(1);
    EXPECT_EQ(cards.SelectedDeck()->id, 1);
    EXPECT_EQ(Seen("/user/update-selected-deck").size(), 1u) << "without the decks, it must be sent by itself";
}

// Server and player end up with the same selected deck, even if earlier requests fail.
TEST_F(CardManagerTest, TheLastSelectionReachesTheServer)
{
    const std::string refused = ErrorReply(400), first = R"({"deck":{"selected_deck":0}})",
                      second = R"({"deck":{"selected_deck":1}})";
    const auto leaveWith = [&](int deck) {
        cards.ChangeSelectedDeck(deck);
        cards.CallUpdateSelectedDeck(false);
    };
    // ASSERT_TRUE returns from this lambda, not from the test, so after a timeout the checks that
    // follow still run and report.
    const auto settle = [&] { ASSERT_TRUE(Await([&] { return !client.CurrentClient()->HasRequests(); })); };
    struct Case
    {
        const char* name;
        std::vector<int> chosen;
        std::vector<std::string> replies;
        size_t requests;
    };
    LogInWith(std::string(CARDS) + "," + DECKS);
    for (const Case& each : {
             // The test starts with deck 1, and every case ends there. While a request is open,
             // later choices only replace what is wanted next, so "to and fro" needs two requests
             // and not four. In the refused case the server never left deck 1, and the second
             // request is saved.
             Case{"there and back before the answer", {0, 1}, {first, second}, 2},
             Case{"there and back, and refused", {0, 1}, {refused}, 1},
             Case{"to and fro", {0, 1, 0, 1}, {first, second}, 2},
         }) {
        // Requests add up over the cases, so each case counts from where it began.
        const size_t before = Seen("/user/update-selected-deck").size();
        Answer("/user/update-selected-deck", each.replies.front(), {each.replies.begin() + 1, each.replies.end()});
        for (const int deck : each.chosen)
            leaveWith(deck);
        settle();
        EXPECT_EQ(Seen("/user/update-selected-deck").size() - before, each.requests) << each.name;
        EXPECT_EQ(cards.SelectedDeck()->id, 1) << each.name;
        EXPECT_EQ(cards.Decks()->selectedDeckId, 1) << each.name;
    }

    Answer("/user/update-selected-deck", refused, {first});
    leaveWith(0);
    // The player goes back to deck 1 without asking for it to be sent. The refusal of deck 0 then
    // leaves both sides agreeing.
    cards.ChangeSelectedDeck(1);
    settle();
    leaveWith(0);
    settle();
    EXPECT_EQ(cards.Decks()->selectedDeckId, 0) << "what was refused once is sent when it is chosen again";
}

TEST_F(CardManagerTest, SelectsAndNamesDecks)
{
    LogInWith(std::string(CARDS) + "," + DECKS);
    // The decks have ids 0 and 1, so both numbers lie just outside and the selection stays as it
    // is.
    EXPECT_FALSE(cards.ChangeSelectedDeck(-1));
    EXPECT_FALSE(cards.ChangeSelectedDeck(2));
    cards.CallUpdateSelectedDeck(false); // sends nothing: the selection hasn't changed
    EXPECT_TRUE(cards.ChangeSelectedDeck(0));
    Answer("/user/update-selected-deck", R"({"deck":{"selected_deck":0}})");
    cards.CallUpdateSelectedDeck(false);
    ASSERT_TRUE(Await([&] { return cards.Decks()->selectedDeckId == 0; }));
    EXPECT_EQ(Seen("/user/update-selected-deck").size(), 1u);
    EXPECT_EQ(LastRequest("/user/update-selected-deck").body(), R"({"selected_deck":0})");

    const auto rename = [&](int deck, const char* name) {
        return Finish([&](const Done& done) { cards.ChangeNameForDeck(deck, name, done); });
    };
    // An empty name and an unknown deck fail on the spot, before anything is sent.
    EXPECT_EQ(rename(0, "")->message, "ID_17_NAME_WARNING_EMPTY_MESSAGE");
    EXPECT_TRUE(rename(7, "X"));
    EXPECT_THAT(Seen("/user/update-decks"), IsEmpty());
    EXPECT_FALSE(rename(0, "Fire"));
    Answer("/user/update-decks", ErrorReply(400));
    EXPECT_TRUE(rename(0, "Water"));
    // The new name is taken back when the server refuses it.
    EXPECT_EQ(cards.GetDeckById(0)->name, "Fire");

    // The second renaming begins before the first is answered.
    const auto renameTwice = [&] {
        cards.ChangeNameForDeck(0, "Ice", [](const Error&) {});
        return rename(0, "Sand");
    };
    // The refusal set above still holds for both names. The deck must return to Fire, the last
    // name that the server accepted, and not to Ice, which was merely the name before Sand.
    EXPECT_TRUE(renameTwice());
    EXPECT_EQ(cards.GetDeckById(0)->name, "Fire");
    // This time Ice is accepted and Sand refused, so Ice is the name to return to.
    Answer("/user/update-decks", R"({"result":null})", {ErrorReply(400)});
    EXPECT_TRUE(renameTwice());
    EXPECT_EQ(cards.GetDeckById(0)->name, "Ice");
}
