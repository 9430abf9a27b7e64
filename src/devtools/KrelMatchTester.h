#pragma once
// Plays short battles, card after card, and reports what came of them as comma-separated text, to see how cards are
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
    // With these cards only, or with all if none are named. Throws Json::Error for one that is no troop.
    KrelMatchTester(ToolData data, const std::vector<std::string>& cards);

    // Each card that players can have against itself: where the sides don't mirror each other, with the tick in which
    // it began.
    std::string TestMirroredSpawns() const;
    // What is left of the enemy's towers when nobody defends them: card, cost, side tower, king tower.
    std::string TestUndefendedTowers() const;
    // Every card (rows) against every other (columns): the health that the row's units kept, or X if they lost.
    std::string TestUnitMatrix() const;

private:
    using Card = Tzor::Client::Gamedata::CardModel;

    int HighestLevel(const Card& card) const;
    std::string TestMirrored(const Card& card) const;
    std::string TestUndefended(const Card& card) const;
    std::string TestPair(const Card& card, const Card& opponent) const;

    ToolData data;
    std::shared_ptr<const Tzor::Simulation::IGameDataProvider> rules;
    std::vector<const Card*> troops; // in the order of the table
};

} // namespace Krel
