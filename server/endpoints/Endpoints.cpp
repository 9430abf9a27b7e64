// Every path that the server answers.

#include "server/endpoints/Handlers.h"

#include "json/Find.h"

#include <algorithm>
#include <unordered_map>

namespace Tzor::Server {

namespace {

// Answers reports and heartbeats. The client reads only the envelope of this reply.
Reply Nothing(Call&)
{
    // The call isn't looked at, so missing or odd arguments make no difference to the answer. This
    // handler also serves /chat/disconnect, /match/target and /match/forfeit, so those calls
    // succeed without changing any state here. A path that needs an effect must get a handler of
    // its own in the table.
    return {};
}

// Each row has a path, its handler and, where needed, flags that are joined with |. A row without
// flags leaves that member at its default. EVERYBODY marks what a client needs before it is logged
// in, such as the device profile, new accounts and the logins; GetDeviceProfile, for one, reads
// only the arguments and doesn't use call.Player(). Several paths may share a handler: /user/stat
// and /stats both lead to GetStat, and /match/leave-room and /match/leave-spectate both lead to
// LeaveMatch. Such rows are still separate, so a change of flags in one doesn't reach the other.
constexpr Endpoint ENDPOINTS[] = {
    {"/open-analytics", Nothing, EVERYBODY},
    {"/analytics", Nothing},

    {"/user/getDeviceProfile", GetDeviceProfile, EVERYBODY},
    {"/user/guest", CreateGuest, EVERYBODY | STORED_FIRST},
    {"/user/login/guest", LoginGuest, EVERYBODY},
    {"/user/login/token", LoginToken, EVERYBODY},
    {"/user/register", Register, EVERYBODY | STORED_FIRST},
    {"/user/login", LoginPassword, EVERYBODY},
    {"/user/login/facebook", LoginFacebook, EVERYBODY | STORED_FIRST},
    {"/user/login/gamecenter", LoginGameCenter, EVERYBODY | STORED_FIRST},
    {"/user/login/play", LoginGooglePlay, EVERYBODY | STORED_FIRST},
    {"/user/connect/facebook", LinkFacebook, STORED_FIRST},
    {"/user/link/gamecenter", LinkGameCenter, STORED_FIRST},
    {"/user/link/google", LinkGooglePlay, STORED_FIRST},
    {"/user/getLinkAccountCode", GetLinkCode},
    {"/user/consumeLinkAccountCode", UseLinkCode},

    {"/user/heartbeat", Nothing},
    {"/user/ack", AcknowledgePush},
    {"/user/consent", GiveConsent},
    {"/user/attribution", Nothing},
    {"/user/set-nickname", SetNickname},
    {"/user/set-push", SetPushToken, STORED_FIRST},
    {"/user/stat", GetStat},
    {"/stats", GetStat},
    {"/user/checkDailyRewards", CheckDailyRewards, STORED_FIRST},
    {"/user/search", SearchUser},
    {"/user/loadout", GetProfile},
    {"/user/pvpInfo", GetSeason},

    {"/user/cards", GetCards},
    {"/user/decks", GetDecks},
    {"/user/update-decks", UpdateDecks},
    {"/user/update-selected-deck", SelectDeck},
    {"/user/cards/level-up", LevelUpCard, STORED_FIRST},

    {"/settings", GetSettings},
    {"/settings/options", SaveOptions},
    {"/settings/rate-my-app", CompleteRating},
    {"/fte/checkpoint", CompleteStep},
    {"/fte/batchUpdateFte", CompleteSteps},
    {"/fte/choose-card", ChooseCard, STORED_FIRST},
    {"/inventory", GetInventory},
    {"/inventory/sell", SellItem, STORED_FIRST},
    {"/inventory/gem/craft", CraftGem, STORED_FIRST},
    {"/inventory/potion/use", UsePotion, STORED_FIRST},
    {"/store", GetStore},
    {"/products", GetProducts},
    {"/products/buy", BuyProduct, STORED_FIRST},
    {"/products/buy/stickers", BuySticker, STORED_FIRST},
    {"/products/essence", BuySoftCurrency, STORED_FIRST},
    {"/products/subscription/claim", ClaimSubscription, STORED_FIRST},
    {"/products/prism/get", GetCardShop},
    {"/products/prism/refresh", RefreshCardShop, STORED_FIRST},
    {"/products/prism/item/buy", BuyFromCardShop, STORED_FIRST},
    {"/products/timer/start", StartChestTimer, STORED_FIRST},
    {"/products/chest/timer/buy", HurryChest, STORED_FIRST},
    {"/products/star-chest/claim", ClaimStarChest, STORED_FIRST},
    {"/products/video-ad/ready", GrantAdReward, STORED_FIRST},
    {"/stamp-event/claim", ClaimStampReward, STORED_FIRST},
    {"/gifts", GetGifts},
    {"/gifts/claim", ClaimGift, STORED_FIRST},
    {"/gifts/reply-to-guild-invite", AnswerGuildInvite, STORED_FIRST},
    {"/achievements", GetAchievements},
    {"/achievements/claim", ClaimAchievement, STORED_FIRST},
    {"/achievements/guild", GetGuildQuest},
    {"/achievements/guild-claim", ClaimGuildQuest, STORED_FIRST},

    {"/guild", CreateGuild, STORED_FIRST},
    {"/guild/update", UpdateGuild},
    {"/guild/join", AskToJoinGuild, STORED_FIRST},
    {"/guild/leave", LeaveGuild, STORED_FIRST},
    {"/guild/info", GetGuildInfo},
    {"/guild/user-info", GetOwnGuildInfo},
    {"/guild/leaderboard", GetGuildMembers},
    {"/guild/search", SearchGuilds},
    {"/guild/approve", ApproveMember, STORED_FIRST},
    {"/guild/deny", DenyMember},
    {"/guild/kick", KickMember, STORED_FIRST},
    {"/guild/promote", PromoteMember},
    {"/guild/demote", DemoteMember},
    {"/guild/invite-user", InviteToGuild},
    {"/guild/send-inbox-mail", MailGuild},
    {"/guild/share-replay", ShareReplay},
    {"/guild/donation/ask", AskForDonation},
    {"/guild/donation/send", Donate, STORED_FIRST},
    {"/guild/friendly/request", OfferFriendlyBattle},
    {"/guild/friendly/cancel", WithdrawFriendlyBattle},
    {"/guild/friendly/accept", AcceptFriendlyBattle},
    {"/guild/message/send", SendChatMessage},
    {"/chat/connect", ConnectToChat},
    {"/chat/disconnect", Nothing},

    {"/channel/subscribe", SubscribeToChannel},
    {"/channel/unsubscribe", UnsubscribeFromChannel},
    {"/channel/latest", GetLatestOfChannel},
    {"/channel/publish", PublishToChannel},
    {"/channel/report", ReportChannelMessage},
    {"/channel/analytics", Nothing, BRINGS_NO_RECORDS},

    {"/tournament/get", GetTournament},
    {"/tournament/join", JoinTournament, STORED_FIRST},
    {"/tournament/draft-card", DraftCard, STORED_FIRST},
    {"/tournament/quit", QuitTournament, STORED_FIRST},
    {"/tournament/claim", ClaimTournamentPrize, STORED_FIRST},
    {"/tournament/claim-one-time-reward", ClaimOneTimeReward, STORED_FIRST},

    {"/leaderboards/global/user", RankAllPlayers},
    {"/leaderboards/global/previous/user", RankPreviousSeason},
    {"/leaderboards/local/user", RankLocalPlayers},
    {"/leaderboards/global/guild", RankAllGuilds},
    {"/leaderboards/local/guild", RankLocalGuilds},
    {"/leaderboards/global/user/rainbow", RankRainbowPlayers},
    {"/leaderboards/global/guild/rainbow", RankRainbowGuilds},
    {"/leaderboards/rainbow/position", GetRainbowPositions},
    {"/leaderboards/facebook", RankFriends},
    {"/leaderboards/quest", RankGuildQuest},
    {"/live-events/get-events", GetLiveEvents},
    {"/live-events/user-leaderboard", RankEventPlayers},
    {"/live-events/guild-leaderboard", RankEventGuilds},
    {"/events/list", ListDuels},
    {"/events/match/request", RequestDuel},
    {"/events/match/complete", CompleteDuel, STORED_FIRST},
    {"/events/leaderboard/current", RankDuels},

    {"/match/request", RequestRankedMatch},
    {"/match/request/fte", RequestFirstMatch},
    {"/match/request/train", RequestTrainingMatch},
    {"/match/request/async", RequestFirstMatch},
    {"/match/request/tournament", RequestTournamentMatch},
    {"/match/cancel", CancelMatchRequest},
    {"/match/cancel/tournament", CancelMatchRequest},
    {"/match/direct/request", OfferDirectMatch},
    {"/match/direct/accept", AcceptDirectMatch},
    {"/match/ready", SetReadyForMatch},
    {"/match/act", PlayCard, BRINGS_NO_RECORDS},
    {"/match/emote", SendEmote},
    {"/match/cheer", SendCheer},
    {"/match/send-tick", Nothing},
    {"/match/heartbeat", Nothing, BRINGS_NO_RECORDS},
    {"/match/get-match-commands", GetMatchCommands},
    {"/match/complete", CompleteMatch, STORED_FIRST},
    {"/match/complete/tournament", CompleteMatch, STORED_FIRST},
    {"/match/reconnect", ReconnectToMatch},
    {"/match/rejoin-match", RejoinMatch},
    {"/match/leave-room", LeaveMatch},
    {"/match/spectate", SpectateMatch},
    {"/match/leave-spectate", LeaveMatch},
    {"/match/history", GetMatchHistory},
    {"/match/latest-matches", GetLatestMatches},
    {"/match/replay", GetMatchReplay},
    {"/match/revenge", SendRevengeMessage},
    {"/match/sim", SimulateMatch},
    {"/match/sim-snapshots", SimulateSnapshots},
    {"/match/forfeit", Nothing},
    {"/match/target", Nothing},
    {"/match/checkConnection", CheckConnection},
    {"/match/connectionVerified", VerifyConnection},
};

} // namespace

// The whole path has to match, including upper and lower case. So /guild doesn't stand for
// /guild/info, and /user/checkdailyrewards isn't the same as /user/checkDailyRewards. The result
// points into ENDPOINTS, which lives as long as the program: a caller may keep the pointer and
// must not delete it. The text behind `path` is needed only during the call, because the keys of
// the map come from the table and not from the caller.
const Endpoint* FindEndpoint(std::string_view path)
{
    // The map is built at the first call and used again by all later ones. C++ lets one thread
    // initialize a local static while others wait, so the first requests may come at the same
    // time. The lambda allows the map to be const although a loop fills it, and since nothing
    // changes it afterwards, lookups need no lock.
    static const auto byPath = [] {
        // Neither paths nor rows are copied: the keys are views of the text in the table, and the
        // values are pointers to its rows. This works because the table is static. Keys made from
        // temporary strings would be left pointing at freed text.
        std::unordered_map<std::string_view, const Endpoint*> map;
        // The loop variable must be a reference. With a copy, each stored pointer would lead to a
        // local variable that is gone after its turn. If two rows have the same path, emplace
        // keeps the first and ignores the second without an error; apart from that, the order of
        // the rows doesn't matter.
        for (const Endpoint& endpoint : ENDPOINTS)
            map.emplace(endpoint.path, &endpoint);
        // Handing the map out of the lambda doesn't disturb its pointers, as they lead to the
        // table and not into the map.
        return map;
    }();
    return Json::ValueOr(byPath, path);
}

} // namespace Tzor::Server
