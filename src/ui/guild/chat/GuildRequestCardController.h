#pragma once
// The popup in which the player picks the card that they ask their guild for. Epic cards are offered only at the times
// that the game data sets.

#include "ui/cards/collection/CardMenuHost.h"
#include "ui/cards/collection/CardRows.h"
#include "ui/framework/lists/ListAdapter.h"
#include "ui/framework/widgets/TimerWidgetController.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

// When the player may ask for cards again, in seconds on the server's clock. In the past if they may ask now.
double NextCardRequestTime(bool isEpic);

class GuildRequestCardController : public WindowController,
                                   public LoadoutSlotController::ISlotEventListener,
                                   public CardMenuController::ICardMenuListener
{
public:
    static constexpr char PATH[] = "Krel/2.0_MainHub/Guilds/6.1.2_RequestCards";

    void Init(Engine::Listener<> requested); // `requested` is called when a request has succeeded

    // The cards that the player can ask for, the rarest first. A card is left out if the player has no use for more
    // copies of it.
    static UserCards GetRequestableCards(bool withEpic);

    void OnClickSlot(LoadoutSlotController* slot) override { menu.Toggle(slot); }
    void OnClickInfo(UserCardPtr card) override;
    void OnClickRequest(UserCardPtr card) override;
    void OnClick() override { menu.Release(); }

    template <class F> static void Fields(F& f)
    {
        using This = GuildRequestCardController;
        WindowController::Fields(f);
        f("leagueText", &This::leagueText);
        f("requestText", &This::requestText);
        f("epicRequest", &This::epicRequestNode);
        f("epicTimer", &This::epicTimer);
        f("list", &This::cardScrollView);
        f("nothing", &This::nothingToAskFor);
    }

private:
    void ShowBanner(int league, const std::vector<int>& amounts, bool isEpic);

    Engine::Handle<Engine::Label> leagueText;
    Engine::Handle<Engine::Label> requestText;
    Engine::Handle<Engine::SceneObject> epicRequestNode;
    Engine::Handle<::UI::TimerWidgetController> epicTimer;
    Engine::Handle<Tzor::Trevane::UI::SimpleScrollView> cardScrollView;
    Engine::Handle<Engine::SceneObject> nothingToAskFor;

    Tzor::Trevane::UI::ListAdapter<CellConfig> rows;
    CardMenuHost menu;
    Engine::Listener<> onRequestCard;
    ServerRequest request{this};
};

} // namespace Krel::UI
