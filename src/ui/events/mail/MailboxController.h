#pragma once
// The inbox, a page of the messaging popup: the gifts that GiftService holds, or one of them opened. The template sets
// all fields.

#include "ui/common/hub/HubWidgets.h"
#include "ui/common/hud/GlobalTopBarController.h"
#include "ui/events/mail/MailboxCells.h"
#include "ui/framework/lists/ListAdapter.h"
#include "ui/framework/tabs/TabView.h"

namespace Krel::UI {

class MailboxController : public Tzor::Trevane::UI::TabViewCell, public IMailbox
{
public:
    void Init(PopupTopBarContainer* popupTopBar, ReadViewHandler onReadView) override;
    void OnOpenMessage(const Gift& gift);
    void OnClickBack() { ShowLetter(false); }

    template <class F> static void Fields(F& f)
    {
        f("list", &MailboxController::scrollView);
        f("letter", &MailboxController::letterView);
        f("noMail", &MailboxController::noMailObject);
        f.Method("OnClickBack", &MailboxController::OnClickBack);
    }

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnMailChanged();
    void Refresh();
    void ShowLetter(bool open);
    void ClaimMessage(const Gift& gift, glm::vec3 origin);
    void OnGiftGone();

    Engine::Handle<Tzor::Trevane::UI::ListView> scrollView;
    Engine::Handle<MailboxLetterController> letterView;
    Engine::Handle<Engine::SceneObject> noMailObject;

    Engine::Handle<PopupTopBarContainer> topBar;
    ReadViewHandler onOpenReadView;
    std::string openedLetter; // the letter's uid
    Tzor::Trevane::UI::ListAdapter<Gift> rows;
    ServerRequest refetch{this};
};

} // namespace Krel::UI
