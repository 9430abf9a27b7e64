/*
 * Checks that the client's records survive the way from JSON and back. Sample messages are parsed
 * and some members compared by hand; then the record is written, parsed again and compared with
 * itself through Json::FirstDifference, where an empty text means no difference. Bodies for the
 * server are built with BodyOf and compared with the expected JSON. The last test starts from a
 * list of root records and walks their member lists through ExpectDistinctMembers.
 */
#include "DistinctMembers.h"
#include "model/Response.h"
#include "model/Telemetry.h"
#include "model/events/LiveEvent.h"
#include "model/events/Tournament.h"
#include "model/guild/ChatMessage.h"
#include "model/match/KrelData.h"
#include "model/match/MatchAction.h"
#include "model/match/MatchComplete.h"
#include "model/match/MatchMessage.h"
#include "model/player/Login.h"
#include "model/player/Profile.h"
#include "model/player/Quest.h"
#include "model/player/RenderProfile.h"
#include "model/player/UserSettings.h"
#include "model/store/ChestSlots.h"
#include "model/store/Mailbox.h"
#include "json/Json.h"

#include <gtest/gtest.h>

#include <set>

using namespace Tzor::Client;
using namespace Tzor::Client::Model;

namespace {

// Asks for enumerations by name, yet the tests below expect CARD as 24 and ASK_TO_JOIN as 1, so
// those members have to come out as numbers even in this form.
Json::Value BodyOf(const auto& record)
{
    return Json::Write(record, {.enums = Json::EnumForm::NAME});
}

} // namespace

TEST(RecordsTest, ReadsAndWritesAWholeLoginReply)
{
    // The sample is loose on purpose of the checks below: a number as the nickname, a text as the
    // level, a fraction for xp, a null for tags and a member that no record needs to know.
    const char* text = R"({
        "user": {"_id": "u1", "nickname": 4711, "tz": -3, "require_consent": false, "tags": null, "shash": "9f",
                 "google": {"id": "g7"}, "last_login": 1700000000},
        "stat": {"level": "7", "xp": 120.0, "soft": 950, "premium": 30, "iap": 12, "guild_id": null,
                 "energy_pvp_recover": 1700000000.25, "tournament_stats": {"wins": 3}, "unlocked_stickers": ["s1"]},
        "inventory": {"id": "i1", "recipes": [{"id": "chest_wood", "qty": 2}],
                      "tokens": [{"id": "timer", "e_at": 1700000900, "ref_id": "chest_wood", "used_count": 1}]},
        "deck": {"_id": "d1", "selected_deck": 1, "decks": [
                 {"id": 0, "name": "first", "specials": ["a1"], "towers": ["k", "t", "t"], "cards": ["c1", "c2"]},
                 {"id": 1, "name": "second", "specials": [], "towers": [], "cards": []}]},
        "cards": {"_id": "c", "cards": [{"id": "c1", "level": 3, "acc": 14}, {"id": "c2", "level": 1, "acc": 0}]},
        "headers": {"token": "t0ken"},
        "gamedata": {"version": "12", "hash": "d41d8cd98f00b204e9800998ecf8427e", "url": "https://example.org/gd.json.gzip"},
        "ts": 1700000000123, "res_id": "r1", "p_ms": 3.5, "something_new": [1, 2],
        "result": {"daily_rewards": 4}
    })";
    const auto reply = Json::Parse<QuaxResponseWrapper<UserLoginResponse>>(text);

    // Values are converted to the member's type: 4711 becomes "4711", "7" becomes 7 and 120.0
    // becomes 120. A null leaves tags without a value.
    EXPECT_EQ(reply.user->nickname, "4711");
    EXPECT_FALSE(reply.user->tags);
    EXPECT_EQ(reply.stat->level, 7);
    EXPECT_EQ(reply.stat->xp, 120);
    // The sample has no trophies, league or entries, so these are the defaults of the records. A
    // changed default shows up here.
    EXPECT_EQ(reply.stat->trophies, 1);
    EXPECT_EQ(reply.stat->league, 1);
    EXPECT_EQ(reply.stat->tournamentStats->entries, -1);
    EXPECT_EQ(reply.inventory->tokens.at(0).referenceId, "chest_wood");
    EXPECT_EQ(reply.deck->userDecks.at(0)->towers.size(), 3u);
    EXPECT_EQ(reply.card->userCards.at(0)->accumulated, 14);
    EXPECT_EQ(reply.headers.at("token"), "t0ken");
    EXPECT_EQ(reply.ts, 1700000000123);
    EXPECT_EQ(reply.result->dailyRewards, 4);
    EXPECT_FALSE(reply.error);

    // Compares records rather than texts, because the written text needn't match the sample: the
    // level, for one, was read from a quoted number.
    const auto again = Json::Parse<QuaxResponseWrapper<UserLoginResponse>>(Json::WriteText(reply));
    EXPECT_EQ(Json::FirstDifference(reply, again), "");
}

