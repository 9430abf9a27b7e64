/*
 * Ties each request to a method, a path, the type of its body and the type of its result, all
 * fixed at compile time. A service passes one of these constants to Service::Send, so it can write
 * the body as a plain braced list, as SpectateService does with {.matchId = matchId, .slot =
 * slot}, and gets a typed result. Several constants share a path or both types and differ only in
 * the rest, so mixing them up can still compile. Options must be named in the order in which
 * EndpointOptions declares them; those left out keep its defaults.
 */
#pragma once
// All paths of the game server that the client uses, grouped by service. Included by the services' .cpp files.

#include "model/Telemetry.h"
#include "model/events/Leaderboard.h"
#include "model/events/LiveEvent.h"
#include "model/events/Tournament.h"
#include "model/guild/ChannelMessage.h"
#include "model/guild/ChatMessage.h"
#include "model/guild/Guild.h"
#include "model/match/MatchAction.h"
#include "model/match/MatchComplete.h"
#include "model/match/MatchFound.h"
#include "model/match/MatchHistory.h"
#include "model/match/MatchMessage.h"
#include "model/player/Card.h"
#include "model/player/Deck.h"
#include "model/player/Inventory.h"
#include "model/player/Login.h"
#include "model/player/Profile.h"
#include "model/player/Quest.h"
#include "model/player/RenderProfile.h"
#include "model/player/User.h"
#include "model/player/UserSettings.h"
#include "model/store/Mailbox.h"
#include "model/store/Product.h"
#include "model/store/Purchase.h"
#include "net/requests/Endpoint.h"

