#pragma once
// What developers choose for a battle of their own: a level and both sides' cards. The choice is kept in the
// preferences. KrelScreen starts the battle.

#include "model/match/KrelData.h"

#include <array>

namespace Krel {

struct DeveloperBattle
{
    static constexpr size_t CARDS = 8;
    static constexpr size_t TOWERS = 3;

    struct Loadout
    {
        std::vector<std::string> cards = std::vector<std::string>(CARDS);
        std::array<int, CARDS> levels{};
        std::vector<std::string> towers = std::vector<std::string>(TOWERS);
        std::string special;
    };

    std::string level;
    Loadout player;
    Loadout opponent;

    // The levels and cards that can be chosen.
    std::vector<std::string> levelList;
    std::vector<std::string> availableCards; // sorted

    // Lists the choices, picks a random level, and reads and repairs the stored loadouts.
    void Prepare(std::vector<std::string> levelIds);

    void ReadSaveData();
    void ValidateSaveData(); // replaces stored lists that are incomplete or name cards that aren't available
    void WriteSaveData() const;

    // The record of the chosen battle. With `random` the opponent has a random deck of the game data, at level 1.
    Tzor::Client::Model::KrelData BuildRecord(bool random) const;
};

} // namespace Krel
