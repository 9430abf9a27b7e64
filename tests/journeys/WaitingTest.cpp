// Two tries of every screen that waits for the server. In the first, the server refuses. In the second it is slow, its
// first answer can't be read, and the player taps twice.

#include "player/GuildJourney.h"
#include "ui/framework/windows/LoadingLayerController.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Journeys {

namespace {

// One case: a request, and the way through the screens that ends in sending it.
struct WaitingScreen
{
    const char* name;
    const char* path;              // of the request
    std::vector<const char*> taps; // from the hub; the last one sends the request. "+x" types x.
    // Applied before the game starts. Rows that search for a guild or apply to one use NONE,
    // because the player must be outside of any guild for them.
    GuildPlayer::Rank rank = GuildPlayer::Rank::CO_LEADER;
};

void PrintTo(const WaitingScreen& screen, std::ostream* out)
{
    *out << screen.name;
}

// The path must be the one that the last tap asks for, since the refusal is set for it. In
// "deckName", the taps open the field, "+x" types an x, and ID_BUTTON_CONFIRM sends
// /user/update-decks.
const WaitingScreen WAITING_SCREENS[] = {
    {"profile", "/user/loadout", {"Panels/Player"}},
    {"rival", "/user/loadout", {"LeftButtons/Leaderboards", "OwnRow"}},
    {"leaderboards", "/leaderboards/global/user", {"LeftButtons/Leaderboards"}},
    {"history", "/match/history", {"LeftButtons/History"}},
    {"news", "/gifts", {"LeftButtons/News"}},
    {"letter", "/gifts/claim", {"LeftButtons/News", "Tabs/Tab2", "ID_GIFT_WELCOME_SUBJECT", "Letter/Claim"}},
    {"invitation", "/gifts/reply-to-guild-invite", {"LeftButtons/News", "Tabs/Tab2", "Answers/Decline"}},
    {"inviters", "/guild/info", {"LeftButtons/News", "Tabs/Tab2", "*ClanInvite/Info"}},
    {"quest", "/achievements/claim", {"ClaimQuest"}},
    {"freeChest", "/products/buy", {"FreeChest"}},
    {"chest", "/products/timer/start", {"ChestSlot0", "ID_2_2_START_UNLOCK"}},
    {"liveEvents", "/live-events/get-events", {"RightButtons/Events/LiveEvents"}},
    {"liveEvent", "/live-events/user-leaderboard", {"RightButtons/Events/LiveEvents", "ID_EVENT_TOWERFALL"}},
    {"tournament", "/tournament/join", {"Tab_rankings", "ID_TOURNAMENT_DRAFT", "Join"}},
    {"training", "/match/request/train", {"Tab_loadout", "Deck/Training", "OK"}},
    {"cardRequest",
     "/guild/donation/ask",
     {"Tab_chat", "RequestCardButton", "*CardRow/Place1", "ID_BUTTON_REQUEST_CARD"}},
    {"donation", "/guild/donation/send", {"Tab_chat", "DonateButton"}},
    {"applicant", "/guild/approve", {"Tab_chat", "AcceptButton"}},
    {"rejection", "/guild/deny", {"Tab_chat", "RejectButton"}},
    {"members", "/guild/leaderboard", {"Tab_chat", "Tabs/Tab2"}},
    {"guildLetter", "/guild/send-inbox-mail", {"Tab_chat", "Tabs/Tab2", "MessageButton", "ID_BUTTON_CONFIRM"}},
    {"guildSettings", "/guild/update", {"Tab_chat", "Tabs/Tab2", "SettingsButton", "Save"}},
    {"leaving", "/guild/leave", {"Tab_chat", "Tabs/Tab2", "LeaveButton", "ID_BUTTON_CONFIRM"}},
    {"guildSearch", "/guild/search", {"Tab_chat", "Filters", "ApplyFilters"}, GuildPlayer::Rank::NONE},
    {"application",
     "/guild/join",
     {"Tab_chat", Tzor::Server::SAMPLE_GUILD, "JoinButton", "ID_BUTTON_CONFIRM"},
     GuildPlayer::Rank::NONE},
    {"deckName", "/user/update-decks", {"Tab_loadout", "Rename", "Name/Field", "+x", "ID_BUTTON_CONFIRM"}},
};

struct Waiting : testing::TestWithParam<WaitingScreen>
{
};

// Gives the account what the rows need to find: an invitation to answer, a chest to unlock, tokens
// for the tournament and a quest that can be claimed.
void PrepareAccount(Tzor::Server::Account& account, const std::string& guild)
{
    // Borrows the time stamp of the first gift, so the account must already hold one.
    account.gifts.push_back({.uid = "1",
                             .from = "Mossfoot",
                             .timeStamp = account.gifts.front().timeStamp,
                             .type = "guild_invite",
                             .payload = Tzor::Client::Model::GiftMessagePayload{.guildId = guild}});
    account.inventory.Change().recipes.push_back({.id = "pvp_chest_bark_2", .quantity = 1});
    account.inventory.Change().recipes.push_back({.id = "tournament_token", .quantity = 2});
    // One count for each of the three wins that the quest wants; with fewer there would be nothing
    // to claim.
    for (int win = 0; win < 3; ++win)
        account.questProgress["daily_three_wins"].Add();
}

} // namespace

