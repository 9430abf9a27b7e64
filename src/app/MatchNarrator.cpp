/*
 * Prints the course of a battle as lines stamped with the match time. Follow subscribes to the
 * simulation's events and to the battle's score and state; the handlers pick what is worth a line
 * and pass it to Tell. Follow has to be called before the battle starts running, or the opening
 * line is missed, and before OnDestroy, which uses the battle.
 */
#include "app/MatchNarrator.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/Tables.h"
#include "foundation/Providers.h"
#include "foundation/ServiceLocator.h"
#include "foundation/Text.h"
#include "simulation/AIConfig.h"

#include <cstdio>

namespace Krel {

using namespace Tzor::Simulation;
using Tzor::Trevane::Localize;

namespace {

// Falls back to the id if the provider, the game data or the card is missing.
std::string CardName(const std::string& cardId)
{
    using namespace Tzor::Trevane::Services;
    const auto* provider = ServiceLocator::Get<IGamedataProvider>();
    const auto gamedata = provider ? provider->Gamedata() : nullptr;
    const auto* card = gamedata ? Tzor::Client::Gamedata::FindByPK(gamedata->cards, cardId) : nullptr;
    return card ? Localize(card->localizationName) : cardId;
}

} // namespace

void MatchNarrator::Follow(KrelGame& followed)
{
    battle = &followed;
    battle->Simulation().Events().RegisterForAllEvents(*this);
    battle->onScore.Add({this, &MatchNarrator::OnScore});
    battle->onStateChanged.Add({this, &MatchNarrator::OnStateChanged});
}

void MatchNarrator::OnDestroy()
{
    battle->Simulation().Events().UnRegisterForAllEvents(*this);
}

// In seconds; 0 without mode data.
int MatchNarrator::RegularTimer() const
{
    return battle->BattleModeData() ? battle->BattleModeData()->regularTimer : 0;
}

void MatchNarrator::Tell(const std::string& line) const
{
    // Counts simulated ticks instead of real time, so a faster clock doesn't distort the stamps:
    // second 125 is told as [2:05].
    const int seconds = AISystem::TicksToSeconds(battle->Simulation().TotalTicks());
    fmt::print("[{}:{:02}] {}\n", seconds / 60, seconds % 60, line);
    // Shows the line at once, even when the output goes into a file or a pipe.
    std::fflush(stdout);
}

// What is simulated once more after a late play has been told already.
void MatchNarrator::OnAIEvent(const AIEvent& event)
{
    if (battle->Clock().IsFastUpdating())
        return;
    const AISystem& simulation = battle->Simulation();
    switch (event.eventType) {
    case AIEventTypes::CARD_USED:
        if (const auto* use = std::get_if<const AIConfig_UseCard*>(&event.arg))
            Tell(fmt::format("{} plays {}", ((*use)->team == 0 ? battle->Player() : battle->Opponent()).nickname,
                             CardName((*use)->cardId)));
        break;
    case AIEventTypes::ON_TICK_HIT_SECOND:
        // With a regularTimer of 180, say, second 180 at 1 : 1 announces overtime, while at 2 : 1
        // nothing is told.
        if (event.Number() == RegularTimer() && simulation.Score(0) == simulation.Score(1))
            Tell("a draw so far: overtime begins");
        break;
    case AIEventTypes::ENERGY_ESCALATION:
        Tell("mana comes faster now");
        break;
    case AIEventTypes::TIMER_END:
        // The same event ends both phases: at exactly the ticks of the regular time it counts as
        // regular, one tick later as overtime.
        Tell(simulation.TotalTicks() > AISystem::SecondsToTicks(RegularTimer()) ? "overtime is over"
                                                                                : "regular time is over");
        break;
    default:
        break;
    }
}

// The argument isn't needed, since the line gives both scores. Repeated simulation is left out as
// in OnAIEvent.
void MatchNarrator::OnScore(const KrelPlayer&)
{
    if (!battle->Clock().IsFastUpdating())
        Tell(fmt::format("a tower falls: {} {} : {} {}", battle->Player().nickname, battle->Player().Score(),
                         battle->Opponent().Score(), battle->Opponent().nickname));
}

void MatchNarrator::OnStateChanged(KrelGame::GameStates state)
{
    // The other states pass without a line.
    if (state == KrelGame::GameStates::RUNNING)
        Tell(fmt::format("{} against {}", battle->Player().nickname, battle->Opponent().nickname));
}

} // namespace Krel
