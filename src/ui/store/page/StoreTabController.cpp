/*
 * Shows the store's sections as a scrolling page and keeps them in step with its StoreController.
 * Init creates the controller, which calls back through RefreshStore, OnFetchFailed and
 * ShowFXForDrops. RefreshStore loads, reuses or removes one display per section, and
 * `storeSections` keeps just those on the page; the waiting and empty views depend on that map.
 * Scrolling to a section is a routine that waits for the cells, and EndScrolling must stop it
 * before another starts. The tab's callbacks handle late unlocking, the intro, notifications and
 * analytics.
 */
#include "ui/store/page/StoreTabController.h"

#include "canvas/controls/ScrollRect.h"
#include "canvas/layout/Layout.h"
#include "data/notifications/NotificationsManager.h"
#include "engine/Port.h"
#include "engine/device/Preferences.h"
#include "engine/ports/Analytics.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/AnalyticsNames.h"
#include "foundation/Constants.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "ui/cards/CardTexts.h"
#include "ui/common/callouts/FlyingIconSpawnerController.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/store/page/LoginPromptController.h"

namespace Krel::UI {

namespace {

const Engine::ComponentClasses<StoreTabController> storeTabClasses;

// The sections from the top down, with the ends of their templates' names.
constexpr std::pair<Section, const char*> STORE_SECTIONS[] = {{Section::CARDS, "cards"},
                                                              {Section::OFFER, "offer"},
                                                              {Section::EVENT, "event"},
                                                              {Section::GUILD, "guild"},
                                                              {Section::CHESTS, "chests"},
                                                              {Section::HARD_CURRENCY, "hardcurrency"},
                                                              {Section::SOFT_CURRENCY, "softcurrency"},
                                                              {Section::TOURNAMENT, "tournament"},
                                                              {Section::SUBSCRIPTIONS, "subscriptions"}};

constexpr float ROOM_ABOVE_SECTION = 10; // canvas units

// The name "cards" gives the template pf_store_display_cards in the directory for section
// displays.
StoreDisplayController* LoadSectionDisplay(std::string_view name, Engine::SceneObject& parent)
{
    return UIPrefabsManager::Load<StoreDisplayController>(
        fmt::format("{}pf_store_display_{}", Constants::STORE_SECTION_DISPLAYS_PREFABS_DIR, name), &parent);
}

} // namespace

void StoreTabController::OnStart()
{
    // While the page is locked no controller exists. OnTabWillBecomeActive calls Init later, once
    // the lock is gone.
    if (!IsScreenLocked(HubScreens::REWARDS))
        Init();
}

void StoreTabController::Init()
{
    auto* provider = Tzor::Trevane::Services::ServiceLocator::Get<IStoreProvider>();
    // Makes repeated calls harmless: a second controller would replace the first, and the
    // listeners below would be registered twice.
    if (storeController || !provider)
        return;
    storeController = std::make_unique<StoreController>(*this, *provider);
    Repeat(&StoreTabController::CheckStoreUpdate, 1, 1);
    // Must come before GetStore, which may rebuild at once from a catalogue already there. Called
    // afterwards, it would put the waiting view back over a store that turned out empty. The
    // controller must be assigned by then too, since RefreshStore returns without one.
    ShowFace(true);
    storeController->GetStore(false);

    // The guild's offers and its discount on cards change with the guild. They are fetched only when the player opens
    // the page, since a fetch blocks the input for a moment.
    using Tzor::Trevane::GameEventsConstants;
    auto& events = Tzor::Trevane::GameEventsManager::Instance();
    events.RegisterListener(GameEventsConstants::ON_GUILD_PLAYER_GUILD_CHANGE,
                            {this, &StoreTabController::OnGuildChange});
    events.RegisterListener(GameEventsConstants::ON_GUILD_LEVEL_UP, {this, &StoreTabController::OnGuildLevelUp});

    if (LoginPromptController* prompt = loginPromptOverlay.Get()) {
        // A login attempt forces a fetch, because the catalogue at hand may date from before the
        // sign-in. Ignoring the prompt only hides it.
        prompt->Init([prompt] { prompt->Object().SetActive(false); }, [this] { storeController->GetStore(true); });
        prompt->Object().SetActive(LoginPromptController::ShouldShow());
    }
}

void StoreTabController::OnRetry()
{
    ShowFace(true);
    if (storeController)
        storeController->GetStore(true);
}

void StoreTabController::OnFetchFailed()
{
    // If sections from an earlier fetch are on the page, they stay and neither view appears. The
    // empty view is only for a page without sections.
    ShowFace(false);
}

void StoreTabController::ShowFace(bool isWaiting)
{
    // At most one of the two views is active, and with at least one section on the page both are
    // hidden.
    SafeSetActive(waitingView, storeSections.empty() && isWaiting);
    SafeSetActive(emptyView, storeSections.empty() && !isWaiting);
}

void StoreTabController::RefreshStore()
{
    if (!storeController || !container)
        return;
    int place = 0;
    for (const auto& [section, name] : STORE_SECTIONS) {
        StoreDisplayController::ViewConfig config = BuildViewConfigForSection(section);
        // Adds an empty handle if the section is new. The entry is erased below if no display
        // results, since ShowFace takes any entry for a visible section.
        Engine::Handle<StoreDisplayController>& display = storeSections[section];
        if (config.products.empty() && display)
            display.Get()->Object().Destroy();
        // Tries the template named by the payload first and the section's own one next, skipping
        // an empty name. A display that already exists is kept, even if the payload now names
        // another template.
        for (const std::string& choice : {config.prefab, std::string(name)})
            if (!config.products.empty() && !display && !choice.empty())
                display = LoadSectionDisplay(choice, container.Get()->Object());
        if (!display) {
            storeSections.erase(section);
            continue;
        }
        // `place` counts only sections that are shown: if just OFFER and CHESTS have products,
        // they get 0 and 1. This keeps the table's order when a section appears later.
        display.Get()->Object().SetSiblingIndex(place++);
        // Reused displays are set up again too, because the rebuild has replaced all the offers
        // they held.
        display.Get()->Init(std::move(config));
    }
    ShowFace(false);
}

StoreDisplayController::ViewConfig StoreTabController::BuildViewConfigForSection(Section section)
{
    StoreDisplayController::ViewConfig config;
    config.section = section;
    // Copied, because the controller's list is valid only until its next rebuild.
    if (const auto* products = storeController->GetProductsForSection(section))
        config.products = *products;
    if (const auto* info = storeController->GetDisplayInfoSection(section)) {
        config.prefab = info->prefab;
        config.headerTxt = info->title;
        config.descriptionTxt = info->message;
        config.headerImagePath = info->headerImage;
        config.infoTxt = info->info;
        config.expireTimestamp = info->expireTimestamp;
        // Only sets the flag, and the controller's next check does the fetch. Several timers that
        // run out together thus cause one fetch.
        config.onTimerExpired = [this] { storeController->SetRefreshStore(true); };
    }
    if (section == Section::SUBSCRIPTIONS) {
        config.activeSubscription = storeController->GetActiveSubscription();
        config.subscriptionNextClaimAt = storeController->GetActiveSubscriptionNextClaimTime();
    }
    return config;
}

void StoreTabController::GoToSection(Section section)
{
    const auto display = storeSections.find(section);
    if (display == storeSections.end() || !scrollRect)
        return;
    // An earlier scroll would move the content at the same time as the new one, and it may have
    // left the scroll rect disabled.
    EndScrolling();
    scrolling = StartRoutine(ScrollTo(display->second));
}

Engine::Routine StoreTabController::ScrollTo(Engine::Handle<StoreDisplayController> display)
{
    // The sections have no heights before they have their cells.
    co_await Engine::Until([this] {
        // A display that is gone counts as ready, or the wait would not end.
        return std::ranges::all_of(storeSections,
                                   [](const auto& each) { return !each.second || each.second.Get()->Initialized(); });
    });
    // A rebuild during the wait may have removed the section that was asked for.
    if (!display)
        co_return;
    Engine::RectTransform* content = container.Get();
    // Brings the layout up to date now, so that the sizes and positions read below include the new
    // cells.
    Engine::Layout::Force(*content);
    // The section's top edge has a negative y below the content's top, so the sign is turned. A
    // top at -500 gives a depth of 500 and a target of 490.
    const float depth = -Engine::RectTransform::Of(display.Get()->Object()).RectIn(content->Object()).Max().y;
    // The furthest scroll that still fills the viewport. Content of 2000 in a viewport of 800
    // gives 1200, so a section at depth 1500 stops at 1200. Content shorter than the viewport
    // gives 0.
    const float end = std::max(0.f, content->Size().y - scrollRect.Get()->Viewport().Size().y);

    scrollRect.Get()->StopMovement();
    // Disabled while the tween runs, so that the player's dragging and the tween don't both move
    // the content.
    scrollRect.Get()->SetEnabled(false);
    const auto move = [content](float y) { content->SetAnchoredPosition({content->AnchoredPosition().x, y}); };
    scrollTween = Engine::Tween::Value(Object(), content->AnchoredPosition().y,
                                       std::clamp(depth - ROOM_ABOVE_SECTION, 0.f, end), scrollAnimTime, move)
                      .With(Engine::Ease::OUT_BACK);
    co_await scrollTween;
    scrollRect.Get()->SetEnabled(true);
}

void StoreTabController::EndScrolling()
{
    // A stopped routine doesn't reach its own last line, so the scroll rect is enabled here
    // instead.
    scrolling.Stop();
    scrollTween.Cancel();
    if (scrollRect)
        scrollRect.Get()->SetEnabled(true);
}

// Keeps the top bar locked until all drops have arrived. Otherwise the fetch that follows a purchase would show them in
// the bar while they are still flying.
void StoreTabController::ShowFXForDrops(DropFx::Configs configs, glm::vec3 origin)
{
    DropFx::ShowFXForDrops(
        std::move(configs), origin, [] { GlobalHudController::LockTopBar(false); },
        [self = Engine::Handle(this), origin](const auto& card, DropFx::Callback done) {
            if (self)
                self.Get()->ShowCardDrop(card, origin, std::move(done));
            else
                done();
        });
}

void StoreTabController::ShowCardDrop(const DropFx::DropFXConfig& card, glm::vec3 origin, DropFx::Callback done) const
{
    using Spawner = FlyingIconSpawnerController;
    // The flying icons are optional. Without a target or a template they are left out, and the
    // callout below still appears.
    if (const Engine::Handle spawner = cardFxTarget ? UIPrefabsManager::Load<Spawner>(Spawner::TEMPLATE) : nullptr) {
        WindowsManager::AddToCanvas(spawner.Get()->Object(), UILayer::SCREEN);
        const auto remove = [spawner] {
            // The spawner may already be gone when its last icon arrives.
            if (spawner)
                WindowsManager::RemoveFromCanvas(spawner.Get()->Object());
        };
        spawner.Get()->SpawnObjects({.amount = card.amount,
                                     .origin = origin,
                                     .target = cardFxTarget.Get()->WorldPosition(),
                                     .objectType = "_card",
                                     .interval = 0.1f,
                                     .onComplete = remove});
    }
    // For a card id without a model the callout shows just the amount, such as "+3 ".
    const CardModelPtr model = CardRules::Find(card.cardId);
    // `done` hangs on the callout and not on the icons, so it is also called when no icons were
    // spawned.
    GlobalCalloutsController::ShowCallout(
        fmt::format("+{} {}", card.amount, model ? UICardUtility::GetLocalizedName(*model) : ""),
        {.color = Engine::Color::White(), .worldPosition = origin, .onComplete = std::move(done)});
}

void StoreTabController::OnTabWillBecomeActive()
{
    if (IsScreenLocked(HubScreens::REWARDS))
        return;
    if (!storeController) { // the page may have been unlocked since the menu was opened
        Init();
        if (GlobalTopBarController* bar = GlobalHudController::TopBar())
            bar->ToggleStoreButtons(true);
    }
    // The first visit plays the intro of each display. Later visits reset the vertical scroll
    // position instead, unless a scroll to a section is under way.
    if (!std::exchange(introPlayed, true)) {
        for (const auto& [section, display] : storeSections)
            if (display)
                display.Get()->OnIntroToStore();
    } else if (scrollRect && !scrolling.IsRunning()) {
        scrollRect.Get()->SetNormalizedPosition(Engine::VERTICAL, 1);
    }
}

void StoreTabController::OnTabDidBecomeActive()
{
    using Tzor::Events::NotificationType;
    auto& notifications = Tzor::Events::NotificationsManager::Instance();
    // If the page is already scrolling to a section that the player has asked for, that isn't interrupted.
    if (const Json::Value special = notifications.GetNotificationForID(NotificationType::STORE, NOTIF_NEW_SPECIAL_ID);
        special.is_int64() && !scrolling.IsRunning())
        GoToSection(static_cast<Section>(special.as_int64()));
    Engine::Port<Engine::Analytics>::Get().LogEvent(Constants::ANALYTICS_IAP_STORE_OPEN, {});
    notifications.RemoveAllNotifications(NotificationType::STORE);
    // Cleared in the same step, so one fetch covers however many guild changes there were since
    // the last visit.
    if (std::exchange(hasGuildChanged, false))
        storeController->GetStore(true);
}

void StoreTabController::OnTabDidBecomeInactive()
{
    Engine::Preferences& preferences = Engine::Preferences::Instance();
    // Read before it is reset, so each closing event reports only payments noted since the
    // previous one.
    const bool hasPaid = preferences.GetInt(Constants::HAS_PAID_KEY) == 1;
    preferences.SetInt(Constants::HAS_PAID_KEY, 0);
    Engine::Port<Engine::Analytics>::Get().LogEvent(
        Constants::ANALYTICS_IAP_STORE_CLOSE, {{Constants::ANALYTICS_PARAMETER_PURCHASE_MADE, hasPaid ? "Yes" : "No"}});
}

} // namespace Krel::UI