TEST_P(Waiting, EndsWithOneMessageOrWithOneAnswer)
{
    const auto& [name, path, taps, rank] = GetParam();
    GuildPlayer player(PlayerOptions{.draws = false});
    // Two other players supply what the guild's screens wait for: the member's request can be
    // donated to, and the applicant can be approved or denied.
    const auto member = player.Meet("Bramble"), applicant = player.Meet("Sedge", GuildPlayer::Rank::NONE);
    std::string guildId;
    // With ASK_TO_JOIN, an application stays open until somebody answers it. The guild's id is
    // picked up on the way, and both the invitation and the application below need it.
    player.Server().EditGuild(Tzor::Server::SAMPLE_GUILD, [&](auto& record) {
        record.guild.guildType = Tzor::Client::Model::GuildTypes::ASK_TO_JOIN;
        guildId = *record.guild.id;
    });
    player.EditAccount([&](auto& account) { PrepareAccount(account, guildId); });
    if (rank != GuildPlayer::Rank::NONE)
        player.Enlist(rank);
    member->Post("/guild/donation/ask", {{"itemId", "card_mossback"}});
    applicant->Post("/guild/join", {{"guild", guildId}, {"msg", "May I?"}});
    player.StartInMenu();

    // Takes all steps but the last and returns the place of the last. The caller can thus prepare
    // the server's behaviour right before the request. The copy of taps is there because not every
    // compiler lets a lambda capture a structured binding by reference.
    const auto approach = [&, taps = taps] {
        // With a single tap, as in "profile", the loop does nothing and only the place is looked
        // up.
        for (size_t tap = 0; tap + 1 < taps.size(); ++tap)
            if (taps[tap][0] == '+')
                player.Type(taps[tap] + 1);
            else
                player.Tap(taps[tap]);
        return player.PlaceOf(taps.back());
    };
    const auto isLoading = [] { return Krel::UI::WindowsManager::Instance()->LoadingLayer()->HasAnyView(); };
    const auto expectCalm = [&] {
        EXPECT_EQ(player.OpenAlerts(), 0);
        EXPECT_FALSE(isLoading());
    };
    const auto hasPopup = [] {
        using namespace Krel::UI;
        return WindowsManager::GetWindowCountForLayer(UILayer::POPUP) > 0;
    };
    // Closes popups one by one, with a pause for each to go, and ends on the hub's first tab,
    // where the taps of a row begin. The limit of 6 keeps a window that won't close from holding
    // the test forever.
    const auto goBack = [&] {
        for (int press = 0; press < 6 && hasPopup(); ++press) {
            player.PressBack();
            player.Wait(0.7);
        }
        player.Tap("Tab_battle");
        player.Wait(1);
    };

    player.AllowError(path);
    player.AllowError("Error getting gifts and news");
    const glm::vec2 place = approach();
    // Set after the approach, so that an earlier request to the same path can't use up the
    // refusal.
    player.Server().FailNext(path, {.message = "ID_ERROR_PROCESSING_REQUEST", .statusCode = 400});
    player.TapAt(place);
    player.WaitFor("ID_ERROR_PROCESSING_REQUEST");
    // Gives a second message the time to appear, since the next check wants exactly one.
    player.Wait(2);
    EXPECT_EQ(player.OpenAlerts(), 1);
    EXPECT_FALSE(player.Sees("*HudTextCallout"));
    player.Tap("ID_BUTTON_CONTINUE");
    player.Wait(1);
    expectCalm();
    goBack();

    // Walks the whole way again, because goBack() has closed the screen.
    const glm::vec2 again = approach();
    // One request is met by this hostility: its answer takes 1.5 seconds and is unreadable. The
    // client's next try gets a proper one.
    player.Server().SetHostility({.garbage = 1, .delayMs = 1500, .perRequest = 1});
    player.TapAt(again);
    // The second tap comes while the first answer is still on its way, and mustn't lead to a
    // second message or a loading layer that stays.
    player.TapAt(again);
    // Shorter than the delay, so the back key is pressed while the request is still open.
    player.Wait(0.5);
    if (hasPopup()) // else the back key asks whether to quit
        player.PressBack();
    player.Wait(8);
    player.WaitUntil([&] { return !isLoading(); }, "the second answer", 120); // the client asks again after a time-out
    player.Server().SetHostility({});
    player.Wait(1);
    // Both ends are right: none if the repeated request succeeded, or one message. Two would mean
    // that the double tap was answered twice.
    EXPECT_LE(player.OpenAlerts(), 1);
    EXPECT_FALSE(isLoading());
}

INSTANTIATE_TEST_SUITE_P(, Waiting, testing::ValuesIn(WAITING_SCREENS), testing::PrintToStringParamName());

} // namespace Journeys
