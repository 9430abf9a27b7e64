#pragma once
// The game data as the simulation reads it: one version of the tables, in one battle mode. It copies the tables, which
// may be dropped or replaced meanwhile. It never changes, so matches on several threads may share it.
//
// If the tables lack the mode, the mana interval is 0; if they lack a card, the card is null. AISystem refuses a match
// with either: check AISystem::SetUpError after the set-up.

#include "model/gamedata/GamedataWrapper.h"
#include "simulation/data/IGameDataProvider.h"

#include <unordered_map>

namespace Tzor::Client::Gamedata {

class AISystemClientGameDataProvider final : public Simulation::IGameDataProvider
{
public:
    // The version must differ whenever the tables do: matches with the same version share what was computed from them.
    // With an empty version nothing is shared. The player's number of wins decides how strongly a bot plays against
    // them.
    AISystemClientGameDataProvider(const GamedataWrapper& gamedata, std::string version,
                                   DataBattleMode mode = DataBattleMode::REGULAR, int totalWins = 0);

    int GetInitialManaForPlayer() const override { return battleMode.initialMana; }
    int GetManaInterval() const override { return battleMode.manaInterval; }
    int GetMaxMana() const override { return 10; }
    int GetUseCardCooldown() const override { return useCardCooldown; }
    int GetEscalationMultiplier() const override { return battleMode.escalationInterval; }
    int GetRegularTimer() const override { return battleMode.regularTimer; }
    int GetEscalationTimer() const override { return battleMode.escalationTimer; }
    int GetOvertimeLength() const override { return battleMode.overtimeLength; }
    std::string GetConstant(const std::string& id) const override;
    std::shared_ptr<const Simulation::AICardModel> GetCardModel(const std::string& id) const override;
    std::shared_ptr<const Simulation::AIUnitModel> GetUnitModel(const std::string& id) const override;
    std::vector<Simulation::IntVector2> GetAILayout(const std::string& id) const override;
    Simulation::AIBotBehaviourData GetBotData() const override { return bot; }
    std::vector<Simulation::AIProgramData> GetAIPrograms() const override { return programs; }
    std::string GetVersion() const override { return version; }

private:
    template <class T> using Table = std::unordered_map<std::string, T>;

    std::string version;
    BattleModesData battleMode; // mana intervals of 0 are replaced by the constant "mana_threshold"
    int useCardCooldown = 0;
    Simulation::AIBotBehaviourData bot;
    Table<std::string> constants;
    Table<std::shared_ptr<const Simulation::AICardModel>> cards;
    Table<std::shared_ptr<const Simulation::AIUnitModel>> units;
    Table<std::vector<Simulation::IntVector2>> layouts;
    std::vector<Simulation::AIProgramData> programs;
};

} // namespace Tzor::Client::Gamedata
