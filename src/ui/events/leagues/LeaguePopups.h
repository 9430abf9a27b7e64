/*
 * Declares what the popups keep between calls and how their templates are tied to it. Each Fields
 * passes on the fields of WindowController first and then pairs names with members, so a renamed
 * string has to be changed in the template too. Data enters through Init. The ladder popup also
 * keeps its steps and the player's place, because cells and the presentation read them long after
 * Init has returned.
 */
#pragma once
// Three popups: the ladder of leagues and tiers, the chests and rewards of one league, and the tower and ability that a
// promotion has unlocked. Their templates set all fields.

#include "ui/cards/views/CardRarityAmountController.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/events/leagues/LeagueCells.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/lists/ListAdapter.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

// Has two uses, chosen by the overload of Init: browsing the ladder at the player's place, or
// presenting the move from an earlier place to the current one.
class ArenaListPopupController : public WindowController, public IArenaListPopup
{
public:
    static void Preload(); // loads its templates, and the pictures of all leagues and tiers

    void Init(int league, std::string tierId, Callback onClose) override;
    // With showUnlocks, the close button stays disabled until the scroll has ended and the unlocks
    // have had their turn.
    void Init(int previousLeague, int league, std::string previousTierId, std::string tierId, bool showUnlocks,
              Callback onClose) override;

    using WindowController::Close;
    // The exchange empties the member before the window closes, so a second call passes on an
    // empty callback and the caller isn't told twice. The using declaration keeps the overload
    // with a callback visible, which this one would otherwise hide.
    void Close() override { Close(std::exchange(onListClosed, nullptr)); }

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("list", &ArenaListPopupController::list);
        f("close", &ArenaListPopupController::closeButton);
    }

private:
    void OnCreate() override;
    void OnDestroy() override;
    void OnWindowIntroComplete() override;
    void ScrollToPlace(int league, const std::string& tierId, bool immediate, Callback onComplete = {});
    // Runs over many frames, and reads the fields again after each wait.
    Engine::Routine PresentUnlocks();
    void OpenUnlocksPopup() const;

    // Its object must also carry a SimpleScrollView, which ScrollToPlace looks up there.
    Engine::Handle<Tzor::Trevane::UI::ListView> list;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> closeButton;

    // Leagues in table order, then the tiers. OpenUnlocksPopup finds a league by its index here.
    Tzor::Trevane::UI::ListAdapter<LeagueConfig> steps;
    int currentLeague = 0;
    // Empty for a player without a tier. It also affects layout, since the cell of this tier is
    // higher.
    std::string currentTierId;
    // Tells OnWindowIntroComplete whether there is a move to present.
    bool animateToCurrent = false;
    bool presentsUnlocks = false;
    Callback onListClosed;
};

class ArenaInfoPopupController : public WindowController
{
public:
    static constexpr char PATH[] = "Krel/2.0_MainHub/2.3.2_ArenaInfo";

    // If `tier` isn't null, the popup also shows the tier's reward.
    void Init(const Tzor::Client::Gamedata::PvpLeagueData& league, const Tzor::Client::Gamedata::SeasonTiersData* tier);

    using WindowController::Close;
    // Closes an open chest tooltip before the window itself, so that it doesn't stay behind.
    void Close() override;

    template <class F> static void Fields(F& f)
    {
        using This = ArenaInfoPopupController;
        WindowController::Fields(f);
        f("title", &This::leagueNameText);
        f("requestsTitle", &This::requestsTitleText);
        f("chests", &This::chestsGroup);
        f("requestQuantities", &This::requestQuantities);
        f("donateQuantities", &This::donateQuantities);
        f("currencyReward", &This::currencyRewardText);
        f("currencyRewardLimit", &This::currencyRewardLimit);
        f("tierReward", &This::tierRewardGroup);
    }

private:
    using Amounts = std::vector<Engine::Handle<CardRarityAmountController>>; // the numbers of cards, by their rarity

    void ShowChests(int league);

    Engine::Handle<Engine::Label> leagueNameText;
    Engine::Handle<Engine::Label> requestsTitleText;
    Engine::Handle<Engine::SceneObject> chestsGroup;
    // The index is the rarity, so the template has to list the widgets from rarity 0 upwards. The
    // same holds for the donations.
    Amounts requestQuantities;
    Amounts donateQuantities;
    Engine::Handle<Engine::Label> currencyRewardText;
    Engine::Handle<Engine::Label> currencyRewardLimit;
    // Hidden when the popup is opened for a plain league.
    Engine::Handle<ChestInfoButtonController> tierRewardGroup;
};

class LeaguePromotionUnlocksPopupController : public WindowController
{
public:
    static constexpr char PATH[] = "Krel/2.0_MainHub/2.0.2.1_NewTower";

    // The level is used for both cards.
    void Init(const std::string& towerId, const std::string& abilityId, int level); // either id may be empty

    template <class F> static void Fields(F& f)
    {
        using This = LeaguePromotionUnlocksPopupController;
        WindowController::Fields(f);
        f("towerName", &This::towerNameText);
        f("abilityName", &This::abilityNameText);
        f("tower", &This::towerCardContainer);
        f("ability", &This::abilityCardContainer);
    }

private:
    Engine::Handle<Engine::Label> towerNameText;
    Engine::Handle<Engine::Label> abilityNameText;
    Engine::Handle<UICharacterCardController> towerCardContainer;
    Engine::Handle<UICharacterCardController> abilityCardContainer;
};

} // namespace Krel::UI
