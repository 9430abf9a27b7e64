// Every path that the server answers.

#include "server/endpoints/Handlers.h"

#include "json/Find.h"

#include <algorithm>
#include <unordered_map>

namespace Tzor::Server {

namespace {

// For reports and signs of life, of whose answer the client reads only the envelope.
Reply Nothing(Call&)
{
    return {};
}

using enum Access;
constexpr bool SENT_ONCE = true;

constexpr Endpoint ENDPOINTS[] = {
    {"/open-analytics", Nothing, EVERYBODY},
    {"/analytics", Nothing},

    {"/user/getDeviceProfile", GetDeviceProfile, EVERYBODY},
    {"/user/guest", CreateGuest, EVERYBODY},
    {"/user/login/guest", LoginGuest, EVERYBODY},
    {"/user/login/token", LoginToken, EVERYBODY},
    {"/user/register", Register, EVERYBODY},
    {"/user/login", LoginPassword, EVERYBODY},
    {"/user/login/facebook", LoginFacebook, EVERYBODY},
    {"/user/login/gamecenter", LoginGameCenter, EVERYBODY},
    {"/user/login/play", LoginGooglePlay, EVERYBODY},
    {"/user/connect/facebook", LinkFacebook},
    {"/user/link/gamecenter", LinkGameCenter},
    {"/user/link/google", LinkGooglePlay},
    {"/user/getLinkAccountCode", GetLinkCode},
    {"/user/consumeLinkAccountCode", UseLinkCode},

    {"/user/heartbeat", Nothing},
    {"/user/ack", AcknowledgePush},
    {"/user/consent", GiveConsent},
    {"/user/attribution", Nothing},
    {"/user/set-nickname", SetNickname},
    {"/user/set-push", SetPushToken},
    {"/user/stat", GetStat},
    {"/stats", GetStat},
    {"/user/checkDailyRewards", CheckDailyRewards},
    {"/user/search", SearchUser},
    {"/user/loadout", GetProfile},
    {"/user/pvpInfo", GetSeason},

    {"/user/cards", GetCards},
    {"/user/decks", GetDecks},
    {"/user/update-decks", UpdateDecks},
    {"/user/update-selected-deck", SelectDeck},
    {"/user/cards/level-up", LevelUpCard},

    {"/settings", GetSettings},
    {"/settings/options", SaveOptions},
    {"/settings/rate-my-app", CompleteRating},
    {"/fte/checkpoint", CompleteStep},
    {"/fte/batchUpdateFte", CompleteSteps},
    {"/fte/choose-card", ChooseCard},
    {"/inventory", GetInventory},
    {"/inventory/sell", SellItem},
    {"/inventory/gem/craft", CraftGem},
    {"/inventory/potion/use", UsePotion},
    {"/store", GetStore},
    {"/products", GetProducts},
    {"/products/buy", BuyProduct},
    {"/products/buy/stickers", BuySticker},
    {"/products/essence", BuySoftCurrency},
    {"/products/subscription/claim", ClaimSubscription},
    {"/products/prism/get", GetCardShop},
    {"/products/prism/refresh", RefreshCardShop},
    {"/products/prism/item/buy", BuyFromCardShop},
    {"/products/timer/start", StartChestTimer},
    {"/products/chest/timer/buy", HurryChest},
    {"/products/star-chest/claim", ClaimStarChest},
    {"/products/video-ad/ready", GrantAdReward},
    {"/stamp-event/claim", ClaimStampReward},
    {"/gifts", GetGifts},
    {"/gifts/claim", ClaimGift},
    {"/gifts/reply-to-guild-invite", AnswerGuildInvite},
    {"/achievements", GetAchievements},
    {"/achievements/claim", ClaimAchievement},
    {"/achievements/guild", GetGuildQuest},
    {"/achievements/guild-claim", ClaimGuildQuest},

    {"/guild", CreateGuild},
    {"/guild/update", UpdateGuild},
    {"/guild/join", AskToJoinGuild},
    {"/guild/leave", LeaveGuild},
    {"/guild/info", GetGuildInfo},
    {"/guild/user-info", GetOwnGuildInfo},
    {"/guild/leaderboard", GetGuildMembers},
    {"/guild/search", SearchGuilds},
    {"/guild/approve", ApproveMember},
    {"/guild/deny", DenyMember},
    {"/guild/kick", KickMember},
    {"/guild/promote", PromoteMember},
    {"/guild/demote", DemoteMember},
    {"/guild/invite-user", InviteToGuild},
    {"/guild/send-inbox-mail", MailGuild},
    {"/guild/share-replay", ShareReplay},
    {"/guild/donation/ask", AskForDonation},
    {"/guild/donation/send", Donate},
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
    {"/channel/analytics", Nothing, PLAYERS, SENT_ONCE},

    {"/tournament/get", GetTournament},
    {"/tournament/join", JoinTournament},
    {"/tournament/draft-card", DraftCard},
    {"/tournament/quit", QuitTournament},
    {"/tournament/claim", ClaimTournamentPrize},
    {"/tournament/claim-one-time-reward", ClaimOneTimeReward},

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
    {"/events/match/complete", CompleteDuel},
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
    {"/match/act", PlayCard, PLAYERS, SENT_ONCE},
    {"/match/emote", SendEmote},
    {"/match/cheer", SendCheer},
    {"/match/send-tick", Nothing},
    {"/match/heartbeat", Nothing, PLAYERS, SENT_ONCE},
    {"/match/get-match-commands", GetMatchCommands},
    {"/match/complete", CompleteMatch},
    {"/match/complete/tournament", CompleteMatch},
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

const Endpoint* FindEndpoint(std::string_view path)
{
    static const auto byPath = [] {
        std::unordered_map<std::string_view, const Endpoint*> map;
        for (const Endpoint& endpoint : ENDPOINTS)
            map.emplace(endpoint.path, &endpoint);
        return map;
    }();
    return Json::ValueOr(byPath, path);
}

} // namespace Tzor::Server