namespace Tzor::Client::Endpoints {

using enum Method;
using namespace Model;

// SessionService
inline constexpr Endpoint<NoBody, Anything> HEARTBEAT{GET, "/user/heartbeat", {.repeated = true}};
// Takes the same event as OPEN_ANALYTICS, but in the background: the player neither sees an error
// nor is told to wait.
inline constexpr Endpoint<AnalyticsEvent, Anything> ANALYTICS{POST, "/analytics", {.background = true}};
inline constexpr Endpoint<AnalyticsEvent, Anything> OPEN_ANALYTICS{POST, "/open-analytics"};

// UserService
inline constexpr Endpoint<Model::User, UserLoginResponse> LOGIN{POST, "/user/login", {.background = true}};
inline constexpr Endpoint<Model::User, Model::User> REGISTER{POST, "/user/register"};
inline constexpr Endpoint<Model::User, GuestTokenResponse> CREATE_GUEST{POST, "/user/guest"};
inline constexpr Endpoint<Model::User, UserLoginResponse> LOGIN_GUEST{POST, "/user/login/guest"};
// Runs in the background like LOGIN, so a failure shows only in the callback's error. The logins
// for guests, Facebook and Game Center don't silence theirs.
inline constexpr Endpoint<Model::User, UserLoginResponse> LOGIN_TOKEN{POST, "/user/login/token", {.background = true}};
inline constexpr Endpoint<Model::User, UserLoginResponse> LOGIN_FACEBOOK{POST, "/user/login/facebook"};
inline constexpr Endpoint<Model::User, UserLoginResponse> LOGIN_GAME_CENTER{POST, "/user/login/gamecenter"};
// With a single attempt, the 20 s are the limit for the whole request, not just for its first
// part. The result is a bare User, whereas the other logins answer with a UserLoginResponse, so
// their callbacks don't fit here.
inline constexpr Endpoint<Model::User, Model::User> LOGIN_PLAY{
    POST, "/user/login/play", {.background = true, .maxAttempts = 1, .timeoutSeconds = 20}};
inline constexpr Endpoint<NoBody, Anything> CONSENT{POST, "/user/consent"};
inline constexpr Endpoint<Members, Anything> LINK_GOOGLE{POST, "/user/link/google"};
inline constexpr Endpoint<Members, Anything> LINK_GAME_CENTER{POST, "/user/link/gamecenter"};
inline constexpr Endpoint<Members, Anything> CONNECT_FACEBOOK{POST, "/user/connect/facebook"};
inline constexpr Endpoint<NoBody, GetLinkAccountResponse> GET_LINK_CODE{GET, "/user/getLinkAccountCode"};
// The result is a bare bool, so there are two ways to fail: an error, or an answer of false. Since
// the result is empty after an error, the callback must look at the error first to tell them
// apart.
inline constexpr Endpoint<Members, bool> USE_LINK_CODE{POST, "/user/consumeLinkAccountCode"};
inline constexpr Endpoint<Members, Model::User> SET_NICKNAME{POST, "/user/set-nickname"};
inline constexpr Endpoint<NoBody, CheckLoginRewardResponse> CHECK_LOGIN_REWARDS{GET, "/user/checkDailyRewards"};
inline constexpr Endpoint<SearchUserQuery, SearchUserResponse> SEARCH_USER{POST, "/user/search"};
inline constexpr Endpoint<Members, UserProfileResponse> USER_PROFILE{POST, "/user/loadout"};
inline constexpr Endpoint<NoBody, Anything> USER_STAT{GET, "/user/stat"};
inline constexpr Endpoint<NoBody, Anything> PVP_INFO{POST, "/user/pvpInfo"};
// A GET request can have a body, too: Endpoint lets the method and the type of the body be chosen
// independently.
inline constexpr Endpoint<DeviceConfig, RenderProfile> DEVICE_PROFILE{
    GET, "/user/getDeviceProfile", {.background = true}};
inline constexpr Endpoint<Members, Anything> ATTRIBUTION{POST, "/user/attribution"};
inline constexpr Endpoint<Members, Anything> SET_PUSH{POST, "/user/set-push", {.background = true}};

// UserSettingsService, UserStatService, UserInventoryService, CardService
inline constexpr Endpoint<NoBody, UserSettings> SETTINGS{GET, "/settings"};
// The same body may go out several times within one attempt, until the server answers. It
// therefore has to make sense when it arrives more than once.
inline constexpr Endpoint<Members, Anything> SAVE_OPTIONS{POST, "/settings/options", {.repeated = true}};
inline constexpr Endpoint<NoBody, Anything> RATE_MY_APP{GET, "/settings/rate-my-app", {.background = true}};
// This and FTE_BATCH answer with the same UserSettings record as SETTINGS, so one handler can take
// the results of all three.
inline constexpr Endpoint<Members, UserSettings> FTE_CHECKPOINT{POST, "/fte/checkpoint"};
inline constexpr Endpoint<Members, UserSettings> FTE_BATCH{POST, "/fte/batchUpdateFte"};
inline constexpr Endpoint<Members, Anything> FTE_CHOOSE_CARD{POST, "/fte/choose-card"};
inline constexpr Endpoint<NoBody, Anything> STATS{GET, "/stats"};
inline constexpr Endpoint<NoBody, Inventory> INVENTORY{GET, "/inventory"};
// Selling and crafting answer with an Inventory, as INVENTORY does, so no second request is needed
// to learn the new contents. USE_POTION has a result type of its own.
inline constexpr Endpoint<SellItemRequest, Inventory> SELL_ITEM{POST, "/inventory/sell"};
inline constexpr Endpoint<CraftGemRequest, Inventory> CRAFT_GEM{POST, "/inventory/gem/craft"};
inline constexpr Endpoint<UsePotionRequest, UsePotionResponse> USE_POTION{POST, "/inventory/potion/use"};
inline constexpr Endpoint<NoBody, Card> USER_CARDS{GET, "/user/cards"};
inline constexpr Endpoint<NoBody, Deck> USER_DECKS{GET, "/user/decks"};
// Sends the same record that USER_DECKS delivers. The reply is not read, so the client's own copy
// has to be right already.
inline constexpr Endpoint<Deck, Anything> UPDATE_DECKS{POST, "/user/update-decks"};
inline constexpr Endpoint<Members, Anything> SELECT_DECK{POST, "/user/update-selected-deck"};
// Answers with the one UserCard, not with the Card record that USER_CARDS delivers, so the result
// has to be merged into the collection.
inline constexpr Endpoint<Members, UserCard> LEVEL_UP_CARD{POST, "/user/cards/level-up"};

// GiftService
inline constexpr Endpoint<NoBody, GetGiftsResponse> GIFTS{GET, "/gifts"};
inline constexpr Endpoint<Members, ClaimGiftResponse> CLAIM_GIFT{POST, "/gifts/claim"};
inline constexpr Endpoint<Members, Anything> REPLY_TO_INVITE{POST, "/gifts/reply-to-guild-invite"};

// TournamentService
inline constexpr Endpoint<NoBody, Tournament> TOURNAMENT{GET, "/tournament/get"};
// GET doesn't mean that a request changes nothing: joining, drafting, claiming and quitting use it
// as well. The method is part of what the server expects, so it can't be changed here alone.
inline constexpr Endpoint<Members, Tournament> JOIN_TOURNAMENT{GET, "/tournament/join"};
inline constexpr Endpoint<Members, Tournament> DRAFT_CARD{GET, "/tournament/draft-card"};
inline constexpr Endpoint<NoBody, TournamentClaimRewardResponse> CLAIM_TOURNAMENT{GET, "/tournament/claim"};
inline constexpr Endpoint<NoBody, Tournament> QUIT_TOURNAMENT{GET, "/tournament/quit"};
inline constexpr Endpoint<NoBody, TournamentClaimRewardResponse> CLAIM_TOURNAMENT_ONCE{
    GET, "/tournament/claim-one-time-reward"};

// AchievementService
inline constexpr Endpoint<Members, AchievementsQuestsResponse> ACHIEVEMENTS{GET, "/achievements"};
inline constexpr Endpoint<Members, AchievementsQuestsResponse> GUILD_ACHIEVEMENTS{GET, "/achievements/guild"};
// The player's and the guild's claims have the same body and result types. Only the path tells
// them apart, so the compiler won't notice if the wrong one of the two is used.
inline constexpr Endpoint<ClaimAchievementRequest, ClaimQuestResponse> CLAIM_ACHIEVEMENT{POST, "/achievements/claim"};
inline constexpr Endpoint<ClaimAchievementRequest, ClaimQuestResponse> CLAIM_GUILD_ACHIEVEMENT{
    POST, "/achievements/guild-claim"};

// GuildService
inline constexpr Endpoint<Members, GuildInfoResponse> CREATE_GUILD{POST, "/guild"};
// Answers with a bare Guild, while creating, joining and looking up a guild answer with a
// GuildInfoResponse.
inline constexpr Endpoint<Members, Guild> UPDATE_GUILD{POST, "/guild/update"};
inline constexpr Endpoint<Members, GuildInfoResponse> JOIN_GUILD{POST, "/guild/join"};
inline constexpr Endpoint<NoBody, Anything> LEAVE_GUILD{POST, "/guild/leave"};
inline constexpr Endpoint<Members, GuildInfoResponse> GUILD_INFO{GET, "/guild/info"};
inline constexpr Endpoint<NoBody, GuildInfoResponse> USER_GUILD_INFO{GET, "/guild/user-info"};
inline constexpr Endpoint<Members, GuildLeaderboardResponse> GUILD_MEMBERS{GET, "/guild/leaderboard"};
inline constexpr Endpoint<SearchGuildQuery, GuildSearchResponse> SEARCH_GUILD{POST, "/guild/search"};
// Approving, denying and kicking answer with the same wrapper as SEND_MESSAGE, so their results
// can be handled like a chat message. Promoting and demoting return nothing that is read.
inline constexpr Endpoint<Members, ChatMessageResponseWrapper> APPROVE_USER{POST, "/guild/approve"};
inline constexpr Endpoint<Members, ChatMessageResponseWrapper> DENY_USER{POST, "/guild/deny"};
inline constexpr Endpoint<Members, ChatMessageResponseWrapper> KICK_USER{POST, "/guild/kick"};
inline constexpr Endpoint<Members, Anything> PROMOTE_USER{POST, "/guild/promote"};
inline constexpr Endpoint<Members, Anything> DEMOTE_USER{POST, "/guild/demote"};
inline constexpr Endpoint<Members, Anything> INVITE_USER{POST, "/guild/invite-user"};
inline constexpr Endpoint<Members, Anything> MESSAGE_GUILD{POST, "/guild/send-inbox-mail"};
inline constexpr Endpoint<Members, Anything> SHARE_REPLAY{POST, "/guild/share-replay"};
inline constexpr Endpoint<Members, ChatMessageResponseWrapper> ASK_DONATION{POST, "/guild/donation/ask"};
inline constexpr Endpoint<Members, ChatMessageResponseWrapper> SEND_DONATION{POST, "/guild/donation/send"};
inline constexpr Endpoint<Members, ChatMessageResponseWrapper> FRIENDLY_REQUEST{
    POST, "/guild/friendly/request", {.repeated = true}};
// Runs in the background, unlike FRIENDLY_REQUEST, so the player isn't kept waiting after calling
// the match off. It is still repeated, since a cancellation that gets lost would otherwise wait
// for the next attempt.
inline constexpr Endpoint<Members, Anything> FRIENDLY_CANCEL{
    POST, "/guild/friendly/cancel", {.background = true, .repeated = true}};
inline constexpr Endpoint<Members, Anything> FRIENDLY_ACCEPT{POST, "/guild/friendly/accept"};

// GuildService: rankings
inline constexpr Endpoint<NoBody, UserSeasonLeaderboard> GLOBAL_USERS{GET, "/leaderboards/global/user"};
inline constexpr Endpoint<NoBody, UserLeaderboardResponse> PREVIOUS_SEASON_USERS{GET,
                                                                                 "/leaderboards/global/previous/user"};
inline constexpr Endpoint<NoBody, UserLeaderboardResponse> LOCAL_USERS{GET, "/leaderboards/local/user"};
inline constexpr Endpoint<NoBody, GuildsLeaderboardResponse> GLOBAL_GUILDS{GET, "/leaderboards/global/guild"};
inline constexpr Endpoint<NoBody, GuildsLeaderboardResponse> LOCAL_GUILDS{GET, "/leaderboards/local/guild"};
inline constexpr Endpoint<NoBody, UserLeaderboardResponse> RAINBOW_USERS{GET, "/leaderboards/global/user/rainbow"};
inline constexpr Endpoint<NoBody, GuildsLeaderboardResponse> RAINBOW_GUILDS{GET, "/leaderboards/global/guild/rainbow"};
inline constexpr Endpoint<NoBody, RainbowRoadLeaderboardPositions> RAINBOW_POSITIONS{GET,
                                                                                     "/leaderboards/rainbow/position"};
// The result is a plain array with no record around it, so an empty list and the empty result
// after an error look alike. Only the error tells them apart.
inline constexpr Endpoint<NoBody, std::vector<UserLeaderboardInfo>> FRIENDS{
    GET, "/leaderboards/facebook", {.background = true}};
inline constexpr Endpoint<Members, GuildLeaderboardResponse> QUEST_MEMBERS{GET, "/leaderboards/quest"};

// ChatService
inline constexpr Endpoint<NoBody, ConnectResponse> CONNECT_CHAT{
    POST, "/chat/connect", {.background = true, .forceSocket = true}};
inline constexpr Endpoint<NoBody, Anything> DISCONNECT_CHAT{POST, "/chat/disconnect"};
// Needs the socket but isn't in the background, so a player whose message can't be sent gets to
// know it.
inline constexpr Endpoint<Members, ChatMessageResponseWrapper> SEND_MESSAGE{
    POST, "/guild/message/send", {.forceSocket = true}};

// LiveEventsService and EventService
inline constexpr Endpoint<NoBody, LiveEventsResponse> LIVE_EVENTS{GET, "/live-events/get-events"};
// The users' ranking has the type of GLOBAL_USERS and the guilds' ranking that of GLOBAL_GUILDS,
// so the code for the general rankings can serve live events, too.
inline constexpr Endpoint<Members, UserSeasonLeaderboard> LIVE_EVENT_USERS{POST, "/live-events/user-leaderboard"};
inline constexpr Endpoint<Members, GuildsLeaderboardResponse> LIVE_EVENT_GUILDS{POST, "/live-events/guild-leaderboard"};
inline constexpr Endpoint<NoBody, ServiceRecords::EventWrapper> LIST_EVENTS{GET, "/events/list"};
inline constexpr Endpoint<Members, ServiceRecords::MatchStartResponse> EVENT_MATCH{POST, "/events/match/request"};
inline constexpr Endpoint<Members, Anything> COMPLETE_EVENT_MATCH{POST, "/events/match/complete"};
inline constexpr Endpoint<NoBody, ServiceRecords::LeaderboardWrapper> EVENT_LEADERBOARD{GET,
                                                                                        "/events/leaderboard/current"};

// KrelPVPService, MatchSearch and PlaysAgainstBot. Requests that only keep the server informed run in the background,
// so that their errors don't disturb the battle.
inline constexpr Endpoint<MatchRequest, MatchRequestResponse> REQUEST_MATCH{
    POST, "/match/request", {.forceSocket = true, .repeated = true}};
// Has the types and options of REQUEST_MATCH, so both kinds of search can share their code. Its
// cancellation has a separate path, however: CANCEL_TOURNAMENT_MATCH.
inline constexpr Endpoint<MatchRequest, MatchRequestResponse> REQUEST_TOURNAMENT_MATCH{
    POST, "/match/request/tournament", {.forceSocket = true, .repeated = true}};
inline constexpr Endpoint<MatchRequest, MatchRequestResponse> REQUEST_TUTORIAL_MATCH{
    POST, "/match/request/fte", {.forceSocket = true, .repeated = true}};
// Neither bound to the socket nor repeated, unlike the other three requests for a match, although
// the types are the same.
inline constexpr Endpoint<MatchRequest, MatchRequestResponse> REQUEST_TRAINING_MATCH{POST, "/match/request/train"};
// The body has the type of the answer to REQUEST_MATCH, so that answer can be sent back as it
// came. The request is repeated even though it runs in the background, because time counts while a
// match is sought.
inline constexpr Endpoint<MatchRequestResponse, Anything> CANCEL_MATCH{
    POST, "/match/cancel", {.background = true, .repeated = true}};
inline constexpr Endpoint<MatchRequestResponse, Anything> CANCEL_TOURNAMENT_MATCH{
    POST, "/match/cancel/tournament", {.background = true, .repeated = true}};
inline constexpr Endpoint<Members, DirectMatchRequestResponse> CREATE_DIRECT_MATCH{
    POST, "/match/direct/request", {.repeated = true}};
inline constexpr Endpoint<Members, Anything> ACCEPT_DIRECT_MATCH{POST, "/match/direct/accept"};
inline constexpr Endpoint<Members, KrelMatchFoundResponse> RECONNECT_MATCH{GET, "/match/reconnect", {.repeated = true}};
inline constexpr Endpoint<Members, Anything> REJOIN_MATCH{
    POST, "/match/rejoin-match", {.background = true, .forceSocket = true}};
// REPORT_LEAVING uses the same path and options with another type of body. A change to either has
// to be made in both places.
inline constexpr Endpoint<Members, Anything> LEAVE_MATCH_ROOM{
    POST, "/match/leave-room", {.background = true, .forceSocket = true}};
// Repeated because the match begins here: if a message got lost, the player would otherwise wait
// for the next attempt, up to 40 s.
inline constexpr Endpoint<Members, StartGameMessage> READY{
    POST, "/match/ready", {.forceSocket = true, .repeated = true}};
// The reply is read as a KrelMatchAction, the type that IBattle::ProcessPvpAction takes to run a
// play once the server has accepted it. Errors are silent towards the player, so the callback has
// to deal with them.
inline constexpr Endpoint<KrelMatchAction, KrelMatchAction> ACT{
    POST, "/match/act", {.background = true, .forceSocket = true}};
// Shares path and options with ACT but is for plays against the bot, which have already run on
// this device. Nothing depends on the reply, so Anything accepts it whatever its shape.
inline constexpr Endpoint<KrelMatchAction, Anything> REPORT_PLAY{
    POST, "/match/act", {.background = true, .forceSocket = true}};
// The body is a KrelMatchAction, the type that PlaysAgainstBot::Report takes, where
// LEAVE_MATCH_ROOM sends Members to the same path.
inline constexpr Endpoint<KrelMatchAction, Anything> REPORT_LEAVING{
    POST, "/match/leave-room", {.background = true, .forceSocket = true}};
inline constexpr Endpoint<Members, Anything> SEND_TICK{POST, "/match/send-tick", {.background = true}};
inline constexpr Endpoint<MatchMessage, Anything> EMOTE{POST, "/match/emote", {.background = true}};
// One attempt of 1 s and no retry, so an unanswered heartbeat is over after a second and isn't
// reported as a lost connection. HEARTBEAT is the opposite: it is repeated, and its errors aren't
// silent.
inline constexpr Endpoint<NoBody, Anything> MATCH_HEARTBEAT{
    GET, "/match/heartbeat", {.background = true, .forceNonFatal = true, .maxAttempts = 1, .timeoutSeconds = 1}};
// RequestHash computes its digest from this record, over match id, result, stars and cards, so
// these must be final before the digest is made. The repetition keeps a lost message from holding
// up the end of the match.
inline constexpr Endpoint<MatchCompleteRequest, PVPMatchCompleteResponse> COMPLETE_MATCH{
    POST, "/match/complete", {.forceSocket = true, .repeated = true}};
inline constexpr Endpoint<MatchCompleteRequest, PVPMatchCompleteResponse> COMPLETE_TOURNAMENT_MATCH{
    POST, "/match/complete/tournament", {.forceSocket = true, .repeated = true}};
// The battle is paused until MATCH_COMMANDS is answered, hence the short timeout.
inline constexpr Endpoint<Members, GetMatchCommandsResponse> MATCH_COMMANDS{
    POST, "/match/get-match-commands", {.timeoutSeconds = 5}};
inline constexpr Endpoint<Members, GetUserReplaysResponse> MATCH_HISTORY{GET, "/match/history"};
inline constexpr Endpoint<NoBody, std::vector<std::string>> LATEST_MATCHES{GET, "/match/latest-matches"};
inline constexpr Endpoint<Members, GetMatchReplayResponse> MATCH_REPLAY{POST, "/match/replay"};
// The 60 s apply to the first attempt only, as with each timeoutSeconds. MATCH_SNAPSHOTS has the
// same types and timeout, so only its path differs.
inline constexpr Endpoint<Members, MatchSimResult> SIMULATE_MATCH{POST, "/match/sim", {.timeoutSeconds = 60}};
inline constexpr Endpoint<Members, MatchSimResult> MATCH_SNAPSHOTS{
    POST, "/match/sim-snapshots", {.timeoutSeconds = 60}};
inline constexpr Endpoint<RevengeMessage, Anything> REVENGE{POST, "/match/revenge", {.forceSocket = true}};

// SpectateService
inline constexpr Endpoint<Members, SpectateMatchResponse> SPECTATE{
    GET, "/match/spectate", {.forceSocket = true, .repeated = true}};
// Shares the MatchMessage record with EMOTE. SpectateService fills in just the match id and the
// slot, and sends nothing while no match is watched.
inline constexpr Endpoint<MatchMessage, Anything> CHEER{POST, "/match/cheer", {.background = true}};
// SpectateService empties its match id while it builds this body, so a second call of LeaveMatch
// sends nothing.
inline constexpr Endpoint<Members, Anything> LEAVE_SPECTATE{
    POST, "/match/leave-spectate", {.background = true, .forceSocket = true}};

// ProductService
inline constexpr Endpoint<NoBody, ProductWrapper> PRODUCTS{GET, "/products"};
inline constexpr Endpoint<NoBody, StoreResponse> STORE{GET, "/store"};
// Not repeated, so each attempt sends the purchase once. With that option, one attempt could send
// it several times before the answer comes.
inline constexpr Endpoint<BuyProductRequest, ProductDropWrapper> BUY_PRODUCT{POST, "/products/buy"};
inline constexpr Endpoint<BuyProductRequest, ProductDropWrapper> BUY_TIMED_CHEST{POST, "/products/chest/timer/buy"};
inline constexpr Endpoint<Members, Anything> START_CHEST_TIMER{POST, "/products/timer/start"};
inline constexpr Endpoint<NoBody, ProductDropWrapper> CLAIM_STAR_CHEST{POST, "/products/star-chest/claim"};
inline constexpr Endpoint<Members, ProductDropWrapper> CLAIM_SUBSCRIPTION{POST, "/products/subscription/claim"};
// Loading, refreshing and buying all answer with a PrismShop, so one handler can replace the shop
// shown with whichever result comes.
inline constexpr Endpoint<NoBody, PrismShop> PRISM_SHOP{GET, "/products/prism/get"};
inline constexpr Endpoint<NoBody, PrismShop> REFRESH_PRISM_SHOP{GET, "/products/prism/refresh"};
inline constexpr Endpoint<PrismShopItem, PrismShop> BUY_PRISM_ITEM{POST, "/products/prism/item/buy"};
inline constexpr Endpoint<Members, Anything> AD_REWARD_READY{POST, "/products/video-ad/ready", {.background = true}};
inline constexpr Endpoint<Members, Anything> BUY_ESSENCE{POST, "/products/essence"};
inline constexpr Endpoint<Members, Anything> BUY_STICKER{POST, "/products/buy/stickers"};
inline constexpr Endpoint<Members, ClaimStampEventResponse> CLAIM_STAMP_EVENT{POST, "/stamp-event/claim"};

// DesktopChatProvider. CHANNEL_SUBSCRIBE needs the socket, since the channel's messages are pushed over it. A server
// without a hosted chat may never answer, so no failure of these counts as a lost connection.
inline constexpr Endpoint<Members, Anything> CHANNEL_SUBSCRIBE{
    POST, "/channel/subscribe", {.background = true, .forceSocket = true, .forceNonFatal = true}};
// Unlike CHANNEL_SUBSCRIBE this isn't bound to the socket, since no pushes are expected as a
// result.
inline constexpr Endpoint<Members, Anything> CHANNEL_UNSUBSCRIBE{
    POST, "/channel/unsubscribe", {.background = true, .forceNonFatal = true}};
inline constexpr Endpoint<Members, std::vector<Quib::Message>> CHANNEL_LATEST{
    POST, "/channel/latest", {.background = true, .forceNonFatal = true}};
inline constexpr Endpoint<Quib::Post, Anything> CHANNEL_PUBLISH{POST, "/channel/publish", {.background = true}};
inline constexpr Endpoint<Quib::Report, Anything> CHANNEL_REPORT{POST, "/channel/report", {.background = true}};
// With one attempt and silent failures, a report that doesn't get through is dropped rather than
// sent again.
inline constexpr Endpoint<Members, Anything> CHANNEL_ANALYTICS{
    POST, "/channel/analytics", {.background = true, .forceNonFatal = true, .maxAttempts = 1}};

} // namespace Tzor::Client::Endpoints
