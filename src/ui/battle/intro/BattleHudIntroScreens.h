#pragma once
// The two title cards before a battle. Each comes in, stays for a moment and leaves; BattleHudIntroSequenceController
// plays them.

#include "canvas/Image.h"
#include "canvas/text/Label.h"
#include "model/match/KrelData.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class BattleHudIntroBaseScreenController : public WindowController
{
public:
    float delay = 0.5f; // seconds before the card is shown

    virtual void Init(const Tzor::Client::Model::KrelData& battle) = 0;
    Engine::Routine PlayRoutine();

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("delay", &BattleHudIntroBaseScreenController::delay);
        f("duration", &BattleHudIntroBaseScreenController::duration);
        f("introSound", &BattleHudIntroBaseScreenController::introSound);
        f("outroSound", &BattleHudIntroBaseScreenController::outroSound);
    }

private:
    Engine::Routine PlayClip(WindowAnimationController::WindowAnims clip);

    float duration = 1;     // seconds for which the card stays between its intro and its outro
    std::string introSound; // played when the card has come in: an id in a sound bank; empty for none
    std::string outroSound; // played when the card begins to leave
};

// Shows the league of the arena, with the player's tier or the emblem of the kind of battle.
class BattleHudIntroBattleTypeScreenController : public BattleHudIntroBaseScreenController
{
public:
    void Init(const Tzor::Client::Model::KrelData& battle) override;

    template <class F> static void Fields(F& f)
    {
        BattleHudIntroBaseScreenController::Fields(f);
        f("leagueName", &BattleHudIntroBattleTypeScreenController::leagueNameText);
        f("leagueNumber", &BattleHudIntroBattleTypeScreenController::leagueNumberText);
        f("modeIcon", &BattleHudIntroBattleTypeScreenController::battleModeIcon);
        f("modeIconBg", &BattleHudIntroBattleTypeScreenController::battleModeIconBg);
        f("tierIcon", &BattleHudIntroBattleTypeScreenController::tierIcon);
    }

private:
    Engine::Handle<Engine::Label> leagueNameText;
    Engine::Handle<Engine::Label> leagueNumberText;
    Engine::Handle<Engine::Image> battleModeIcon;
    Engine::Handle<Engine::Image> battleModeIconBg;
    Engine::Handle<Engine::SceneObject> tierIcon; // holds the emblem of the player's tier
};

class BattleHudIntroVsScreenController : public BattleHudIntroBaseScreenController
{
public:
    void Init(const Tzor::Client::Model::KrelData& battle) override;

    template <class F> static void Fields(F& f)
    {
        BattleHudIntroBaseScreenController::Fields(f);
        f("opponentName", &BattleHudIntroVsScreenController::opponentName);
        f("playerName", &BattleHudIntroVsScreenController::playerName);
    }

private:
    Engine::Handle<Engine::Label> opponentName;
    Engine::Handle<Engine::Label> playerName;
};

} // namespace Krel::UI
