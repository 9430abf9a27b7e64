#pragma once
// The rows of the inbox, and the letter that one of them opens. Their templates set all fields.

#include "canvas/Image.h"
#include "canvas/controls/ScrollRect.h"
#include "canvas/text/Label.h"
#include "model/store/Mailbox.h"
#include "ui/framework/effects/UIFXController.h"
#include "ui/framework/lists/ScrollViewCell.h"
#include "ui/framework/windows/ServerRequest.h"

namespace Krel::UI {

using Tzor::Client::Model::Gift;

class MailboxCellBase : public Tzor::Trevane::UI::ScrollViewCell
{
public:
    template <class F> static void Fields(F& f)
    {
        f("subject", &MailboxCellBase::subjectLabel);
        f("date", &MailboxCellBase::dateLabel);
        f("from", &MailboxCellBase::fromLabel);
        f("icon", &MailboxCellBase::icon);
        f("newBadge", &MailboxCellBase::newBadge);
    }

protected:
    void Show(const Gift& shown); // shows the gift's date and its badge
    void MarkAsSeen();

    Engine::Handle<Engine::Label> subjectLabel;
    Engine::Handle<Engine::Label> dateLabel;
    Engine::Handle<Engine::Label> fromLabel;
    Engine::Handle<Engine::Image> icon;
    Engine::Handle<Engine::SceneObject> newBadge;
    Gift gift;
};

class MailboxCellController : public MailboxCellBase
{
public:
    static constexpr char PATH[] = "Krel/5.0_Messaging/MailboxCell";

    void Init(const Gift& shown, std::function<void(const Gift&)> onOpen);
    void OnOpenMessage();

    template <class F> static void Fields(F& f)
    {
        MailboxCellBase::Fields(f);
        f.Method("OnOpenMessage", &MailboxCellController::OnOpenMessage);
    }

private:
    std::function<void(const Gift&)> onOpenMessage;
};

// An invitation to a guild. The player answers it in its row, and it counts as read once the row has been shown.
class MailboxGuildInviteController : public MailboxCellBase
{
public:
    static constexpr char PATH[] = "Krel/5.0_Messaging/MailboxCell_ClanInvite";

    void Init(const Gift& shown, std::function<void()> onAnswered);
    void OnClickAccept();
    void OnClickDecline() { Reply(false); }
    void OnClickInfo();

    template <class F> static void Fields(F& f)
    {
        MailboxCellBase::Fields(f);
        f.Method("OnClickAccept", &MailboxGuildInviteController::OnClickAccept);
        f.Method("OnClickDecline", &MailboxGuildInviteController::OnClickDecline);
        f.Method("OnClickInfo", &MailboxGuildInviteController::OnClickInfo);
    }

private:
    void Reply(bool accept);

    std::function<void()> onRemoveInvite;
    ServerRequest request{this};
};

// An opened letter, with cards for the rewards that it brings. Its button claims the letter, even one without rewards.
class MailboxLetterController : public Engine::Component
{
public:
    // `onClaim` gets the position of the button in the world.
    void Init(const Gift& gift, std::function<void(glm::vec3 origin)> onClaim);
    void ClaimGift();

    template <class F> static void Fields(F& f)
    {
        using This = MailboxLetterController;
        f("scroll", &This::scroll);
        f("subject", &This::subjectLabel);
        f("message", &This::messageLabel);
        f("icon", &This::icon);
        f("line", &This::line);
        f("rewards", &This::rewardContainer);
        f("label", &This::claimLabel);
        f("claimParticle", &This::claimParticle);
        f.Method("ClaimGift", &This::ClaimGift);
    }

private:
    void SetupRewards(const Gift& gift);

    Engine::Handle<Engine::ScrollRect> scroll;
    Engine::Handle<Engine::Label> subjectLabel;
    Engine::Handle<Engine::Label> messageLabel;
    Engine::Handle<Engine::Image> icon;
    Engine::Handle<Engine::SceneObject> line; // above the rewards
    Engine::Handle<Engine::SceneObject> rewardContainer;
    Engine::Handle<Engine::Label> claimLabel;
    Engine::Handle<UIFXController> claimParticle;
    std::function<void(glm::vec3)> claimAction;
};

} // namespace Krel::UI
