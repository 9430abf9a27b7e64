/*
 * Decides whether a bot plays a card in the current tick, which one and where, and queues the
 * choice as a use-card command. AIBot holds what must last between ticks, and TickBot lends it by
 * reference to a short-lived BotTurn. A turn passes the wait checks, rates both halves of the
 * field, derives a state from the ratings and from a threat, then picks a card and, once there is
 * energy for it, a position. The picked tray index outlasts the tick, so the bot can save up for a
 * card. Targets are compared as seen with the bot at large y, and the chosen position is turned
 * round for the command.
 */
#include "simulation/bot/AIBot.h"

#include "simulation/SandboxAISystemHelper.h"
#include "simulation/agents/AgentUtility.h"
#include "simulation/data/ParseNumber.h"
#include "simulation/match/AIWorld.h"
#include "simulation/match/Match.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace Tzor::Simulation {

namespace {

// The bands of y in which the bot drops units.
constexpr int ZONE_0_MIN_Y = 10000;
constexpr int ZONE_1_MIN_Y = 16000;
// Also the y at which play_bridge drops a card. It equals ZONE_2_MIN_Y, so the two bands meet
// without a gap.
constexpr int ZONE_1_MAX_Y = 20998;
constexpr int ZONE_2_MIN_Y = 20998;
constexpr int ZONE_2_MAX_Y = 25998;
constexpr int ZONE_3_MIN_Y = 25998;
constexpr int ZONE_3_MAX_Y = 31998;
constexpr int LANE_SPREAD = 2250; // the farthest that a random x is from the middle of a lane or of the field

using GameplayCommon::BotAIActions;
using GameplayCommon::BotAIRoles;
using GameplayCommon::MovementTypes;

bool HasRole(const AICardData& card, BotAIRoles role)
{
    return std::ranges::find(card.model->aiRoles, role) != card.model->aiRoles.end();
}

bool IsSpell(const AICardData& card)
{
    return card.model->cardType == GameplayCommon::CardTypes::SPELL;
}

// Damage is read at curve 1 whatever the level of the card or unit, so ratings and the test for
// finishing a tower are estimates.
int DamageOf(const AgentData& data)
{
    return AgentUtility::GetDamageAtCurve(data, 1);
}

// One tick of the bot's thinking. The bot's side is at large y. Every random draw changes all later ones of the
// match, so no draw may be added, left out or moved.
class BotTurn
{
public:
    BotTurn(Match& match, AIBot& bot)
        : match(match), slot(bot.slot), botData(bot.botData), info(bot.currentBotInfo),
          player(match.GetAIPlayerForSlot(bot.slot)), loadout(player.cardLoadout)
    {
    }

    // The order matters: the state must be fresh before a card is picked, because IsCandidate
    // reads it and looks up the threat, and a card must be picked before a position, because the
    // choice of targets depends on that card.
    void Run()
    {
        if (!CanUpdate())
            return;
        PlaySpecialCard();
        UpdateBotState();
        if (info.cardToPlayIndex < 0)
            info.cardToPlayIndex = FindCardIndexFromTray();
        if (info.cardToPlayIndex < 0)
            return;
        const AICardData* card = ChosenCard();
        // A card that can't be used yet is kept, so that energy builds up for it. It is dropped
        // when a threat exists or when the bot has less than half the enemy's rating on one side:
        // 400 against 1000 drops it, since 400 < 500, but 500 keeps it. The next update then picks
        // anew.
        if (!card)
            info.cardToPlayIndex = -1;
        else if (loadout.CanUseCard(info.cardToPlayIndex, player.AvailableEnergy()))
            ConsiderCard(*card);
        else if (info.leftOffensiveRating < info.leftDefensiveRating / 2 ||
                 info.rightOffensiveRating < info.rightDefensiveRating / 2 || Threat())
            info.cardToPlayIndex = -1;
    }

private:
    int Random(int max) { return match.state.random.Next(max); }
    int Random(int min, int max) { return match.state.random.Next(min, max); }

    // Slot 1 already has its side at large y. Slot 0 is mirrored, so that the zones and
    // comparisons below serve both slots.
    IntVector2 Position(const AIRegisters& unit) const
    {
        return slot == 1 ? unit.GetPosition() : Mirrored(unit.GetPosition());
    }
    // Null if there is no threat, which imminentThreat stores as 0.
    const AIRegisters* Threat() const { return match.GetAgentRegFromID(info.imminentThreat); }
    const AICardData* ChosenCard() const { return loadout.GetCardFromTray(info.cardToPlayIndex); }

