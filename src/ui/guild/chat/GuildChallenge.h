#pragma once
// Both sides of a challenge to the guild: the window in which its sender waits, and its row in everybody's chat.

#include "ui/battle/matchmaking/FriendlyBattlePopupController.h"
#include "ui/guild/chat/GuildChatCells.h"

namespace Krel::UI {

// Sends the challenge, and stays open until somebody accepts it or the time is up. After a tap on Cancel it still waits
// for the server's answer, since an opponent may already have accepted.
class FriendlyBattleWaitController : public WindowController
{
public:
    static constexpr char PATH[] = "Krel/2.0_MainHub/Guilds/FriendlyBattleWait";

    void Init(const FriendlyBattlePopupController::Config& challenge);
    void OnClickCancel();

    template <class F> static void Fields(F& f)
    {
        using This = FriendlyBattleWaitController;
        WindowController::Fields(f);
        f("cancel", &This::cancel);
        f.Method("OnClickCancel", &This::OnClickCancel);
    }

private:
    void OnPause(bool paused) override;
    void OnDestroy() override;
    void End();

    Engine::Handle<Guilds::Button> cancel;
    bool isOpen = false; // whether the challenge is open on the server, as far as is known here
    bool isCancelling = false;
};

// The row of a challenge in the chat. Others can accept it, then watch the battle, and afterwards see its result and
// replay.
class GuildChatFriendlyBattleController : public GuildChatCellBaseController
{
public:
    bool CanAcceptBattle() const;

    void OnClickFight();
    void OnClickSpectate();
    void OnClickWatch();
    void OnClickResultsInfo();
    void OnClickShowOpponentProfile() { ShowProfileTooltip(player2Name, Payload().targetId); }

    template <class F> static void Fields(F& f)
    {
        using This = GuildChatFriendlyBattleController;
        GuildChatCellBaseController::Fields(f);
        f("requestGroup", &This::requestGroup);
        f("playersGroup", &This::playersGroup);
        f("resultsGroup", &This::resultsGroup);
        f("trophies", &This::trophies);
        f("player1Name", &This::player1Name);
        f("player2Name", &This::player2Name);
        f("acceptButton", &This::acceptButton);
        f("spectateButton", &This::spectateButton);
        f("watchButton", &This::watchButton);
        f("infoButton", &This::infoButton);
        f.Method("OnClickFight", &This::OnClickFight);
        f.Method("OnClickSpectate", &This::OnClickSpectate);
        f.Method("OnClickWatch", &This::OnClickWatch);
        f.Method("OnClickResultsInfo", &This::OnClickResultsInfo);
        f.Method("OnClickShowOpponentProfile", &This::OnClickShowOpponentProfile);
    }

private:
    void OnCreate() override;
    void Refresh() override;
    std::function<void()> Disabler(const Engine::Handle<Guilds::Button>& button);

    Engine::Handle<Engine::SceneObject> requestGroup;
    Engine::Handle<Engine::SceneObject> playersGroup; // shown during the battle and after it
    Engine::Handle<Engine::SceneObject> resultsGroup;
    Label trophies;
    Label player1Name;
    Label player2Name;
    Engine::Handle<Guilds::Button> acceptButton;
    Engine::Handle<Guilds::Button> spectateButton;
    Engine::Handle<Guilds::Button> watchButton;
    Engine::Handle<Guilds::Button> infoButton;
};

} // namespace Krel::UI
