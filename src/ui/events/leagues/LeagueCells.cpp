/*
 * Fills one cell of the ladder of leagues and tiers, and the small display of the player's own
 * standing. Init copies the step into config; the private helpers and the info button work from
 * that copy, so Init has to run before them. A step with a tier takes its texts, picture and
 * reward from the tier, and a step without one shows the league and its cards. GetHeight is static
 * and needs only the step, so a list can lay out cells that it hasn't made yet.
 */
#include "ui/events/leagues/LeagueCells.h"

#include "data/gamedata/Leagues.h"
#include "data/gamedata/TableLookup.h"
#include "data/player/CardManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "ui/cards/CardTexts.h"
#include "ui/common/LeagueText.h"
#include "ui/common/LocalPlayer.h"
#include "ui/events/EventHelpers.h"
#include "ui/events/leagues/LeaguePopups.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

using namespace Tzor::Client;
using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<ArenaListCellController, PlayerLeagueInfoController> arenaCellClasses;

// Towers and abilities come first.
static auto GetUnlockOrder(const Gamedata::CardModel* card)
{
    using GameplayCommon::CardTypes;
    // The tuple compares from left to right: rarity counts only between cards of one kind, cost
    // only at equal rarity, and the localized name settles what is left.
    const int kind = card->cardType == CardTypes::TOWER ? 0 : card->cardType == CardTypes::SPECIAL ? 1 : 2;
    return std::tuple(kind, card->rarity, card->cost, UICardUtility::GetLocalizedName(*card));
}

float ArenaListCellController::GetHeight(const LeagueConfig& step, const std::string& playerTierId)
{
    constexpr float BARE = 262, CAPTION = 28, CARD_ROW = 83, TIER = 300, TIER_REWARD = 135;
    constexpr size_t CARDS_PER_ROW = 4;
    // A tier's cell has no cards. The player's own tier gets 300 + 135 = 435, which makes room for
    // the reward that SetTierReward shows only there.
    if (step.tier)
        return TIER + (step.tier->id == playerTierId ? TIER_REWARD : 0);
    // The division rounds up: 5 unlocks give (5 + 3) / 4 = 2 rows, and a height of 262 + 28 + 2 *
    // 83 = 456. Without unlocks the caption goes too, and 262 remains.
    const size_t rows = (step.unlocks.size() + CARDS_PER_ROW - 1) / CARDS_PER_ROW;
    return BARE + (rows > 0 ? CAPTION + static_cast<float>(rows) * CARD_ROW : 0);
}

void ArenaListCellController::Init(const LeagueConfig& step, int playerLeague, const std::string& playerTierId)
{
    config = step;
    const auto& [league, tier, cards] = config;
    // If Init runs again on the same cell, the earlier picture has to go first, or the two would
    // lie in one container.
    Tzor::Trevane::UI::UIUtility::ClearChildren(leagueIconContainer.Get());
    UIPrefabsManager::Load(ICONS_DIR + (tier ? tier->id : league.id), leagueIconContainer.Get());
    leagueName.Get()->SetText(Localize(tier ? tier->locId : league.locId));
    leagueNumber.Get()->SetText(UICardUtility::ArenaText(league.number));
    trophies.Get()->SetText(TrophiesText(tier ? tier->trophiesForPromo : league.trophiesForPromo));

    SafeSetActive(leagueNumber, !tier);
    SafeSetActive(infoButtonGroup, league.number != 0);
    SafeSetActive(unlocksGroup, !cards.empty());
    SafeSetActive(seasonTierGroup, tier.has_value());
    if (tier)
        SetTierReward(tier->id == playerTierId);
    else
        CreateCardUnlocks(playerLeague);
    Object().Get<Engine::ClipPlayer>()->Play(GetStateClip(playerLeague, playerTierId));
}

