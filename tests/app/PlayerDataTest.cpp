// A player's data from the first sign-in to the next start of the program. Every change goes through its own manager or
// service to the local server.

#include "app/Core.h"
#include "foundation/IClientDisplay.h"
#include "foundation/ServiceLocator.h"
#include "foundation/text/Text.h"
#include "net/services/GiftService.h"
#include "net/services/GuildService.h"
#include "peers/PlainClient.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <set>
#include <thread>

using namespace Tzor;
using namespace Tzor::Client;
using Krel::CardManager;
using Krel::TournamentManager;

namespace {

// Stands in for the screen: it gives consent at once, so that the sign-in goes on without a
// player, and records alerts, login steps and whether a loading view is shown.
struct TestDisplay : IClientDisplay
{
    void AskForConsent(std::function<void()> accepted) override { accepted(); }
    void ShowAlert(const ClientAlert& alert) override { alerts += alert.message + " "; }
    void AppendLoginLog(const std::string& text) override { steps.insert(text); }
    void ShowLoading(LoadingView, bool) override { isLoading = true; }
    void HideLoading(LoadingView) override { isLoading = false; }
    std::string alerts;
    std::set<std::string> steps;
    bool isLoading = false;
};

class PlayerDataTest : public testing::Test
{
protected:
    PlayerDataTest()
    {
        // The display has to be registered before the Core starts to sign in, and the server has
        // to run before Start asks for its address.
        Trevane::Services::ServiceLocator::Register<IClientDisplay>(display);
        EXPECT_EQ(server.Start(), "");
        Start();
    }

    ~PlayerDataTest() override { Trevane::Services::ServiceLocator::Unregister<IClientDisplay>(display); }

    void Start()
    {
        // Destroys the old Core before the new one is made with the same folder and server. Called
        // again within a test, this is a restart of the program by the same player.
        core.reset();
        core.emplace(Trevane::Core::Settings{
            .dataFolder = folder.path,
            .offlineTexts = SourcePath("content/offline"),
            .addresses = {.contentNetwork = server.Address() + "/", .defaultServer = server.Address()}});
        ClientManager::Instance().Connect();
        ASSERT_TRUE(Await([] { return ClientManager::Instance().IsClientReady(); })) << display.alerts;
    }

    template <class Condition> bool Await(const Condition& condition)
    {
        // Uses real time, since the server answers in its own time. The world has to be stepped
        // meanwhile, as the client makes progress in its frames; the short sleep leaves the
        // processor to others.
        const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!condition()) {
            if (std::chrono::steady_clock::now() > deadline)
                return false;
            core->world.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return true;
    }

    // Makes a request and waits for the answer. Returns the error's message, or an empty text on success.
    std::string Finish(const std::function<void(Done)>& request)
    {
        // Tells three states apart: no answer yet, an answer without an error, and an answer with
        // one. The outer optional is empty only in the first.
        std::optional<Error> answer;
        request([&](const Error& error) { answer = error; });
        if (!Await([&] { return answer.has_value(); }))
            return "no answer";
        return *answer ? (*answer)->message : "";
    }

    template <class T> T& Get() { return ClientManager::Instance().Get<T>(); }

    Trevane::TemporaryFolder folder;
    Server::GameServer server{{.contentFolder = SourcePath("content")}};
    TestDisplay display;
    std::optional<Trevane::Core> core;
};

} // namespace

TEST_F(PlayerDataTest, ALanguageIsFetchedWhenItIsChosen)
{
    // The sign-in in the constructor has already logged its steps. They are cleared so that the
    // step found below must come from the change of language.
    display.steps.clear();
    EXPECT_EQ(Finish([&](Done done) {
                  Krel::LocalizationManager::Instance().SetLanguage("de", done);
                  // The loading view has to be shown before SetLanguage returns, and hidden again
                  // by the time the request is finished.
                  EXPECT_TRUE(display.isLoading);
              }),
              "");
    EXPECT_FALSE(display.isLoading);
    EXPECT_TRUE(display.steps.contains("ID_SET_1_STEP_7"));
    EXPECT_EQ(Trevane::Localize("ID_BUTTON_CONTINUE"), "Weiter");
}

