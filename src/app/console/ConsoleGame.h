#pragma once
// The game without a screen: signs in, lets an AutoPlayer play one match, and prints a line for each event. Lives on an
// object of the scene. Main ends the program once ExitCode is set.

#include "battle/game/KrelGame.h"
#include "engine/scene/Component.h"
#include "foundation/IClientDisplay.h"
#include "net/neighbours/IGameMode.h"

#include <filesystem>
#include <optional>
#include <string>

namespace Krel {

class ConsoleGame : public Engine::Component, public Tzor::Client::IClientDisplay, public Tzor::Client::IGameMode
{
public:
    static constexpr double FAST = 30; // the speed of a battle against the bot, as a multiple of real time

    double battleSpeed = 1;
    std::filesystem::path replayFile; // where the match is saved; empty: nowhere

    ConsoleGame();
    ~ConsoleGame() override;

    void Begin() { StartRoutine(Run()); }
    std::optional<int> ExitCode() const { return exitCode; } // set once the match is over

private:
    Engine::Routine Run();
    Engine::Routine PlayMatch(KrelData record);
    void OnBattleEvent(const BattleHudEvent& event);
    bool SaveReplay(const KrelGame& battle) const; // false if a file was asked for and couldn't be written
    void End(int code) { exitCode = code; }

    // -- What a client with a screen would show in windows
    void ShowAlert(const Tzor::Client::ClientAlert& alert) override;
    void AppendLoginLog(const std::string& text) override;
    void AskForConsent(std::function<void()> accepted) override { accepted(); }

    void OnClientDataDownloaded() override { isSignedIn = true; }
    void ReturnToTitle(std::function<void()> logIn) override;

    bool isSignedIn = false;
    bool isReported = false; // whether the server has taken the result
    bool hasEnded = false;
    std::optional<int> exitCode;
};

} // namespace Krel