    // Two delays run side by side: the time since the last action and nextCardTickWait. The second
    // goes on counting down while the first still blocks the bot, so they overlap instead of
    // adding up.
    bool CanUpdate()
    {
        if (!match.ShouldTick() || SandboxAISystemHelper::BotInactive)
            return false;
        bool ready = info.opponentCardsPlayed >= botData.initialCardWait;
        // actionFrequency is in seconds, and 0 or less turns this check off. The tick count stops
        // growing once the time is reached, until a played card sets it back to 0.
        if (botData.actionFrequency > 0 &&
            botData.actionFrequency > static_cast<float>(Match::TicksToSeconds(info.ticksSinceLastAction))) {
            ++info.ticksSinceLastAction;
            ready = false;
        }
        // The threat is the one found by the last full update, since the state isn't refreshed
        // while the bot waits. It shortens a wait of 5 seconds to 1 but never lengthens a shorter
        // one.
        if (info.imminentThreat != 0)
            info.nextCardTickWait = std::min(info.nextCardTickWait, Match::SecondsToTicks(1));
        if (info.nextCardTickWait >= 1) {
            --info.nextCardTickWait;
            return false;
        }
        return ready;
    }

    void Play(const AICardData& card, IntVector2 ownPosition)
    {
        match.AddAISystemCommand(match.NewUseCardCommand(slot, card.level, card.model->id, match.TotalTicks(), 0,
                                                         ownPosition.x, ownPosition.y),
                                 true);
    }

    // Runs before RateUnits, so the list sizes are those of the previous update. At least three
    // units on both sides are needed.
    void PlaySpecialCard()
    {
        const AICardData* special = loadout.Special();
        if (!special || !info.specialAvailable || info.friendlyUnits.size() <= 2 || info.enemyUnits.size() <= 2 ||
            !match.SpecialIsAvailable(slot))
            return;
        // The position comes from the card's spawnAt and not from a target. Clearing the flag
        // keeps the next update from queuing the card again.
        Play(*special, AIWorld::OverrideSnap({0, 0}, special->model->spawnAt) * AIWorld::GRID_RESOLUTION);
        info.specialAvailable = false;
    }

    // Without a reason to play now, the card is given up and the bot waits 5 seconds. If no
    // position is found, the early return leaves the card and the waits as they are, so the next
    // update tries the same card again.
    void ConsiderCard(const AICardData& card)
    {
        const bool playNow =
            HasRole(card, BotAIRoles::BUILDING) || player.AvailableEnergy() > 8 || !info.enemyUnits.empty();
        int waitSeconds = 5;
        if (playNow) {
            IntVector2 position;
            if (!GetCardPlayPos(card, position))
                return;
            const IntVector2 cell = ChooseCell(card, position / AIWorld::GRID_RESOLUTION);
            // The id is copied first because UseCard and LoadCard change the loadout that the card
            // was taken from. Play also has to come before them, as it still reads the card.
            const std::string cardID = card.model->id;
            Play(card, Mirrored(AIWorld::SnapToGrid(cell)));
            loadout.UseCard(cardID);
            loadout.LoadCard();
            info.ticksSinceLastAction = 0;
            waitSeconds = 1;
        }
        info.cardToPlayIndex = -1;
        info.nextCardTickWait = Match::SecondsToTicks(waitSeconds);
    }

    IntVector2 ChooseCell(const AICardData& card, IntVector2 cell)
    {
        // Spells aren't snapped to the spawnable area. Without a threat they are scattered by a
        // few cells, in y towards the bot's own side; with one they land on the exact cell.
        if (IsSpell(card)) {
            if (!Threat()) {
                cell.x += Random(-2, 2);
                cell.y += Random(1, 4);
            }
            return cell;
        }
        // The cell is in the bot's view, where its side is that of team 1, so the placement names
        // team 1 for either slot.
        const AIWorld::Placement placement = {1, static_cast<int>(card.model->cardType), player.objective};
        if (slot == 1)
            return match.state.world.SnapInSpawnableArea(cell.x, cell.y, placement);
        // For slot 0 the occupied cells must be turned to match that view. This is done on a copy,
        // so the match's own world stays as it is.
        AIWorld turned = match.state.world;
        for (IntVector2& building : turned.occupiedCoords)
            building = MirroredCell(building);
        return turned.SnapInSpawnableArea(cell.x, cell.y, placement);
    }

