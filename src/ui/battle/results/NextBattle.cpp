/*
 * Replaces the current battle with another one by way of the transition mode, which gets the
 * loading step as a callback. Watching again takes the same path with a copy of the current
 * record.
 */
#include "ui/battle/results/NextBattle.h"

#include "battle/game/KrelGame.h"
#include "battle/records/BattleRecord.h"
#include "modes/GameModeManager.h"
#include "ui/framework/loading/LoadingScreenManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

using Tzor::Trevane::GameModeManager;
using Tzor::Trevane::GameModeType;

void StartNextBattle(KrelData record, std::string picture)
{
    // The callback owns the record through a shared pointer, so the data outlives this call, and
    // copies of the callback share one record.
    const auto load = [data = std::make_shared<KrelData>(std::move(record)), picture = std::move(picture)] {
        LoadingScreenManager::Instance().LoadBattle(data, picture);
    };
    GameModeManager::Instance().SetMode(
        GameModeType::TransitionMode,
        std::make_shared<Tzor::Trevane::TransitionConfig>(Tzor::Trevane::TransitionConfig{load}),
        [] { WindowsManager::CloseAllOnLayer(UILayer::POPUP); });
    if (KrelGame* game = KrelGame::Existing())
        game->CleanUp(false);
}

bool WatchBattleAgain()
{
    const KrelGame* game = KrelGame::Existing();
    if (!game)
        return false;
    const KrelData& watched = game->GameData();
    if (!watched.serializedCommands)
        return false;

    // Copies the record by writing it as text and reading that text, so that the two battles share no commands.
    std::optional<KrelData> record =
        FormatReplayData({.gameData = SerializedGameData(watched, *watched.serializedCommands, game->LocalSlot())});
    if (!record)
        return false;
    // Carried over by hand, so that the copy has the same value whatever the text form keeps.
    record->hubScreen = watched.hubScreen;
    // The copy must be complete by now, because this call cleans up the game that `watched` refers
    // to.
    StartNextBattle(std::move(*record), LoadingScreenManager::SCIENTIST_TV);
    return true;
}

} // namespace Krel::UI
