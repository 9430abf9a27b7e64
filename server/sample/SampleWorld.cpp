/*
 * Fills a new world with invented guilds, players and chat, and can invite a player to one of
 * those guilds. Inhabit drives one Settlement through the guild plans, then the players without a
 * guild, then the moderator. AddGuild makes members with AddPlayer, which deals each a deck, and
 * then lets them talk in FillChat. One random generator and one player counter serve all of this,
 * so the order of the calls decides who gets which name and numbers. Ids are computed from names,
 * which lets SendSampleInvitation find its guild without a stored id.
 */
#include "server/sample/SampleWorld.h"

#include "data/gamedata/Cards.h"
#include "data/gamedata/GuildAndChat.h"
#include "data/gamedata/Leagues.h"
#include "data/gamedata/TableLookup.h"
#include "server/Calendar.h"
#include "server/World.h"
#include "server/rules/Guilds.h"
#include "server/rules/Mailbox.h"
#include "server/rules/NewPlayer.h"
#include "server/sample/GuildLife.h"
#include "server/sample/SampleChannels.h"
#include "server/sample/SampleTexts.h"

#include <random>
#include <span>

namespace Tzor::Server {

using GameplayCommon::CardTypes;
using Model::ChatMessage;
using Model::GuildMessageTypes;
using Model::GuildUserStatus;

namespace {

// One sample player in 20 has linked a social account, and so is listed among everybody's friends (RankFriends).
constexpr int PLAYERS_TO_A_FRIEND = 20;

class Settlement
{
public:
    explicit Settlement(World& world) : world(world), gamedata(world.content.Gamedata()) {}

    Account& AddPlayer(int trophies, std::string name = {}); // makes up a name if none is given
    void AddGuild(const Sample::GuildPlan& plan);
    // Draws from 0 to limit - 1. A limit of 0 or less gives 0 and uses up no random number, so
    // callers needn't check for an empty range.
    int Below(int limit) { return limit > 0 ? static_cast<int>(random() % limit) : 0; }

private:
    void DealDeck(Account& account);
    void FillChat(GuildRecord& record, const std::vector<Account*>& members,
                  std::span<const Sample::Conversation> conversations);