    // As long as one of the enemy's side towers stands, both king towers are out of reach, and so are units near the
    // enemy's king tower.
    bool IsOutOfReach(const AIRegisters& unit) const
    {
        const IntVector2 position = Position(unit);
        return player.objective <= 2 &&
               (unit.objective == KING_TOWER_OBJECTIVE || (std::abs(position.x - AIWorld::SIM_HALF_WIDTH) <= 4999 &&
                                                           AIWorld::BeforeAllyTowers(0, position.x, position.y)));
    }

    void RateUnits()
    {
        info.leftOffensiveRating = info.rightOffensiveRating = 0;
        info.leftDefensiveRating = info.rightDefensiveRating = 0;
        for (AgentIndexList* list :
             {&info.friendlyUnits, &info.enemyUnits, &info.friendlyBuildings, &info.enemyBuildings})
            list->Clear();
        for (const AIAgent& agent : match.state.agents) {
            const AIRegisters& unit = agent.registers;
            const MovementTypes moveType = unit.data->GetMoveType();
            if (!unit.active || moveType == MovementTypes::SPELL || IsOutOfReach(unit))
                continue;
            const bool isBuilding = moveType == MovementTypes::BUILDING;
            // A unit counts with its health plus its damage: 600 health and 100 damage left of the
            // middle add 700 to the left rating. The bot's own units and buildings go into the
            // offensive ratings, the enemy's into the defensive ones.
            const int value = unit.health + DamageOf(*unit.data);
            const bool isLeft = Position(unit).x < AIWorld::SIM_HALF_WIDTH;
            if (unit.slot == slot) {
                (isLeft ? info.leftOffensiveRating : info.rightOffensiveRating) += value;
                (isBuilding ? info.friendlyBuildings : info.friendlyUnits).Add(unit.agentIndex);
            } else {
                (isLeft ? info.leftDefensiveRating : info.rightDefensiveRating) += value;
                (isBuilding ? info.enemyBuildings : info.enemyUnits).Add(unit.agentIndex);
            }
        }
    }

    void UpdateBotState()
    {
        RateUnits();
        // Buildings are looked at only if no enemy unit threatens, so a unit takes precedence even
        // over a building with more health.
        info.imminentThreat = FindImminentThreat(info.enemyUnits);
        if (info.imminentThreat == 0)
            info.imminentThreat = FindImminentThreat(info.enemyBuildings);

        const int previous = info.botState;
        // Being ahead on one side is enough for ATTACKING and is tested before DEFENDING: 500
        // against 300 on the left outweighs 100 against 900 on the right. Equal ratings on both
        // sides, such as 0 against 0, give NEUTRAL.
        const auto isAhead = [](int own, int enemy) { return own >= 1 && enemy < own; };
        if (info.imminentThreat != 0)
            info.botState = AIBot::REPEL_THREAT;
        else if (isAhead(info.leftOffensiveRating, info.leftDefensiveRating) ||
                 isAhead(info.rightOffensiveRating, info.rightDefensiveRating))
            info.botState = AIBot::ATTACKING;
        else if (info.leftDefensiveRating > info.leftOffensiveRating ||
                 info.rightDefensiveRating > info.rightOffensiveRating)
            info.botState = AIBot::DEFENDING;
        else
            info.botState = AIBot::NEUTRAL;

        // The zone follows the previous state. The new state affects it only at the next update.
        if (previous == AIBot::ATTACKING)
            SetZone(player.objective == 0 ? ZONE_1_MIN_Y : ZONE_0_MIN_Y, ZONE_1_MAX_Y);
        else if (previous == AIBot::NEUTRAL)
            SetZone(ZONE_3_MIN_Y, ZONE_3_MAX_Y);
        else
            SetZone(ZONE_2_MIN_Y, ZONE_2_MAX_Y);
    }

    // The zone limits y only for cards played on a lane or beside a target. The bridge, cards with
    // the BUILDING role and answers to a threat set their own y.
    void SetZone(int minY, int maxY)
    {
        info.zoneMinY = minY;
        info.zoneMaxY = maxY;
    }

