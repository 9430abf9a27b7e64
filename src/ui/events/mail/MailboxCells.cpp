/*
 * Fills the mailbox's rows for letters and guild invites, and the opened letter with its rewards.
 * Both kinds of row share Show, which keeps the gift and sets the date and the badge, and
 * MarkAsSeen, which reports to the notifications manager. The rows and the letter don't change the
 * mailbox themselves: they call back to their owner when a letter is opened, an invite is answered
 * or a gift is claimed.
 */
#include "ui/events/mail/MailboxCells.h"

#include "audio/AudioManager.h"
#include "canvas/text/Markup.h"
#include "data/gamedata/TableLookup.h"
#include "data/notifications/NotificationsManager.h"
#include "data/player/PlayerRecords.h"
#include "data/store/MailTexts.h"
#include "data/store/Products.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Constants.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "model/gamedata/GamedataWrapper.h"
#include "net/client/ClientManager.h"
#include "net/services/Drops.h"
#include "net/services/GiftService.h"
#include "ui/cards/CardTexts.h"
#include "ui/cards/views/UICharacterCardView.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/events/EventHelpers.h"
#include "ui/events/leagues/SeasonResultsPopupController.h"
#include "ui/events/live/LiveEventRewardsDropWidget.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/images/GuildBadge.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/store/chests/ChestViews.h"

namespace Krel::UI {

using namespace Tzor::Client;
using Tzor::Events::NotificationsManager;
using Tzor::Events::NotificationType;
using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<MailboxCellController, MailboxGuildInviteController, MailboxLetterController>
    mailboxCellClasses;

static bool HasRewards(const Gift& gift)
{
    // A product id counts only if the product is known, so an unknown one without items gives a
    // letter with an okay button and no reward area.
    return !gift.items.empty() || FindProductById(gift.productId);
}

static Engine::AssetRef<Engine::Sprite> GetMailIcon(const Gift& gift)
{
    return FindNamedIcon(gift.items.empty() ? "News/pf_icon_news_mail" : "News/pf_icon_news_gift");
}

// The game's own letters may contain markup, such as links. What a player wrote is shown as plain text.
static std::string GetRichMessage(Gift gift)
{
    // A message that starts with "ID_" is a text key of the game. Anything else counts as written
    // by a player.
    if (!gift.message.starts_with("ID_"))
        return Engine::EscapeMarkup(gift.message);
    // The arguments put into the game's text can hold what players chose, so they are escaped
    // first, while the text's own markup keeps working. The gift was taken by value, so the
    // caller's stays as it was.
    if (gift.payload)
        for (std::string& argument : gift.payload->msgArgs)
            argument = Engine::EscapeMarkup(argument);
    return GetMessage(gift);
}

void MailboxCellBase::Show(const Gift& shown)
{
    gift = shown;
    dateLabel.Get()->SetText(GetFormattedTimestamp(gift));
    // Reads the unread state, so it must run before MarkAsSeen, or the badge would never appear.
    SafeSetActive(newBadge, NotificationsManager::Instance().IsUnread(NotificationType::MAIL, gift.uid));
}

void MailboxCellBase::MarkAsSeen()
{
    NotificationsManager::Instance().MarkAsRead(NotificationType::MAIL, gift.uid);
}

void MailboxCellController::Init(const Gift& shown, std::function<void(const Gift&)> onOpen)
{
    Show(shown);
    onOpenMessage = std::move(onOpen);
    subjectLabel.Get()->SetPlainText(GetSubject(gift));
    fromLabel.Get()->SetPlainText(
        fmt::format("{} {}", Localize("ID_10_MAIL_FROM"), Model::GetDisplayName(GetSender(gift))));
    icon.Get()->SetSprite(GetMailIcon(gift));
}

void MailboxCellController::OnOpenMessage()
{
    // MarkAsSeen only tells the manager, so the row hides its own badge.
    SafeSetActive(newBadge, false);
    MarkAsSeen();
    onOpenMessage(gift);
}

void MailboxGuildInviteController::Init(const Gift& shown, std::function<void()> onAnswered)
{
    Show(shown);
    // An invite has no separate view to open, so it counts as seen once it is shown. The badge set
    // by Show stays visible for now.
    MarkAsSeen();
    onRemoveInvite = std::move(onAnswered);
    // An invite without a payload is still shown, with an empty guild name and icon.
    const auto guild = gift.payload.value_or(Model::GiftMessagePayload());
    subjectLabel.Get()->SetText(Localize("ID_GUILD_INVITE_HEADER"));
    fromLabel.Get()->SetPlainText(
        Localize("ID_GUILD_INVITE_BODY", {Model::GetDisplayName(GetSender(gift)), guild.guildName}));
    icon.Get()->SetSprite(LoadGuildBadge(guild.guildIcon));
}

void MailboxGuildInviteController::OnClickAccept()
{
    // Checked before the request, so a player who is already in a guild gets a message and the
    // invite stays.
    if (LocalPlayer::Stat().guildId.empty())
        Reply(true);
    else
        GlobalCalloutsController::ShowMessage(Localize("ID_CANNOT_JOIN_ALREADY_IN_GUILD"));
}

void MailboxGuildInviteController::Reply(bool accept)
{
    // The callback handles a successful reply. For an accepted invite it also announces the change
    // of guild, so that other screens can update; an accepted or a declined one is then removed.
    ClientManager::Instance().Get<GiftService>().ReplyToGuildInvite(accept, &gift, request.Expect([this, accept] {
        if (accept) {
            GlobalCalloutsController::ShowMessage(Localize("ID_JOIN_GUILD_COMPLETE"));
            Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
                Tzor::Trevane::GameEventsConstants::ON_GUILD_PLAYER_GUILD_CHANGE);
        }
        // Comes last, because the owner may drop this row in response.
        onRemoveInvite();
    }));
}

