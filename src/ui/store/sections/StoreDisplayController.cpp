/*
 * Fills a store section from a ViewConfig and makes its cells. Init sorts the offers, lets SetView
 * update everything around the cells, and then either reuses the cells or starts InternalInit, a
 * routine that makes one a frame. The flag initialized tells Init whether the cells are complete
 * and may be reused.
 */
#include "ui/store/sections/StoreDisplayController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/store/StoreUtilities.h"

namespace Krel::UI {

static const Engine::ComponentClasses<StoreDisplayController> storeDisplayClasses;

void StoreDisplayController::Init(ViewConfig newConfig)
{
    // Worked out before config is replaced. Going from 3 offers to 3 keeps the cells, from 3 to 4
    // rebuilds them, and an unfinished build is never reused. An equal count also means the same
    // choice between the large and the normal cell.
    const bool keepsCells = initialized && newConfig.products.size() == cells.size();
    config = std::move(newConfig);
    SortProducts(config.products);
    SetView();
    initialized = keepsCells;
    if (keepsCells) {
        for (size_t i = 0; i < cells.size(); ++i)
            if (cells[i])
                cells[i].Get()->Init(config.products[i]);
    } else {
        // Two routines at once would both append to cells.
        building.Stop();
        building = StartRoutine(InternalInit());
    }
}

// Starts countdowns and the building of cells again, since both stop when the object is deactivated.
void StoreDisplayController::OnEnable()
{
    if (!config.products.empty())
        Init(config);
}

void StoreDisplayController::SetView()
{
    using Tzor::Trevane::Localize;
    if (headerText && !config.headerTxt.empty())
        headerText.Get()->SetText(Localize(config.headerTxt));
    if (descriptionText && !config.descriptionTxt.empty())
        descriptionText.Get()->SetText(Localize(config.descriptionTxt));
    if (headerImage && !config.headerImagePath.empty())
        if (const auto sprite = UIPrefabsManager::LoadSprite("Krel/CommonIcons/" + config.headerImagePath))
            headerImage.Get()->SetSprite(sprite);
    SafeSetActive(infoButton, !config.infoTxt.empty());
    SafeSetActive(timer, config.expireTimestamp > 0);
    if (timer && config.expireTimestamp > 0)
        timer.Get()->Init(config.expireTimestamp, [this] { CallAfter(1, &StoreDisplayController::TimerCallback); });
}

void StoreDisplayController::TimerCallback()
{
    if (config.onTimerExpired)
        config.onTimerExpired();
}

Engine::Routine StoreDisplayController::InternalInit()
{
    co_await Engine::NextFrame();
    for (const auto& cell : std::exchange(cells, {}))
        if (cell)
            cell.Get()->Object().Destroy();

    const bool isAlone = config.products.size() == 1;
    SafeSetActive(cellContainer, !isAlone);
    SafeSetActive(largeCellContainer, isAlone);
    // The loop holds iterators into config.products across frames. That works because Init, as
    // long as initialized is false, stops this routine whenever it replaces config.
    for (const StoreProductPtr& product : config.products) {
        auto* cell = UIPrefabsManager::Load<StoreBaseCellController>(
            isAlone ? StoreLargeCellController::TEMPLATE : DefaultCellPrefab(),
            isAlone ? largeCellContainer.Get() : cellContainer.Get());
        // An empty handle is stored too, which keeps the indexes of cells and products aligned.
        cells.emplace_back(cell);
        if (cell)
            cell->Init(product);
        co_await Engine::NextFrame();
    }
    initialized = true;
}

void StoreDisplayController::SortProducts(std::vector<StoreProductPtr>& products) const
{
    // Stable, so offers of equal price keep the order they came in.
    std::ranges::stable_sort(products, {}, &StoreProduct::price);
}

void StoreDisplayController::OnIntroToStore()
{
    if (displayAnimation)
        displayAnimation.Get()->Replay();
}

void StoreDisplayController::OnClickInfo()
{
    StoreUtilities::ShowInfoTooltip(config.infoTxt, infoButton ? *infoButton.Get() : Object());
}

void StoreDisplayController::OnClickShowProbabilities()
{
    StoreUtilities::ShowProbabilities();
}

} // namespace Krel::UI
