#include "server/sample/GuildLife.h"

#include "data/gamedata/Leagues.h"
#include "data/gamedata/TableLookup.h"
#include "server/Calendar.h"
#include "server/World.h"
#include "server/rules/Guilds.h"
#include "server/rules/Rewards.h"
#include "server/sample/SampleTexts.h"

#include <algorithm>

namespace Tzor::Server {

using Model::ChatMessage;
using Model::GuildMessageTypes;
using Sample::Conversation;

namespace {

constexpr double SECONDS_BETWEEN_LOOKS = 20; // how often sample members look at their guild
constexpr double SECONDS_TO_ANSWER = 25;     // in a conversation
constexpr int64_t MS_FOR_A_CARD = 40'000;
constexpr int64_t MS_OF_SILENCE = 12 * 60'000; // between two conversations, and between two welcomes
constexpr int CARDS_OF_A_DONOR = 4;

using Members = std::vector<const Account*>; // in the order of their ids

bool IsSample(const Account* account)
{
    return account && account->sampleWinsPerWeek > 0;
}

const Account* SenderOf(const World& world, const GuildRecord& record, const ChatMessage& message)
{
    return world.accounts.Find(Json::ValueOr(record.senders, message.timestamp));
}

// The guild's sample members who are shown as online, or all of them if nobody is.
Members SampleMembers(const World& world, const GuildRecord& record)
{
    Members all, online;
    for (const auto& [id, member] : record.members)
        if (const Account* account = world.accounts.Find(id); IsSample(account)) {
            all.push_back(account);
            if (IsOnline(world, *account))
                online.push_back(account);
        }
    return online.empty() ? all : online;
}

bool IsCardDue(const ChatMessage& request)
{
    return request.statusCounter < request.payload->donationMax &&
           request.statusCounter < (UtcMilliseconds() - request.timestamp) / MS_FOR_A_CARD;
}

void GiveCard(World& world, ChatMessage& request, Account& asking, const Members& donors)
{
    Give(asking, world.content.Gamedata(), *request.payload->itemId, 1, Told::BY_SERVER);
    CountDonation(request, *donors[(request.timestamp + request.statusCounter / CARDS_OF_A_DONOR) % donors.size()]);
}

// Gives one card to each request that is due. Further cards wait for the next call, since clients add one card for each
// message.
void AnswerRequests(World& world, const GuildRecord& record, const Members& donors)
{
    for (const ChatMessage& request : record.messages) {
        const Account* asking = SenderOf(world, record, request);
        if (request.messageType != GuildMessageTypes::ASK_DONATION || !IsCardDue(request) || !asking ||
            IsSample(asking))
            continue;
        GuildRecord& changed = *FindGuild(world, *record.guild.id);
        GiveCard(world, *FindMessage(changed, request.timestamp, request.messageType),
                 *world.accounts.Change(asking->id), donors);
        Announce(world, record, request);
    }
}

// Posts the line at the index `turn`, and later the rest of the conversation. Ends early if one of the speakers or the
// guild is gone.
void Say(World& world, const std::string& guild, const Conversation& lines, const std::array<std::string, 2>& speakers,
         size_t turn)
{
    GuildRecord* record = FindGuild(world, guild);
    const std::string& speaker = speakers[turn % speakers.size()];
    if (!record || !record->members.contains(speaker))
        return;
    Post(world, *record, *world.accounts.Find(speaker), GuildMessageTypes::TEXT, lines[turn]);
    if (turn + 1 < lines.size())
        world.schedule.After(SECONDS_TO_ANSWER,
                             [&world, guild, &lines, speakers, turn] { Say(world, guild, lines, speakers, turn + 1); });
}

// When this text was last said in the guild's chat; 0 if the chat doesn't hold it any more.
int64_t LastHeard(const GuildRecord& record, const char* text)
{
    const auto found = std::find_if(record.messages.rbegin(), record.messages.rend(),
                                    [&](const ChatMessage& message) { return message.message == text; });
    return found == record.messages.rend() ? 0 : found->timestamp;
}

void StartConversation(World& world, const GuildRecord& record, const Members& members, const Sample::Talk& talk)
{
    const auto lastHeard = [&](const Conversation& lines) { return LastHeard(record, lines[0]); };
    const Conversation& lines = *std::ranges::min_element(talk.conversations, {}, lastHeard);
    const int64_t now = UtcMilliseconds();
    if (members.size() < 2 || now - lastHeard(lines) < SECONDS_IN_DAY * 1000)
        return;
    const size_t first = now / MS_OF_SILENCE % members.size();
    Say(world, *record.guild.id, lines, {members[first]->id, members[(first + 1) % members.size()]->id}, 0);
}

// Welcomes whoever has just joined, or begins a conversation if the sample members were silent for a while.
void SayAWord(World& world, const GuildRecord& record, const Members& members)
{
    int64_t lastWord = 0, lastNewcomer = 0;
    for (const ChatMessage& message : record.messages) {
        const Account* sender = SenderOf(world, record, message);
        if (message.messageType == GuildMessageTypes::TEXT && IsSample(sender))
            lastWord = message.timestamp;
        else if (message.messageType == GuildMessageTypes::JOINED_GUILD && sender && !IsSample(sender))
            lastNewcomer = message.timestamp;
    }
    const Sample::Talk& talk = Sample::TalkIn(members.front()->user->language);
    const int64_t now = UtcMilliseconds();
    if (lastNewcomer > lastWord && now - LastHeard(record, talk.welcome) > MS_OF_SILENCE)
        Post(world, *FindGuild(world, *record.guild.id), *members[lastNewcomer % members.size()],
             GuildMessageTypes::TEXT, talk.welcome);
    else if (now - lastWord > MS_OF_SILENCE)
        StartConversation(world, record, members, talk);
}

} // namespace

void LiveInGuilds(World& world)
{
    for (const auto& [id, guild] : world.guilds.All()) {
        if (std::ranges::none_of(guild.members,
                                 [&](const auto& member) { return world.sockets.IsOnline(member.first); }))
            continue;
        const Members members = SampleMembers(world, guild);
        if (members.empty())
            continue;
        AnswerRequests(world, guild, members);
        SayAWord(world, guild, members);
    }
    world.schedule.After(SECONDS_BETWEEN_LOOKS, [&world] { LiveInGuilds(world); });
}

void ShareSampleCards(World& world, GuildRecord& record)
{
    const Members members = SampleMembers(world, record);
    if (members.empty())
        return;
    for (ChatMessage& request : record.messages) {
        const Account* asking = SenderOf(world, record, request);
        if (request.messageType == GuildMessageTypes::ASK_DONATION && asking && !IsSample(asking))
            while (IsCardDue(request))
                GiveCard(world, request, *world.accounts.Change(asking->id), members);
    }
    // The time is in the future if the clock was wrong for a while.
    if (std::abs(UtcSeconds() - record.sampleRequestAt) >= SECONDS_IN_DAY)
        AskForSampleCards(world, record, *members[CurrentDay() % members.size()]);
}

ChatMessage* AskForSampleCards(World& world, GuildRecord& record, const Account& asking)
{
    const auto& gamedata = world.content.Gamedata();
    const auto* league = Client::Gamedata::GetLeagueByIndex(gamedata, asking.stat->league);
    record.sampleRequestAt = UtcSeconds();
    for (const std::string& id : asking.deck->userDecks[0]->cards)
        if (league && !league->guildRequestAmounts.empty() &&
            Client::Gamedata::FindByPK(gamedata.cards, id)->rarity == 0)
            return &Post(world, record, asking, GuildMessageTypes::ASK_DONATION, "",
                         Model::ChatMessagePayload{.donationMax = league->guildRequestAmounts[0], .itemId = id});
    return nullptr;
}

} // namespace Tzor::Server
