#pragma once
// The popup before a tournament: what it is, what can be won, and how the entry is paid. It sends nothing itself, but
// calls back at most once with the tournament to join. Its three templates differ in the rewards that they have room
// for.

#include "ui/events/live/LiveEventRewardsDropWidget.h"
#include "ui/events/tournaments/TournamentHelpers.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

// Shows a reward for reaching a number of wins.
class TournamentOneTimeWidgetController : public Engine::Component
{
public:
    static constexpr char PATH[] = "Krel/10.0_Tournament/TournamentOneTimeWidget";

    struct Config
    {
        int wins = 0;
        std::string productId; // if the store doesn't know the product, only the wins are shown
        bool claimed = false;
    };

    void Init(const Config& config);

    template <class F> static void Fields(F& f)
    {
        using This = TournamentOneTimeWidgetController;
        f("atWins", &This::atWins);
        f("quantity", &This::quantity);
        f("dropWidget", &This::dropWidget);
        f("claimedIcon", &This::claimedIcon);
    }

private:
    // The template sets all of these, so none of them is null.
    Engine::Handle<Engine::Label> atWins;
    Engine::Handle<Engine::Label> quantity;
    Engine::Handle<LiveEventRewardsDropWidget> dropWidget;
    Engine::Handle<Engine::SceneObject> claimedIcon;
};

class TournamentConfirmController : public WindowController
{
public:
    static const char* GetPath(const TournamentData& tournament);

    void Init(TournamentDataPtr data, TournamentConfig instance, TournamentJoinCallback join);
    void OnClickJoin();

    template <class F> static void Fields(F& f)
    {
        using This = TournamentConfirmController;
        WindowController::Fields(f);
        f("name", &This::name);
        f("icon", &This::icon);
        f("bgIcon", &This::bgIcon);
        f("description", &This::description);
        f("extendedDescription", &This::extendedDescription);
        f("guaranteedCurrency", &This::guaranteedCurrency);
        f("guaranteedCards", &This::guaranteedCards);
        f("topCurrency", &This::topCurrency);
        f("topCards", &This::topCards);
        f("atNoWins", &This::atNoWins);
        f("atTopWins", &This::atTopWins);
        f("joinText", &This::joinText);
        f("finalRewardContainer", &This::finalRewardContainer);
        f("oneTimeRewardsContainer", &This::oneTimeRewardsContainer);
        f.Method("OnClickJoin", &This::OnClickJoin);
    }

private:
    void AddReward(const Engine::Handle<Engine::SceneObject>& container, int wins, std::string productId) const;
    bool CanPay() const;
    void Join(bool useFreeTokens);

    Engine::Handle<Engine::Label> name;
    Engine::Handle<Engine::Image> icon;
    Engine::Handle<Engine::Image> bgIcon;
    Engine::Handle<Engine::Label> description;
    Engine::Handle<Engine::Label> extendedDescription;
    Engine::Handle<Engine::Label> guaranteedCurrency;
    Engine::Handle<Engine::Label> guaranteedCards;
    Engine::Handle<Engine::Label> topCurrency;
    Engine::Handle<Engine::Label> topCards;
    Engine::Handle<Engine::Label> atNoWins;
    Engine::Handle<Engine::Label> atTopWins;
    Engine::Handle<Engine::Label> joinText;
    Engine::Handle<Engine::SceneObject> finalRewardContainer;
    Engine::Handle<Engine::SceneObject> oneTimeRewardsContainer;

    TournamentDataPtr tournament;
    TournamentConfig tournamentConfig;
    std::shared_ptr<Product> entryProduct; // what the entry costs; null: the tournament can't be joined
    TournamentJoinCallback onJoin;
};

} // namespace Krel::UI
