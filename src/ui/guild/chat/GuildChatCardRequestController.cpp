/*
 * Carries a tap on a card request through to the flying rewards. OnClickDonate asks
 * GetDonationLimitStatus, then hands SendDonation a Donation with what the answer will need, since
 * the cell may show another message by then. The answer updates the shared message first, then
 * broadcasts ON_CARD_DONATED, which leads to Refresh, and last starts the flights. A broadcast
 * before the update would redraw the old count.
 */
#include "ui/guild/chat/GuildChatCardRequestController.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/Leagues.h"
#include "data/guild/CardRequests.h"
#include "data/guild/DonationReward.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "net/services/GuildService.h"
#include "ui/cards/CardTexts.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/framework/UIColors.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/windows/HeldLoadingView.h"
#include "ui/guild/chat/ChatManager.h"

namespace Krel::UI {

using namespace Guilds;
using Tzor::Trevane::Localize;
using ::UI::RichTextExtension;

namespace {

const Engine::ComponentClasses<GuildChatCardRequestController> cardRequestClasses;

// Why a donation is refused, in the order of DonationLimitError. Each ends the key of the text that tells the player.
constexpr const char* DONATION_REFUSALS[] = {"", "COMPLETE", "DAILYMAX", "REQUESTMAX", "NOCARDS", "SELF"};

// A donation that the player has tapped. The rewards fly from the two origins. The levels are from before the donation.
struct Donation
{
    ChatManager::MessagePtr request;
    glm::vec3 xpOrigin;
    glm::vec3 currencyOrigin;
    int level;
    int guildLevel;
};

void FlyDonationReward(int amount, Tzor::Client::Consumables::Types currency, glm::vec3 origin, FXStatType type,
                       std::function<void()> onComplete = {})
{
    const Engine::Color color = ::UI::UIColorsHelper::GetCurrencyColor(currency, Engine::Color::White());
    if (GlobalTopBarController* bar = GlobalHudController::TopBar())
        bar->PlayCurrencyFlySequence(amount, color, origin, type, std::move(onComplete));
}

// Shows what the player has got for a donation. False if there is nothing to show.
bool ShowDonationRewardsGained(const Donation& donation, const std::string& cardId)
{
    using Currency = Tzor::Client::Consumables::Types;
    constexpr double SECONDS_BETWEEN = 0.1;
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    const CardModelPtr card = CardRules::Find(cardId);
    GlobalHudController* hud = GlobalHudController::Find();
    if (!gamedata || !card || !hud)
        return false;
    const auto reward = Tzor::Client::Gamedata::GetDonationReward(*gamedata, card->rarity, donation.guildLevel);
    if (reward.softCurrency <= 0)
        return false;

    // Runs when the second flight is complete, but the new level is read here, once the answer has
    // come. Old level 7 and new level 8 add a level-up, 7 and 7 add nothing. The HUD is looked up
    // again because it may be gone by then.
    const auto showLevelUp = [levels = LevelUpConfig{donation.level, LocalPlayer::Stat().level}] {
        if (auto* hud = GlobalHudController::Find(); hud && levels.newLevel > levels.oldLevel)
            hud->AddLevelUpConfig(levels);
    };
    FlyDonationReward(reward.xp, Currency::TEAM_XP, donation.xpOrigin, FXStatType::XP);
    // The XP flies at once and the currency 0.1 seconds later, so the level-up goes with the later
    // flight. The lambda holds copies, as it runs after this function has returned.
    hud->CallAfter(SECONDS_BETWEEN, [=, origin = donation.currencyOrigin] {
        FlyDonationReward(reward.softCurrency, Currency::SOFT_CURRENCY, origin, FXStatType::SOFT_CURRENCY, showLevelUp);
    });
    return true;
}

// The answer is handled without the cell, which may show another message by then. The top bar stays locked until the
// answer comes or, if the player is rewarded, until the rewards have flown there.
void SendDonation(const Donation& donation)
{
    GlobalHudController::LockTopBar(true);
    const auto onAnswer = [donation, waiting = HeldLoadingView()](const Tzor::Client::Error& error,
                                                                  const auto& updated) {
        waiting.Release();
        Model::ChatMessage& request = *donation.request;
        // Overwrites the object itself, so everyone who holds this message sees the new count.
        // With the counter at 5, an answer that says 4 or 5 is dropped and 6 replaces it, which
        // keeps a late answer from undoing a newer state.
        if (updated && updated->statusCounter > request.statusCounter)
            request = *updated;
        const auto card = !error && request.payload ? Model::GetDonationItemCard(*request.payload) : nullptr;
        if (card)
            Events().BroadcastMessage(Event::ON_CARD_DONATED, card->id);
        // An error, a missing card or an empty reward means that no flight will follow, so the
        // lock has to be taken off here.
        if (!card || !ShowDonationRewardsGained(donation, card->id))
            GlobalHudController::LockTopBar(false);
    };
    Service().SendDonation(donation.request->timestamp, onAnswer);
}

} // namespace

GuildChatCardRequestController::DonationLimitError
GuildChatCardRequestController::GetDonationLimitStatus(const Model::ChatMessage& request)
{
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    if (!request.payload || !gamedata)
        return DonationLimitError::NONE;
    const auto card = Model::GetDonationItemCard(*request.payload);
    const auto* league = Tzor::Client::Gamedata::GetPlayerLeague(*gamedata);
    // The first match wins, so the order decides what the player is told: their own request gives
    // SELF even if they have no spare card either.
    if (IsPlayer(request.from))
        return DonationLimitError::SELF;
    if (!card || card->accumulated < 1)
        return DonationLimitError::NO_CARDS;
    // Without a league there is no daily limit to compare with. Refusing here also means that
    // league isn't null in the last check.
    if (!league || Model::HasReachedMaxDonations(request))
        return DonationLimitError::REQUEST_MAX;
    if (ChatManager::IsDonationComplete(request))
        return DonationLimitError::COMPLETE;
    // With a limit of 10, a player who has given 9 today may give once more, and at 10 is refused.
    return Service().DailyDonations() >= league->guildMaxDailyDonationsAmount ? DonationLimitError::DAILY_MAX
                                                                              : DonationLimitError::NONE;
}

void GuildChatCardRequestController::OnCreate()
{
    using This = GuildChatCardRequestController;
    Events().RegisterListener(Event::ON_CARD_DONATED, {this, &This::OnCardDonated});
    Events().RegisterListener(Event::ON_CARD_COLLECTION_UPDATED, {this, &This::Refresh});
}

void GuildChatCardRequestController::Refresh()
{
    if (!message || !IsActive())
        return;
    const int given = message->statusCounter, wanted = Payload().donationMax;
    // 3 of 8 gives 0.375 and "3/8". A request for less than one card gives an empty bar instead of
    // a division by zero.
    if (donateProgressBar)
        donateProgressBar.Get()->Set(wanted < 1 ? 0 : static_cast<float>(given) / static_cast<float>(wanted),
                                     fmt::format("{}/{}", given, wanted));
    const auto owned = Model::GetDonationItemCard(Payload());
    const CardModelPtr card = CardRules::Find(Payload().itemId.value_or(""));
    RichTextExtension::Text(inventoryCount,
                            Localize("ID_GUILD_CARDS_TO_SPARE", {std::to_string(owned ? owned->accumulated : 0)}));
    RichTextExtension::Text(cardName, card ? UICardUtility::GetLocalizedName(*card) : "");
    SafeSetActive(cardContainer, card != nullptr);
    if (card)
        UICharacterCardView::Show(cardView, cardContainer.Get(), UICharacterCardView::CharConfig::Of(*card));
    // The button still takes a tap when a donation is refused, so that OnClickDonate can name the
    // reason.
    SetAvailableButTappable(donateButton, card && GetDonationLimitStatus(*message) == DonationLimitError::NONE);
}

void GuildChatCardRequestController::OnClickDonate()
{
    // Checked again, since the state may have changed after the last Refresh. The value is also
    // the index of the key's ending: SELF is 5 and gives ID_DONATION_CALLOUT_LIMIT_SELF, so a new
    // reason needs its entry at the same position.
    if (const DonationLimitError refusal = GetDonationLimitStatus(*message); refusal != DonationLimitError::NONE)
        return ShowMessage(std::string("ID_DONATION_CALLOUT_LIMIT_") + DONATION_REFUSALS[static_cast<int>(refusal)]);
    const Engine::SceneObject& card = cardContainer ? *cardContainer.Get() : Object();
    SendDonation({message, card.WorldPosition(), card.ToWorld({40, -20, 0}), LocalPlayer::Stat().level,
                  LocalPlayer::Stat().guildLevel});
}

} // namespace Krel::UI