    // Returns the threatening enemy with the most health, the first one on a tie, or 0. The lists
    // were filled earlier in the same turn, so the ids are looked up without a null check.
    int FindImminentThreat(const AgentIndexList& enemies) const
    {
        int threat = 0, mostHealth = 0;
        for (int enemyID : enemies) {
            const AIRegisters& enemy = *match.GetAgentRegFromID(enemyID);
            const int y = Position(enemy).y;
            // An enemy threatens once it is past the middle or its range reaches the y of the
            // bot's towers: with a range of 6 it counts from 6000 away. The distance in x plays no
            // part.
            const bool threatens = y > AIWorld::SIM_HALF_HEIGHT ||
                                   enemy.GetEffectiveDamageRange() * 1000 >= AIWorld::SIM_TOWER_TEAM_1_Y - y;
            if (threatens && enemy.health > mostHealth) {
                mostHealth = enemy.health;
                threat = enemyID;
            }
        }
        return threat;
    }

    // Only the card's first agent is judged. Its targetType must be at least the target's
    // moveType, so an agent with targetType 1 rules out an air unit, whose moveType is 2. Own
    // units and stationary targets always pass.
    bool ValidTargetForCard(const AICardData* card, const AIRegisters& target) const
    {
        return target.slot == slot || !card || target.data->stationary != 0 || card->agentDatas.empty() ||
               card->agentDatas.front()->targetType >= target.data->moveType;
    }

    template <class Visit> void ForEachValid(const AgentIndexList& list, Visit visit) const
    {
        // The filter follows cardToPlayIndex, so the Pick methods can give different units for
        // different cards. Without a card, every unit that is found passes.
        const AICardData* card = ChosenCard();
        for (int agentID : list)
            if (const AIRegisters* unit = match.GetAgentRegFromID(agentID); unit && ValidTargetForCard(card, *unit))
                visit(*unit);
    }

    const AIRegisters* PickStrongest(const AgentIndexList& list) const
    {
        const AIRegisters* strongest = nullptr;
        ForEachValid(list, [&](const AIRegisters& unit) {
            if (unit.health > (strongest ? strongest->health : 0))
                strongest = &unit;
        });
        return strongest;
    }

    // Compares x only. The raw coordinates will do, since mirroring both units leaves the distance
    // between them unchanged.
    const AIRegisters* PickClosest(const AgentIndexList& list, const AIRegisters& reference) const
    {
        const AIRegisters* closest = nullptr;
        int distance = std::numeric_limits<int>::max();
        ForEachValid(list, [&](const AIRegisters& unit) {
            if (std::abs(unit.posX - reference.posX) < distance) {
                distance = std::abs(unit.posX - reference.posX);
                closest = &unit;
            }
        });
        return closest;
    }

    // With byPercent, each unit's health in points is compared with the percentage of the unit chosen so far. It isn't
    // logical, but matches have always been played so.
    const AIRegisters* PickWeakest(const AgentIndexList& list, bool byPercent) const
    {
        const AIRegisters* weakest = nullptr;
        int least = std::numeric_limits<int>::max();
        ForEachValid(list, [&](const AIRegisters& unit) {
            if (unit.health < least) {
                // Example with byPercent: a first unit with 1500 of 3000 health sets least to 50.
                // A second one with 400 of 2000 isn't chosen, since 400 isn't below 50.
                least = byPercent ? Divide(unit.health * 100, unit.data->health) : unit.health;
                weakest = &unit;
            }
        });
        return weakest;
    }

    bool IsCandidate(const AICardData& card) const
    {
        // In this state the threat was found earlier in the same turn, so it can be dereferenced.
        if (info.botState == AIBot::REPEL_THREAT && !ValidTargetForCard(&card, *Threat()))
            return false;
        if (info.botState == AIBot::ATTACKING && HasRole(card, BotAIRoles::BUILDING))
            return false;
        if (IsSpell(card) && info.enemyUnits.size() < 4)
            return false;
        // DEFENSIVE cards are held back until the bot has something of its own on the field that
        // counts in the ratings.
        return info.leftOffensiveRating + info.rightOffensiveRating > 0 || !HasRole(card, BotAIRoles::DEFENSIVE);
    }

