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
    // Uses only these cards, or all cards if the list is empty. Throws Json::Error for a card that is no troop.
    KrelMatchTester(ToolData data, const std::vector<std::string>& cards);

    // Lets each troop that players can have fight against itself. Lists where the two sides behave differently, and
    // from which tick on.
    std::string TestMirroredSpawns() const;
    // Lists what is left of the enemy's towers if nobody defends them: card, cost, side tower, king tower.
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
