/*
 * Drives a match one tick at a time and tells listeners what happened. The constructor turns game
 * data into tick counts and percentages. Tick then runs energy, agents, bots, damage orders and
 * commands in a fixed order, and raises the tick count near its end. The random numbers lie in
 * `state` with the rest of what a rollback brings back; Restore replaces it and then resets the
 * input log to the same tick.
 */
#include "simulation/match/Match.h"

#include "simulation/data/ParseNumber.h"
#include "simulation/maths/AIHashCode.h"
#include "simulation/maths/Arithmetic.h"

#include <cassert>
#include <cmath>

namespace Tzor::Simulation {

namespace {

// Not quite a thirtieth: every peer converts with this very number.
constexpr double SECONDS_PER_TICK = 0.03333333134651184;

int ConstantOr(const IGameDataProvider& provider, const char* id, int otherwise)
{
    return ParseNumber<int>(provider.GetConstant(id)).value_or(otherwise);
}

} // namespace

// `cache` is built from the member `provider`, since the parameter has been moved from by then; so
// Match.h must declare `provider` before `cache`.
Match::Match(std::shared_ptr<const IGameDataProvider> gameData, MatchSettings matchSettings)
    : targets(*this), settings(std::move(matchSettings)), provider(std::move(gameData)),
      cache(GameDataCache::For(*provider))
{
    Reseed();
    for (int slot : {0, 1}) {
        GetAIPlayerForSlot(slot).slot = slot;
        GetAIPlayerForSlot(slot).energy = provider->GetInitialManaForPlayer();
    }
    state.standing.manaGenerationInterval = provider->GetManaInterval();
    maxMana = provider->GetMaxMana();

    const int regularTimer = provider->GetRegularTimer();
    regularTimeTicks = SecondsToTicks(regularTimer);
    // The escalation timer counts back from the end of regular time: with 180 and 60 seconds,
    // escalation comes at second 120, tick 3600.
    escalationTimeTick = SecondsToTicks(regularTimer - provider->GetEscalationTimer());
    overTimeTicks = regularTimeTicks + SecondsToTicks(provider->GetOvertimeLength());

    const int specialSeconds = ConstantOr(*provider, "battle_special_cooldown_objective", 0);
    // Zero counts as missing, so both give 20 seconds, or 600 ticks.
    specialCooldownTicks = SecondsToTicks(specialSeconds == 0 ? 20 : specialSeconds);
    boost = ConstantOr(*provider, "battle_boost_percentage", 30);
    slow = ConstantOr(*provider, "battle_slow_percentage", 30);
    stoneBonus = ConstantOr(*provider, "battle_stone_percentage", 50);
}

void Match::Reseed()
{
    state.random = SeededRandom(AIHashCode(settings.matchID));
}

int Match::SecondsToTicks(int seconds)
{
    return ToInteger(std::floor(seconds / SECONDS_PER_TICK));
}
int Match::TicksToSeconds(int ticks)
{
    // The factor is a little under a thirtieth, so 30 ticks come to 0.99999994 and give 0; 31
    // ticks give 1.
    return ToInteger(std::floor(ticks * SECONDS_PER_TICK));
}

void Match::Tick()
{
    if (!running)
        return;
    assert(state.standing.manaGenerationInterval > 0); // AISystem refuses game data without an interval
    RetireOrders();
    if (Remainder(TotalTicks(), state.standing.manaGenerationInterval) == 0) {
        GainEnergy(0);
        GainEnergy(1);
    }
    AnnounceDelayedPlays();
    ExecuteAIStateChanges();
    if (TotalTicks() == 0)
        ExecuteCommandsForTick(); // so that the towers exist before the first agent acts

    AIAgentSnapshot();
    targets.BuildPlayerAndOpponentAgentsPositionsTree(agentBuffer);
    // The mark is read just before each agent's turn, so one that an earlier agent has marked in
    // this tick doesn't act.
    for (AIAgent* agent : agentBuffer)
        if (!agent->registers.destroy)
            agent->Execute(*this);
    for (AISystemPlayer& player : state.standing.players)
        if (player.bot)
            player.bot->TickBot(*this);

    // Both repeat until a pass runs no command, so that damage orders queued by a command are
    // still handled in this tick.
    do
        ExecuteDamageOrders();
    while (ExecuteCommandsForTick() > 0 && running);
    if (!running)
        return; // stopped in mid-tick: the tick is never completed

    targets.CheckForOverlaps(agentBuffer);
    if (state.manaChanged) {
        state.manaChanged = false;
        Post(AIEventTypes::ENERGY_GENERATION, nullptr, &state.standing);
    }
    CountCooldowns();
    RunTransformConfig();
    Post(AIEventTypes::TICK, nullptr, 0);
    // Listeners to TICK still see the old number; the steps after this line work with the new one.
    ++state.totalTicks;
    RetireCommands();
    ReleaseAgents();
    if (state.matchOver)
        running = false;
}

void Match::Restore(const MatchState& snapshot)
{
    // This compares with the old state, so it must come before the replacement. A snapshot of the
    // same tick leaves a stopped match stopped.
    if (snapshot.totalTicks < TotalTicks())
        running = true;
    state = snapshot;
    if (state.matchOver)
        running = false;
    input.Restore(TotalTicks());
    targets.BuildPlayerAndOpponentAgentsPositionsTree({}); // the search lists still hold agents of the replaced state
}

void Match::LateTick()
{
    if (running)
        RetireOrders();
}

// Goes through the transformations from the newest to the oldest, and transforms one agent of each. A transformation
// that has no agents left is removed; the older ones then wait for the next tick.
void Match::RunTransformConfig()
{
    for (size_t i = state.transforms.size(); i-- > 0;)
        if (state.transforms[i].RunAndValidate(*this)) {
            state.transforms.erase(state.transforms.begin() + static_cast<std::ptrdiff_t>(i));
            return;
        }
}

void Match::Post(AIEventTypes type, const AIRegisters* agent, const AIEventArg& argument)
{
    const AIEvent event{agent ? agent->agentIndex : 0, type, argument};
    Score(event);
    // Each bot hears of the cards of both slots, its own included.
    if (const auto* card = std::get_if<const AIConfig_UseCard*>(&argument))
        for (AISystemPlayer& player : state.standing.players)
            if (player.bot)
                player.bot->OnCardUsed((*card)->team);
    if (onEvent)
        onEvent(event);
}

} // namespace Tzor::Simulation