TEST_F(PlayerDataTest, EveryChangeReachesTheServer)
{
    // A copy with the first and the last of eight cards exchanged. The deck can only be changed
    // one slot at a time, so it passes through a state with a duplicate, which is refused; the
    // second call makes it valid again and has to bring the whole deck to the server.
    auto edited = CardManager::Instance().GetDeckById(1)->cards;
    std::swap(edited[0], edited[7]);
    CardManager::Instance().EquipCardInDeck(1, 0, edited[0]); // refused: the deck now holds this card twice
    CardManager::Instance().EquipCardInDeck(1, 7, edited[7]);
    EXPECT_EQ(Finish([](Done done) { CardManager::Instance().ChangeNameForDeck(1, "Wolves", done); }), "");
    EXPECT_TRUE(CardManager::Instance().ChangeSelectedDeck(1));
    CardManager::Instance().CallUpdateSelectedDeck(false);
    // The update takes no callback, so the test waits for its effect on the decks.
    ASSERT_TRUE(Await([] { return CardManager::Instance().Decks()->selectedDeckId == 1; }));

    const auto card = CardManager::Instance().GetUserCardById(edited[0]);
    EXPECT_EQ(Finish([&](Done done) { CardManager::Instance().LevelUpCard(*card, done); }), "");
    // The same card object that was fetched before the request shows the new level, so it is
    // updated in place.
    EXPECT_EQ(card->level, 2);

    ASSERT_FALSE(Get<GiftService>().Gifts().empty());
    // Kept as a number, because the claim changes the stat that it is read from.
    const int softCurrency = ClientManager::Instance().UserStat()->softCurrency;
    EXPECT_EQ(Finish([&](Done done) {
                  Get<GiftService>().ClaimGift(Get<GiftService>().Gifts().front(),
                                               [done](const Error& error, const auto&) { done(error); });
              }),
              "");
    EXPECT_GT(ClientManager::Instance().UserStat()->softCurrency, softCurrency);

    // A second account founds the guild, so that the player under test has one to join. Its id is
    // taken from the server's answer.
    PlainClient founder(server);
    server.Edit(founder.id, [](Server::Account& account) { account.stat.Change().softCurrency = 500; });
    founder.Post("/user/set-nickname", {{"nickname", "Ada"}});
    const std::string guild = Text(founder.Post("/guild", {{"name", "Moss"}}).result.at("guild").at("_id"));
    EXPECT_EQ(Finish([&](Done done) {
                  Get<GuildService>().JoinGuild(guild, "", [done](const Error& error, const auto&) { done(error); });
              }),
              "");
    EXPECT_EQ(ClientManager::Instance().UserStat()->guildName, "Moss");

    EXPECT_EQ(Finish([](Done done) { TournamentManager::Instance().GetTournament(done); }), "");
    // This object is fetched once and read again after joining and drafting: it has to show the
    // options and the loadout that those requests bring.
    const auto tournament = TournamentManager::Instance().Tournament();
    const std::string id = tournament->availableTournaments->at(0).id;
    EXPECT_EQ(Finish([&](Done done) { TournamentManager::Instance().JoinTournament(id, false, done); }), "");
    // A copy, so that the check below doesn't depend on what drafting does to the list of options.
    const std::string drafted = tournament->draftCardOptions.at(0);
    EXPECT_EQ(Finish([&](Done done) { TournamentManager::Instance().DraftCard(drafted, done); }), "");
    EXPECT_EQ(tournament->loadout->at(0)->id, drafted);

    // What the old Core held in memory is gone now. The deck, its name, the card's level and the
    // guild have to come back through a new sign-in.
    Start();
    EXPECT_EQ(CardManager::Instance().SelectedDeck()->cards, edited);
    EXPECT_EQ(CardManager::Instance().SelectedDeck()->name, "Wolves");
    EXPECT_EQ(CardManager::Instance().GetUserCardById(edited[0])->level, 2);
    EXPECT_EQ(ClientManager::Instance().UserStat()->guildName, "Moss");
}
