#pragma once
// What the screens and the battle know of the menu's game mode, which is app/modes/KrelMenuMode.h.

#include "data/gamedata/Consumables.h"
#include "model/match/GameResults.h"
#include "model/match/KrelData.h"
#include "model/match/MatchComplete.h"
#include "modes/GameMode.h"

namespace Tzor::Client::Model {
struct KrelMatchFoundResponse;
}

namespace Krel {

// The data of a switch to the menu. The menu and whoever made the data share this object.
struct MenuConfig
{
    bool LoggingIn = false; // the menu was entered from the login; stays true until the menu is left
    Tzor::Client::Model::HubScreens HubScreen =
        Tzor::Client::Model::HubScreens::BATTLE; // the hub updates it to its open tab

    // The record of the last battle, or of the next one as soon as the menu has started it.
    std::shared_ptr<Tzor::Client::Model::KrelData> KrelData;
    std::shared_ptr<const Tzor::Client::Model::PVPMatchCompleteResponse> MatchResponse;
    Tzor::Client::Model::GameResults GameResults{};
    std::vector<Tzor::Client::Gamedata::Consumable> BattleDrops; // still to be shown
    bool AskForRating = false; // set by the menu after a streak of wins, before the hub has faded in
};

// The component on the root of "Krel/0.0_Global/GlobalHudController", which the menu opens once its scene is there.
class IMenuHud
{
public:
    virtual ~IMenuHud() = default;
    virtual void Init(std::shared_ptr<MenuConfig> config) = 0;
};

class MenuMode : public Tzor::Trevane::GameMode
{
public:
    static MenuMode* Current();                         // null while another mode is on
    static std::shared_ptr<MenuConfig> CurrentConfig(); // the menu's data; also set while the menu loads
    static bool LoginFlow();                            // whether the menu was entered from the login

    // Starts the battle behind the loading screen. After the battle, the hub opens at the tab `hubScreen`.
    virtual void LoadIntoKrelGameMode(const Tzor::Client::Model::KrelMatchFoundResponse& match,
                                      Tzor::Client::Model::HubScreens hubScreen) = 0;
};

} // namespace Krel