const char* ArenaListCellController::GetStateClip(int playerLeague, const std::string& playerTierId) const
{
    const auto gamedata = Gamedata::CurrentGamedata();
    // The index of a tier and the number of a league are compared directly, so both must count
    // along one ladder. For a player in league 5 without a tier, cell 4 is idle, cell 5 is current
    // and cell 6 is locked.
    const int own = playerTierId.empty() ? playerLeague : GetLeagueIndexForTierId(*gamedata, playerTierId);
    const int shown = config.tier ? GetLeagueIndexForTierId(*gamedata, config.tier->id) : config.league.number;
    return own == shown ? "ArenaCell_Current" : own > shown ? "ArenaCell_Idle" : "ArenaCell_Locked";
}

void ArenaListCellController::CreateCardUnlocks(int playerLeague)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    std::vector<const Gamedata::CardModel*> cards;
    // Ids that aren't in the card table are skipped.
    for (const std::string& id : config.unlocks)
        if (const auto* card = FindByPK(gamedata->cards, id))
            cards.push_back(card);
    std::ranges::sort(cards, {}, GetUnlockOrder);

    // The flag is worked out once and captured by value, so the predicate doesn't depend on this
    // cell. The release check runs anew at each call.
    const auto isActive = [isReached = config.league.number <= playerLeague](const Gamedata::CardModel& card) {
        return isReached && CardManager::Instance().IsCardReleased(card.id);
    };
    Tzor::Trevane::UI::UIUtility::ClearChildren(unlocks.Get());
    for (const auto* card : cards)
        if (auto* cell = UIPrefabsManager::Load<UICharacterCardController>(UNLOCK_PATH, unlocks.Get()))
            cell->Init(card->id, -1, isActive, false, true, true);
}

// Needs config.tier to be set; Init calls it only for a tier.
void ArenaListCellController::SetTierReward(bool isPlayersTier)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    const int value = GetSeasonResetValue(*gamedata, *config.tier, LocalPlayer::Stat().level);
    // Both conditions must hold. A value of 0 with the check switched off still shows the text
    // with the number.
    const bool keepsTrophies = value < 1 && Gamedata::ConstantWrapper().GetSeasonResetLevelCheck();
    seasonReset.Get()->SetText(keepsTrophies ? Localize("ID_MESSAGE_SEASON_RESET_TROPHY")
                                             : Localize("ID_ARENA_SEASON_RESET", {TrophiesText(value)}));
    SafeSetActive(seasonRewardToaster, isPlayersTier);
    if (isPlayersTier)
        ShowChestProduct(*seasonRewardToaster.Get(), config.tier->reward, 0);
}

void ArenaListCellController::OnClickInfo()
{
    // The pointer leads into this cell's config. That is enough, because the popup's Init reads it
    // during the call and doesn't keep it.
    if (auto* popup = OpenPopup<ArenaInfoPopupController>())
        popup->Init(config.league, config.tier ? &*config.tier : nullptr);
}

void PlayerLeagueInfoController::OnCreate()
{
    Tzor::Trevane::GameEventsManager::Instance().RegisterWhileActive(
        Tzor::Trevane::GameEventsConstants::USER_STATS_UPDATED, this, &PlayerLeagueInfoController::Refresh);
}

void PlayerLeagueInfoController::OnEnable()
{
    // The stats may have changed while the object was inactive, so the labels are set again each
    // time it is enabled.
    Refresh();
}

void PlayerLeagueInfoController::Refresh()
{
    const auto gamedata = Gamedata::CurrentGamedata();
    const Model::UserStat& stat = LocalPlayer::Stat();
    // A tier takes precedence over the league. Without game data, or with too few trophies for a
    // tier, the label falls back to the league.
    const auto* tier = gamedata ? GetTierByTrophies(*gamedata, stat.trophies) : nullptr;
    if (leagueText)
        leagueText.Get()->SetText(tier ? Localize(tier->locId) : LeagueText(stat.league));
    if (trophiesText)
        trophiesText.Get()->SetText(std::to_string(stat.trophies));
}

} // namespace Krel::UI
