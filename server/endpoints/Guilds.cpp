// Making, finding, joining and running guilds.

#include "server/rules/Guilds.h"

#include "foundation/ConstantWrapper.h"
#include "foundation/text/NamePattern.h"
#include "foundation/text/Text.h"
#include "server/Calendar.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"
#include "server/rules/Mailbox.h"
#include "server/rules/Rewards.h"
#include "server/rules/WordFilter.h"

#include <algorithm>

namespace Tzor::Server {

using Client::ClientErrorCodes::FORBIDDEN;
using Model::ChatMessage;
using Model::GuildMessageTypes;
using Model::GuildUserStatus;

namespace {

// Further matches are dropped, so the order that SearchGuilds gives its guilds decides which ones
// the player sees.
constexpr size_t MAX_GUILDS_FOUND = 50;
// In bytes where it is compared with size(), unlike the guild's description, which is measured in
// UTF-16 units.
constexpr size_t MAX_GUILD_TEXT = 1000;
constexpr int MAX_MINIMUM = 1'000'000;

// The badge of a guild for which nobody has picked one. Clients then send an empty id.
constexpr char UNPICKED_BADGE[] = "guild_icon_none";

// A smaller GuildUserStatus is a higher rank.
bool OutRanks(const Account& player, GuildUserStatus status)
{
    // NONE is tested apart, so that a player outside a guild outranks nobody, whatever value NONE
    // has. The comparison is strict: players of equal rank don't outrank each other.
    return player.stat->guildUserStatus != GuildUserStatus::NONE && player.stat->guildUserStatus < status;
}

bool IsOfficer(const Account& player)
{
    return OutRanks(player, GuildUserStatus::ELDER);
}

// Takes the guild from the ranking rather than from the record, as its position and online count
// are read from there. The result of the search is used without a check, so the record has to be
// among the world's guilds already; CreateGuild stores it before calling this.
Model::GuildInfoResponse Inform(Call& call, const GuildRecord& record)
{
    const auto ranking = RankGuilds(call.world);
    const auto guild = std::make_shared<Model::Guild>(*std::ranges::find(ranking, record.guild.id, &Model::Guild::id));
    return {.guild = guild,
            .globalPosition = guild->globalPosition,
            .onlineCount = guild->onlineUsers,
            .dailyDonations = call.Player().donations.Today()};
}

// Copies the settings that a guild's officers may change. False if they aren't acceptable.
bool TakeDescription(const Call& call, const Model::Guild& sent, Model::Guild& guild)
{
    // Everything that can be refused is tested before the first assignment, so UpdateGuild, which
    // passes the live guild, leaves it untouched on false. The name isn't copied: it stays as
    // CreateGuild set it.
    const Client::Gamedata::ConstantWrapper constants(call.world.content.Gamedata());
    if (static_cast<int>(Trevane::Utf16Length(sent.message)) > constants.GetGuildDescriptionLength() ||
        sent.icon.size() > MAX_GUILD_TEXT || sent.region.size() > MAX_GUILD_TEXT)
        return false;
    guild.message = sent.message;
    guild.icon = sent.icon.empty() ? UNPICKED_BADGE : sent.icon;
    guild.region = sent.region;
    // Any type other than OPEN becomes ASK_TO_JOIN, so no unknown value is stored.
    guild.guildType =
        sent.guildType == Model::GuildTypes::OPEN ? Model::GuildTypes::OPEN : Model::GuildTypes::ASK_TO_JOIN;
    // Minimums out of range are moved to the nearest bound: -5 becomes 0 and 2,000,000 becomes
    // 1,000,000.
    guild.minPoints = std::clamp(sent.minPoints, 0, MAX_MINIMUM);
    return true;
}

// A search filter that is absent, empty or "*" sets no restriction. Callers may dereference the
// filter only when this is false.
bool IsAny(const std::optional<std::string>& filter)
{
    return !filter || filter->empty() || filter == "*";
}

struct Target
{
    GuildRecord* guild = nullptr;
    Account* account = nullptr;
};

// Finds a member of the player's guild whom the player outranks.
std::optional<Target> FindSubordinate(Call& call, std::string_view nameInBody)
{
    GuildRecord* guild = FindGuild(call.world, call.Player());
    Account* account = call.world.accounts.ChangeByNickname(call.Text(nameInBody));
    // Since outranking is strict, players can't pick themselves or somebody of their own rank: a
    // co-leader can't remove another co-leader.
    if (!guild || !account || !guild->members.contains(account->id) ||
        !OutRanks(call.Player(), account->stat->guildUserStatus))
        return {};
    return Target{guild, account};
}

// Officers can promote members up to their own rank. A guild has one leader, so a leader who promotes somebody to
// leader steps down.
Reply ChangeRank(Call& call, int steps, GuildMessageTypes type)
{
    const auto target = FindSubordinate(call, "userId");
    // A step of -1 promotes and 1 demotes. The target starts strictly below the caller, so one
    // step up reaches the caller's own rank at most, and only a leader can make somebody leader.
    const auto status = target ? static_cast<GuildUserStatus>(int(target->account->stat->guildUserStatus) + steps)
                               : GuildUserStatus::NONE;
    // Demoting a plain member would go past MEMBER and is refused. The officer test is needed
    // besides FindSubordinate, because an elder outranks members too.
    if (!target || status > GuildUserStatus::MEMBER || !IsOfficer(call.Player()))
        return Refuse(FORBIDDEN);
    SetRank(*target->guild, *target->account, status);
    if (status == GuildUserStatus::LEADER)
        SetRank(*target->guild, call.Player(), GuildUserStatus::CO_LEADER);
    Post(call.world, *target->guild, call.Player(), type, "",
         Model::ChatMessagePayload{.targetId = target->account->user->nickname.value_or("")});
    return {};
}

// Builds the mail from the guild fields in the sender's own stat, so these have to match the
// guild; UpdateGuild refreshes the icon there.
Model::Gift WriteMail(const Call& call, const std::string& type, const std::string& message)
{
    const Model::UserStat& stat = *call.Player().stat;
    return {.id = type,
            .subject = stat.guildName,
            .from = call.Player().user->nickname.value_or(""),
            .message = FilterWords(message),
            .timeStamp = UtcSeconds(),
            .type = type,
            .payload = Model::GiftMessagePayload{
                .guildId = stat.guildId, .guildName = stat.guildName, .guildIcon = stat.guildIcon}};
}

// An application to join the guild, which an officer answers.
struct Application
{
    GuildRecord* guild = nullptr;
    ChatMessage* message = nullptr;
    Account* applicant = nullptr;
};

// Finds only applications that are still open, so one that an officer has answered can't be
// answered again. The message pointer is good only until the next post to the guild.
std::optional<Application> FindApplication(Call& call)
{
    GuildRecord* guild = FindGuild(call.world, call.Player());
    ChatMessage* message =
        guild ? FindMessage(*guild, call.Number("messageId"), GuildMessageTypes::ASK_TO_JOIN) : nullptr;
    if (!message || message->statusCounter != Model::APPLICATION_OPEN || !IsOfficer(call.Player()))
        return {};
    return Application{guild, message, call.world.accounts.Change(guild->senders[message->timestamp])};
}

} // namespace

Reply CreateGuild(Call& call)
{
    const Client::Gamedata::ConstantWrapper constants(call.world.content.Gamedata());
    Account& player = call.Player();
    auto sent = call.Body<Model::Guild>();
    // Trimmed first, so that the length, the pattern and the search for a taken name all use the
    // name as it will be stored.
    sent.name = Trevane::TrimName(sent.name);
    const auto length = static_cast<int>(Trevane::Utf16Length(sent.name));
    const int allowed = constants.GetGuildNameMaxLength();
    auto& guilds = call.world.guilds;
    const bool isTaken =
        std::ranges::any_of(guilds.All(), [&](const auto& entry) { return entry.second.guild.name == sent.name; });
    // The new guild exists only in this local record until the last line, so a refusal leaves no
    // guild behind.
    GuildRecord record{.guild = {.id = NewId(), .name = sent.name, .level = 1}, .questWeek = CurrentWeek()};
    if (!player.stat->guildId.empty())
        return Refuse(409, "ID_ERROR_USER_ALREADY_IN_GUILD");
    if (isTaken)
        return Refuse(409, "ID_ERROR_GUILD_NAME_TAKEN");
    // A minimum below 1 in the game data counts as 1, so an empty name is refused. A maximum of 0
    // or less falls back to MAX_NAME_LENGTH.
    if (length < std::max(constants.GetGuildNameMinLength(), 1) ||
        length > (allowed > 0 ? allowed : Trevane::MAX_NAME_LENGTH) ||
        !Trevane::MatchesPattern(sent.name, constants.GetGuildNameRegexExpression()))
        return Refuse(400, "ID_ERROR_GUILD_NAME_INVALID");
    if (HasCoarseWords(sent.name) || HasCoarseWords(sent.message))
        return Refuse(400, COARSE_WORDS_ERROR);
    // Paying comes last: || stops at an unacceptable description, so the cost is taken only when
    // nothing else can refuse the guild.
    if (!TakeDescription(call, sent, record.guild) ||
        !Pay(player, Client::Consumables::Types::SOFT_CURRENCY, constants.GetGuildCreateCost()))
        return Refuse();

    record.members[player.id] = {.status = GuildUserStatus::LEADER};
    SetMembership(player, &record.guild, GuildUserStatus::LEADER);
    return Inform(call, guilds[*record.guild.id] = record);
}

Reply UpdateGuild(Call& call)
{
    GuildRecord* record = FindGuild(call.world, call.Player());
    if (!record || !IsOfficer(call.Player()))
        return Refuse(FORBIDDEN);
    const auto sent = call.Body<Model::Guild>();
    if (HasCoarseWords(sent.message))
        return Refuse(400, COARSE_WORDS_ERROR);
    if (!TakeDescription(call, sent, record->guild))
        return Refuse();
    const Model::Guild guild = Describe(call.world, *record);
    // The members' stats hold a copy of the guild's icon, which WriteMail reads. Without this loop
    // they would keep the old one.
    for (const auto& [id, member] : record->members)
        call.world.accounts.Change(id)->stat.Change().guildIcon = guild.icon;
    TellMembers(call.world, *record, "/guild/update", Json::Write(guild), call.Player().id);
    return guild;
}

// An open guild takes the player at once. In other guilds, the officers get a message to answer.
Reply AskToJoinGuild(Call& call)
{
    Account& player = call.Player();
    GuildRecord* record = FindGuild(call.world, call.Text("guild"));
    // The trophy minimum applies to open guilds as well as to applications.
    if (!record || player.stat->trophies < record->guild.minPoints)
        return Refuse(400, "ID_ERROR_JOINING_GUILD");
    if (record->guild.guildType == Model::GuildTypes::OPEN) {
        if (const auto error = JoinGuild(call.world, *record->guild.id, player))
            return *error;
        return Inform(call, *record);
    }
    // A repeated request posts no second application but still gets the guild's information, as
    // the first did. An answered application doesn't count, so the player may ask again.
    const bool hasAsked = std::ranges::any_of(record->messages, [&](const ChatMessage& message) {
        return message.messageType == GuildMessageTypes::ASK_TO_JOIN &&
               message.statusCounter == Model::APPLICATION_OPEN && record->senders[message.timestamp] == player.id;
    });
    if (!player.stat->guildId.empty())
        return Refuse(409, "ID_ERROR_USER_ALREADY_IN_GUILD");
    if (!hasAsked)
        Post(call.world, *record, player, GuildMessageTypes::ASK_TO_JOIN, Shorten(call.Text("msg"), MAX_GUILD_TEXT),
             Model::ChatMessagePayload{.userLevel = player.stat->level, .userTrophies = player.stat->trophies});
    return Inform(call, *record);
}

Reply LeaveGuild(Call& call)
{
    Account& player = call.Player();
    GuildRecord* record = FindGuild(call.world, player);
    if (!record)
        return Refuse();
    // Posted while the player is still a member. RemoveMember comes last, and the record isn't
    // used after it.
    Post(call.world, *record, player, GuildMessageTypes::LEFT_GUILD, "");
    RemoveMember(call.world, *record, player);
    return {};
}

Reply GetGuildInfo(Call& call)
{
    const GuildRecord* record = FindGuild(call.world, call.Text("guild"));
    return record ? Reply(Inform(call, *record)) : Refuse(404);
}

Reply GetOwnGuildInfo(Call& call)
{
    const GuildRecord* record = FindGuild(call.world, call.Player());
    // Having no guild is a normal state for the caller, so the reply is empty here, while
    // GetGuildInfo answers 404 for an unknown ID.
    return record ? Reply(Inform(call, *record)) : Reply();
}

// Guilds whose leader has the player's language come first.
Reply SearchGuilds(Call& call)
{
    const auto query = call.Body<Model::SearchGuildQuery>();
    std::vector<Model::Guild> guilds = RankGuilds(call.world);
    // stable_partition keeps the order of the ranking within both groups.
    std::stable_partition(guilds.begin(), guilds.end(), [&](const Model::Guild& guild) {
        const Account* leader = call.world.accounts.FindByNickname(guild.leaderNickname.value_or(""));
        return leader && leader->user->language == call.Player().user->language;
    });
    Model::GuildSearchResponse response;
    for (Model::Guild& guild : guilds) {
        // The name is matched anywhere and without regard to case: "dra" finds "Red Dragons". The
        // type is compared as the enum's number in text. A maxMembers of 0 or less sets no upper
        // limit, and canJoin keeps guilds that have a free place and ask for no more trophies than
        // the player has.
        const bool fits =
            (IsAny(query.name) ||
             Trevane::ToUpper(guild.name).find(Trevane::ToUpper(*query.name)) != std::string::npos) &&
            (IsAny(query.region) || guild.region == query.region) &&
            (IsAny(query.guildType) || query.guildType == std::to_string(static_cast<int>(guild.guildType))) &&
            guild.totalUsers >= query.minMembers && (query.maxMembers <= 0 || guild.totalUsers <= query.maxMembers) &&
            guild.minPoints >= query.minPoints && guild.level >= query.level &&
            (!query.canJoin || (guild.totalUsers < guild.maxUsers && guild.minPoints <= call.Player().stat->trophies));
        // The guild is moved out of the list only here, after all its fields have been tested.
        if (fits && response.guilds.size() < MAX_GUILDS_FOUND)
            response.guilds.push_back(std::make_shared<Model::Guild>(std::move(guild)));
    }
    return response;
}

Reply ApproveMember(Call& call)
{
    const auto application = FindApplication(call);
    if (!application)
        return Refuse(FORBIDDEN);
    const auto error = JoinGuild(call.world, *application->guild->guild.id, *application->applicant,
                                 {.approverNickname = call.Player().user->nickname.value_or("")});
    // An applicant who has joined a guild in the meantime makes the application moot, which closes
    // it. Any other error is returned and leaves it open, so that it can be approved later.
    if (error && error->message != "ID_ERROR_USER_ALREADY_IN_GUILD")
        return *error;
    // Joining has posted a message, which can move the application's message in memory. So it is looked up again.
    ChatMessage& message = *FindMessage(*application->guild, call.Number("messageId"), GuildMessageTypes::ASK_TO_JOIN);
    message.statusCounter = error ? Model::APPLICATION_MOOT : Model::APPLICATION_ANSWERED;
    Announce(call.world, *application->guild, message);
    return ShowMessage(call, message);
}

Reply DenyMember(Call& call)
{
    const auto application = FindApplication(call);
    if (!application)
        return Refuse(FORBIDDEN);
    // Denial and approval set the same status: it says only that the application has been
    // answered.
    application->message->statusCounter = Model::APPLICATION_ANSWERED;
    Announce(call.world, *application->guild, *application->message);
    return ShowMessage(call, *application->message);
}

Reply KickMember(Call& call)
{
    const auto target = FindSubordinate(call, "targetId");
    if (!target)
        return Refuse(FORBIDDEN);
    // A copy, so that the reply doesn't depend on the guild's messages after the removal.
    // Outranking the target is enough here; the caller needn't be an officer.
    const ChatMessage message =
        Post(call.world, *target->guild, call.Player(), GuildMessageTypes::USER_KICKED, "",
             Model::ChatMessagePayload{.targetId = target->account->user->nickname.value_or("")});
    RemoveMember(call.world, *target->guild, *target->account);
    return ShowMessage(call, message);
}

Reply PromoteMember(Call& call)
{
    return ChangeRank(call, -1, GuildMessageTypes::PROMOTED);
}

Reply DemoteMember(Call& call)
{
    return ChangeRank(call, 1, GuildMessageTypes::DEMOTED);
}

Reply InviteToGuild(Call& call)
{
    Account* invited = call.world.accounts.ChangeByNickname(call.Text("nickname"));
    const std::string& guild = call.Player().stat->guildId;
    if (!invited || guild.empty() || !invited->stat->guildId.empty())
        return Refuse();
    // A second invitation from the same guild succeeds without another mail.
    if (std::ranges::count(invited->guildInvites, guild) > 0)
        return {};
    // The invitation is noted only once SendMail has succeeded, so a failed one can be tried
    // again.
    if (!SendMail(call.world, *invited, WriteMail(call, "guild_invite", "")))
        return Refuse();
    invited->guildInvites.push_back(guild);
    return {};
}

Reply MailGuild(Call& call)
{
    const GuildRecord* record = FindGuild(call.world, call.Player());
    const std::string message = call.Text("message");
    if (!record || !IsOfficer(call.Player()) || message.empty() || message.size() > MAX_GUILD_TEXT)
        return Refuse(FORBIDDEN);
    // The sender is a member too and gets the mail as well.
    for (const auto& [id, member] : record->members)
        SendMail(call.world, *call.world.accounts.Change(id), WriteMail(call, "guild_mail", message));
    return {};
}

Reply GetGuildMembers(Call& call)
{
    const GuildRecord* record = FindGuild(call.world, call.Text("guild"));
    if (!record)
        return Refuse(404);
    // Lists each member with this week's donations, as a board of its own beside the rows from
    // ListMembers.
    Model::WeeklyLeaderboard donations{.type = "w_don"};
    for (const auto& [id, member] : record->members)
        donations.items.push_back({id, DeedsThisWeek(call.world, id, member).donations});
    return Model::GuildLeaderboardResponse{ListMembers(call.world, *record), {donations}};
}

} // namespace Tzor::Server