    World& world;
    const Client::Gamedata::GamedataWrapper& gamedata;
    // The seed is fixed, so each run draws the same sequence. One more or one fewer draw anywhere
    // shifts everything drawn after it.
    std::mt19937 random{7};
    int players = 0;
};

// The same name gives the same id, so no two players may share a name, nor two guilds.
std::string SampleId(std::string_view name)
{
    return Accounts::Digest(name).substr(0, 24);
}

GuildUserStatus RankAt(int place)
{
    return place == 0  ? GuildUserStatus::LEADER
           : place < 3 ? GuildUserStatus::CO_LEADER
           : place < 7 ? GuildUserStatus::ELDER
                       : GuildUserStatus::MEMBER;
}

Account& Settlement::AddPlayer(int trophies, std::string name)
{
    const int number = players++;
    if (name.empty())
        name = std::string(Sample::NAME_STARTS[number % std::size(Sample::NAME_STARTS)]) +
               Sample::NAME_ENDS[number % std::size(Sample::NAME_ENDS)];
    Account& account = world.accounts.Create(SampleId(name));
    SetUpNewPlayer(account, gamedata);
    account.gifts.clear();

    Model::User& user = account.user.Change();
    user.nickname = name;
    user.requireConsent = false;
    user.country = Sample::COUNTRIES[Below(std::size(Sample::COUNTRIES))];
    if (number % PLAYERS_TO_A_FRIEND == 0)
        user.facebook = Model::UserAuthService{.id = account.id.substr(0, 16)};

    Model::UserStat& stat = account.stat.Change();
    stat.trophies = trophies;
    // With 1200 trophies this gives level 6 or 7, unless the game data ends lower, and the wins
    // below come to between 108 and 257.
    stat.level = std::min(3 + trophies / 380 + Below(2), Client::Gamedata::GetMaxLevel(gamedata.playerExperience));
    stat.totalWins = 8 + trophies / 12 + Below(trophies / 8);
    stat.totalThreeStarWins = stat.totalWins / (3 + Below(4));
    stat.donations = Below(trophies);
    if (const auto* league = Client::Gamedata::GetLeagueByTrophies(gamedata, trophies))
        stat.league = stat.highestLeague = league->number;
    const int best = trophies + Below(120);
    account.pvp = {.highestTrophies = best,
                   .totalWins = stat.totalWins,
                   .lastSeasonTrophies = best - trophies % 13 * trophies / 80, // up to 15 per cent less
                   .currentSeasonHighestTrophies = best};
    account.sampleWinsPerWeek = 2 + trophies / 90;
    // Comes after the league and the level are set, because both decide which cards are dealt and
    // how strong they are.
    DealDeck(account);
    return account;
}

// Apart from a beginner's cards, sample players own only those of their one deck, which keeps the stored world small.
void Settlement::DealDeck(Account& account)
{
    std::vector<const Client::Gamedata::CardModel*> choice;
    for (const auto& card : gamedata.cards.items)
        if (Client::Gamedata::IsDeckCard(card) && card.arenaUnlock <= account.stat->league &&
            Client::Gamedata::GetAvailableType(card) == Client::Gamedata::AvailableType::AVAILABLE)
            choice.push_back(&card);

    auto& decks = account.deck.Change().userDecks;
    auto& owned = account.cards.Change().userCards;
    decks.resize(1);
    for (std::string& slot : decks[0]->cards) {
        if (choice.empty())
            break;
        const auto drawn = choice.begin() + Below(std::ssize(choice));
        slot = (*drawn)->id;
        // A beginner's card with the same id goes first, so that the card isn't owned twice.
        std::erase_if(owned, [&](const auto& card) { return card->id == slot; });
        // Each step of rarity costs two levels: a level 7 player has a card of rarity 1 at level 4
        // or 3. No card drops below level 1.
        const int level = std::max(1, account.stat->level - 1 - 2 * (*drawn)->rarity - Below(2));
        owned.push_back(std::make_shared<Model::UserCard>(Model::UserCard{slot, level}));
        // Keeps the card from filling a second slot. This has to wait until `drawn` is no longer
        // read.
        choice.erase(drawn);
    }
}

void Settlement::AddGuild(const Sample::GuildPlan& plan)
{
    // At the top there is no next level, and xp is then 0. Otherwise it is 20 to 79 per cent of
    // what the next level requires.
    const auto* nextLevel = Client::Gamedata::FindGuildLevel(gamedata, plan.level + 1);
    GuildRecord& record = world.guilds[SampleId(plan.name)];
    record.guild = {.id = SampleId(plan.name),
                    .name = plan.name,
                    .guildType = plan.type,
                    .message = plan.description,
                    .icon = fmt::format("pf_guild_icon_{:02}", plan.badge),
                    .region = plan.region,
                    .minPoints = plan.minPoints,
                    .xp = nextLevel ? nextLevel->expRequired * (20 + Below(60)) / 100 : 0,
                    .level = plan.level};

    std::vector<Account*> members;
    for (int place = 0; place < plan.members; ++place) {
        // The leader has exactly the best trophies, the others from `least` to one below that:
        // with 400 and 1900, from 400 to 1899. If `least` isn't below the best, they all get
        // `least`.
        const int least = std::max(plan.minPoints, 60);
        Account& account = AddPlayer(place == 0 ? plan.bestTrophies : least + Below(plan.bestTrophies - least));
        account.user.Change().language = plan.language;
        GuildMember& member = record.members[account.id];
        member.status = RankAt(place);
        member.donations = account.stat->donations;
        member.weeklyDonations.Add(std::max(0, Below(30 * plan.level) - 10));
        member.questScore.Add(std::max(0, Below(16) - 3));
        SetMembership(account, &record.guild, member.status);
        // Moves the join time back by 4 to 93 days from its value after SetMembership, so it has
        // to follow that call.
        account.stat.Change().guildJoinAtSeconds -= (4 + Below(90)) * SECONDS_IN_DAY;
        // The pointers are kept while more accounts are created, so accounts must stay at their
        // address.
        members.push_back(&account);
    }
    // FillChat reads members[3] for the promotion, so it needs at least four members.
    if (members.size() > 3)
        FillChat(record, members, Sample::TalkIn(plan.language).conversations);
}

// The messages are posted now, and then moved back over the last three days.
void Settlement::FillChat(GuildRecord& record, const std::vector<Account*>& members,
                          std::span<const Sample::Conversation> conversations)
{
    const int count = static_cast<int>(members.size());
    // The rounds take consecutive conversations from here and wrap around. There must be at least
    // one, since their number is a divisor.
    const int opening = Below(std::ssize(conversations));
    Post(world, record, *members.back(), GuildMessageTypes::JOINED_GUILD, "");
    for (int round = 0; round < 5; ++round) {
        const int first = (round * 3 + 1) % count;
        // The offset of 1 to count - 1 makes the second speaker differ from the first.
        const Account* speakers[] = {members[first], members[(first + 1 + Below(count - 1)) % count]};
        if (round == 1)
            Post(world, record, *members[0], GuildMessageTypes::PROMOTED, "",
                 Model::ChatMessagePayload{.targetId = *members[3]->user->nickname});
        if (ChatMessage* request = round > 2 ? AskForSampleCards(world, record, *speakers[0]) : nullptr)
            for (int given = Below(request->payload->donationMax / 2); given > 0; --given)
                CountDonation(*request, *speakers[1]);
        int turn = 0;
        for (const char* line : conversations[(opening + round) % conversations.size()])
            Post(world, record, *speakers[turn++ % 2], GuildMessageTypes::TEXT, line);
    }

    // The map is keyed by timestamp, so it is rebuilt along with the times. Taking the old one out
    // first keeps old and new keys apart; at() throws if a message has no sender there.
    const auto senders = std::exchange(record.senders, {});
    auto time = UtcMilliseconds();
    int age = 0;
    for (auto message = record.messages.rbegin(); message != record.messages.rend(); ++message) {
        // From newest to oldest the gaps grow: 25 to 34 minutes, then 50 to 59, then 75 to 84.
        // Each gap is positive, so the order holds and no two messages share a time.
        time -= (++age * 25 + Below(10)) * int64_t(60'000);
        record.senders[time] = senders.at(std::exchange(message->timestamp, time));
    }
}

} // namespace

void Inhabit(World& world)
{
    Settlement settlement(world);
    for (const Sample::GuildPlan& plan : Sample::GUILDS)
        settlement.AddGuild(plan);
    for (int i = 0; i < Sample::PLAYERS_WITHOUT_GUILD; ++i)
        settlement.AddPlayer(60 + settlement.Below(1500));
    FillChannels(world, settlement.AddPlayer(1200, Sample::MODERATOR));
}

void SendSampleInvitation(World& world, Account& player)
{
    const GuildRecord* record = FindGuild(world, SampleId(Sample::INVITING_GUILD));
    if (!record)
        return;
    const Model::Guild& guild = record->guild;
    // The sender is whichever member comes first in the container, not necessarily the leader, so
    // the guild needs at least one.
    PutMail(player, {.id = "guild_invite",
                     .from = world.accounts.Find(record->members.begin()->first)->user->nickname.value_or(""),
                     .timeStamp = UtcSeconds(),
                     .type = "guild_invite",
                     .payload = Model::GiftMessagePayload{
                         .guildId = *guild.id, .guildName = guild.name, .guildIcon = guild.icon}});
}

} // namespace Tzor::Server
