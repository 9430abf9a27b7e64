// Runs the commands of a tick: towers first, then the players' cards and emotes, then what the simulation has queued.

#include "simulation/data/AILayouts.h"
#include "simulation/data/ParseNumber.h"
#include "simulation/match/Match.h"
#include "simulation/maths/AIMath.h"

#include <algorithm>
#include <utility>

namespace Tzor::Simulation {

namespace {

using GameplayCommon::CardTypes;

// The highest level that a play may name, itself included.
constexpr int HIGHEST_LEVEL = 1000;
// Ticks count from 0, so this never equals the current tick, and RetireCommands sees it as long
// over.
constexpr int DONE = -1; // tick of a command that has run

void Answer(UseCardAISystemCommand& play, bool success)
{
    // The callback is taken out before it is called, so a play is answered once at most. If the
    // play runs again after a rollback, this does nothing.
    if (const auto callback = std::exchange(play.successCallback, nullptr))
        callback(success);
}

} // namespace

void Match::AddAISystemCommand(int tick, CreateAgentAISystemCommand command)
{
    state.commands.push_back({tick, std::move(command)});
}

void Match::QueueSpawn(const AIRegisters& parent, AIConfig_Spawn config, std::optional<AIConfig_Agent> agentConfig)
{
    // The delay is counted in ticks here. With a delay of 0 the command belongs to the current
    // tick.
    const int tick = TotalTicks() + config.deployDelay;
    state.commands.push_back({tick, SpawnUnitsAISystemCommand{std::move(config), parent.agentID, agentConfig}});
}

// A play made at tick 100 with a delay of 20 runs at tick 120, while spawnTick stays 100. PlayCard
// adds the two up again and gets the same 120. For an unknown card the cost keeps its default.
std::shared_ptr<UseCardAISystemCommand> Match::NewUseCardCommand(int slot, int level, const std::string& cardID,
                                                                 int tick, int spawnDelay, int x, int y)
{
    const auto play = std::make_shared<UseCardAISystemCommand>();
    play->slot = slot;
    play->tick = tick + spawnDelay;
    play->index = GetNextCommandIndex();
    play->cardId = cardID;
    play->level = level;
    play->spawnTick = tick;
    play->spawnDelay = spawnDelay;
    play->positionX = x;
    play->positionY = y;
    if (const auto model = provider->GetCardModel(cardID))
        play->cost = model->cost;
    return play;
}

// Returns whether the play was accepted. Acceptance doesn't mean that it can be paid for: that is
// decided when it runs, and an accepted play gets its answer only then.
bool Match::AddAISystemCommand(const std::shared_ptr<UseCardAISystemCommand>& play, bool byBot, bool delayed)
{
    if (std::ranges::find(input.plays, play, &InputLog::Play::command) != input.plays.end())
        return false; // the same command, passed again after a rollback
    // Another command with an action id that is already in the log. It is answered with a failure,
    // so that one action can't run twice.
    if (input.Knows(play->actionID)) {
        Answer(*play, false);
        return false;
    }
    // The slot and level are checked before the card is looked up. Later code uses the slot to
    // pick a player and a list, so nothing but 0 and 1 may pass.
    const bool plausible = (play->slot == 0 || play->slot == 1) && play->level >= 0 && play->level <= HIGHEST_LEVEL;
    const auto model = plausible ? provider->GetCardModel(play->cardId) : nullptr;
    // A refused play goes into the log as well, marked as refused. An action id that isn't a
    // number is filed under 0.
    input.Add({play, ParseNumber<int>(play->actionID).value_or(0), byBot, !model, delayed});
    if (!model) {
        Answer(*play, false);
        return false;
    }
    play->cost = model->cost; // the cost in the message isn't trusted
    // A delayed play is announced when its tick comes, by AnnounceDelayedPlays.
    if (!delayed)
        Announce(play);
    return true;
}

// Only plays are checked and can be turned down here. Towers and emotes are logged as they are,
// and an unusable tower is skipped when it runs.
bool Match::AddInput(const AISystemCommand& command, bool delayed)
{
    if (const auto* play = std::get_if<std::shared_ptr<UseCardAISystemCommand>>(&command))
        return AddAISystemCommand(*play, false, delayed);
    if (const auto* tower = std::get_if<std::shared_ptr<CreateTowerAISystemCommand>>(&command))
        input.towers.push_back({*tower});
    else if (const auto* emote = std::get_if<std::shared_ptr<PlayEmoteAISystemCommand>>(&command))
        input.emotes.push_back({*emote});
    Announce(command);
    return true;
}

void Match::AnnounceDelayedPlays()
{
    // The mark is cleared even if the play was refused, so calling this again in the same tick
    // announces nothing twice.
    for (InputLog::Play& play : input.PlaysOf(TotalTicks()))
        if (std::exchange(play.delayed, false) && !play.refused)
            Announce(play.command);
}

void Match::Announce(const AISystemCommand& command)
{
    if (settings.delayCommands)
        return; // a replay isn't recorded
    input.recorded.push_back(command);
    if (onCommandAdded)
        onCommandAdded(command);
}

// Returns how many commands ran. If a play is missing, it returns 0, whatever ran before.
int Match::ExecuteCommandsForTick()
{
    int count = ExecuteTowers();
    const int plays = ExecutePlays();
    // The tick's emotes and queued commands are skipped as well, since they must come after all of
    // its plays.
    if (plays < 0)
        return 0;
    count += plays;
    // The pointer is copied before the event is posted. It keeps the command alive even if the
    // list of emotes grows meanwhile and the reference goes stale. Emotes aren't counted in the
    // result.
    for (size_t i = 0; i < input.emotes.size(); ++i)
        if (InputLog::Emote& emote = input.emotes[i]; emote.command->tick == TotalTicks() && !emote.executed) {
            emote.executed = true;
            const auto command = emote.command;
            Post(AIEventTypes::EMOTE, nullptr, command.get());
        }
    // The size is read again on each pass, so what a command queues for this same tick, such as a
    // damage order, still runs in this loop.
    for (size_t i = 0; i < state.commands.size(); ++i) {
        if (state.commands[i].tick != TotalTicks())
            continue;
        // The entry is marked and emptied, but not erased, since erasing would shift the entries
        // behind it. RetireCommands removes it later.
        state.commands[i].tick = DONE;
        const auto command = std::move(state.commands[i].command); // running the command may add to the list
        std::visit([&](const auto& concrete) { Execute(concrete); }, command);
        ++count;
    }
    return count;
}

// Forgets commands that have run, and those of ticks that are over.
void Match::RetireCommands()
{
    std::erase_if(state.commands, [&](const PendingCommand& pending) {
        if (pending.tick >= TotalTicks())
            return false;
        // A damage command that never ran still owns its order, which has to go back to the pool.
        // One that ran has passed the order on to damageOrders or returned it, so giving it back
        // here would free it twice.
        if (const auto* damage = std::get_if<DamageAISystemCommand>(&pending.command); damage && pending.tick != DONE)
            state.orders.GiveBack(damage->order);
        return true;
    });
}

int Match::ExecuteTowers()
{
    int count = 0;
    for (size_t i = 0; i < input.towers.size(); ++i)
        if (InputLog::Tower& tower = input.towers[i]; tower.command->tick == TotalTicks() && !tower.executed) {
            // Marked first, so that a tower is built once even if the tick's commands are executed
            // again.
            tower.executed = true;
            ++count;
            const auto command = tower.command;
            Execute(*command);
        }
    return count;
}

// Returns how many plays ran, or -1 if one has to wait because the same player's previous play hasn't arrived. The
// tick's later plays then wait as well.
int Match::ExecutePlays()
{
    int count = 0;
    while (InputLog::Play* play = input.NextPlay(TotalTicks())) {
        const auto command = play->command;
        // The play keeps its unexecuted state, so a later attempt at this tick finds it again.
        if (!input.CanRun(*command)) {
            Post(AIEventTypes::MISSED_ACTION);
            return -1;
        }
        // Counts the plays that were run, including those that the player couldn't pay for.
        ++state.standing.executeUseCardCommands;
        play->executed = true;
        Execute(*command);
        ++count;
    }
    return count;
}

// Without an id the layout is the point itself. Layouts from the game data are offsets, turned
// round for slot 1 and then moved to the point. If the game data has none under this id, the
// built-in layouts are asked, which get the slot and do the turning themselves.
std::vector<IntVector2> Match::GetLayout(const std::string& id, int x, int y, int slot) const
{
    if (id.empty())
        return {{x, y}};
    std::vector<IntVector2> offsets = provider->GetAILayout(id);
    if (offsets.empty())
        return AILayouts::GetLayout(id, x, y, slot);
    if (slot == 1)
        offsets = AILayouts::FlipLayout(offsets);
    return AILayouts::ApplyLayout(x, y, offsets);
}

// Energy is spent only if the card is known, and the price comes from the game data. The answer
// goes out in either case. A play that fails has no other effect than the two events for the local
// player.
void Match::Execute(UseCardAISystemCommand& play)
{
    const auto model = provider->GetCardModel(play.cardId);
    const bool paid = model && SpendEnergy(play.slot, model->cost);
    Answer(play, paid);
    if (paid)
        PlayCard(play, model);
    else if (play.slot == localPriority) {
        Post(AIEventTypes::RESET_LOADOUT);
        Post(AIEventTypes::SHORT_MANA);
    }
}

void Match::PlayCard(const UseCardAISystemCommand& play, const std::shared_ptr<const AICardModel>& model)
{
    const bool isSpecial = model->cardType == CardTypes::SPECIAL;
    const bool isSpell = model->cardType == CardTypes::SPELL;
    // Special cards don't take part in the card cooldown. The event gets the position as the
    // player gave it, before it is mirrored below.
    if (!isSpecial) {
        AIConfig_UseCard config;
        config.cardId = play.cardId;
        config.posX = play.positionX;
        config.posY = play.positionY;
        StartUseCardCooldown(play.slot, config);
    }

    // Players give positions as they see the field themselves, while the match keeps them as slot
    // 0 sees them.
    IntVector2 position = {play.positionX, play.positionY};
    if (play.slot == 1)
        position = Mirrored(position);
    // Ordinary units have to stand where units may. The clamps come after the mirroring, since
    // they work in the match's coordinates. The spawnable area comes last, so its result is the
    // one that stands.
    if (!isSpell && !isSpecial && !model->freeSpawn) {
        AIWorld::ClampToBridges(position.x, position.y, position.y);
        AIWorld::ClampInBounds(position.x, position.y);
        AIWorld::ClampInSpawnableArea(position.x, position.y, play.slot, static_cast<int>(model->cardType),
                                      GetAIPlayerForSlot(play.slot).objective);
    }

    AgentSpawnRequest request;
    request.tick = play.spawnTick + play.spawnDelay;
    request.slot = play.slot;
    request.agentDatas = AICardData(*cache, *provider, model, play.level).agentDatas;
    request.origin = position;
    request.layouts = GetLayout(model->layout, position.x, position.y, play.slot);
    request.showTimer = !isSpell && !isSpecial;
    request.spawnInterval = model->spawnInterval;
    request.actInterval = model->actInterval;
    // The -1 says that no agent is the parent of these.
    AIAgentFactory::CreateAgentsAndCommand(*this, std::move(request),
                                           std::make_shared<const std::string>(play.actionID), -1);
}

void Match::Execute(const CreateTowerAISystemCommand& tower)
{
    IntVector2 position;
    // Positions are those of slot 0. The towers 1 and 2 stand in one row, the king tower in the
    // middle of the field's width. With any other number nothing is built.
    switch (tower.objectiveIndex) {
    case 1:
        position = {AIWorld::SIM_TOWER_B_X, AIWorld::SIM_TOWER_TEAM0_Y};
        break;
    case 2:
        position = {AIWorld::SIM_TOWER_A_X, AIWorld::SIM_TOWER_TEAM0_Y};
        break;
    case KING_TOWER_OBJECTIVE:
        position = {AIWorld::SIM_HALF_WIDTH, AIWorld::SIM_KING_TOWER_POSITION_Y};
        break;
    default:
        return;
    }
    const auto model = provider->GetCardModel(tower.cardId);
    // The slot must be checked before the agents are made, because it later serves as an index
    // into the two lists of towers.
    if (!model || (tower.slot != 0 && tower.slot != 1))
        return;
    if (tower.slot == 1)
        position = Mirrored(position);

    const std::vector<AgentDataPtr> units = AICardData(*cache, *provider, model, tower.level).agentDatas;
    const std::vector<IntVector2> layout = GetLayout(model->layout, position.x, position.y, tower.slot);
    const std::vector<int> places =
        AIAgentFactory::CreateAgents(*this, tower.slot, units, layout, tower.objectiveIndex, false);
    // The agents have places now but get their indices only when the commands below run. That is
    // still in this tick, since queued commands come after towers.
    RegisterTowerAgents(places);
    for (int place : places)
        AddAISystemCommand(TotalTicks(), CreateAgentAISystemCommand{place});
}

void Match::Execute(const CreateAgentAISystemCommand& command)
{
    RegisterAgent(state.agents.At(command.agent), command);
    // Set only on the last agent of a request, so the first one has entered by now and can be
    // reported.
    if (command.deployed)
        Post(AIEventTypes::DEPLOY_SUCCESSFUL, &state.agents.At(command.firstAgent).registers, command.deployed.get());
}

void Match::Execute(const SpawnUnitsAISystemCommand& command)
{
    // The parent may have left the register since this was queued, but ReleaseAgents keeps it
    // while the command names it. The units appear where the parent is now, not where it was at
    // queuing.
    const AIRegisters& parent = state.agents.At(command.config.parent).registers;
    AgentSpawnRequest request;
    request.tick = TotalTicks();
    request.slot = parent.slot;
    request.agentDatas = command.config.agentDatas;
    request.origin = parent.GetPosition();
    request.layouts = command.config.spawnLayout;
    request.spawned = true;
    request.spawnInterval = command.config.spawnInterval;
    // This delay is given in milliseconds, unlike deployDelay, which QueueSpawn adds as ticks.
    request.actDelay = AIMath::MilisecondsToTicks(command.config.actDelay);
    request.linkAgents = command.config.linkAgents;
    request.agentConfig = command.agentConfig;
    AIAgentFactory::CreateAgentsAndCommand(*this, std::move(request), command.actionID, command.config.parent);
}

} // namespace Tzor::Simulation