TEST(RecordsTest, ReadsAndWritesAWholeMatchFoundPush)
{
    const char* text = R"({
        "_msg_id_": "m-17", "_must_ack_": true,
        "payload": {
            "match_id": "match1", "seed": 77, "match_async": false, "level_id": "", "game_mode": "tournament",
            "opponent": {"nickname": "Ann#2", "trophies": 310, "slot": 0, "towers": [{"id": "k", "level": 5, "acc": 0}],
                         "specials": [], "cards": [{"id": "c9", "level": "2", "acc": 1}]},
            "playerData": {"nickname": "Bo", "slot": 1, "requestId": ""}
        }
    })";
    const auto push = Json::Parse<MessageReceived<KrelMatchFoundResponse>>(text);

    EXPECT_TRUE(push.mustAck);
    EXPECT_EQ(push.messageId, "m-17");
    EXPECT_EQ(push.payload->opponent.cards.at(0)->level, 2);
    // The opponent has no requestId at all, while playerData has an empty one. The two must stay
    // apart: no value for the first, an empty text for the second.
    EXPECT_FALSE(push.payload->opponent.requestId);
    EXPECT_EQ(push.payload->pc.requestId, "");
    EXPECT_EQ(push.payload->pc.slot, 1);

    const auto again = Json::Parse<MessageReceived<KrelMatchFoundResponse>>(Json::WriteText(push));
    EXPECT_EQ(Json::FirstDifference(push, again), "");
    // A push without a payload is still read, and its payload is simply not set.
    EXPECT_FALSE(Json::Parse<MessageReceived<KrelMatchFoundResponse>>(R"({"_msg_id_": "m-18"})").payload);
}

// The server distinguishes absent members from empty ones, and expects enumerations as numbers.
TEST(RecordsTest, WritesBodiesAsTheServerExpectsThem)
{
    User guest;
    guest.platform = "android";
    guest.language = "en";
    // Members with plain defaults are written even though nobody set them, such as tz as 0 and
    // push_token as an empty text. The nickname and tags have no value and are left out. The text
    // is compared whole, so the order of the members counts as well.
    EXPECT_EQ(Json::ToText(BodyOf(guest)),
              R"({"tz":0,"platform":"android","push_token":"","require_consent":false,"lang":"en","country":"",)"
              R"("guest":false,"created_at":0,"last_login_claimed":0,"monthly_logins":0,"push_reward":false,)"
              R"("last_login":0,"_expireTokenMin":0})");

    KrelMatchAction play;
    play.matchId = "m1";
    play.latency = 40;
    play.command = std::make_shared<Tzor::Simulation::UseCardAISystemCommand>();
    const Json::Value action = BodyOf(play);
    // An unset action_id is left out, but start_time is a plain number and is written as 0.
    EXPECT_FALSE(action.as_object().contains("action_id"));
    EXPECT_EQ(action.at("start_time"), 0.0);
    // The type name goes along with the command, so that a reader can tell which kind of command
    // it is.
    EXPECT_EQ(action.at("command").at("type_name"), "Tzor.Simulation.UseCardAISystemCommand");

    PrismShopItem item;
    item.type = Consumables::Types::CARD;
    EXPECT_EQ(BodyOf(item).at("type"), 24);

    Guild guild;
    guild.guildType = GuildTypes::ASK_TO_JOIN;
    EXPECT_EQ(BodyOf(guild).at("g_type"), 1);
    EXPECT_FALSE(BodyOf(guild).as_object().contains("_id"));

    // The default of an enumeration is written too, not left out.
    EXPECT_EQ(BodyOf(MatchMessage{}).at("type"), 0);
    // direct_match is missing from the input, but it has a default and so appears in the output as
    // false.
    EXPECT_EQ(Json::ToText(BodyOf(Json::Parse<MatchRequestResponse>(R"({"m_req_id": "r", "wait_time": 9})"))),
              R"({"m_req_id":"r","wait_time":9,"direct_match":false})");
}

