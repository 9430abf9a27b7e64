/*
 * Declares the functions that answer the clients' requests, and the few helpers that several
 * handler files share. A handler takes the Call, reads its arguments and the calling player from
 * it, changes the world through it and returns a Reply, which can hold a model, a refusal or
 * nothing. The guild handlers show the usual path: they look up the guild's record, test rank and
 * limits, change the record, tell the members and often end in ShowMessage, so that the caller
 * gets the message as it now stands. Offers of friendly battles also pass through the matchmaking,
 * with a search that SearchWithDeck has made.
 */
#pragma once
// The handlers, by the file that holds them. The paths that they answer are in endpoints/Endpoints.cpp.

#include "model/events/Leaderboard.h"
#include "model/guild/ChatMessage.h"
#include "model/guild/Guild.h"
#include "server/Endpoint.h"
#include "server/matches/Matchmaking.h"
#include "server/matches/RunningMatches.h"

namespace Tzor::Server {

// Logins.cpp
Reply CreateGuest(Call& call);
Reply LoginGuest(Call& call);
Reply LoginToken(Call& call);
Reply Register(Call& call);
Reply LoginPassword(Call& call);
Reply LoginFacebook(Call& call);
Reply LoginGameCenter(Call& call);
Reply LoginGooglePlay(Call& call);
Reply LinkFacebook(Call& call);
Reply LinkGameCenter(Call& call);
Reply LinkGooglePlay(Call& call);
Reply GetLinkCode(Call& call);
Reply UseLinkCode(Call& call);

// GraphicsQuality.cpp
Reply GetDeviceProfile(Call& call);

// Players.cpp
Reply GiveConsent(Call& call);
Reply SetNickname(Call& call);
Reply SetPushToken(Call& call);
Reply GetStat(Call& call);
Reply CheckDailyRewards(Call& call);
Reply SearchUser(Call& call);
Reply GetProfile(Call& call);
Reply AcknowledgePush(Call& call);

// Cards.cpp
Reply GetCards(Call& call);
Reply GetDecks(Call& call);
Reply UpdateDecks(Call& call);
Reply SelectDeck(Call& call);
Reply LevelUpCard(Call& call);

// Matches.cpp
Reply RequestRankedMatch(Call& call);
Reply RequestFirstMatch(Call& call);
Reply RequestTrainingMatch(Call& call);
Reply RequestTournamentMatch(Call& call);
Reply CancelMatchRequest(Call& call);
Reply OfferDirectMatch(Call& call);
Reply AcceptDirectMatch(Call& call);
Reply SetReadyForMatch(Call& call);
Reply PlayCard(Call& call);
Reply SendEmote(Call& call);
Reply SendCheer(Call& call);
Reply CheckConnection(Call& call);
Reply VerifyConnection(Call& call);
Reply GetMatchCommands(Call& call);
Reply CompleteMatch(Call& call);
Reply ReconnectToMatch(Call& call);
Reply RejoinMatch(Call& call);
Reply LeaveMatch(Call& call);
Reply SpectateMatch(Call& call);
Reply GetMatchHistory(Call& call);
Reply GetLatestMatches(Call& call);
Reply GetMatchReplay(Call& call);
Reply SendRevengeMessage(Call& call);
Reply SimulateMatch(Call& call);
Reply SimulateSnapshots(Call& call);

// Settings.cpp
Reply GetSettings(Call& call);
Reply CompleteStep(Call& call);
Reply CompleteSteps(Call& call);
Reply ChooseCard(Call& call);
Reply SaveOptions(Call& call);
Reply CompleteRating(Call& call);

// Inventory.cpp
Reply GetInventory(Call& call);
Reply SellItem(Call& call);
Reply CraftGem(Call& call);
Reply UsePotion(Call& call);

// Mailbox.cpp
Reply GetGifts(Call& call);
Reply ClaimGift(Call& call);
Reply AnswerGuildInvite(Call& call);

// Quests.cpp
Reply GetAchievements(Call& call);
Reply ClaimAchievement(Call& call);

// Guilds.cpp
Reply CreateGuild(Call& call);
// Changes the guild's settings but not its name, which is ignored if the client sends one.
Reply UpdateGuild(Call& call);
// Success doesn't mean membership: for a guild that isn't open, the reply holds the same guild
// information while the application waits for an officer.
Reply AskToJoinGuild(Call& call);
Reply LeaveGuild(Call& call);
Reply GetGuildInfo(Call& call);
Reply GetOwnGuildInfo(Call& call);
Reply SearchGuilds(Call& call);
// The status of the returned message tells the outcomes apart: answered if the applicant has
// joined, moot if they already had a guild.
Reply ApproveMember(Call& call);
Reply DenyMember(Call& call);
Reply KickMember(Call& call);
Reply PromoteMember(Call& call);
Reply DemoteMember(Call& call);
// Any member may invite, not only officers.
Reply InviteToGuild(Call& call);
// Only officers may send this mail, and an empty message is refused.
Reply MailGuild(Call& call);
Reply GetGuildMembers(Call& call);

// GuildQuest.cpp
Reply GetGuildQuest(Call& call);
// Refused unless the quest is completed and the player hasn't claimed it yet. The reply holds the
// rewards and the quest as it stands after the claim.
Reply ClaimGuildQuest(Call& call);
// Takes the guild's ID from the client, so the caller can look at other guilds than their own.
Reply RankGuildQuest(Call& call);

// GuildChat.cpp
Reply ConnectToChat(Call& call);
Reply SendChatMessage(Call& call);
Reply ShareReplay(Call& call);
Reply AskForDonation(Call& call);
Reply Donate(Call& call);
// The offer is withdrawn after the time set in the game data unless somebody accepts it first.
Reply OfferFriendlyBattle(Call& call);
Reply WithdrawFriendlyBattle(Call& call);
// The reply is empty on success; the changed message goes out through Announce.
Reply AcceptFriendlyBattle(Call& call);

// Channels.cpp
Reply SubscribeToChannel(Call& call);
Reply UnsubscribeFromChannel(Call& call);
Reply GetLatestOfChannel(Call& call);
Reply PublishToChannel(Call& call);
Reply ReportChannelMessage(Call& call);

// Tournaments.cpp
Reply GetTournament(Call& call);
Reply JoinTournament(Call& call);
Reply DraftCard(Call& call);
Reply QuitTournament(Call& call);
Reply ClaimTournamentPrize(Call& call);
Reply ClaimOneTimeReward(Call& call);

// Rankings.cpp
Reply RankAllPlayers(Call& call);
Reply RankPreviousSeason(Call& call);
Reply RankRainbowPlayers(Call& call);
Reply RankRainbowGuilds(Call& call);
Reply GetRainbowPositions(Call& call);
Reply GetSeason(Call& call);
Reply RankLocalPlayers(Call& call);
Reply RankFriends(Call& call);
Reply RankAllGuilds(Call& call);
Reply RankLocalGuilds(Call& call);

// LiveEvents.cpp
Reply GetLiveEvents(Call& call);
Reply RankEventPlayers(Call& call);
Reply RankEventGuilds(Call& call);
Reply ListDuels(Call& call);
Reply RequestDuel(Call& call);
Reply CompleteDuel(Call& call);
Reply RankDuels(Call& call);

// Rankings.cpp; LiveEvents.cpp uses them too.
inline constexpr size_t BOARD_ROWS = 100;
// The caller works out the position and the score beforehand. The overloads differ in whom the row
// is for, a player or a guild.
Model::UserLeaderboardInfo MakeBoardRow(const Account& account, int position, int score);
Model::GuildsLeaderboardInfo MakeBoardRow(const Model::Guild& guild, int position, int score);

// Used by Logins.cpp and Players.cpp.
inline constexpr size_t MAX_PUSH_TOKEN = 4096;

// GuildChat.cpp; Guilds.cpp uses it too.
Reply ShowMessage(const Call& call, const Model::ChatMessage& message);

// Matches.cpp; GuildChat.cpp uses it too. The search is for a match with this deck of the player. If there is no such
// deck, the search's `info.cards` is empty.
Search SearchWithDeck(const Call& call, int64_t deckIndex);

// Store.cpp
Reply GetProducts(Call& call);
Reply GetStore(Call& call);
Reply BuyProduct(Call& call);
Reply ClaimSubscription(Call& call);
Reply GetCardShop(Call& call);
Reply RefreshCardShop(Call& call);
Reply BuyFromCardShop(Call& call);
Reply BuySoftCurrency(Call& call);
Reply BuySticker(Call& call);
Reply ClaimStampReward(Call& call);

// Chests.cpp
Reply StartChestTimer(Call& call);
Reply HurryChest(Call& call);
Reply ClaimStarChest(Call& call);
Reply GrantAdReward(Call& call);
// Differs in form from the other handlers: whoever calls it has to pick the chest and find out
// first whether it is unlocked.
Reply OpenBattleChest(Call& call, const Model::Product& chest, bool isUnlocked); // a locked chest costs the full price
Reply OpenFreeChest(Call& call); // the chest of the player's league, even if the client asks for an earlier league's

} // namespace Tzor::Server
