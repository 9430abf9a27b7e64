#include "ui/store/sections/SectionStamps.h"

#include "data/events/StampEventsManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/neighbours/ICards.h"
#include "net/services/ProductService.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/store/StoreUtilities.h"
#include "ui/store/cells/StoreItemCell.h"
#include "ui/store/chests/ChestViews.h"
#include "ui/store/products/StoreServices.h"
#include "ui/store/sections/StoreDisplayController.h"

namespace Krel::UI {

using Tzor::Client::Model::StampEvent;
using Tzor::Client::Model::UserStampEvent;
using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::Localize;
using Tzor::Trevane::Services::ServiceLocator;

namespace {

const Engine::ComponentClasses<PurchaseProgression, StampEventCellController> stampClasses;

constexpr int MOST_STAMPS_SHOWN = 50; // even if the server asks for more

struct StampKind
{
    int UserStampEvent::*count;
    int StampEvent::*required;
    const char* text;
    const char* claimType;
};
const std::map<Section, StampKind> STAMP_KINDS{
    {Section::CHESTS,
     {&UserStampEvent::chestCount, &StampEvent::chestCount, "ID_STORE_PURCHASE_PROGRESSION_CHEST", "chest_count"}},
    {Section::HARD_CURRENCY,
     {&UserStampEvent::hcCount, &StampEvent::hcCount, "ID_STORE_PURCHASE_PROGRESSION_HC", "hc_count"}},
    {Section::SOFT_CURRENCY,
     {&UserStampEvent::scCount, &StampEvent::scCount, "ID_STORE_PURCHASE_PROGRESSION_SC", "sc_count"}}};

void SetSegmentCount(Engine::SceneObject* container, int count, std::string_view path)
{
    while (container && container->ChildCount() > count)
        container->Child(container->ChildCount() - 1).Destroy();
    while (container && container->ChildCount() < count && UIPrefabsManager::Load(path, container)) {
    }
}

void OnStampRewardClaimed(const std::string& rewardId, const Tzor::Client::Model::ClaimStampEventResponse& reply)
{
    if (auto* events = ServiceLocator::Get<StampEventsManager>())
        events->UpdateEvents(reply.stampEvents);
    auto* store = ServiceLocator::Get<IStoreDropHandler>();
    if (!store)
        GlobalHudController::LockTopBar(false);
    else if (NamesChest(rewardId))
        store->ShowDropsReceived(reply.drops, rewardId, {});
    else
        store->ShowDropsReceived(reply.drops);
}

} // namespace

void PurchaseProgression::Init(Section shown)
{
    section = shown;
    GameEventsManager::Instance().RegisterListener(GameEventsConstants::ON_STAMP_EVENT_UPDATED,
                                                   {this, &PurchaseProgression::Refresh});
    Refresh();
}

// If the event ends during a claim, this component is destroyed, and nothing else would unlock the top bar.
void PurchaseProgression::OnDestroy()
{
    if (claim.IsWaiting())
        GlobalHudController::LockTopBar(false);
}

bool PurchaseProgression::HasUnclaimedRewardForSection() const
{
    const auto* events = ServiceLocator::Get<StampEventsManager>();
    return events && events->HasUnclaimedRewardForSection(section);
}

void PurchaseProgression::Refresh()
{
    const auto* events = ServiceLocator::Get<StampEventsManager>();
    const UserStampEvent* unclaimed = events ? events->GetUnclaimedEvent() : nullptr;
    const UserStampEvent* current = events ? events->GetCurrentEvent() : nullptr;
    const bool claims = unclaimed && HasUnclaimedReward(*unclaimed, section);
    const bool collects = !claims && current && CollectsStamps(current->stampEvent, section);

    claimEventId = claims ? unclaimed->id : "";
    SafeSetActive(claimGroup, claims);
    SafeSetActive(progressionGroup, collects);
    ShowReward(claims || collects ? GetRewardForSection(claims ? *unclaimed : *current, section) : "");
    if (!collects)
        return;

    const StampKind& kind = STAMP_KINDS.at(section);
    const int count = current->*kind.count;
    const int required = current->stampEvent.*kind.required;
    if (progressText)
        progressText.Get()->SetText(Localize(kind.text, {std::to_string(count), std::to_string(required)}));
    SetProgress(count, std::clamp(required, 0, MOST_STAMPS_SHOWN));
    if (timer)
        timer.Get()->Init(static_cast<double>(current->stampEvent.endsAt), [] {
            if (auto* store = ServiceLocator::Get<IStoreRefresher>())
                store->SetRefreshStore(true);
        });
}

void PurchaseProgression::SetProgress(int current, int max)
{
    SetSegmentCount(barDivisionContainer.Get(), max, "Krel/4.0_Store/StoreBarDivision");
    SetSegmentCount(barFillContainer.Get(), max, "Krel/4.0_Store/StoreBarFilled");
    const bool isNew = std::exchange(shownCount, current) != current;
    for (int i = 0; barFillContainer && i < barFillContainer.Get()->ChildCount(); ++i)
        if (auto* fill = barFillContainer.Get()->Child(i).Get<Engine::ClipPlayer>())
            fill->Play(i == current - 1 && isNew ? "StoreBarFilledIn"
                       : i < current             ? "StoreBarFilledOn"
                                                 : "StoreBarFilledOff");
}

void PurchaseProgression::ShowReward(const std::string& productId)
{
    rewardId = productId;
    StoreItemCell::ShowInSlot(StoreProductView::GetStoreProductViewForKey(productId).get(), rewardContainer.Get());
}

void PurchaseProgression::OnClickToClaim()
{
    using namespace Tzor::Client;
    if (claimEventId.empty() || claim.IsWaiting())
        return;
    Neighbour<ICards>().StorePreviousCardIds();
    GlobalHudController::LockTopBar(true);
    ClientManager::Instance().Get<ProductService>().ClaimStampEvent(
        STAMP_KINDS.at(section).claimType, claimEventId,
        claim.Expect([reward = rewardId](const auto& reply) { OnStampRewardClaimed(reward, reply); },
                     [](const ResponseError&) { GlobalHudController::LockTopBar(false); }));
}

void PurchaseProgression::OnClickInfo()
{
    StoreUtilities::ShowInfoTooltip("ID_STORE_PURCHASE_PROGRESS_INFO", infoButton ? *infoButton.Get() : Object());
}

void StampEventCellController::OnCreate()
{
    GameEventsManager::Instance().RegisterListener(GameEventsConstants::ON_STAMP_EVENT_UPDATED,
                                                   {this, &StampEventCellController::Refresh});
}

void StampEventCellController::Refresh()
{
    if (IsActive())
        StartRoutine(InitStampInfo());
}

Engine::Routine StampEventCellController::InitStampInfo()
{
    const auto* display = Object().Get<StoreDisplayController>();
    if (!display || !purchaseProgressionContainer)
        co_return;
    co_await Engine::Until([display] { return !display->Config().products.empty(); });

    Engine::SceneObject& container = *purchaseProgressionContainer.Get();
    const auto* events = ServiceLocator::Get<StampEventsManager>();
    const bool hasEvent = events && events->EventForSection(display->Config().section);
    container.SetActive(hasEvent);
    if (!hasEvent)
        container.DestroyChildren();
    else if (container.ChildCount() == 0)
        if (auto* stamps = UIPrefabsManager::Load<PurchaseProgression>(
                PurchaseProgression::STORE_PURCHASE_PROGRESSION_GROUP, &container))
            stamps->Init(display->Config().section);
}

} // namespace Krel::UI
