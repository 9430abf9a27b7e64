/*
 * Shows the inbox as a list of gifts, or one opened letter in its place. Opening a row leads to
 * the letter or, for a season gift, to a results popup; both end in OnGiftGone, which closes the
 * letter and refills the list. The list comes from GiftService through Refresh, which runs on
 * enabling, on a mail event and after an answered invitation.
 */
#include "ui/events/mail/MailboxController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/services/GiftService.h"
#include "ui/events/leagues/SeasonResultsPopupController.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

using namespace Tzor::Client;
using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;

static const Engine::ComponentClasses<MailboxController> mailboxClass;

void MailboxController::Init(PopupTopBarContainer* popupTopBar, ReadViewHandler onReadView)
{
    topBar = popupTopBar;
    onOpenReadView = std::move(onReadView);
    rows.Attach<MailboxCellController>(scrollView, MailboxCellController::PATH,
                                       [this](MailboxCellController& cell, const Gift& gift, int) {
                                           cell.Init(gift, [this](const Gift& opened) { OnOpenMessage(opened); });
                                       });
    rows.AddKind<MailboxGuildInviteController>(
        MailboxGuildInviteController::PATH, [](const Gift& gift) { return gift.type == "guild_invite"; },
        [this](MailboxGuildInviteController& cell, const Gift& gift, int) { cell.Init(gift, [this] { Refresh(); }); });
}

void MailboxController::OnCreate()
{
    GameEventsManager::Instance().RegisterWhileActive(GameEventsConstants::ON_MESSAGING_UPDATE, this,
                                                      &MailboxController::OnMailChanged);
}

void MailboxController::OnEnable()
{
    Refresh();
}

// Another device may have claimed the open letter.
void MailboxController::OnMailChanged()
{
    // Refresh has to come first: the test below looks for the open letter's uid among the new
    // rows, and a count of zero means that the gift is gone.
    Refresh();
    if (letterView && letterView.Get()->Object().IsActive() &&
        std::ranges::count(rows.Items(), openedLetter, &Gift::uid) == 0)
        ShowLetter(false);
}

void MailboxController::Refresh()
{
    // Without a client the rows keep their earlier items, and the "no mail" sign still follows
    // whatever the rows hold.
    if (const ClientManager* client = ClientManager::Existing())
        rows.SetItems(client->Get<GiftService>().Gifts());
    SafeSetActive(noMailObject, rows.Items().empty());
}

void MailboxController::ShowLetter(bool open)
{
    SafeSetActive(letterView, open);
    SafeSetActive(scrollView, !open);
    if (onOpenReadView)
        onOpenReadView(open);
}

void MailboxController::OnOpenMessage(const Gift& gift)
{
    if (!IsPvpSeasonGift(gift)) {
        // OnMailChanged compares this uid with the list, so it must be set whenever a letter
        // opens.
        openedLetter = gift.uid;
        ShowLetter(true);
        // The closure keeps its own copy of the gift, because a refresh can replace the list while
        // the letter is open.
        letterView.Get()->Init(gift, [this, gift](glm::vec3 origin) { ClaimMessage(gift, origin); });
    } else if (auto* popup = OpenPopup<ISeasonResultsPopup>()) {
        // The popup may outlive this page, so it holds a handle and tests it before the call.
        popup->Init(gift, [self = Engine::Handle(this)] {
            if (self)
                self.Get()->OnGiftGone();
        });
    }
}

void MailboxController::ClaimMessage(const Gift& gift, glm::vec3 origin)
{
    ClaimGiftReward(gift, {.owner = this,
                           .topBar = topBar,
                           .blocksInput = true,
                           .origin = origin,
                           .callout = Tzor::Trevane::Localize("ID_10_MAIL_CLAIMED"),
                           .onGranted = [this] { OnGiftGone(); }});
}

// The server may have more gifts than it has sent, so an empty inbox asks again.
void MailboxController::OnGiftGone()
{
    // Takes any arguments, so that one closure can serve as both callbacks of the request and also
    // be called directly with none.
    const auto update = [this](const auto&...) {
        ShowLetter(false);
        Refresh();
    };
    auto& service = ClientManager::Instance().Get<GiftService>();
    // If gifts remain, the letter closes at once; otherwise this method leaves it open until the
    // request calls back.
    if (service.Gifts().empty())
        service.GetGiftsAndNews(refetch.Expect(update, update));
    else
        update();
}

} // namespace Krel::UI
