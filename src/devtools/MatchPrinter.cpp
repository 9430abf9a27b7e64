/*
 * Turns the events of a running match into timed lines on the standard output. The constructor
 * registers the object as a listener, so lines appear while the caller runs the ticks, and the
 * destructor takes it off again. Each line goes through Print, which asks the match itself for the
 * time. PrintResult is not tied to an event: the caller calls it after the last tick.
 */
#include "devtools/MatchPrinter.h"

#include "data/gamedata/TableLookup.h"
#include "simulation/data/AIConfig.h"

#include <fmt/format.h>

namespace Krel {

using namespace Tzor::Simulation;

MatchPrinter::MatchPrinter(AISystem& match, const ToolData& data) : match(match), data(data)
{
    match.Events().RegisterForAllEvents(*this);
}

MatchPrinter::~MatchPrinter()
{
    match.Events().UnRegisterForAllEvents(*this);
}

void MatchPrinter::Print(const std::string& line) const
{
    // Match time, not clock time, with fractions of a second cut off: second 125 is printed as
    // [2:05].
    const int seconds = match.TotalTicks() / AISystem::FRAMES_PER_SECOND;
    fmt::print("[{}:{:02}] {}\n", seconds / 60, seconds % 60, line);
}

std::string MatchPrinter::Score() const
{
    return fmt::format("{} : {}", match.Score(0), match.Score(1));
}

void MatchPrinter::OnAIEvent(const AIEvent& event)
{
    switch (event.eventType) {
    case AIEventTypes::CARD_USED:
        // The argument is a variant. If it holds something other than a card use, nothing is
        // printed.
        if (const auto* use = std::get_if<const AIConfig_UseCard*>(&event.arg)) {
            // A card that the game data doesn't contain is printed by its id.
            const auto* card = Tzor::Client::Gamedata::FindByPK(data.gamedata->cards, (*use)->cardId);
            Print(fmt::format("slot {} plays {} at {}, {}", match.TeamToSlot((*use)->team),
                              card ? GetLocalizedName(data, *card) : (*use)->cardId, (*use)->posX, (*use)->posY));
        }
        break;
    case AIEventTypes::ACTIVATE_SPECIAL:
        Print(fmt::format("slot {} uses its ability", match.GetAgentFromID(event.agentIndex).Slot()));
        break;
    case AIEventTypes::OBJECTIVE_SCORE:
        Print(fmt::format("slot {} loses a tower, {}", match.GetAgentFromID(event.agentIndex).Slot(), Score()));
        break;
    case AIEventTypes::ENERGY_ESCALATION:
        Print("mana comes faster");
        break;
    default:
        break;
    }
}

void MatchPrinter::PrintResult() const
{
    // Positive when slot 0 is ahead: a score of 3 : 1 gives 2.
    const int lead = match.Score(0) - match.Score(1);
    Print(fmt::format("{}, {} in tick {}",
                      lead == 0  ? "a draw"
                      : lead > 0 ? "slot 0 wins"
                                 : "slot 1 wins",
                      Score(), match.TotalTicks()));
}

} // namespace Krel
