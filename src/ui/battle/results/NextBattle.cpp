#include "ui/battle/results/NextBattle.h"

#include "battle/BattleRecord.h"
#include "battle/KrelGame.h"
#include "modes/GameModeManager.h"
#include "ui/framework/loading/LoadingScreenManager.h"

namespace Krel::UI {

using Tzor::Trevane::GameModeManager;
using Tzor::Trevane::GameModeType;

void StartNextBattle(KrelData record, std::string picture)
{
    const auto load = [data = std::make_shared<KrelData>(std::move(record)), picture = std::move(picture)] {
        LoadingScreenManager::Instance().FadeIn(
            LoadingScreenManager::BATTLE_STEPS,
            [data] { GameModeManager::Instance().SetMode(GameModeType::KrelMode, data); }, false, picture);
    };
    GameModeManager::Instance().SetMode(GameModeType::TransitionMode,
                                        std::make_shared<Tzor::Trevane::TransitionConfig>(load));
    if (KrelGame* game = KrelGame::Existing())
        game->CleanUp(false);
}

bool WatchBattleAgain()
{
    const KrelGame* game = KrelGame::Existing();
    if (!game)
        return false;
    std::optional<KrelData> record = FormatReplayData({.gameData = game->SerializedGameData()});
    if (!record)
        return false;
    record->hubScreen = game->GameData().hubScreen;
    StartNextBattle(std::move(*record), LoadingScreenManager::SCIENTIST_TV);
    return true;
}

} // namespace Krel::UI
