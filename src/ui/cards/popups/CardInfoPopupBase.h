#pragma once
// The base of the popups of a card and of a tower: name, description and stats, the button that uses the card, and the
// switch to the level that the card has in tournaments. Screens open them through CardPopups.

#include "ui/cards/popups/CardPopups.h"
#include "ui/cards/stats/StatsDisplayController.h"
#include "ui/framework/layout/ObjectGroup.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class CardInfoPopupBase : public WindowController
{
public:
    void OnClickUse();
    void ToggleTournamentMode();
    void SetNotFound() const { ToggleObjects(hideWhenNotFound, false); } // for a card that the player doesn't own

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("unitName", &CardInfoPopupBase::unitNameText);
        f("description", &CardInfoPopupBase::descriptionText);
        f("stats", &CardInfoPopupBase::statsDisplay);
        f("buttons", &CardInfoPopupBase::buttons);
        f("useButton", &CardInfoPopupBase::useButton);
        f("tournamentToggle", &CardInfoPopupBase::tournamentToggle);
        f("hideWhenNotFound", &CardInfoPopupBase::hideWhenNotFound);
        f.Method("OnClickUse", &CardInfoPopupBase::OnClickUse);
        f.Method("ToggleTournamentMode", &CardInfoPopupBase::ToggleTournamentMode);
    }

protected:
    using Button = Engine::Handle<Tzor::Trevane::UI::ButtonBaseController>;

    // Fills the popup. Does nothing for a card that the game data doesn't know.
    void ShowCard(UserCardPtr shown, CardPopups::CardAction useAction);
    void Refresh() override;
    virtual void ShowOwnParts(int level) = 0;
    virtual bool PreviewsUpgrade() const { return false; }

    Button tournamentToggle;
    UserCardPtr card;
    CardModelPtr model;
    bool tournamentView = false;

private:
    Engine::Handle<Engine::Label> unitNameText;
    Engine::Handle<Engine::Label> descriptionText;
    Engine::Handle<StatsDisplayController> statsDisplay;
    Engine::Handle<Engine::SceneObject> buttons; // the row of buttons, which is hidden if it has none to show
    Button useButton;
    ObjectGroup hideWhenNotFound;

    CardPopups::CardAction onUse;
};

} // namespace Krel::UI
