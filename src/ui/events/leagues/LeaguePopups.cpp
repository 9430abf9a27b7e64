/*
 * Runs the ladder popup, the info popup of a league and the popup for cards unlocked by a
 * promotion. The ladder's OnCreate builds the steps, and Init then stores the player's place and
 * jumps to the earlier one, so OnCreate has to come first. When the window's intro ends,
 * PresentUnlocks scrolls on to the current place and can open the unlocks popup. Cells, sizes and
 * scrolling all read the same stored place. The other two popups are filled by a single call of
 * Init.
 */
#include "ui/events/leagues/LeaguePopups.h"

#include "data/gamedata/Leagues.h"
#include "data/gamedata/TableLookup.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "foundation/text/Text.h"
#include "ui/cards/CardTexts.h"
#include "ui/common/LeagueText.h"
#include "ui/common/LocalPlayer.h"
#include "ui/events/EventHelpers.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/lists/SimpleScrollView.h"
#include "json/Json.h"

namespace Krel::UI {

using namespace Tzor::Client;
using Tzor::Trevane::Localize;
using Tzor::Trevane::UI::ButtonState;

static const Engine::ComponentClasses<ArenaListPopupController, ArenaInfoPopupController,
                                      LeaguePromotionUnlocksPopupController>
    arenaPopupClasses;

void ArenaListPopupController::Preload()
{
    // Nothing waits for these loads, and the callback drops the result: loading early is the whole
    // purpose.
    const auto load = [](const std::string& path) { UIPrefabsManager::LoadAsync(path, [](const auto&) {}); };
    for (const char* path : {PATH, ArenaListCellController::PATH, ArenaListCellController::UNLOCK_PATH})
        load(path);
    const auto gamedata = Gamedata::CurrentGamedata();
    // The three templates don't need the tables, so they are requested before this check; the
    // pictures do.
    if (!gamedata)
        return;
    // These paths must stay the same as those that ArenaListCellController::Init builds, or the
    // cells would load other pictures than the ones fetched here.
    for (const auto& league : gamedata->pvpLeaguesData.items)
        load(ArenaListCellController::ICONS_DIR + league.id);
    for (const auto& tier : gamedata->seasonTiersData.items)
        load(ArenaListCellController::ICONS_DIR + tier.id);
}

void ArenaListPopupController::OnCreate()
{
    // The lambda reads the player's place when a cell is filled, not when it is attached, so cells
    // filled after Init get the values stored there.
    steps.Attach<ArenaListCellController>(list, ArenaListCellController::PATH,
                                          [this](ArenaListCellController& cell, const LeagueConfig& step, int) {
                                              cell.Init(step, currentLeague, currentTierId);
                                          });
    // ScrollToPlace adds up the same sizes, which keeps its positions in line with the layout.
    steps.sizeOf = [this](const LeagueConfig& step) {
        return glm::vec2(0, ArenaListCellController::GetHeight(step, currentTierId));
    };

    const auto gamedata = Gamedata::CurrentGamedata();
    // The tiers below take the last league with back(), which needs a table that isn't empty.
    if (!gamedata || gamedata->pvpLeaguesData.items.empty())
        return;
    std::vector<LeagueConfig> ladder;
    for (const auto& league : gamedata->pvpLeaguesData.items)
        ladder.push_back({.league = league, .unlocks = GetCardUnlocks(*gamedata, league)});
    // Tiers follow the leagues, so the index of a league's step is its position in the table.
    // OpenUnlocksPopup depends on this order.
    for (const auto& tier : gamedata->seasonTiersData.items)
        ladder.push_back({.league = gamedata->pvpLeaguesData.items.back(), .tier = tier});
    steps.SetItems(std::move(ladder));
}

void ArenaListPopupController::OnDestroy()
{
    // Sent on destruction, so it doesn't matter which way the popup was closed.
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
        Tzor::Trevane::TutorialTriggers::ON_ARENA_LIST_POPUP_DESTROYED);
}

void ArenaListPopupController::Init(int league, std::string tierId, Callback onClose)
{
    // The same place is given as the previous and the current one, so the tier id is copied for
    // both and not moved.
    Init(league, league, tierId, tierId, false, std::move(onClose));
    // The longer overload has just set this to true, so it can only be cleared after the call.
    // OnWindowIntroComplete then starts nothing.
    animateToCurrent = false;
}

void ArenaListPopupController::Init(int previousLeague, int league, std::string previousTierId, std::string tierId,
                                    bool showUnlocks, Callback onClose)
{
    currentLeague = league;
    currentTierId = std::move(tierId);
    animateToCurrent = true;
    presentsUnlocks = showUnlocks;
    onListClosed = std::move(onClose);
    // PresentUnlocks enables the button again as its last step, so the player can't close the list
    // in the middle of the presentation.
    if (showUnlocks)
        closeButton.Get()->SetState(ButtonState::DISABLED);
    // The current tier id must be stored before this, because the sizes depend on it: its cell is
    // 435 high instead of 300. The jump sets the point from which the later scroll starts.
    ScrollToPlace(previousLeague, previousTierId, true);
}

void ArenaListPopupController::ScrollToPlace(int league, const std::string& tierId, bool immediate, Callback onComplete)
{
    const auto& ladder = steps.Items();
    auto place = std::ranges::find_if(ladder, [&](const auto& step) { return step.tier && step.tier->id == tierId; });
    // If no step has the tier id, the league number decides. Tier steps carry the last league's
    // number as well, but the league's own step comes earlier and is found first.
    if (place == ladder.end())
        place = std::ranges::find_if(ladder, [&](const auto& step) { return step.league.number == league; });

    auto& view = *list.Get()->Object().Get<Tzor::Trevane::UI::SimpleScrollView>();
    float position = 0;
    // Adds the height and margin of each step before the place. With a margin of 10, two leagues
    // without unlocks in front give 2 * (262 + 10) = 544. If no step matches, the loop doesn't run
    // and the list goes to its top.
    for (auto step = ladder.begin(); place != ladder.end() && step != place; ++step)
        position += steps.sizeOf(*step).y + view.cellMargins.y;
    view.ScrollToPosition(position, immediate, std::move(onComplete));
}