    int FindCardIndexFromTray()
    {
        const bool repels = info.botState == AIBot::REPEL_THREAT;
        int candidates[AICardLoadout::MAX_TRAY_COUNT];
        int count = 0;
        for (int i = 0; i < AICardLoadout::MAX_TRAY_COUNT; ++i)
            if (const AICardData* card = loadout.GetCardFromTray(i); card && IsCandidate(*card))
                candidates[count++] = i;
        // When repelling, even a card that failed IsCandidate may be tried. The index can also
        // point to an empty place in the tray, which Run handles by resetting it.
        if (count == 0)
            return repels ? Random(0, 3) : -1;

        // Costs of 3, 5 and 7 with 5 energy: against a threat the bot takes the 5, which it can
        // play at once. With no enemy units it takes the 7 and saves up. If enemies are present
        // but don't threaten, or no candidate is affordable against a threat, the choice is
        // random.
        if (repels || info.enemyUnits.empty()) {
            int dearest = -1, highestCost = std::numeric_limits<int>::min();
            for (int i = 0; i < count; ++i) {
                const int cost = loadout.GetCardFromTray(candidates[i])->model->cost;
                if (cost > highestCost && (!repels || cost <= player.AvailableEnergy())) {
                    highestCost = cost;
                    dearest = candidates[i];
                }
            }
            if (dearest >= 0)
                return dearest;
        }
        return candidates[Random(0, count - 1)];
    }

    bool GetCardPlayPos(const AICardData& card, IntVector2& position)
    {
        // Finishing a tower comes before everything else, even a threat. With a damage of 200, a
        // spell goes to the first enemy tower in the list with less than 400 health.
        if (IsSpell(card) && !card.agentDatas.empty()) {
            for (int buildingID : info.enemyBuildings) {
                const AIRegisters& building = *match.GetAgentRegFromID(buildingID);
                if (building.objective > 0 && building.health < 2 * DamageOf(*card.agentDatas.front())) {
                    position = Position(building);
                    return true;
                }
            }
        }
        if (info.botState != AIBot::REPEL_THREAT || card.model->cardType == GameplayCommon::CardTypes::BUILDING)
            return GetCardPlayPosFromAction(card, position);
        // A spell is aimed at the threat itself. Other cards land 4000 nearer to the bot's own
        // side, so a threat at y 18000 is met at 22000, and near the middle of the field.
        const IntVector2 threat = Position(*Threat());
        position = threat;
        if (!IsSpell(card))
            position = {OffsetFromCentre(threat.x), threat.y + 4000};
        return true;
    }

    // A random x near the middle of the field, on the same side of it as the given x.
    int OffsetFromCentre(int x)
    {
        const int offset = Random(LANE_SPREAD);
        return AIWorld::SIM_HALF_WIDTH + (x < AIWorld::SIM_HALF_WIDTH ? -offset : offset);
    }

    struct ActionTarget
    {
        const AIRegisters* unit = nullptr;
        bool isOptional = false; // true: without a unit, the card is played on a lane
    };

    ActionTarget FindActionTarget(BotAIActions action) const
    {
        switch (action) {
        case BotAIActions::play_next_f_unit:
            return {PickStrongest(info.friendlyUnits), true};
        case BotAIActions::play_next_f_tower:
            // The strongest enemy that the card can hit decides which of the bot's buildings needs
            // help. Without such an enemy, the choice falls back on the health of the buildings.
            if (const AIRegisters* enemy = PickStrongest(info.enemyUnits))
                return {PickClosest(info.friendlyBuildings, *enemy), true};
            return {PickWeakest(info.friendlyBuildings, true), true};
        case BotAIActions::play_next_e_unit:
            if (const AIRegisters* enemy = PickStrongest(info.enemyUnits))
                return {enemy};
            return {PickWeakest(info.enemyBuildings, false)};
        case BotAIActions::play_next_e_tower:
            return {PickWeakest(info.enemyBuildings, false)};
        default:
            return {};
        }
    }

