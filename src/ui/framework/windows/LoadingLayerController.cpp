/*
 * Keeps two maps by type: the open views, and weak pointers to the holds on them. Hold records a
 * holder and opens its view through ShowLoading. HideReleased, called at the latest in
 * OnLateUpdate, removes expired holders and then either closes the view through HideLoading or
 * works out again whether it blocks input.
 */
#include "ui/framework/windows/LoadingLayerController.h"

#include "engine/scene/ComponentClass.h"
#include "ui/framework/windows/WindowsManager.h"
#include "json/Find.h"

namespace Krel::UI {

static const Engine::ComponentClasses<LoadingViewController, LoadingLayerController> loadingClasses;

namespace {

// The templates of loading views, in the order of LoadingViewType.
constexpr const char* LOADING_VIEW_PATHS[] = {
    "Krel/Loading/GenericLoadingView",
    "Krel/Loading/ServerLoadingView",
    "Krel/Loading/UILoadingView",
    "Krel/Loading/GameplayDesyncThrobber",
    "Krel/Loading/InvisibleBlocker",
    "Krel/Loading/DimmerBlocker",
    "Krel/Loading/FteBlocker",
    "Krel/Loading/IAPLoadingView",
    "Krel/Loading/GameplayBlockingThrobber",
    "Krel/Loading/HudSlowConnectionThrobber_0",
    "Krel/Loading/HudSlowConnectionThrobber_1",
    "Krel/Loading/HudSlowConnectionThrobber_2",
};

} // namespace

bool LoadingViewController::BlocksInput() const
{
    // A view without a blocker graphic counts as letting input through.
    const Engine::Graphic* blocker = inputBlocker.Get();
    return blocker && blocker->hitTarget;
}

void LoadingViewController::ToggleInputBlock(bool on)
{
    if (Engine::Graphic* blocker = inputBlocker.Get())
        blocker->hitTarget = on;
}

LoadingViewController* LoadingLayerController::View(LoadingViewType type) const
{
    const auto* found = Json::FindValue(views, type);
    return found ? found->Get() : nullptr;
}

bool LoadingLayerController::HasAnyView() const
{
    return std::ranges::any_of(views, [](const auto& entry) { return entry.second.Get() != nullptr; });
}

void LoadingLayerController::ShowLoading(LoadingViewType type, bool blockInput, bool alwaysShow)
{
    showing = true;
    if (LoadingViewController* held = View(type))
        return held->ToggleInputBlock(blockInput || held->BlocksInput());

    LoadingViewController* opened = OpenLoadingWindow(type, alwaysShow);
    if (!opened)
        return;
    opened->ToggleInputBlock(blockInput);
    // The others are only deactivated and stay in the map, so that HideLoading can bring one back.
    // For example, a view with blockInput false leaves a blocking SERVER view active, while one
    // with blockInput true hides it.
    for (const auto& [otherType, handle] : views) {
        LoadingViewController* other = handle.Get();
        if (other && other != opened && !other->AlwaysShow() && (blockInput || !other->BlocksInput()))
            other->Object().SetActive(false);
    }
}

LoadingViewController* LoadingLayerController::OpenLoadingWindow(LoadingViewType type, bool alwaysShow)
{
    // The type's value is the index, so a new type needs its path at the same place: DESYNC is 3
    // and opens the fourth path.
    auto* view =
        WindowsManager::Open<LoadingViewController>(LOADING_VIEW_PATHS[static_cast<int>(type)], UILayer::LOADING);
    if (view)
        view->SetAlwaysShow(alwaysShow);
    // A failed opening is stored as null, which View reports as not open, so the next ShowLoading
    // tries again.
    views[type] = view;
    return view;
}

void LoadingLayerController::HideLoading(LoadingViewType type)
{
    showing = false;
    LoadingViewController* view = View(type);
    const auto isHeld = [](const auto& hold) { return !hold.expired(); };
    if (!view || std::ranges::any_of(holds[type], isHeld)) // a view that is still held closes with its last holder
        return;
    // Erased before Close, so that the loop below can't activate the closing view and a new
    // ShowLoading opens a fresh one.
    views.erase(type);
    view->ToggleInputBlock(false); // it lets input through as soon as it begins to fade out
    view->Close();
    // Activates the first view that is left in the order of the enum: with UI and DIMMER open,
    // that is UI.
    for (const auto& [otherType, handle] : views)
        if (LoadingViewController* other = handle.Get())
            return other->Object().SetActive(true);
}

std::shared_ptr<void> LoadingLayerController::Hold(LoadingViewType type, bool blockInput)
{
    // The layer keeps only a weak pointer, so the entry expires once the caller's last copy is
    // gone.
    const auto hold = std::make_shared<bool>(blockInput);
    holds[type].push_back(hold);
    ShowLoading(type, blockInput, false);
    return hold;
}

void LoadingLayerController::HideReleased()
{
    // Called only after the expired entries are erased, so lock() doesn't give null.
    const auto blocks = [](const auto& hold) { return *hold.lock(); };
    for (auto& [type, holders] : holds) {
        // A type that lost no holder is skipped, so a view opened by ShowLoading alone isn't
        // closed here.
        if (std::erase_if(holders, [](const auto& hold) { return hold.expired(); }) == 0)
            continue;
        if (holders.empty())
            HideLoading(type);
        else if (LoadingViewController* view = View(type))
            view->ToggleInputBlock(std::ranges::any_of(holders, blocks));
    }
}

// Hides released views before the next frame's taps, which they would still block.
void LoadingLayerController::OnLateUpdate()
{
    HideReleased();
}

} // namespace Krel::UI
