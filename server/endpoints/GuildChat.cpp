// The chat of a guild, with the cards that members give away and the friendly battles that they offer.

#include "data/gamedata/GuildAndChat.h"
#include "data/gamedata/Leagues.h"
#include "data/gamedata/TableLookup.h"
#include "data/guild/DonationReward.h"
#include "data/player/PlayerRecords.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/text/Text.h"
#include "server/Calendar.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"
#include "server/matches/Results.h"
#include "server/rules/Guilds.h"
#include "server/rules/LiveEvents.h"
#include "server/rules/Quests.h"
#include "server/rules/Rewards.h"
#include "server/sample/GuildLife.h"

namespace Tzor::Server {

using Client::Gamedata::FindByPK;
using Model::ChatMessage;
using Model::GuildMessageTypes;

namespace {

// The limit for the texts that go with replays and battle offers, and for chat messages whenever
// the game data has no positive limit of its own. A limit of 0 there thus means 300, not that
// nothing may be sent.
constexpr int DEFAULT_MESSAGE_LENGTH = 300; // UTF-16 units

// Reads a table that is indexed by rarity. A rarity outside the table gives 0, which both callers
// treat as not allowed: with {40, 10}, rarity 1 gives 10, while rarity 2 gives 0, so
// AskForDonation refuses the request and Donate the gift.
int AtRarity(const std::vector<int>& amounts, int rarity)
{
    return rarity >= 0 && static_cast<size_t>(rarity) < amounts.size() ? amounts[rarity] : 0;
}

// Battles are fought on the levels of the leagues. Without a level, each player sees that of their own league.
bool IsBattlefield(const Call& call, const std::string& level)
{
    const auto levels = Client::Gamedata::GetAllLevelIDs(call.world.content.Gamedata());
    return level.empty() || std::ranges::count(levels, level) > 0;
}

} // namespace

// Copies the message, so that the reply doesn't depend on the guild's record, where later posts
// can move messages. The donation count is that of the player who makes the call, not of the
// message's sender.
Reply ShowMessage(const Call& call, const ChatMessage& message)
{
    return Model::ChatMessageResponseWrapper{std::make_shared<ChatMessage>(message), call.Player().donations.Today()};
}

Reply ConnectToChat(Call& call)
{
    GuildRecord* record = FindGuild(call.world, call.Player());
    if (!record)
        return Refuse();
    // Runs before the copy below, so that a message it adds to the record is already in this
    // reply.
    ShareSampleCards(call.world, *record);
    Model::ConnectResponse response;
    for (const ChatMessage& message : record->messages)
        response.lastMessages.push_back(std::make_shared<ChatMessage>(message));
    return response;
}

Reply SendChatMessage(Call& call)
{
    const int allowed = Client::Gamedata::ConstantWrapper(call.world.content.Gamedata()).GetMaxChatMessageLength();
    const std::string text = call.Text("msg");
    GuildRecord* record = FindGuild(call.world, call.Player());
    if (!record || text.empty() ||
        static_cast<int>(Trevane::Utf16Length(text)) > (allowed > 0 ? allowed : DEFAULT_MESSAGE_LENGTH))
        return Refuse();
    return ShowMessage(call, Post(call.world, *record, call.Player(), GuildMessageTypes::TEXT, text));
}

Reply ShareReplay(Call& call)
{
    GuildRecord* record = FindGuild(call.world, call.Player());
    const Json::Value* match = call.Member("match_data");
    const std::string text = call.Text("message");
    if (!record || !match || Trevane::Utf16Length(text) > DEFAULT_MESSAGE_LENGTH)
        return Refuse();
    // Only the match's ID is taken from what the client sends. The payload that gets posted is the
    // server's own entry for that match, which FindWatchable has to find for this player.
    const auto sent = Json::Read<Model::MatchInfo>(*match);
    const Model::MatchInfo* own = FindWatchable(call.world, call.Player(), sent.matchId);
    if (!own)
        return Refuse();
    return ShowMessage(call, Post(call.world, *record, call.Player(), GuildMessageTypes::SHARE_REPLAY, text,
                                  Model::ChatMessagePayload{.matchData = *own}));
}

// The player's league decides how many cards a request brings, and how long the next request has to wait. A request for
// an epic card also starts a longer wait for the next epic one.
Reply AskForDonation(Call& call)
{
    const auto& gamedata = call.world.content.Gamedata();
    const Client::Gamedata::ConstantWrapper constants(gamedata);
    Account& player = call.Player();
    GuildRecord* record = FindGuild(call.world, player);
    const auto* card = FindByPK(gamedata.cards, call.Text("itemId"));
    const auto* league = Client::Gamedata::GetLeagueByIndex(gamedata, player.stat->league);
    // Also covers a missing card or league: either gives 0 and is refused below, which is why the
    // later lines may use both pointers unchecked.
    const int wanted = card && league ? AtRarity(league->guildRequestAmounts, card->rarity) : 0;
    const bool isEpic = card && card->rarity >= static_cast<int>(GameplayCommon::RarityTypes::EPIC);
    const int64_t now = UtcSeconds();
    const bool isEpicTime = constants.GetEpicDonationTimeStart() < now && now < constants.GetEpicDonationTimeEnd();
    if (!record || wanted < 1 || !FindCard(player, card->id) || (isEpic && !isEpicTime))
        return Refuse();

    // The timers are gathered first, then all checked, and only then set, so a refused request
    // starts none of them. An epic card brings two: with 8 and 24 hours, the next ordinary request
    // waits 8 hours and the next epic one 24.
    std::vector<Model::InventoryToken> timers;
    const auto addTimer = [&](std::string id, int hours) {
        timers.push_back({.id = std::move(id),
                          .expiresAt = static_cast<int>(now + hours * SECONDS_IN_HOUR),
                          .referenceId = card->id});
    };
    addTimer(constants.GetCardDonationTimerTokenId(), league->guildRequestHours);
    if (isEpic)
        addTimer(constants.GetEpicCardDonationTimerTokenId(), league->guildRequestHoursEpic);
    for (const Model::InventoryToken& timer : timers)
        if (const auto* earlier = GetToken(*player.inventory, timer.id); earlier && earlier->expiresAt > now)
            return Refuse();
    for (const Model::InventoryToken& timer : timers)
        SetToken(player, timer);
    return ShowMessage(call, Post(call.world, *record, player, GuildMessageTypes::ASK_DONATION, "",
                                  Model::ChatMessagePayload{.donationMax = wanted, .itemId = card->id}));
}

// Moves one card from the caller to the player who asked for it. All tests come before the first
// change, so a refusal leaves the cards and counters as they were.
Reply Donate(Call& call)
{
    const auto& gamedata = call.world.content.Gamedata();
    Account& donor = call.Player();
    GuildRecord* record = FindGuild(call.world, donor);
    ChatMessage* request =
        record ? FindMessage(*record, call.Number("messageId"), GuildMessageTypes::ASK_DONATION) : nullptr;
    const auto* card = request ? FindByPK(gamedata.cards, *request->payload->itemId) : nullptr;
    const auto* league = Client::Gamedata::GetLeagueByIndex(gamedata, donor.stat->league);
    Account* receiver = request ? call.world.accounts.Change(record->senders[request->timestamp]) : nullptr;
    Model::UserCard* given = card ? FindCard(donor, card->id) : nullptr;
    const std::string hash = donor.user->shortHash.value_or("");
    // Testing `given` first guards the rest: it is set only if the card, and so the request and
    // the record, were found. The receiver must still be a member, and donors can't serve their
    // own request. With a limit of 2 for the rarity, a donor whose hash is already listed twice is
    // refused.
    if (!given || !league || receiver == &donor || !record->members.contains(receiver->id) || given->accumulated < 1 ||
        request->statusCounter >= request->payload->donationMax ||
        std::ranges::count(request->donatedBy, hash) >= AtRarity(league->guildDonateAmounts, card->rarity) ||
        donor.donations.Today() >= league->guildMaxDailyDonationsAmount)
        return Refuse();

    donor.cards.ChangeSilently(); // the donor's client removes the card itself when it gets the reply
    --given->accumulated;
    Give(*receiver, gamedata, card->id, 1, Told::BY_SERVER);
    donor.donations.Add();
    CountForQuests(call.world, donor, QuestCondition::DONATIONS);
    CountForLiveEvents(donor, EventDeed::DONATION);
    // The same donation is counted in several places: by day for the daily limit, in the player's
    // stat, and in the member's entry both as a total and by week.
    ++donor.stat.Change().donations;
    ++record->members[donor.id].donations;
    record->members[donor.id].weeklyDonations.Add();
    // Worked out from the guild's level before this donation's experience is added, so a donation
    // that raises the level is still paid by the old one. The same amount of experience goes to
    // the donor and to the guild.
    const auto reward = Client::Gamedata::GetDonationReward(gamedata, card->rarity, record->guild.level);
    Give(donor, gamedata, "sc", reward.softCurrency);
    GainExperience(donor, gamedata, reward.xp);
    GainGuildExperience(call.world, *record, reward.xp);

    // Comes before Announce and the reply, as both show the request with this donation counted.
    CountDonation(*request, donor);
    Announce(call.world, *record, *request);
    return ShowMessage(call, *request);
}

Reply OfferFriendlyBattle(Call& call)
{
    GuildRecord* record = FindGuild(call.world, call.Player());
    Search search = SearchWithDeck(call, call.Number("selected_deck"));
    const std::string text = call.Text("message");
    search.levelId = call.Text("level_id");
    if (!record || search.info.cards.empty() || Trevane::Utf16Length(text) > DEFAULT_MESSAGE_LENGTH ||
        !IsBattlefield(call, search.levelId))
        return Refuse();
    // A player has at most one open offer in the guild, so a new one replaces the earlier one.
    // This has to run before Post; otherwise the loop would find the new offer and withdraw that
    // too.
    for (ChatMessage& earlier : record->messages)
        if (earlier.messageType == GuildMessageTypes::FRIENDLY_BATTLE &&
            earlier.statusCounter == Model::CHALLENGE_OPEN && record->senders[earlier.timestamp] == call.Player().id)
            WithdrawOffer(call.world, *record, earlier);
    const ChatMessage& message =
        Post(call.world, *record, call.Player(), GuildMessageTypes::FRIENDLY_BATTLE, text,
             Model::ChatMessagePayload{.userTrophies = call.Player().stat->trophies, .levelId = search.levelId});
    // A message's timestamp also serves as its ID. It ties the search to the chat entry:
    // AcceptFriendlyBattle passes the same number to TakeOffer.
    search.offer = message.timestamp;
    call.world.matchmaking.Offer(search);
    const int seconds = Client::Gamedata::ConstantWrapper(call.world.content.Gamedata()).GetPVPFriendlyBattleTimeout();
    // Captures IDs rather than the record or the message, since either may be gone or moved when
    // the timer fires. An offer that has been accepted or withdrawn by then is left alone. The
    // world is held by reference and has to outlive the schedule.
    call.world.schedule.After(seconds, [&world = call.world, guild = *record->guild.id, id = message.timestamp] {
        GuildRecord* record = FindGuild(world, guild);
        ChatMessage* offer = record ? FindMessage(*record, id, GuildMessageTypes::FRIENDLY_BATTLE) : nullptr;
        if (offer && offer->statusCounter == Model::CHALLENGE_OPEN)
            WithdrawOffer(world, *record, *offer);
    });
    return ShowMessage(call, message);
}

// Withdraws the player's offer of a friendly battle. A client that has given it up before it knew the message asks
// twice: see Matchmaking::Cancel. Once somebody has accepted, the battle takes place: the request is refused, but the
// player sees no error.
Reply WithdrawFriendlyBattle(Call& call)
{
    GuildRecord* record = FindGuild(call.world, call.Player());
    const int64_t id = call.Number("message_id");
    ChatMessage* offer = record ? FindMessage(*record, id, GuildMessageTypes::FRIENDLY_BATTLE) : nullptr;
    // Refuses a status above CHALLENGE_OPEN, not every status other than it. An offer that is
    // already withdrawn thus passes, isn't withdrawn again, and its message is returned as a
    // success.
    if (!offer || record->senders[id] != call.Player().id || offer->statusCounter > Model::CHALLENGE_OPEN)
        return Client::ResponseError{.message = "ID_ERROR_PROCESSING_REQUEST", .statusCode = 400, .silent = true};
    if (offer->statusCounter == Model::CHALLENGE_OPEN)
        WithdrawOffer(call.world, *record, *offer);
    return ShowMessage(call, *offer);
}

Reply AcceptFriendlyBattle(Call& call)
{
    GuildRecord* record = FindGuild(call.world, call.Player());
    const int64_t id = call.Number("message_id");
    ChatMessage* message = record ? FindMessage(*record, id, GuildMessageTypes::FRIENDLY_BATTLE) : nullptr;
    const Search search = SearchWithDeck(call, call.Number("selected_deck"));
    if (!message || record->senders[id] == call.Player().id || search.info.cards.empty())
        return Refuse();
    // TakeOffer decides whether the battle can still take place, so it comes before any change to
    // the message. If matchmaking no longer holds the offer, the message stays as it was and the
    // player is told that it has expired.
    const auto offer = call.world.matchmaking.TakeOffer(record->senders[id], id);
    if (!offer)
        return Refuse(404, "ID_20_GUILDS_FRIENDLYBATTLE_EXPIRED");
    message->statusCounter = Model::CHALLENGE_ACCEPTED;
    message->payload->targetId = call.Player().user->nickname.value_or("");
    message->payload->friendlyAcceptTimestamp = UtcMilliseconds();
    Announce(call.world, *record, *message);
    call.world.matchmaking.StartBetween(*offer, search);
    return {};
}

} // namespace Tzor::Server
