#pragma once
// Where a match gets its game data. The answers must be the same for everybody who simulates the match and must not
// change while it runs. For a battle mode that the game data lacks, GetManaInterval returns 0; AISystem then refuses to
// run the match.

#include "simulation/data/AICardModel.h"
#include "simulation/maths/IntVector2.h"

#include <memory>
#include <string>
#include <vector>

namespace Tzor::Simulation {

class IGameDataProvider
{
public:
    virtual ~IGameDataProvider() = default;

    virtual int GetInitialManaForPlayer() const = 0;
    virtual int GetManaInterval() const = 0; // ticks per point of mana
    virtual int GetMaxMana() const = 0;
    virtual int GetUseCardCooldown() const = 0;                       // milliseconds until the next card loads
    virtual int GetEscalationMultiplier() const = 0;                  // ticks per point of mana from the escalation on
    virtual int GetRegularTimer() const = 0;                          // seconds
    virtual int GetEscalationTimer() const = 0;                       // seconds before the end of regular time
    virtual int GetOvertimeLength() const = 0;                        // seconds
    virtual std::string GetConstant(const std::string& id) const = 0; // empty if there is none
    virtual std::shared_ptr<const AICardModel> GetCardModel(const std::string& id) const = 0; // null if unknown
    virtual std::shared_ptr<const AIUnitModel> GetUnitModel(const std::string& id) const = 0; // null if unknown
    // Where the units of a formation appear, in steps of AILayouts::Spacing from the drop point. Empty if the game data
    // doesn't define the formation; it may still be a built-in one.
    virtual std::vector<IntVector2> GetAILayout(const std::string& id) const = 0;
    virtual AIBotBehaviourData GetBotData() const = 0;
    // The modules from which the units' programs are put together, in this order.
    virtual std::vector<AIProgramData> GetAIPrograms() const = 0;

    // The version of the game data. Matches with the same version share the stats that were computed from it. With an
    // empty version, a match shares nothing.
    virtual std::string GetVersion() const { return {}; }
};

} // namespace Tzor::Simulation
