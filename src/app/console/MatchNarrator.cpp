/*
 * Turns the events of a battle into lines on standard output, each stamped with the match time.
 * Follow subscribes to two sources, the simulation's own events and the game-wide KrelGameEvent,
 * and both handlers pass their text to Tell, which drops a line it has written before. Follow has
 * to come first, because the handlers use the battle pointer without checking it.
 */
#include "app/console/MatchNarrator.h"

#include "battle/events/EventManager.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "foundation/text/Text.h"
#include "simulation/data/AIConfig.h"

#include <cstdio>

namespace Krel {

using namespace Tzor::Client;
using namespace Tzor::Simulation;
using Tzor::Trevane::Localize;

namespace {

// Falls back to the bare id if no game data is loaded or the table lacks the card, so the play is
// still reported.
std::string CardName(const std::string& cardId)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    const auto* card = gamedata ? Gamedata::FindByPK(gamedata->cards, cardId) : nullptr;
    return card ? Localize(card->localizationName) : cardId;
}

} // namespace

void MatchNarrator::Follow(KrelGame& followed)
{
    battle = &followed;
    battle->onAIEvent.Add({this, &MatchNarrator::OnAIEvent});
    EventManager::Instance().RegisterListener<KrelGameEvent>({this, &MatchNarrator::OnGameEvent});
}

int MatchNarrator::RegularTimer() const
{
    return battle->BattleModeData() ? battle->BattleModeData()->regularTimer : 0;
}

void MatchNarrator::Tell(const std::string& what)
{
    // Whole seconds only: 125.9 seconds of ticks give 125, printed as [2:05].
    const int seconds = battle->Simulation().TotalTicks() / AISystem::FRAMES_PER_SECOND;
    const std::string line = fmt::format("[{}:{:02}] {}", seconds / 60, seconds % 60, what);
    // The time is part of the comparison, so the same words are written again if they come at
    // another second.
    if (!told.insert(line).second)
        return;
    std::puts(line.c_str());
    // Output to a pipe or file is buffered, so without the flush a reader would get the lines
    // late.
    std::fflush(stdout);
}

void MatchNarrator::OnAIEvent(const AIEvent& event)
{
    const AISystem& simulation = battle->Simulation();
    switch (event.eventType) {
    case AIEventTypes::CARD_USED:
        if (const auto* use = std::get_if<const AIConfig_UseCard*>(&event.arg))
            Tell(fmt::format("{} plays {}", ((*use)->team == 0 ? battle->Player() : battle->Opponent()).nickname,
                             CardName((*use)->cardId)));
        break;
    case AIEventTypes::ON_TICK_HIT_SECOND:
        if (event.Number() == RegularTimer() && simulation.Score(0) == simulation.Score(1))
            Tell("a draw so far: overtime begins");
        break;
    case AIEventTypes::ENERGY_ESCALATION:
        Tell("mana comes faster now");
        break;
    case AIEventTypes::TIMER_END:
        // The event is the same for both endings, so the tick count decides. Exactly the regular
        // length still counts as regular time.
        Tell(simulation.TotalTicks() > AISystem::SecondsToTicks(RegularTimer()) ? "overtime is over"
                                                                                : "regular time is over");
        break;
    default:
        break;
    }
}

void MatchNarrator::OnGameEvent(const KrelGameEvent& event)
{
    if (event.eventType == KrelGameEvent::EventTypes::SCORE)
        Tell(fmt::format("a tower falls: {} {} : {} {}", battle->Player().nickname, battle->Player().Score(),
                         battle->Opponent().Score(), battle->Opponent().nickname));
    else if (event.eventType == KrelGameEvent::EventTypes::GAME_STATE_CHANGE &&
             battle->GameState() == KrelGame::GameStates::RUNNING)
        Tell(fmt::format("{} against {}", battle->Player().nickname, battle->Opponent().nickname));
}

} // namespace Krel
