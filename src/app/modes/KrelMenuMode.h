#pragma once
// The game mode of the menu: its scene and the hub. Entered after the login and after each battle.

#include "modes/MenuMode.h"

namespace Krel {

class KrelMenuMode : public MenuMode
{
public:
    // Loads what the hub needs as soon as it opens, and keeps it loaded. To be called while the title screen is up.
    static void Preload();

    void LoadIntoKrelGameMode(const Tzor::Client::Model::KrelMatchFoundResponse& match,
                              Tzor::Client::Model::HubScreens hubScreen) override;

private:
    void OnCreate() override;
    void OnStatsUpdated();

    Engine::Routine FadeOut() override;
    Engine::Routine OnLoad() override;
    Engine::Routine FadeIn() override;
    Engine::Routine OnUnload() override;

    // FadeOut runs before OnLoad, and again when the menu is left. Only the second time may it reset config->LoggingIn,
    // so `config` is null until OnLoad.
    std::shared_ptr<MenuConfig> config;
    int fetchedSeason = 0; // the last season for which the news was fetched
};

} // namespace Krel
