/*
 * Makes accounts and guilds agree on who belongs where, in an order that matters. Accounts first
 * get the ids they are stored under, then each guild's member list is checked and written into the
 * accounts, and at last accounts that still name a guild which doesn't list them are cleared.
 * Guilds left empty are erased on the way.
 */
#include "server/rules/Mending.h"

#include "engine/Log.h"
#include "server/World.h"
#include "server/rules/Guilds.h"

namespace Tzor::Server {

using Model::GuildUserStatus;

namespace {

// The ids of records that may go while they are looked at.
template <class T> std::vector<std::string> IdsIn(const Records<T>& records)
{
    std::vector<std::string> ids;
    for (const auto& [id, record] : records.All())
        ids.push_back(id);
    return ids;
}

// The guild's list says who its members are, unless a player is in another guild that lists them too.
void MendMembers(World& world, const std::string& guildId)
{
    GuildRecord& record = *world.guilds.Find(guildId);
    record.guild.id = guildId;
    std::erase_if(record.members, [&](const auto& entry) {
        const auto& [id, member] = entry;
        Account* account = world.accounts.Find(id);
        const GuildRecord* other = account ? FindGuild(world, *account) : nullptr;
        // If two guilds list a player whose account names neither, the first one visited claims
        // the account through SetMembership, and the second then drops the player here.
        const bool isElsewhere = other && other != &record && other->members.contains(id);
        if (!account || isElsewhere)
            Engine::LogWarning("guild {} loses member {}, who isn't there", guildId, id);
        else if (other != &record)
            SetMembership(*account, &record.guild, member.status);
        return !account || isElsewhere;
    });
    if (record.members.empty()) {
        Engine::LogWarning("guild {} is gone, since nobody is in it", guildId);
        world.channels.history.Erase(guildId);
        world.guilds.Erase(guildId);
        // The record has been erased, so nothing may use it from here on.
        return;
    }
    ChooseLeader(world, record);
}

// Members answer some messages, which then concern the sender.
void MendMessages(World& world, GuildRecord& record)
{
    std::erase_if(record.messages, [&](const Model::ChatMessage& message) {
        const auto sender = record.senders.find(message.timestamp);
        // A message without an entry in `senders` goes as well as one whose sender has no account.
        const bool isKnown = sender != record.senders.end() && world.accounts.All().contains(sender->second);
        if (!isKnown)
            Engine::LogWarning("a message of guild {} is gone with its sender", *record.guild.id);
        return !isKnown;
    });
}

} // namespace

void MendReferences(World& world)
{
    for (const auto& [id, known] : world.accounts.All())
        if (known.id != id)
            world.accounts.Find(id)->id = id;
    // Works on a copy of the ids, because MendMembers may erase the guild, which is also why it is
    // looked up again afterwards.
    for (const std::string& id : IdsIn(world.guilds)) {
        MendMembers(world, id);
        if (GuildRecord* record = world.guilds.Find(id))
            MendMessages(world, *record);
    }
    for (const auto& [id, known] : world.accounts.All()) {
        const std::string& guildId = known.stat->guildId;
        const GuildRecord* guild = std::as_const(world.guilds).Find(guildId);
        if (!guildId.empty() && !(guild && guild->members.contains(id))) {
            // Logged before the change, since guildId refers to the account's own data.
            Engine::LogWarning("player {} is in no guild, since {} isn't theirs", id, guildId);
            SetMembership(*world.accounts.Find(id), nullptr, GuildUserStatus::NONE);
        }
    }
}

} // namespace Tzor::Server
