#pragma once
// The developers' start menu (`./run --dev`), in which they choose the server, the language, the log's debug channels
// and a few switches, and then start the game. Nickname, server, tutorial switch, local address and channels are kept
// in the preferences. Lives until the game starts.

#include "engine/scene/Component.h"

class SelectorMenu : public Engine::Component
{
public:
    enum class SelectedServer
    {
        DEV_1,
        DEV_2,
        STAGING,
        LOCAL,
        PROD,
    };

    static std::string GetServerURI(SelectedServer server); // empty if the value isn't a server
    static std::string GetProductionServerURI();
    static void ToggleInactive();
    static void DeleteData();
    void SaveCurrentSelections() const;

    // Each of these starts the game. All but StartGame and StartArena set switches of Setup first. The menu's button
    // calls StartKrel; the others are for builds with another button.
    void StartGame();
    void StartKrel();
    void StartPrototype();
    void StartBattleSim();
    void StartArena() { StartGame(); }
    void StartDemo();
    void StartAutomation();
    void StartQuickStart();

private:
    void OnStart() override;
    void OnGui();
    void DrawMain();
    void DrawServers();
    void DrawSwitches();
    void DrawLanguages();
    void DrawLogChannels();
    void DrawBack();
    void DrawLocalAddress();

    std::string username;
    SelectedServer currentServer = SelectedServer::DEV_1;
    void (SelectorMenu::*view)() = &SelectorMenu::DrawMain;
};
