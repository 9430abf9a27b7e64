/*
 * Keeps a guild's record and its members' accounts in step while players join, leave, change rank,
 * chat and earn experience. Membership is held twice, in the record's member list and in the
 * account's stat, so JoinGuild, RemoveMember and SetRank change both. Chat messages are identified
 * by their timestamps, under which the record also notes the sender's id: Post adds both, and
 * MakeRoom and TakeBackRequests remove both. Totals such as trophies and online members are
 * computed by Describe when asked for.
 */
#include "server/rules/Guilds.h"

#include "data/gamedata/GuildAndChat.h"
#include "data/gamedata/TableLookup.h"
#include "data/player/PlayerRecords.h"
#include "foundation/ConstantWrapper.h"
#include "server/Calendar.h"
#include "server/Endpoint.h"
#include "server/World.h"
#include "server/records/FindSurplus.h"
#include "server/rules/LiveEvents.h"
#include "server/rules/Mailbox.h"
#include "server/rules/Quests.h"
#include "server/rules/Rewards.h"
#include "server/rules/WordFilter.h"
#include "json/Find.h"

#include <algorithm>

namespace Tzor::Server {

using Model::ChatMessage;
using Model::GuildMessageTypes;
using Model::GuildUserStatus;

namespace {

constexpr int MAX_MESSAGES = 100; // of each kind but notices
constexpr int MAX_NOTICES = 30;

// Messages of one kind make room only for each other. So strangers who apply, or who join and leave again and again,
// push out neither what members wrote nor their requests for cards.
enum class MessageKind
{
    WRITTEN,
    CARD_REQUEST,
    APPLICATION,
    NOTICE,
};

MessageKind KindOf(GuildMessageTypes type)
{
    switch (type) {
    case GuildMessageTypes::ASK_DONATION:
        return MessageKind::CARD_REQUEST;
    case GuildMessageTypes::ASK_TO_JOIN:
        return MessageKind::APPLICATION;
    case GuildMessageTypes::JOINED_GUILD:
    case GuildMessageTypes::LEFT_GUILD:
    case GuildMessageTypes::USER_KICKED:
    case GuildMessageTypes::PROMOTED:
    case GuildMessageTypes::DEMOTED:
        return MessageKind::NOTICE;
    default:
        return MessageKind::WRITTEN;
    }
}

void MakeRoom(GuildRecord& record, const Account& sender, MessageKind kind)
{
    const auto isAlike = [&](const ChatMessage& message) { return KindOf(message.messageType) == kind; };
    const auto isTheirs = [&](const ChatMessage& message) {
        return Json::ValueOr(record.senders, message.timestamp) == sender.id;
    };
    const int most = kind == MessageKind::NOTICE ? MAX_NOTICES : MAX_MESSAGES;
    const auto findSurplus = [&] { return FindSurplus(record.messages, most, isAlike, isTheirs); };
    // A removal invalidates the iterator, so the search starts anew until FindSurplus reports
    // nothing more. The sender's entry goes first, while the message with its timestamp still
    // exists.
    for (auto surplus = findSurplus(); surplus != record.messages.end(); surplus = findSurplus()) {
        record.senders.erase(surplus->timestamp);
        record.messages.erase(surplus);
    }
}

Model::Gift MakeLevelGift(const Client::Gamedata::GuildExperienceData& level)
{
    Model::Gift gift{.id = "guild_level",
                     .subject = "ID_GUILD_LEVEL_UP_TITLE",
                     .from = "ID_GIFT_FROM",
                     .message = "ID_GUILD_LEVEL_GIFT_MESSAGE",
                     .timeStamp = UtcSeconds(),
                     .type = "gift"};
    for (const auto& reward : level.rewards)
        gift.items.push_back({reward.key, GetValue(reward)});
    return gift;
}

// After a request for cards, a player must wait before making another one. Ends the wait if the request has brought no
// cards.
void EndWaitForNextRequest(const World& world, const ChatMessage& request, Account& asking)
{
    const Client::Gamedata::ConstantWrapper constants(world.content.Gamedata());
    if (request.statusCounter > 0)
        return;
    // Of the two timers, the one to end is that whose reference is the requested item. A timer
    // started for another item stays.
    for (const std::string& id : {constants.GetCardDonationTimerTokenId(), constants.GetEpicCardDonationTimerTokenId()})
        if (const auto* timer = GetToken(*asking.inventory, id); timer && timer->referenceId == request.payload->itemId)
            RemoveToken(asking, id);
}

// Removes the requests of a member who leaves, since nobody could answer them any more. Clients that are online drop a
// request for cards by themselves.
void TakeBackRequests(World& world, GuildRecord& record, Account& leaver)
{
    const auto isTheirs = [&](const ChatMessage& message) {
        return Json::ValueOr(record.senders, message.timestamp) == leaver.id;
    };
    const auto isTheirRequest = [&](const ChatMessage& message) {
        return message.messageType == GuildMessageTypes::ASK_DONATION && isTheirs(message);
    };
    // Searched from the back, since messages are in order of time and a wait that still runs would
    // come from the latest request. This has to happen before the requests are erased below.
    const auto lastRequest = std::find_if(record.messages.rbegin(), record.messages.rend(), isTheirRequest);
    if (lastRequest != record.messages.rend())
        EndWaitForNextRequest(world, *lastRequest, leaver);
    for (ChatMessage& message : record.messages)
        if (message.messageType == GuildMessageTypes::FRIENDLY_BATTLE &&
            message.statusCounter == Model::CHALLENGE_OPEN && isTheirs(message))
            WithdrawOffer(world, record, message);
    // Erasing the sender's entry returns 1, so this condition clears the entry and selects the
    // message in one step. Offers of battles stay in the chat as withdrawn.
    std::erase_if(record.messages, [&](const ChatMessage& message) {
        return isTheirRequest(message) && record.senders.erase(message.timestamp);
    });
}

// To be called after a player has joined or left. A quest asks players to give cards to other members, so it comes and
// goes with the guild, and for a member who was or is alone also with the player.
void UpdateQuests(World& world, const GuildRecord& record, const Account& player)
{
    PushQuests(world, player);
    // A join that makes two members ends the other one's time alone, and a departure that leaves
    // one begins it. In a guild that still has three or more, the others see no difference.
    if (record.members.size() <= 2)
        for (const auto& [id, member] : record.members)
            if (id != player.id)
                PushQuests(world, *world.accounts.Find(id));
}

} // namespace

GuildRecord* FindGuild(World& world, const std::string& id)
{
    return world.guilds.Change(id);
}

GuildRecord* FindGuild(World& world, const Account& player)
{
    return FindGuild(world, player.stat->guildId);
}

WeeklyDeeds DeedsInWeek(const World& world, const std::string& id, const GuildMember& member, int64_t week)
{
    // Sample members have stored counts only for the week in which the world was made. For later weeks, their deeds are
    // computed.
    const auto count = [&](const WeeklyCount& counted, EventDeed deed) {
        return counted.week == week ? counted.count : SamplePoints(*world.accounts.Find(id), deed, StartOfWeek(week));
    };
    return {count(member.questScore, EventDeed::TOWER), count(member.weeklyDonations, EventDeed::DONATION)};
}

WeeklyDeeds DeedsThisWeek(const World& world, const std::string& id, const GuildMember& member)
{
    return DeedsInWeek(world, id, member, CurrentWeek());
}

// Sample players have no connection. Each counts as online for one hour in three.
bool IsOnline(const World& world, const Account& account)
{
    // The last character of the id shifts the hours. In hour 480000, an id ending in '0' (code 48)
    // gives 480048, which is divisible by 3, and is online. One ending in '1' gives 480049 and
    // comes online two hours later.
    return world.sockets.IsOnline(account.id) ||
           (account.sampleWinsPerWeek > 0 && (UtcSeconds() / 3600 + account.id.back()) % 3 == 0);
}

Model::Guild Describe(const World& world, const GuildRecord& record)
{
    // Donations and online members are added to what this copy holds, so the stored fields must be
    // zero for the sums to be right.
    Model::Guild guild = record.guild;
    int trophies = 0;
    for (const auto& [id, member] : record.members) {
        const Account& account = *world.accounts.Find(id);
        trophies += account.stat->trophies;
        guild.weeklyDonations += DeedsThisWeek(world, id, member).donations;
        guild.onlineUsers += IsOnline(world, account);
        if (member.status == GuildUserStatus::LEADER)
            guild.leaderNickname = account.user->nickname;
    }
    guild.trophies = std::to_string(trophies);
    guild.totalUsers = static_cast<int>(record.members.size());
    guild.maxUsers = Client::Gamedata::ConstantWrapper(world.content.Gamedata()).GetGuildMaxMembers();
    return guild;
}

std::vector<Model::Guild> RankGuilds(const World& world)
{
    std::vector<Model::Guild> guilds;
    for (const auto& [id, record] : world.guilds.All())
        guilds.push_back(Describe(world, record));
    // Trophies are text in the guild, so they are compared as numbers; as text, 900 would rank
    // above 1000. Guilds with equal trophies keep their order and still get different places: 500,
    // 500 and 300 become 1, 2 and 3.
    std::ranges::stable_sort(guilds, std::ranges::greater(),
                             [](const Model::Guild& guild) { return std::atoi(guild.trophies->c_str()); });
    for (size_t i = 0; i < guilds.size(); ++i)
        guilds[i].globalPosition = static_cast<int>(i + 1);
    return guilds;
}

std::vector<Model::GuildLeaderboard> ListMembers(const World& world, const GuildRecord& record)
{
    std::vector<Model::GuildLeaderboard> rows;
    for (const auto& [id, member] : record.members) {
        const Account& account = *world.accounts.Find(id);
        Model::GuildLeaderboard& row = rows.emplace_back();
        row.id = account.user->nickname.value_or("");
        row.refId = id;
        row.trophies = row.guildTrophies = account.stat->trophies;
        row.level = account.stat->level;
        row.onlineStatus = IsOnline(world, account);
        row.matchStatus = world.matches.FindRunning(id) != nullptr;
        row.guildStatus = member.status;
        row.donations = member.donations;
        row.score = DeedsThisWeek(world, id, member).towers;
    }
    RankRows(rows, &Model::LeaderboardInfo::trophies);
    return rows;
}

void TellMembers(World& world, const GuildRecord& record, std::string_view event, const Json::Value& payload,
                 std::string_view except)
{
    for (const auto& [id, member] : record.members)
        if (id != except)
            world.sockets.Push(id, event, payload);
}

// A guild's `xp` is its experience since the last level. At the highest level it stays 0.
void GainGuildExperience(World& world, GuildRecord& record, int xp)
{
    Model::Guild& guild = record.guild;
    const auto nextLevel = [&] { return Client::Gamedata::FindGuildLevel(world.content.Gamedata(), guild.level + 1); };
    guild.xp += xp;
    // What exceeds a level's need carries over, and one gain may bring several levels. At level 3
    // with 80, a gain of 150 makes 230; if level 4 needs 100 and level 5 needs 200, the guild ends
    // at level 4 with 130.
    for (const auto* next = nextLevel(); next && guild.xp >= next->expRequired; next = nextLevel()) {
        guild.xp -= next->expRequired;
        ++guild.level;
        for (const auto& [id, member] : record.members) {
            Account& account = *world.accounts.Change(id);
            // RaiseQuestReward reads the level from the account, so the copies there have to
            // follow.
            account.stat.Change().guildLevel = guild.level;
            if (!next->rewards.empty())
                SendMail(world, account, MakeLevelGift(*next));
        }
    }
    if (!nextLevel())
        guild.xp = 0;
    TellMembers(world, record, "/guild/update", Json::Write(Describe(world, record)));
}

int RaiseQuestReward(const World& world, const Account& player, const std::string& item, int amount)
{
    const auto* perks = Client::Gamedata::FindGuildPerks(world.content.Gamedata(), player.stat->guildLevel);
    // Outside a guild the account's level is 1, not 0, so the level alone doesn't tell whether
    // perks apply.
    if (!perks || player.stat->guildId.empty())
        return amount;
    // The raise is rounded up: an increase of 0.25 on 10 is 2.5, so 13 are given. Even a reward of
    // one thus gains something if the increase is above zero. The first match counts.
    for (const auto& increase : perks->questItemsIncrease)
        if (increase.key == item)
            return amount + static_cast<int>(std::ceil(static_cast<float>(amount) * GetValue(increase)));
    return amount;
}

ChatMessage& Post(World& world, GuildRecord& record, const Account& from, GuildMessageTypes type,
                  const std::string& text, const std::optional<Model::ChatMessagePayload>& payload)
{
    auto& messages = record.messages;
    MakeRoom(record, from, KindOf(type));
    const int64_t now = UtcMilliseconds();
    // Timestamps must be unique and rising, since they serve as the messages' ids. Two messages in
    // millisecond 5000 get 5000 and 5001, and if the clock then goes back to 4990, the next gets
    // 5002.
    const int64_t previous = messages.empty() ? 0 : messages.back().timestamp;
    const auto member = record.members.find(from.id);
    messages.push_back({.from = from.user->nickname.value_or(""),
                        .message = FilterWords(text),
                        .timestamp = std::max(now, previous + 1),
                        .room = record.guild.id.value_or(""),
                        .messageType = type,
                        .guildStatus = member == record.members.end() ? GuildUserStatus::NONE : member->second.status,
                        .payload = payload});
    // The message itself carries a nickname, not an account's id, so later checks of who sent it
    // rely on this entry.
    record.senders[messages.back().timestamp] = from.id;
    Announce(world, record, messages.back());
    return messages.back();
}

void Announce(World& world, const GuildRecord& record, const ChatMessage& message)
{
    TellMembers(world, record, "/chat/message-received", Json::Write(message));
}

// A timestamp that belongs to a message of another type gives null, just like an unknown one.
ChatMessage* FindMessage(GuildRecord& record, int64_t timestamp, GuildMessageTypes type)
{
    auto* found = Json::FindRow(record.messages, timestamp, &ChatMessage::timestamp);
    return found && found->messageType == type ? found : nullptr;
}

// The request must have a payload. If one donor gives twice, the counter is 2 and donatedBy names
// them twice, while donationNicknames has a single entry, as it is keyed by the hash. A counter
// above zero also keeps the asking player's wait from being ended early.
void CountDonation(ChatMessage& request, const Account& donor)
{
    const std::string hash = donor.user->shortHash.value_or("");
    ++request.statusCounter;
    request.donatedBy.push_back(hash);
    request.donationNicknames[hash] = request.payload->currentDonator = donor.user->nickname.value_or("");
}

void CloseOffer(World& world, const Match& match)
{
    // The first side is the host, whose guild has the offer. The match must already be among the
    // host's matches, or else the offer is closed without its result.
    const Account& host = *world.accounts.Find(match.sides[0].account);
    GuildRecord* record = FindGuild(world, host);
    ChatMessage* offer = record ? FindMessage(*record, match.offer, GuildMessageTypes::FRIENDLY_BATTLE) : nullptr;
    const auto fought = std::ranges::find(host.matches, match.id, &Model::MatchInfo::matchId);
    if (!offer)
        return;
    offer->statusCounter = Model::CHALLENGE_FOUGHT;
    if (fought != host.matches.end())
        offer->payload->matchData = *fought;
    Announce(world, *record, *offer);
}

void WithdrawOffer(World& world, GuildRecord& record, ChatMessage& offer)
{
    // This needs the sender's entry, so an offer has to be withdrawn before that is erased.
    world.matchmaking.TakeOffer(record.senders[offer.timestamp], offer.timestamp);
    offer.statusCounter = Model::CHALLENGE_WITHDRAWN;
    Announce(world, record, offer);
}

// Changes the account alone; the guild's member list is up to the caller. Without a guild, the
// fields return to those of a player in none.
void SetMembership(Account& player, const Model::Guild* guild, GuildUserStatus status)
{
    Model::UserStat& stat = player.stat.Change();
    stat.guildId = guild ? guild->id.value_or("") : "";
    stat.guildName = guild ? guild->name : "";
    stat.guildIcon = guild ? guild->icon : "";
    stat.guildLevel = guild ? guild->level : 1;
    stat.guildUserStatus = status;
    stat.guildJoinAtSeconds = guild ? static_cast<int>(UtcSeconds()) : 0;
}

std::optional<Client::ResponseError> JoinGuild(World& world, const std::string& guildId, Account& player,
                                               const Model::ChatMessagePayload& payload)
{
    GuildRecord* record = FindGuild(world, guildId);
    if (!record)
        return Refuse(404, "ID_ERROR_JOINING_GUILD");
    if (!player.stat->guildId.empty())
        return Refuse(409, "ID_ERROR_USER_ALREADY_IN_GUILD");
    const Model::Guild guild = Describe(world, *record);
    if (guild.totalUsers >= guild.maxUsers)
        return Refuse(409, "ID_ERROR_GUILD_FULL");
    // The newcomer has to be in the list before the notice is posted, or else TellMembers would
    // pass them over.
    record->members[player.id] = {};
    SetMembership(player, &guild, GuildUserStatus::MEMBER);
    Post(world, *record, player, GuildMessageTypes::JOINED_GUILD, "", payload);
    UpdateQuests(world, *record, player);
    return {};
}

void SetRank(GuildRecord& record, Account& member, GuildUserStatus status)
{
    // The member must already be in the record, since the brackets would add an entry for anyone
    // else.
    member.stat.Change().guildUserStatus = record.members[member.id].status = status;
}

void RemoveMember(World& world, GuildRecord& record, Account& player)
{
    // Requests are taken back, and this week's towers counted, while the player's entry is still
    // there: both steps read the record as it was with them in it.
    TakeBackRequests(world, record, player);
    record.questScoreOfLeavers.Add(DeedsThisWeek(world, player.id, record.members[player.id]).towers);
    record.members.erase(player.id);
    SetMembership(player, nullptr, GuildUserStatus::NONE);
    if (record.members.empty()) {
        // With the last member the guild ends, along with its channel's history. The record is
        // gone after this, so callers must not use it afterwards unless they know that members
        // remain.
        world.channels.history.Erase(*record.guild.id);
        world.guilds.Erase(*record.guild.id);
        return;
    }
    ChooseLeader(world, record);
    UpdateQuests(world, record, player);
}

void ChooseLeader(World& world, GuildRecord& record)
{
    // The lowest status value counts as the highest rank, and among equals the first in the list
    // is taken. If that one leads already, nothing changes. The list must not be empty, which is
    // why RemoveMember deals with that case first.
    const auto& [id, next] = *std::ranges::min_element(
        record.members, {}, [](const auto& member) { return static_cast<int>(member.second.status); });
    if (next.status != GuildUserStatus::LEADER)
        SetRank(record, *world.accounts.Change(id), GuildUserStatus::LEADER);
}

} // namespace Tzor::Server
