#pragma once
// Plays short battles, card after card, and reports their results as comma-separated text, to see how cards are
// balanced and whether both sides are treated alike. The battles run on all cores; the reports are always the same.

#include "devtools/ToolData.h"

#include <memory>
#include <string>
#include <vector>

namespace Tzor::Simulation {
class IGameDataProvider;
}

namespace Krel {

class KrelMatchTester
{
public:
    // Uses only these cards, or all cards if the list is empty. Throws Json::Error for a card that isn't a troop.
    KrelMatchTester(ToolData data, const std::vector<std::string>& cards);

    // Lets each released troop fight against itself. Lists where the two sides behave differently, and from which tick
    // on.
    std::string TestMirroredSpawns() const;
    // Lets each troop attack undefended towers. Lists the card, its cost, and the health that the side tower and the
    // king tower have left.
    std::string TestUndefendedTowers() const;
    // Lets every troop (rows) fight every other (columns). Lists the health that the row's units have left, or X if
    // they lost.
    std::string TestUnitMatrix() const;

private:
    using Card = Tzor::Client::Gamedata::CardModel;

    int HighestLevel(const Card& card) const;
    std::string TestMirrored(const Card& card) const;
    std::string TestUndefended(const Card& card) const;
    std::string TestPair(const Card& card, const Card& opponent) const;

    ToolData data;
    std::shared_ptr<const Tzor::Simulation::IGameDataProvider> rules;
    std::vector<const Card*> troops; // in the order of the game data's table
};

} // namespace Krel