    bool GetCardPlayPosFromAction(const AICardData& card, IntVector2& position)
    {
        const auto& actions = card.model->aiActions;
        // The state is the index into the card's actions, and a short list repeats its last entry:
        // with two actions, state 3 takes index 1.
        const BotAIActions action = actions.empty()
                                        ? BotAIActions::play_next_f_tower
                                        : actions[std::min(info.botState, static_cast<int>(actions.size()) - 1)];
        if (action == BotAIActions::play_bridge) {
            // Goes to the side where the enemy's rating is higher, and to the right if both are
            // equal.
            const bool goesLeft = info.rightDefensiveRating < info.leftDefensiveRating;
            position = {goesLeft ? AIWorld::SIM_LANE_A_X_CENTER : AIWorld::SIM_LANE_B_X_CENTER, ZONE_1_MAX_Y};
            return true;
        }
        const ActionTarget target = FindActionTarget(action);
        if (HasRole(card, BotAIRoles::BUILDING)) {
            // x is drawn before y. Keep these as separate statements in this order, or the random
            // sequence changes.
            position.x = target.unit ? OffsetFromCentre(Position(*target.unit).x) : AIWorld::SIM_HALF_WIDTH;
            // SUPPORT buildings aim for the far edge on the bot's side, and ChooseCell later snaps
            // them to a spawnable cell.
            position.y = HasRole(card, BotAIRoles::SUPPORT) ? AIWorld::SIM_HEIGHT : Random(ZONE_2_MIN_Y, ZONE_2_MAX_Y);
            return true;
        }
        if (!target.unit) {
            // An action aimed at an enemy yields no position without a target, so the card stays
            // chosen. An action that helps the bot's own side falls back on a lane.
            if (target.isOptional)
                position = PointOnLane();
            return target.isOptional;
        }
        position = Position(*target.unit);
        if (!IsSpell(card)) {
            position.x = BesideTarget(*target.unit);
            // A unit aimed at a target at y 30000 while the zone is 16000 to 20998 is dropped at
            // 20998.
            position.y = std::clamp(position.y, info.zoneMinY, info.zoneMaxY);
        }
        return true;
    }

    int LeftLead() const { return info.leftOffensiveRating - info.leftDefensiveRating; }
    int RightLead() const { return info.rightOffensiveRating - info.rightDefensiveRating; }

    IntVector2 PointOnLane()
    {
        const AIRegisters* weakest = PickWeakest(info.enemyUnits, false);
        // Follows the weakest enemy that the card can hit. If there is none, it takes the side
        // where the bot's lead is larger, the right one on a tie.
        const bool goesRight = weakest ? Position(*weakest).x >= AIWorld::SIM_HALF_WIDTH : RightLead() >= LeftLead();
        const int lane = goesRight ? AIWorld::SIM_LANE_B_X_CENTER : AIWorld::SIM_LANE_A_X_CENTER;
        const int x = lane + Random(-LANE_SPREAD, LANE_SPREAD);
        return {x, info.zoneMinY + Random(0, info.zoneMaxY - info.zoneMinY)};
    }

    int BesideTarget(const AIRegisters& target)
    {
        const int x = Position(target).x;
        if (target.objective != KING_TOWER_OBJECTIVE)
            return AIWorld::GetClosestCenterLaneXOffset(x) + Random(-LANE_SPREAD, LANE_SPREAD);
        // A king tower stands between the lanes, so a side has to be chosen: the one where the
        // bot's lead is smaller, or the right one on a tie.
        const int offset = Random(0, AIWorld::SIM_HALF_WIDTH);
        return LeftLead() < RightLead() ? x - offset : x + offset;
    }

    // The references let the turn change the bot, the loadout and the match directly. Only slot is
    // a copy, and nothing kept in BotTurn itself outlasts Run.
    Match& match;
    const int slot;
    const AIBotBehaviourData& botData;
    AIBot::BotStateInfo& info;
    AISystemPlayer& player;
    AICardLoadout& loadout;
};

} // namespace

AIBot::AIBot(const Match& match, int slot) : slot(slot), botData(match.GameData().GetBotData())
{
    // Behaviour data with a frequency of 0 takes the game constant instead, in whole seconds. Text
    // that can't be parsed gives 0, which leaves this delay turned off.
    if (botData.actionFrequency == 0)
        botData.actionFrequency =
            static_cast<float>(ParseNumber<int>(match.GameData().GetConstant("pvp_bot_action_frequency")).value_or(0));
    currentBotInfo.nextCardTickWait = Match::SecondsToTicks(2);
}

void AIBot::TickBot(Match& match)
{
    BotTurn(match, *this).Run();
}

// The count lets CanUpdate hold the bot back until the opponent has played initialCardWait cards.
// The wait is set to exactly 1 second, so a long one is cut short and a nearly finished one starts
// again.
void AIBot::OnCardUsed(int playedBy)
{
    if (playedBy == slot)
        return;
    ++currentBotInfo.opponentCardsPlayed;
    currentBotInfo.nextCardTickWait = Match::SecondsToTicks(1);
}

} // namespace Tzor::Simulation