void MailboxGuildInviteController::OnClickInfo()
{
    if (gift.payload)
        OpenGuildInfo(gift.payload->guildId, request);
}

void MailboxLetterController::Init(const Gift& gift, std::function<void(glm::vec3)> onClaim)
{
    claimAction = std::move(onClaim);
    subjectLabel.Get()->SetPlainText(GetSubject(gift));
    // Uses SetText so that the game's markup takes effect, which is why GetRichMessage must escape
    // the players' text. The subject is set as plain text and needs no escaping.
    messageLabel.Get()->SetText(GetRichMessage(gift));
    icon.Get()->SetSprite(GetMailIcon(gift));
    claimLabel.Get()->SetText(Localize(HasRewards(gift) ? "ID_BUTTON_CLAIM" : "ID_BUTTON_OKAY"));
    SetupRewards(gift);
    scroll.Get()->SetNormalizedPosition(Engine::VERTICAL, 1);
}

void MailboxLetterController::SetupRewards(const Gift& gift)
{
    // The letter view can be filled again, and the slots of the letter before would otherwise stay
    // beside the new ones.
    Tzor::Trevane::UI::UIUtility::ClearChildren(rewardContainer.Get());
    SafeSetActive(line, HasRewards(gift));
    SafeSetActive(rewardContainer, HasRewards(gift));
    const auto addSlot = [this] {
        return UIPrefabsManager::Load("Krel/5.0_Messaging/RewardSlot", rewardContainer.Get());
    };

    using Drop = LiveEventRewardsDropWidget;
    // The product gets a widget of its own, ahead of the single drops. Without a store view for
    // its id, none is added.
    if (const auto view = StoreProductView::GetStoreProductViewForKey(gift.productId))
        if (auto* product = UIPrefabsManager::Load<Drop>("Krel/5.0_Messaging/RewardProduct", rewardContainer.Get()))
            product->Init(Drop::GetDropConfigForView(*view));
    const auto gamedata = Gamedata::CurrentGamedata();
    for (const ProductDrop& drop : GetGiftDrops(gift)) {
        const std::string amount = "+" + std::to_string(drop.quantity);
        // A key in the card table gives a character card with its name and amount. Any other drop
        // gives a framed icon; a quantity of 50 reads "+50" on both.
        if (const auto* model = FindByPK(gamedata->cards, drop.key)) {
            if (auto* card = UICharacterCardView::Create(addSlot(), UICharacterCardView::STORE_CARD))
                card->SetConfig(UICharacterCardView::CharConfig::Of(*model).SetLabel(
                    amount, UICardUtility::GetLocalizedName(*model)));
        } else if (auto* card = UICardView::Create(addSlot())) {
            card->SetConfig({ToConsumable(drop).icon, amount, Constants::CARD_ITEM_FRAME});
        }
    }
}

void MailboxLetterController::ClaimGift()
{
    AudioManager::PlayIdFromAudioBank("ui_fx_progress_bar_end");
    claimParticle.Get()->PlayEC();
    // The owner does the actual claim. It gets the label's place on screen as a starting point,
    // and the sound and particles don't wait for the result.
    claimAction(claimLabel.Get()->Object().WorldPosition());
}

} // namespace Krel::UI