void ArenaListPopupController::OnWindowIntroComplete()
{
    if (animateToCurrent)
        StartRoutine(PresentUnlocks());
}

Engine::Routine ArenaListPopupController::PresentUnlocks()
{
    constexpr double PAUSE = 1; // seconds

    // Serves as the callback of the scroll, so the routine goes on only when the list has reported
    // its arrival.
    const Engine::Awaited<> arrived;
    ScrollToPlace(currentLeague, currentTierId, false, arrived);
    co_await arrived;
    if (presentsUnlocks) {
        co_await Engine::Seconds(PAUSE);
        OpenUnlocksPopup();
    }
    // Reached with or without unlocks to present, so the button ends up active in both cases.
    closeButton.Get()->SetState(ButtonState::ACTIVE);
}

void ArenaListPopupController::OpenUnlocksPopup() const
{
    // The league number serves as an index into the steps, which needs a table sorted by number
    // from 0. A player with a tier has no league unlocks to present.
    if (!currentTierId.empty() || currentLeague < 0 || currentLeague >= steps.CellCount())
        return;
    const auto gamedata = Gamedata::CurrentGamedata();
    std::string tower, ability;
    // One card of each kind is kept: if a league unlocks two towers, the later id in the list
    // wins.
    for (const std::string& id : steps.Items()[currentLeague].unlocks) {
        const auto* card = FindByPK(gamedata->cards, id);
        if (card && card->cardType == GameplayCommon::CardTypes::TOWER)
            tower = id;
        else if (card && card->cardType == GameplayCommon::CardTypes::SPECIAL)
            ability = id;
    }
    // Cards of other kinds alone don't open the popup.
    if (tower.empty() && ability.empty())
        return;
    if (auto* popup = OpenPopup<LeaguePromotionUnlocksPopupController>())
        popup->Init(tower, ability, LocalPlayer::Stat().level);
}

void ArenaInfoPopupController::Init(const Gamedata::PvpLeagueData& league, const Gamedata::SeasonTiersData* tier)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    leagueNameText.Get()->SetText(LeagueText(league.number));
    requestsTitleText.Get()->SetText(Localize("ID_2_3_2_REQUESTS", {std::to_string(league.guildRequestHours)}));
    ShowChests(league.number);

    // The position is the rarity. The template and the tables may differ in length, so the shorter
    // one sets the end: 4 widgets and 3 amounts fill rarities 0 to 2.
    const auto show = [](const Amounts& widgets, const std::vector<int>& amounts) {
        for (size_t rarity = 0; rarity < std::min(widgets.size(), amounts.size()); ++rarity)
            widgets[rarity].Get()->Init(static_cast<int>(rarity), amounts[rarity]);
    };
    show(requestQuantities, league.guildRequestAmounts);
    show(donateQuantities, league.guildDonateAmounts);

    currencyRewardText.Get()->SetText(UICardUtility::PriceText(league.winCurrencyReward));
    const int limit = Gamedata::ConstantWrapper().GetMaxCoinRewardPerDay();
    currencyRewardLimit.Get()->SetText(Localize("ID_2_3_2_WIN_REWARD_LIMIT_FORMAT", {std::to_string(limit)}));
    // Without a tier the right side isn't evaluated and the group is hidden. With one, the result
    // of ShowChestProduct decides.
    SafeSetActive(tierRewardGroup, tier && ShowChestProduct(*tierRewardGroup.Get(), tier->reward, 0));
}

void ArenaInfoPopupController::ShowChests(int league)
{
    std::vector<std::string> stems;
    // If the constant doesn't parse, the list stays empty and only the chests are left out; the
    // rest of the popup is still filled.
    try {
        stems = Json::Parse<decltype(stems)>(Gamedata::ConstantWrapper().GetLeagueChests());
    } catch (const Json::Error& error) {
        Engine::LogWarning("league_info_chest_list: {}", error.what());
    }
    // The league number completes the product id: the stem "chest" in league 3 gives "chest_3". A
    // stem without such a product is passed over before a button is made for it.
    for (const std::string& stem : stems)
        if (const std::string id = fmt::format("{}_{}", stem, league); FindProductById(id))
            if (auto* button = UIPrefabsManager::Load<ChestInfoButtonController>(ChestInfoButtonController::WIDGET,
                                                                                 chestsGroup.Get()))
                ShowChestProduct(*button, id, league);
}

void ArenaInfoPopupController::Close()
{
    ChestInfoTooltipController::CloseCurrentTooltip();
    WindowController::Close();
}

void LeaguePromotionUnlocksPopupController::Init(const std::string& towerId, const std::string& abilityId, int level)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    // An id without a card, such as an empty one, hides its cell, so a promotion with only a tower
    // shows just the tower.
    const auto show = [&](const std::string& id, UICharacterCardController& cell, Engine::Label& name) {
        const auto* card = FindByPK(gamedata->cards, id);
        cell.Object().SetActive(card != nullptr);
        if (!card)
            return;
        name.SetText(UICardUtility::GetLocalizedName(*card));
        cell.InitWithIntro(id, level, UICharacterCardController::AlwaysActive, false, true, true);
    };
    show(towerId, *towerCardContainer.Get(), *towerNameText.Get());
    show(abilityId, *abilityCardContainer.Get(), *abilityNameText.Get());
}

} // namespace Krel::UI
