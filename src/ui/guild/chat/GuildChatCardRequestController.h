#pragma once
// A member's request for cards in the guild's chat. The player can give one copy with each tap, or is told why not.

#include "ui/cards/views/UICharacterCardView.h"
#include "ui/framework/widgets/ProgressBarController.h"
#include "ui/guild/chat/GuildChatCells.h"

#include <any>

namespace Krel::UI {

class GuildChatCardRequestController : public GuildChatCellBaseController
{
public:
    enum class DonationLimitError
    {
        NONE,
        COMPLETE,
        DAILY_MAX,
        REQUEST_MAX,
        NO_CARDS,
        SELF,
    };

    // The reason why the player can't donate, or NONE.
    static DonationLimitError GetDonationLimitStatus(const Guilds::Model::ChatMessage& request);

    void OnClickDonate();

    template <class F> static void Fields(F& f)
    {
        using This = GuildChatCardRequestController;
        GuildChatCellBaseController::Fields(f);
        f("inventoryCount", &This::inventoryCount);
        f("cardName", &This::cardName);
        f("donateButton", &This::donateButton);
        f("donateProgressBar", &This::donateProgressBar);
        f("cardContainer", &This::cardContainer);
        f.Method("OnClickDonate", &This::OnClickDonate);
    }

private:
    void OnCreate() override;
    void OnCardDonated(const std::any&) { Refresh(); }
    void Refresh() override;

    Label inventoryCount;
    Label cardName;
    Engine::Handle<Guilds::Button> donateButton;
    Engine::Handle<ProgressBarController> donateProgressBar;
    Engine::Handle<Engine::SceneObject> cardContainer;
    Engine::Handle<UICharacterCardView> cardView;
};

} // namespace Krel::UI
