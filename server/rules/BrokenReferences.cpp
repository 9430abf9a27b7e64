#include "server/rules/BrokenReferences.h"

#include "engine/Log.h"
#include "foundation/ConstantWrapper.h"
#include "server/World.h"
#include "server/rules/Decks.h"
#include "server/rules/Guilds.h"
#include "server/rules/TournamentCalendar.h"

namespace Tzor::Server {

using Model::GuildUserStatus;

namespace {

// Drops members who have no account, or whose account names another guild that lists them too. The accounts of all
// other members are made to name this guild.
void MendMembers(World& world, const std::string& guildId, GuildRecord& record)
{
    record.guild.id = guildId;
    std::erase_if(record.members, [&](const auto& entry) {
        const auto& [id, member] = entry;
        Account* account = world.accounts.Change(id);
        const GuildRecord* other = account ? FindGuild(world, *account) : nullptr;
        const bool isElsewhere = other && other != &record && other->members.contains(id);
        if (!account || isElsewhere)
            Engine::LogWarning("guild {} loses member {}, who isn't there", guildId, id);
        else if (other != &record)
            SetMembership(*account, &record.guild, member.status);
        return !account || isElsewhere;
    });
    if (!record.members.empty())
        ChooseLeader(world, record);
}

// Drops requests whose sender is gone, since answering one changes the sender's account.
void MendMessages(const World& world, GuildRecord& record)
{
    using enum Model::GuildMessageTypes;
    std::erase_if(record.messages, [&](const Model::ChatMessage& message) {
        const bool isAnswered = message.messageType == ASK_TO_JOIN || message.messageType == ASK_DONATION ||
                                message.messageType == FRIENDLY_BATTLE;
        const auto sender = record.senders.find(message.timestamp);
        const bool isKnown = sender != record.senders.end() && world.accounts.Find(sender->second);
        if (isAnswered && !isKnown)
            Engine::LogWarning("a request in the chat of guild {} is gone with its sender", *record.guild.id);
        return isAnswered && !isKnown;
    });
    for (Model::ChatMessage& message : record.messages)
        if (message.messageType == FRIENDLY_BATTLE && message.statusCounter == Model::CHALLENGE_OPEN)
            message.statusCounter = Model::CHALLENGE_WITHDRAWN; // offers of battles aren't stored (Matchmaking.h)
}

// Completes decks that can't be played, since a client can't save one deck while another is broken. A tournament that
// was entered with such a deck goes on with a whole one.
void MendDecks(World& world, const Account& known)
{
    const auto& gamedata = world.content.Gamedata();
    if (known.deck->userDecks.empty()) // the stored record was damaged
        world.accounts.Change(known.id)->deck.Change().userDecks.resize(DECKS);
    for (size_t i = 0; i < known.deck->userDecks.size(); ++i)
        if (const auto& deck = known.deck->userDecks[i]; !deck || !IsPlayable(known, gamedata, *deck)) {
            Engine::LogWarning("deck {} of player {} gets other cards, since it can't be played", i, known.id);
            const Model::UserDeck wanted = deck ? *deck : Model::UserDeck{.id = static_cast<int>(i)};
            world.accounts.Change(known.id)->deck.Change().userDecks[i] =
                std::make_shared<Model::UserDeck>(MakeDeck(known, gamedata, wanted));
        }

    const Model::Tournament& run = known.tournament;
    const int wholeLoadout = Client::Gamedata::ConstantWrapper(gamedata).GetDraftCardsCount();
    if (!run.loadout || run.completed || !run.draftCardOptions.empty() || std::ssize(*run.loadout) >= wholeLoadout)
        return;
    Model::UserDeck entered;
    for (const auto& card : *run.loadout)
        if (card)
            entered.cards.push_back(card->id);
    world.accounts.Change(known.id)->tournament.loadout = AsDrafted(gamedata, MakeDeck(known, gamedata, entered));
}

} // namespace

void MendReferences(World& world)
{
    for (const auto& [id, known] : world.accounts.All()) {
        if (known.id != id)
            world.accounts.Change(id)->id = id;
        MendDecks(world, known);
    }
    for (const auto& [id, known] : world.guilds.All()) {
        GuildRecord& record = *world.guilds.Change(id);
        MendMembers(world, id, record);
        MendMessages(world, record);
    }
    world.guilds.EraseIf([](const GuildRecord& record) { return record.members.empty(); });
    for (const auto& [id, known] : world.accounts.All()) {
        const std::string& guildId = known.stat->guildId;
        const GuildRecord* guild = world.guilds.Find(guildId);
        if (!guildId.empty() && !(guild && guild->members.contains(id))) {
            Engine::LogWarning("player {} is in no guild, since {} isn't theirs", id, guildId);
            SetMembership(*world.accounts.Change(id), nullptr, GuildUserStatus::NONE);
        }
    }
}

} // namespace Tzor::Server
