/*
 * Wraps one Match and is the way in for commands, queries, events and snapshots. Input passes
 * through AddInput into the match's log, and Tick lets the match work on it. Positions and teams
 * are turned between the local player's view and the match's own frame on the way in and out. Mana
 * for the local player's plays is held by reservations until the match has the play. A restore or
 * clean-up that is asked for during a tick waits until the tick is over, and a set-up error stops
 * the match.
 */
#include "simulation/AISystem.h"

#include "simulation/match/Match.h"
#include "simulation/match/StateDocument.h"
#include "simulation/maths/AIHashCode.h"
#include "simulation/maths/AIMath.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <utility>

namespace Tzor::Simulation {

namespace {

// Each thread has its own current system. The constructor puts the newest one here, replacing any
// earlier one on that thread.
thread_local AISystem* instance = nullptr;

// The distance between the unit's edge and that of another one with this position and size.
int DistanceTo(const AIRegisters& unit, IntVector2 position, int size)
{
    return AIMath::GridDistance(unit.posX - position.x, unit.posY - position.y, unit.data->size, size);
}

// Whether there is room for the unit and for each kind of unit that enters with it. `room` is the number of agents that
// the match can still take; each of these units lowers it. For a unit that spawns itself, there is never enough room.
bool FitsWithItsEscort(const Match& match, const AgentData& unit, int& room)
{
    // `room` is passed by reference through the whole recursion, so escorts of escorts count too.
    // With room 3, a unit and one escort leave 1 and fit, but a second escort brings it to 0 and
    // fails. The falling number also ends the recursion for a unit that spawns itself.
    return --room > 0 && std::ranges::all_of(unit.spawnOnSpawnUnitID, [&](const std::string& unitID) {
        const AgentDataPtr escort = match.CreateAgentData(unit.cardID, 1, unitID);
        // An escort without data takes no room.
        return !escort || FitsWithItsEscort(match, *escort, room);
    });
}

// Keeps a flag set until the end of the scope, even if an exception ends it.
struct RaisedFlag
{
    bool& flag;
    explicit RaisedFlag(bool& raised) : flag(raised) { flag = true; }
    ~RaisedFlag() { flag = false; }
};

} // namespace

AISystem::AISystem(std::shared_ptr<const IGameDataProvider> gameDataProvider, MatchSettings settings)
    : match(std::make_unique<Match>(std::move(gameDataProvider), std::move(settings)))
{
    instance = this;
    // The match keeps callbacks that hold `this`, so this object must stay at its address while
    // the match can call them.
    match->onEvent = [this](const AIEvent& event) { Forward(event); };
    match->onCommandAdded = [this](const AISystemCommand& command) {
        // The loop runs over a copy, so a profiler may register or unregister during the call
        // without breaking it.
        for (IAISystemProfiler* profiler : std::vector(profilers))
            profiler->CommandAdded(command);
    };
    // GetTicksUntilEnoughEnergy and PointsLost divide by the interval, so a battle mode without a
    // positive one is turned down at once.
    if (match->state.standing.manaGenerationInterval <= 0 || match->GameData().GetEscalationMultiplier() <= 0)
        Refuse("the battle mode has no mana interval");
}

AISystem::~AISystem()
{
    // A newer system on this thread may have taken the place already, and it must stay.
    if (instance == this)
        instance = nullptr;
}

AISystem* AISystem::Instance()
{
    return instance;
}

void AISystem::CleanUp()
{
    // The request may come from a listener while the match is in the middle of its work. Emptying
    // `events` now would remove the listeners under the running call, so Tick does the clean-up at
    // its end.
    if (ticking) {
        cleanUpAfterTick = true;
        return;
    }
    match->Stop();
    events = {};
    if (instance == this)
        instance = nullptr;
}

// Set-up

void AISystem::Refuse(const std::string& reason)
{
    // Only the first reason is kept; later refusals don't overwrite it.
    if (setUpError.empty())
        setUpError = reason;
    match->Stop();
}

int AISystem::LocalPriority() const
{
    return match->localPriority;
}
void AISystem::SetLocalPriority(int slot)
{
    match->localPriority = slot;
}
void AISystem::AddBotForSlot(int slot)
{
    match->GetAIPlayerForSlot(slot).bot = AIBot(*match, slot);
}

bool AISystem::CheckCard(const std::string& cardID)
{
    const auto model = match->GameData().GetCardModel(cardID);
    if (!model) {
        Refuse("unknown card " + cardID);
        return false;
    }
    const std::vector<AgentDataPtr> units = AICardData(match->Cache(), match->GameData(), model, 1).agentDatas;
    // All units of the card share this number, so it is their sum, escorts included, that has to
    // fit.
    int room = MOST_AGENTS;
    if (std::ranges::all_of(units, [&](const AgentDataPtr& unit) { return FitsWithItsEscort(*match, *unit, room); }))
        return true;
    Refuse("too many units come with the card " + cardID);
    return false;
}

void AISystem::CheckTower(const CreateTowerAISystemCommand& tower)
{
    // The check runs before the command joins the input, so the sixth tower still sees five and
    // passes, while a seventh is refused.
    constexpr size_t TOWERS = 6;
    const auto model = match->GameData().GetCardModel(tower.cardId);
    if (!model || model->cardType != GameplayCommon::CardTypes::TOWER)
        Refuse("unknown tower " + tower.cardId);
    else if (match->input.towers.size() >= TOWERS)
        Refuse("too many towers");
    else
        CheckCard(tower.cardId);
}

bool AISystem::MakeCards(const std::vector<AICardLevel>& cards, std::vector<AICardData>& made)
{
    for (const AICardLevel& card : cards) {
        // On failure `made` keeps the cards before the bad one. AddCardsForSlot then throws its
        // whole deck away, so no half-made deck is dealt.
        if (!CheckCard(card.cardID))
            return false;
        made.emplace_back(match->Cache(), match->GameData(), match->GameData().GetCardModel(card.cardID), card.level);
    }
    return true;
}

bool AISystem::AddCardsForSlot(int slot, const std::vector<AICardLevel>& cards,
                               const std::vector<AICardLevel>& abilityCards, bool randomize)
{
    Deck deck{.randomize = randomize};
    if (!MakeCards(cards, deck.cards) || !MakeCards(abilityCards, deck.abilityCards))
        return false;
    decks[slot] = std::move(deck);

    // All known decks are dealt again after the reseed, in the order of the players. So the order
    // in which the decks were added doesn't decide who draws from the random numbers first.
    match->Reseed();
    for (AISystemPlayer& player : match->state.standing.players) {
        const std::optional<Deck>& dealt = decks[player.slot];
        if (!dealt)
            continue;
        player.cardLoadout = {dealt->cards, dealt->abilityCards, dealt->randomize, match->state.random};
        // A special card starts with its full cooldown, so it can't be used right away.
        if (const AICardData* special = player.cardLoadout.Special())
            player.specialCooldownFrames = special->model->cooldown;
    }
    return true;
}

// Ticks

void AISystem::Tick()
{
    // A call from inside a running tick, for example from a listener, does nothing.
    if (ticking)
        return;
    {
        const RaisedFlag inTick(ticking);
        // A reservation expires when its last owner lets go of it, as when a play is given up
        // before it reaches the match. The mana is free again then, so it is marked as changed.
        if (std::erase_if(reservations, [](const auto& each) { return each.expired(); }))
            match->state.manaChanged = true;
        match->Tick();
    }
    // This stands outside the block above because `ticking` must be false again: otherwise both
    // calls would only postpone themselves once more. If several restores were asked for in one
    // tick, the last one counts. The restore comes before the clean-up.
    if (const auto snapshot = std::exchange(restoreAfterTick, nullptr))
        RestoreAISystemState(*snapshot);
    if (std::exchange(cleanUpAfterTick, false))
        CleanUp();
}

void AISystem::LateTick()
{
    match->LateTick();
}
void AISystem::PauseAI()
{
    match->Stop();
}
bool AISystem::ShouldTick() const
{
    return match->ShouldTick();
}
bool AISystem::MatchOver() const
{
    return match->state.matchOver;
}
int AISystem::TotalTicks() const
{
    return match->TotalTicks();
}
int AISystem::SecondsToTicks(int seconds)
{
    return Match::SecondsToTicks(seconds);
}
int AISystem::TicksToSeconds(int ticks)
{
    return Match::TicksToSeconds(ticks);
}

// Commands

std::shared_ptr<UseCardAISystemCommand> AISystem::NewUseCardCommand(int slot, int level, const std::string& cardID,
                                                                    int tick, int spawnDelay, int x, int y)
{
    return match->NewUseCardCommand(slot, level, cardID, tick, spawnDelay, x, y);
}

// Only makes the record, stamped with the current tick and the next command index. It has no
// effect until it is passed to AddAISystemCommand or its delayed counterpart.
std::shared_ptr<CreateTowerAISystemCommand> AISystem::NewTowerCommand(int slot, const std::string& cardID, int level,
                                                                      int objectiveIndex)
{
    const auto tower = std::make_shared<CreateTowerAISystemCommand>();
    tower->slot = slot;
    tower->tick = TotalTicks();
    tower->index = GetNextCommandIndex();
    tower->cardId = cardID;
    tower->level = level;
    tower->objectiveIndex = objectiveIndex;
    return tower;
}

std::shared_ptr<PlayEmoteAISystemCommand> AISystem::NewEmoteCommand(int slot, Json::Value emote)
{
    const auto command = std::make_shared<PlayEmoteAISystemCommand>();
    command->slot = slot;
    command->tick = TotalTicks();
    command->index = GetNextCommandIndex();
    command->emoteObj = std::move(emote);
    return command;
}

void AISystem::AddAISystemCommand(const AISystemCommand& command)
{
    AddInput(command, false);
}
void AISystem::AddAISystemDelayedCommand(const AISystemCommand& command)
{
    AddInput(command, true);
}

void AISystem::AddInput(const AISystemCommand& command, bool delayed)
{
    if (const auto* tower = std::get_if<std::shared_ptr<CreateTowerAISystemCommand>>(&command))
        CheckTower(**tower);

    const auto* play = std::get_if<std::shared_ptr<UseCardAISystemCommand>>(&command);
    // Takes the reservation out of the command, so that the stored command doesn't keep it alive.
    // `own` holds it until the end of this method, long enough to be found in the list below. If
    // the match turns the play down, the reservation loses this owner on return and can expire.
    const EnergyReservation own = play ? std::exchange((*play)->reserved, nullptr) : nullptr;
    if (!match->AddInput(command, delayed) || !play || (*play)->slot != LocalPriority())
        return;
    // From now on the match counts the play's mana, so the play's reservation ends. If the play comes from the server's
    // list, nothing says which reservation is its own, so the first one of the same cost ends.
    const auto isForIt = [&](const auto& each) {
        const EnergyReservation living = each.lock();
        return living && (own ? living == own : *living == (*play)->cost);
    };
    // With living reservations of 3, 5 and 5 and a play of cost 5 that brings none of its own, the
    // second ends and the third stays.
    if (const auto found = std::ranges::find_if(reservations, isForIt); found != reservations.end())
        reservations.erase(found);
}

bool AISystem::IsDuplicateCommand(const std::string& actionID) const
{
    return match->input.Knows(actionID);
}

std::optional<int> AISystem::FirstTickWithoutItsPlays(int begin) const
{
    return match->input.FirstTickWithoutItsPlays(begin, TotalTicks());
}

// The commands may come from other programs, so null pointers among them are skipped.
void AISystem::LoadSerializedCommands(const AISystemCommands& commands)
{
    for (const AISystemCommand& command : commands)
        if (std::visit([](const auto& record) { return record != nullptr; }, command))
            AddInput(command, match->settings.delayCommands);
}

const AISystemCommands& AISystem::GetSerializedCommands() const
{
    return match->input.recorded;
}
int AISystem::GetNextCommandIndex()
{
    return match->GetNextCommandIndex();
}

// Players

const std::string& AISystem::MatchId() const
{
    return match->settings.matchID;
}

AISystemState AISystem::CurrentState() const
{
    // This is a copy. The spent energy is filled in only here, and the match's own record stays as
    // it is.
    AISystemState state = match->state.standing;
    state.players[LocalPriority()].spentEnergy = ReservedEnergy(LocalPriority());
    return state;
}

int AISystem::Score(int slot) const
{
    return match->GetAIPlayerForSlot(slot).score;
}
int AISystem::Objective(int slot) const
{
    return match->GetAIPlayerForSlot(slot).objective;
}
int AISystem::GetEnergy(int slot) const
{
    return match->GetAIPlayerForSlot(slot).energy;
}
int AISystem::GetAvailableEnergy(int slot) const
{
    return GetEnergy(slot) - ReservedEnergy(slot);
}

// The mana reserved for the local player's plays that the match doesn't have yet, or has but hasn't run. A replay knows
// all plays from the start, so it reserves nothing.
int AISystem::ReservedEnergy(int slot) const
{
    if (slot != LocalPriority() || match->settings.isSandbox || match->settings.delayCommands)
        return 0;
    // No play is counted twice, because AddInput ends the reservation when the match takes the
    // play. With a reservation of 4 and an accepted play of 3 that is still to run, the result is
    // 7.
    int reserved = 0;
    for (const auto& each : reservations)
        if (const EnergyReservation living = each.lock())
            reserved += *living;
    for (const InputLog::Play& play : match->input.plays)
        if (play.command->slot == slot && match->input.WillRun(play, TotalTicks()))
            reserved += play.command->cost;
    return reserved;
}

bool AISystem::IsOnItsWay(std::string_view cardId) const
{
    return std::ranges::any_of(match->input.plays, [&](const InputLog::Play& play) {
        return play.command->slot == LocalPriority() && play.command->cardId == cardId &&
               match->input.WillRun(play, TotalTicks());
    });
}

// How many points of mana the side won't get before its next play, because its bar is full.
static int PointsLost(const Match& match, int slot, int energy)
{
    const int now = match.TotalTicks(), interval = match.state.standing.manaGenerationInterval;
    // Only the first waiting play of the side in the list is looked at. Example: energy 5, a
    // maximum of 10, an interval of 50, now tick 120 and the play at tick 480. Until then 480/50 -
    // 120/50 = 9 - 2 = 7 points come in, which would make 12, so 2 are lost.
    for (const InputLog::Play& play : match.input.plays)
        if (play.command->slot == slot && play.IsWaiting(now))
            return std::max(energy + play.command->tick / interval - now / interval - match.GameData().GetMaxMana(), 0);
    return 0;
}

int AISystem::GetTicksUntilEnoughEnergy(int slot, int amount, bool actual) const
{
    const int available = GetAvailableEnergy(slot);
    if (available >= amount)
        return 0;
    // With `actual` the count starts from the mana in the bar, otherwise from what the
    // reservations leave of it. Points lost to a full bar have to be earned again, so they are
    // added.
    const int missing = amount - (actual ? GetEnergy(slot) : available) + PointsLost(*match, slot, GetEnergy(slot));
    const int interval = match->state.standing.manaGenerationInterval;
    // Points arrive at multiples of the interval, so the part of the current interval that has
    // passed is taken off. With 2 missing, an interval of 50 and tick 120 this gives 100 - 20 =
    // 80, which is tick 200.
    return missing * interval - Remainder(TotalTicks(), interval);
}

EnergyReservation AISystem::RegisterSpendEnergy(int slot, int amount)
{
    if (match->settings.isSandbox || slot != LocalPriority())
        return nullptr;
    auto reservation = std::make_shared<const int>(amount);
    // The list holds only a weak pointer. The caller owns the reservation and must keep it as long
    // as the mana should stay reserved; dropping it gives the mana back.
    reservations.push_back(reservation);
    match->state.manaChanged = true;
    return reservation;
}

int AISystem::GetPlayerCooldownFrames() const
{
    return match->GetAIPlayerForSlot(LocalPriority()).cooldown;
}
bool AISystem::SpecialIsAvailable(int slot) const
{
    return match->SpecialIsAvailable(slot);
}
AICardLoadout& AISystem::Loadout(int slot)
{
    return match->GetAIPlayerForSlot(slot).cardLoadout;
}
void AISystem::AddShortMana()
{
    ++match->shortMana;
}
void AISystem::AppendRestoreSimTicks(const std::string& text)
{
    match->state.standing.restoreSimTicks += text;
}

void AISystem::AppendLateUseCardCommandId(const std::string& actionID)
{
    // Each id is followed by a comma, so two of them read "a,b,".
    match->state.standing.lateUseCardCommandIds += actionID + ",";
}

void AISystem::AppendMissedUseCardCommandId(const std::string& actionID)
{
    match->state.standing.missedUseCardCommandIds += actionID + ",";
}

// Agents

AgentView AISystem::GetAgentFromID(int agentIndex) const
{
    return {*match, agentIndex};
}

std::vector<AgentView> AISystem::Agents() const
{
    std::vector<AgentView> agents;
    for (const AIAgent& agent : match->state.agents)
        agents.emplace_back(*match, agent.registers.agentIndex);
    return agents;
}

std::vector<AgentView> AISystem::GetAllRegistersByTeam(int team) const
{
    std::vector<AgentView> agents;
    // Teams are counted from the local player's side, while the match knows only slots.
    for (const AIRegisters* agent : match->targets.GetAllRegistersByTeam(TeamToSlot(team)))
        agents.emplace_back(*match, agent->agentIndex);
    return agents;
}

template <class Condition> std::vector<AgentView> AISystem::FindEnemies(int slot, Condition condition) const
{
    std::vector<AgentView> found;
    for (const AIAgent& agent : match->state.agents)
        if (const AIRegisters& unit = agent.registers;
            unit.active && unit.slot != slot && unit.health > 0 && condition(unit))
            found.emplace_back(*match, unit.agentIndex);
    return found;
}

std::vector<AgentView> AISystem::GetAgentsFromRange(IntVector2 position, int slot, int range, int size,
                                                    int targetType) const
{
    // Callers give the position as the local player sees it, but units store theirs in the match's
    // frame. Without the turn, distances would be wrong for a player whose view is turned.
    const IntVector2 from = Frame().Turn(position);
    return FindEnemies(slot, [&](const AIRegisters& unit) {
        return TargetSearch::CanTarget(targetType, unit) && AIMath::RangeToGrid(range) >= DistanceTo(unit, from, size);
    });
}

std::vector<AgentView> AISystem::GetAgentsFromAgentSight(IntVector2 position, int slot, int moveType, int size) const
{
    const IntVector2 from = Frame().Turn(position);
    return FindEnemies(slot, [&](const AIRegisters& unit) {
        // Here the sight of each enemy decides, not a range around the caller: the result is the
        // enemies that could notice a unit of this size and move type at this position. An enemy
        // exactly at the limit of its sight counts.
        return unit.data->targetType >= moveType &&
               AIMath::RangeToGrid(unit.data->sight) >= DistanceTo(unit, from, size);
    });
}

std::vector<AIDamageOrder> AISystem::DamageOrders() const
{
    std::vector<AIDamageOrder> orders;
    // The list holds places in `orders`, not orders. The turned results are copies, so changing
    // them has no effect on the match.
    for (int place : match->state.damageOrders)
        orders.push_back(Frame().Turn(match->state.orders[place]));
    return orders;
}

std::optional<AIDamageOrder> AISystem::FindDamageOrder(int sourceID, int targetID) const
{
    const AIDamageOrder* order = match->FindDamageOrder(sourceID, targetID);
    return order ? std::optional(Frame().Turn(*order)) : std::nullopt;
}

// The arena

LocalFrame AISystem::Frame() const
{
    // Made anew on each call, because SetLocalPriority can change the side from which the arena is
    // seen.
    return LocalFrame(LocalPriority());
}
int AISystem::SlotToTeam(int slot) const
{
    return Frame().SlotToTeam(slot);
}
int AISystem::TeamToSlot(int team) const
{
    return Frame().TeamToSlot(team);
}

std::vector<IntVector2> AISystem::GetLayout(const std::string& id, int x, int y, int slot) const
{
    const LocalFrame frame = Frame();
    const IntVector2 centre = frame.Turn(IntVector2{x, y});
    std::vector<IntVector2> layout = match->GetLayout(id, centre.x, centre.y, slot);
    for (IntVector2& position : layout)
        position = frame.Turn(position);
    return layout;
}

// The arena for placing the local player's next card, with the buildings that they have played but that haven't entered
// yet.
AIWorld AISystem::WorldWithReservedCells() const
{
    // The buildings go into a copy, so the match's own arena changes only when a play really runs.
    AIWorld world = match->state.world;
    for (const InputLog::Play& play : match->input.plays) {
        if (play.command->slot != LocalPriority() || !match->input.WillRun(play, TotalTicks()) || play.delayed)
            continue;
        const auto model = match->GameData().GetCardModel(play.command->cardId);
        // Only buildings take up cells; troops and other cards that are on their way don't block a
        // place.
        if (model->cardType != GameplayCommon::CardTypes::BUILDING)
            continue;
        const IntVector2 position = {play.command->positionX, play.command->positionY};
        // The command holds the position as the local player sees it, so it is turned before it is
        // snapped to the grid.
        world.AddBuildingToOccupied(AIWorld::GridToSnap(Frame().Turn(position)));
    }
    return world;
}

IntVector2 AISystem::SnapInSpawnableArea(IntVector2 cell, int cardType, bool freeSpawn) const
{
    const LocalFrame frame = Frame();
    const IntVector2 turned = frame.TurnCell(cell);
    const AIWorld::Placement placement{LocalPriority(), cardType, Objective(LocalPriority()), freeSpawn};
    // The search works in the match's frame, so the cell is turned before it and the result is
    // turned back for the caller.
    return frame.TurnCell(WorldWithReservedCells().SnapInSpawnableArea(turned.x, turned.y, placement));
}

bool AISystem::CheckValidGrid(IntVector2 cell, int cardType, bool freeSpawn) const
{
    const IntVector2 turned = Frame().TurnCell(cell);
    const AIWorld::Placement placement{LocalPriority(), cardType, Objective(LocalPriority()), freeSpawn};
    return WorldWithReservedCells().CheckValidGrid(turned.x, turned.y, placement);
}

// Events

void AISystem::Forward(const AIEvent& event)
{
    // Spares the copying and turning of data when nobody listens.
    if (!events.HasListeners())
        return;
    if (event.eventType == AIEventTypes::ENERGY_GENERATION) {
        const AISystemState state = CurrentState(); // fills in spentEnergy
        // The event points to a local copy that is gone when this method returns, so a listener
        // that needs the state later must copy it.
        events.Post({0, event.eventType, &state});
        return;
    }
    Frame().Turn(event, [this](const AIEvent& turned) { events.Post(turned); });
}

// Snapshots

AISystem::AISystemSnapshot AISystem::CreateSnapshot() const
{
    return match->state;
}
std::string AISystem::SnapshotAISystemStateJson() const
{
    return Json::ToText(WriteState(match->state));
}
uint64_t AISystem::Digest() const
{
    return DigestState(match->state);
}

std::string AISystem::FirstDifference(const AISystemSnapshot& a, const AISystemSnapshot& b)
{
    return FindDifference(a, b);
}

void AISystem::RestoreAISystemState(const AISystemSnapshot& snapshot)
{
    if (ticking) {
        // Replacing the state in the middle of a tick would pull it away from under the running
        // match. The snapshot is copied, since the caller's may be gone by the end of the tick.
        restoreAfterTick = std::make_unique<const AISystemSnapshot>(snapshot);
        return;
    }
    AISystemState& live = match->state.standing;
    const int current = TotalTicks();
    // These three logs are read before the restore, because it replaces the state that holds them
    // with the older one, and they are written back afterwards so that they survive. Going back
    // from tick 300 to a snapshot of tick 240 adds "<R>300[>240],".
    const std::string restores = fmt::format("{}<R>{}[>{}],", live.restoreSimTicks, current, snapshot.totalTicks);
    const std::string late = live.lateUseCardCommandIds + "<R>";
    const std::string missed = live.missedUseCardCommandIds + "<R>";

    match->Restore(snapshot);
    live.restoreSimTicks = restores;
    live.lateUseCardCommandIds = late;
    live.missedUseCardCommandIds = missed;
    for (const AIAgent& agent : match->state.agents) {
        const AIRegisters& unit = agent.registers;
        // A unit that has original registers is announced with its original data and spawn
        // position, but with its present slot.
        const AIRegisters& original = unit.originalRegisters ? *unit.originalRegisters : unit;
        match->Post(AIEventTypes::RESTORE_ACTOR, &unit,
                    SpawnedAgentData{original.data.get(), unit.slot, original.spawnX, original.spawnY});
    }
}

bool AISystem::RestoreAISystemState(const std::string& json)
{
    try {
        // The text is parsed and read in full before the restore begins, so text that raises a
        // Json::Error leaves the match unchanged. During a tick, true means only that the restore
        // is due at its end.
        RestoreAISystemState(ReadState(Json::ParseText(json), *match));
        return true;
    } catch (const Json::Error&) {
        return false;
    }
}

void AISystem::RegisterProfiler(IAISystemProfiler& profiler)
{
    // Only the address is kept, so a profiler must unregister before it is destroyed. Registering
    // it twice has no effect, so it is told of each command once.
    if (!IsProfilerRegistered(profiler))
        profilers.push_back(&profiler);
}

void AISystem::UnRegisterProfiler(IAISystemProfiler& profiler)
{
    std::erase(profilers, &profiler);
}

bool AISystem::IsProfilerRegistered(const IAISystemProfiler& profiler) const
{
    return std::ranges::find(profilers, &profiler) != profilers.end();
}

void AISystem::SnapshotAISystemProfile()
{
    for (IAISystemProfiler* profiler : std::vector(profilers)) {
        // Each profiler decides for itself, and the costly text of the state is written only for
        // those that want it at this tick.
        if (!profiler->ShouldTakeSnapshot(TotalTicks()))
            continue;
        AISystemSnapshotDescription description;
        description.tick = TotalTicks();
        description.serializedSnapshot = SnapshotAISystemStateJson();
        description.snapshotHash = AIHashCode(description.serializedSnapshot);
        // This field receives the whole readable text about the agents, not a digest of it.
        description.snapshotMD5 = DescribeAgents();
        description.logs = {traces.Logs()};
        profiler->PublishSnapshot(description, TotalTicks());
    }
}

std::string AISystem::DescribeAgents() const
{
    std::vector<AgentView> agents = Agents();
    // Sorting by index makes the text independent of the order in which the match stores its
    // agents.
    std::ranges::sort(agents, {}, &AgentView::AgentIndex);
    std::vector<std::string> values;
    // Each argument becomes one entry of its own, so the order of the calls below is the format of
    // the text.
    const auto add = [&](const auto&... value) { (values.push_back(fmt::format("{}", value)), ...); };
    const auto flag = [](bool value) { return value ? "True" : "False"; };
    for (const AgentView& a : agents) {
        // The star marks the start of each agent's entries. The target appears under its name
        // rather than as a number.
        add("*", a.AgentID(), a.Slot(), a.Objective(), match->GetAgentName(a.TargetID()), a.TargetDistance());
        add(a.Health(), a.RegisteredHealth(), a.PosX(), a.PosY(), a.MoveX(), a.MoveY(), a.OverlapX(), a.OverlapY());
        add(a.RechargeTime(), a.LifetimeCount(), a.Charge(), a.Combo(), a.PC(), a.Subroutine(), a.Timer());
        add("", a.ProgramIndex(), flag(a.NewTargetFlag()), flag(a.Attacking()), flag(a.Destroy()));
    }
    return fmt::format("{}", fmt::join(values, ";"));
}

const IGameDataProvider& AISystem::GameDataProvider() const
{
    return match->GameData();
}

} // namespace Tzor::Simulation
