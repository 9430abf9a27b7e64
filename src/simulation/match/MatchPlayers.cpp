// Mana, cooldowns, scores and the end of the match.

#include "simulation/data/AILayouts.h"
#include "simulation/match/Match.h"
#include "simulation/maths/AIMath.h"

#include <fmt/format.h>

namespace Tzor::Simulation {

void Match::GainEnergy(int slot)
{
    AISystemPlayer& player = GetAIPlayerForSlot(slot);
    // Energy never rises above maxMana, however often this is called.
    player.energy = std::min(player.energy + 1, maxMana);
    state.manaChanged = true;
}

bool Match::SpendEnergy(int slot, int amount)
{
    AISystemPlayer& player = GetAIPlayerForSlot(slot);
    // The balance is tested first, so energy can't become negative through a cost that is too
    // high.
    if (player.energy < amount)
        return false;
    player.energy -= amount;
    state.manaChanged = true;
    return true;
}

bool Match::SpecialIsAvailable(int slot) const
{
    const AISystemPlayer& player = GetAIPlayerForSlot(slot);
    // A cooldown that counts up: the ability is ready once more ticks have passed than the limit,
    // converted from milliseconds, asks for.
    return player.specialCooldown > player.specialCooldownFrames / AIMath::MILISECONDS_PER_TICK;
}

void Match::StartUseCardCooldown(int slot, AIConfig_UseCard config)
{
    AISystemPlayer& player = GetAIPlayerForSlot(slot);
    // Milliseconds become seconds, so 1500 turns into 1.5. The event carries seconds, while the
    // player's cooldown is kept in ticks.
    config.cooldownSeconds = static_cast<float>(provider->GetUseCardCooldown()) / 1000;
    config.team = slot;
    // Decided before the new wait is added. If one is already running, the card has to queue and
    // useCount goes up.
    config.loadCard = player.cooldown == 0;
    player.useCount += !config.loadCard;
    const float ticks = config.cooldownSeconds * AIMath::TICKS_PER_SECOND;
    player.cooldown += ToInteger(ticks);
    Post(AIEventTypes::CARD_USED, nullptr, &config);
}

void Match::CountCooldowns()
{
    for (AISystemPlayer& player : state.state.players)
        ++player.specialCooldown;

    const int period = provider->GetUseCardCooldown() * AIMath::TICKS_PER_SECOND / 1000;
    for (AISystemPlayer& player : state.state.players) {
        if (player.cooldown <= 0)
            continue;
        --player.cooldown;
        // Say a period has 40 ticks and two cards are played at once. The cooldown is then 80 and
        // useCount 1. After 40 ticks the remainder is 0 and the waiting card is loaded. At 0 the
        // remainder is 0 again, but nothing is waiting, so no event follows.
        if (Remainder(player.cooldown, period) == 0 && player.useCount > 0) {
            --player.useCount;
            Post(AIEventTypes::CARD_LOAD, nullptr, player.slot);
        }
    }
}

std::vector<IntVector2> Match::GetLayout(const std::string& id, int x, int y, int slot) const
{
    // Without a named layout everything stands on the point itself.
    if (id.empty())
        return {{x, y}};
    std::vector<IntVector2> offsets = provider->GetAILayout(id);
    if (offsets.empty())
        return AILayouts::GetLayout(id, x, y, slot);
    // Offsets are written for slot 0, so they are turned round before they are moved to the point.
    if (slot == 1)
        offsets = AILayouts::FlipLayout(offsets);
    return AILayouts::ApplyLayout(x, y, offsets);
}

std::string Match::ScoreText() const
{
    return fmt::format("SLOT 0 [{}] SLOT 1 [{}]", GetAIPlayerForSlot(0).score, GetAIPlayerForSlot(1).score);
}

void Match::Score(const AIEvent& event)
{
    const AIAgent* agent = GetAgentFromID(event.agentIndex);
    // The timer's end is handled before the agent matters, since that event needs none. The other
    // two are ignored if their agent can't be found.
    if (event.eventType == AIEventTypes::TIMER_END) {
        state.state.matchEndedResult = "MATCH TIMER END - SCORE IS " + ScoreText();
        EndMatch();
    } else if (event.eventType == AIEventTypes::SPAWN_SPECIAL && agent) {
        const std::vector<int>& towers = state.towers[agent->registers.slot];
        // The first tower in the list activates the ability for its whole side.
        if (!towers.empty())
            Post(AIEventTypes::ACTIVATE_SPECIAL, &state.agents.At(towers.front()).registers, event.arg);
    } else if (event.eventType == AIEventTypes::DEATH && agent && agent->registers.objective > 0)
        ScoreTower(agent->registers, event);
}

void Match::ScoreTower(const AIRegisters& tower, const AIEvent& event)
{
    // The tower's slot is the loser's, and the other player is 1 minus it.
    AISystemPlayer& winner = GetAIPlayerForSlot(1 - tower.slot);
    if (tower.objective == KING_TOWER_OBJECTIVE) {
        // Set before the text is made, so that the result shows the 3.
        winner.score = 3;
        state.state.matchEndedResult = "MATCH KING DESTROYED - SCORE IS " + ScoreText();
        Post(AIEventTypes::OBJECTIVE_SCORE, &tower, event.arg);
        EndMatch();
    } else if (tower.objective == 1 || tower.objective == 2) {
        // The sum tells which towers have fallen: 1 or 2 for one of them, 3 for both.
        winner.objective += tower.objective;
        if (winner.score < 3)
            ++winner.score;
        GetAIPlayerForSlot(tower.slot).specialCooldown += specialCooldownTicks;
        Post(AIEventTypes::OBJECTIVE_SCORE, &tower, event.arg);
        Post(AIEventTypes::UPDATE_SPECIAL_COOLDOWN, &tower, specialCooldownTicks);
        // In overtime the first fallen tower decides the match.
        if (state.isOverTime) {
            state.state.matchEndedResult = "MATCH TOWER DESTROYED - SCORE IS " + ScoreText();
            EndMatch();
        }
    }
}

void Match::EndMatch()
{
    state.matchOver = true;
    state.state.shortMana = shortMana;
    state.state.matchEndedTick = TotalTicks();
    Post(AIEventTypes::END_MATCH);
}

} // namespace Tzor::Simulation
