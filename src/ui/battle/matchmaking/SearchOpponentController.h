#pragma once
// Asks the server for an opponent, and shows tips meanwhile. In the end it either calls onMatchFound and stays until
// the battle's loading removes it, or closes and calls onCancel.

#include "model/match/MatchFound.h"
#include "net/requests/Answer.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/windows/WindowController.h"

namespace Engine {
class Image;
class Label;
} // namespace Engine

namespace Krel::UI {

class SearchOpponentController : public WindowController, public ISearchOpponentPopup
{
public:
    using OnMatchFound = std::function<void(const Tzor::Client::Model::KrelMatchFoundResponse&)>;

    static constexpr char TOURNAMENT_PATH[] = "Krel/10.0_Tournament/10.3_SearchForOpponents";

    void Init(const Tzor::Client::Gamedata::PvpLeagueData* league, const Tzor::Client::Gamedata::SeasonTiersData* tier,
              OnMatchFound found, Callback cancelled, bool isTournament) override;

    void OnClickCancel();
    void NextTip() { ShowTip(currentTip + 1); }
    void PreviousTip() { ShowTip(currentTip - 1); }

    template <class F> static void Fields(F& f)
    {
        using This = SearchOpponentController;
        WindowController::Fields(f);
        f("leagueIcon", &This::leagueIcon);
        f("tierIcon", &This::tierIcon);
        f("tipText", &This::tipText);
        f("waitTime", &This::waitTime);
        f("cancelText", &This::cancelText);
        f("tipsAmount", &This::tipsAmount);
        f.Method("OnClickCancel", &This::OnClickCancel);
        f.Method("NextTip", &This::NextTip);
        f.Method("PreviousTip", &This::PreviousTip);
    }

private:
    enum class State
    {
        IDLE, // the search hasn't begun, or is over
        SEARCHING,
        CANCELLING, // the player has cancelled, but a match may still be found
    };

    void OnDestroy() override;
    void DrawTips();
    void ShowTip(int index);
    void SendRequest(bool isTournament);
    void OnAccepted(int expectedSeconds, int maxWaitSeconds);
    void OnAnswer(const std::optional<Tzor::Client::Model::KrelMatchFoundResponse>& match);
    void OnCancelAnswer(const Tzor::Client::Error& error);
    void CleanUpAndClose();

    Engine::Handle<Engine::Image> leagueIcon;
    Engine::Handle<Engine::Image> tierIcon;
    Engine::Handle<Engine::Label> tipText;
    Engine::Handle<Engine::Label> waitTime;
    Engine::Handle<Engine::Label> cancelText;
    int tipsAmount = 3;

    std::vector<std::string> tips;
    int currentTip = 0;
    OnMatchFound onMatchFound;
    Callback onCancel;
    State state = State::IDLE;
};

} // namespace Krel::UI
