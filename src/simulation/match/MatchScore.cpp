// Who wins: fallen towers, the end of regular time, overtime, and the end of the match.

#include "simulation/match/Match.h"
#include "simulation/maths/AIMath.h"

#include <fmt/format.h>

namespace Tzor::Simulation {

void Match::ExecuteAIStateChanges()
{
    // Without a clock there is neither overtime nor escalation here, and no end by time.
    if (settings.isSandbox || settings.isFTE)
        return;
    const int tick = TotalTicks();
    // Sent at the start of each second, counted from 1: tick 0 reports 1.
    if (tick % AIMath::TICKS_PER_SECOND == 0)
        Post(AIEventTypes::ON_TICK_HIT_SECOND, nullptr, TicksToSeconds(tick) + 1);

    // At most one of these steps happens in a tick. If the escalation fell on the same tick as the
    // end of regular time, only the escalation would take place.
    if (tick == escalationTimeTick) {
        state.standing.overtimeResult = ScoreText();
        state.standing.manaGenerationInterval = provider->GetEscalationMultiplier();
        Post(AIEventTypes::ENERGY_ESCALATION, nullptr, state.standing.manaGenerationInterval);
    } else if (tick == regularTimeTicks) {
        state.standing.regularTimerResult = ScoreText();
        // A tie leads into overtime, where ScoreTower ends the match with the next tower.
        // Otherwise the posted event makes Score end it.
        if (GetAIPlayerForSlot(0).score == GetAIPlayerForSlot(1).score)
            state.isOverTime = true;
        else
            Post(AIEventTypes::TIMER_END);
    } else if (tick >= overTimeTicks)
        Post(AIEventTypes::TIMER_END);
}

std::string Match::ScoreText() const
{
    return fmt::format("SLOT 0 [{}] SLOT 1 [{}]", GetAIPlayerForSlot(0).score, GetAIPlayerForSlot(1).score);
}

void Match::Score(const AIEvent& event)
{
    const AIAgent* agent = GetAgentFromID(event.agentIndex);
    if (event.eventType == AIEventTypes::TIMER_END) {
        state.standing.matchEndedResult = "MATCH TIMER END - SCORE IS " + ScoreText();
        EndMatch();
    } else if (event.eventType == AIEventTypes::SPAWN_SPECIAL && agent) {
        const std::vector<int>& towers = state.towers[agent->registers.slot];
        // A side whose list of towers is empty gets no activation.
        if (!towers.empty())
            Post(AIEventTypes::ACTIVATE_SPECIAL, &state.agents.At(towers.front()).registers, event.arg);
    } else if (event.eventType == AIEventTypes::DEATH && agent && agent->registers.objective > 0)
        ScoreTower(agent->registers, event);
}

void Match::ScoreTower(const AIRegisters& tower, const AIEvent& event)
{
    // The points go to the opponent of the tower's owner.
    AISystemPlayer& winner = GetAIPlayerForSlot(1 - tower.slot);
    if (tower.objective == KING_TOWER_OBJECTIVE) {
        // Destroying the king tower is worth the full score, whatever was scored before.
        winner.score = 3;
        state.standing.matchEndedResult = "MATCH KING DESTROYED - SCORE IS " + ScoreText();
        Post(AIEventTypes::OBJECTIVE_SCORE, &tower, event.arg);
        EndMatch();
    } else if (tower.objective == 1 || tower.objective == 2) {
        winner.objective += tower.objective;
        // The score stops at 3, the same value that the king tower gives.
        if (winner.score < 3)
            ++winner.score;
        // The counter runs upwards, so this brings the special ability of the player who lost the
        // tower closer.
        GetAIPlayerForSlot(tower.slot).specialCooldown += specialCooldownTicks;
        Post(AIEventTypes::OBJECTIVE_SCORE, &tower, event.arg);
        Post(AIEventTypes::UPDATE_SPECIAL_COOLDOWN, &tower, specialCooldownTicks);
        if (state.isOverTime) {
            state.standing.matchEndedResult = "MATCH TOWER DESTROYED - SCORE IS " + ScoreText();
            EndMatch();
        }
    }
}

void Match::EndMatch()
{
    // The result text has to be set by the caller beforehand, since this adds only the tick and
    // the shortMana record before it posts the end.
    state.matchOver = true;
    state.standing.shortMana = shortMana;
    state.standing.matchEndedTick = TotalTicks();
    Post(AIEventTypes::END_MATCH);
}

} // namespace Tzor::Simulation