TEST(RecordsTest, StoresABattlesStartWithItsCommands)
{
    KrelData start;
    // Written without BodyOf, so with the library's default options.
    const auto fresh = Json::Write(start).as_object();
    // These parts have no value in a fresh record and must not appear, not even as null or an
    // empty list.
    for (const char* absent : {"debugConfig", "SerializedCommands", "Snapshot", "ReplayCommands"})
        EXPECT_FALSE(fresh.contains(absent)) << absent;
    EXPECT_EQ(fresh.at("HubScreen"), 2);

    auto tower = std::make_shared<Tzor::Simulation::CreateTowerAISystemCommand>();
    tower->cardId = "card_tower_king";
    auto play = std::make_shared<Tzor::Simulation::UseCardAISystemCommand>();
    play->tick = 120;
    start.gameType = GameTypes::REPLAY;
    // Two different classes of command in one list, which must come back in the same order.
    start.serializedCommands = {tower, play};
    const auto stored = Json::Parse<KrelData>(Json::WriteText(start));
    EXPECT_EQ(Json::FirstDifference(start, stored), "");
    // The second element is the played card, whose tick of 120 has to survive the trip.
    EXPECT_EQ(std::get<0>(stored.serializedCommands->at(1))->tick, 120);
}

// The Fields of a record must not list two members with the same name or the same offset.
TEST(RecordsTest, ListsEachMemberOnce)
{
    // These are just the starting points; records held by them, directly or in lists, are found
    // through their fields. A new record that none of these leads to must be added here to be
    // checked.
    const auto records = ExpectDistinctMembers<
        QuaxResponseWrapper<UserProfileResponse>, MessageReceived<KrelMatchAction>, Payload, AnalyticsEvent,
        DebugAnalyticsEventData, StartTimeDesync, LiveEventsResponse, ServiceRecords::EventWrapper,
        ServiceRecords::MatchStartResponse, ServiceRecords::LeaderboardWrapper, TournamentClaimRewardResponse,
        UserSeasonLeaderboard, GuildsLeaderboardResponse, RainbowRoadLeaderboardPositions, GetPVPSeasonInfoResponse,
        ConnectResponse, ChatMessageResponseWrapper, GuildInfoResponse, GuildSearchResponse, GuildLeaderboardResponse,
        SearchGuildQuery, GuildMemberMatchStatus, KrelData, KrelMatchFoundResponse, MatchRequestResponse,
        GetMatchCommandsResponse, SpectateMatchResponse, PVPMatchCompleteResponse, MatchMessage, EmoteInfo,
        RevengeMessage, GetUserReplaysResponse, GetMatchReplayResponse, MatchSimResult, ClaimQuestResponse,
        AchievementsWrapper, InstallAttribution, GetLinkAccountResponse, CheckLoginRewardResponse, SearchUserQuery,
        SearchUserResponse, UserSettings, UsePotionResponse, SellItemRequest, CraftGemRequest, UsePotionRequest,
        PrefsChestInfo, StoreResponse, ProductInfo, GetGiftsResponse, ClaimGiftResponse, NewsFeed>();
    // There are far fewer than 90 roots, so this count shows that the walk did reach the records
    // inside them.
    EXPECT_GT(records.size(), 90u);
}
