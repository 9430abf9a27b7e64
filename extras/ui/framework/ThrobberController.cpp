/*
 * Keeps a list of requests for throbbers, each with its key, its blocking flag and its window.
 * Every change to the list by ShowThrobber or HideThrobber is followed by UpdateThrobber, which
 * opens missing windows and shows the newest, and then by UpdateInputBlocker, which opens or
 * closes the blocker to match the list. Listeners hear only of real changes in blocking.
 */
#include "extras/ui/framework/ThrobberController.h"

#include "engine/scene/ComponentClass.h"
#include "extras/ui/framework/FrameworkWindowsManager.h"

namespace Tzor::Trevane::UI {

static const Engine::ComponentClasses<ThrobberController> throbberClasses;

std::string ThrobberController::GetThrobberPrefabID(std::string_view key)
{
    using namespace ThrobberConstants;
    static constexpr std::pair<std::string_view, std::string_view> TEMPLATES[] = {
        {INVISIBLE_THROBBER_KEY, "InvisibleThrobber"},
        {DEFAULT_THROBBER_KEY, "CenterThrobber"},
        {TUTORIAL_THROBBER_KEY, "ConnectionCornerThrobber"},
        {HEARTBEAT_THROBBER_KEY, "ConnectionCornerThrobber"},
        {SERVER_THROBBER_KEY, "ConnectionCornerThrobber"},
        {PVP_WAITING_THROBBER_KEY, "PVPWaitingThrobber"},
        {PVP_RECONNECT_THROBBER_KEY, "PVPReconnectingThrobber"},
        {PVP_OPP_LEFT_THROBBER_KEY, "PVPOpponentLeftThrobber"},
        {PVP_OPP_ENTERED_THROBBER_KEY, "PVPOpponentEnteredThrobber"},
    };
    // Keys without a row, such as BATTLE_THROBBER_KEY, get the corner throbber.
    const auto found = std::ranges::find_if(TEMPLATES, [&](const auto& row) { return row.first == key; });
    return fmt::format("UI/LoadingView/{}", found == std::end(TEMPLATES) ? "CornerThrobber" : found->second);
}

std::vector<ThrobberController::Dependency>::iterator ThrobberController::Find(std::string_view key, bool blockInput)
{
    return std::ranges::find_if(dependencies,
                                [&](const Dependency& d) { return d.key == key && d.blockInput == blockInput; });
}

void ThrobberController::ShowThrobber(std::string_view key, bool blockInput)
{
    // Requests aren't counted: after two equal calls, one HideThrobber ends both. The same key
    // with the other blockInput is a separate request.
    if (Find(key, blockInput) != dependencies.end())
        return;
    dependencies.push_back({std::string(key), blockInput, {}});
    UpdateThrobber();
    UpdateInputBlocker();
}

void ThrobberController::HideThrobber(std::string_view key, bool blockInput)
{
    const auto found = Find(key, blockInput);
    if (found == dependencies.end())
        return;
    // Copied because erasing the entry invalidates the iterator.
    const Engine::Handle<WindowController> window = found->window;
    dependencies.erase(found);
    // The tutorial and server keys use the same template. If both are shown and one is hidden, the
    // other still holds the window, so it must stay open.
    if (window && std::ranges::count(dependencies, window, &Dependency::window) == 0)
        window.Get()->Close();
    UpdateThrobber();
    UpdateInputBlocker();
}

void ThrobberController::ClearDependencies()
{
    // The list is emptied before the first window closes, so code that runs during Close finds no
    // requests left.
    for (const Dependency& dependency : std::exchange(dependencies, {}))
        if (WindowController* window = dependency.window.Get())
            window->Close();
    if (WindowController* blocker = std::exchange(inputBlocker, nullptr).Get())
        blocker->Close();
}

bool ThrobberController::ShouldBlockInput() const
{
    return std::ranges::any_of(dependencies, &Dependency::blockInput);
}

WindowController* ThrobberController::CreateWindow(const std::string& path)
{
    // Null if the window can't be opened or has no WindowController on its root object.
    const Engine::SceneObject* window = WindowsManager::Instance().OpenWindow(path, UILayer::LOADING);
    return window ? window->Get<WindowController>() : nullptr;
}

void ThrobberController::UpdateThrobber()
{
    // A request whose window failed to open, or has since been destroyed, gets another try at each
    // change of the list.
    for (Dependency& dependency : dependencies)
        if (!dependency.window)
            dependency.window = CreateWindow(GetThrobberPrefabID(dependency.key));
    // Compares windows, not requests, so a window shared with the newest request stays active.
    // When the newest one goes, the request before it becomes visible again here.
    for (const Dependency& dependency : dependencies)
        if (WindowController* window = dependency.window.Get())
            window->Object().SetActive(dependency.window == dependencies.back().window);
}

void ThrobberController::UpdateInputBlocker()
{
    constexpr int BLOCKER_SORTING_ORDER = 40;
    // Judged by the blocker that exists, not by the requests. If it couldn't be opened,
    // BlockingInput stays false, no listener is called, and the next change tries again.
    const bool wasBlocking = BlockingInput();
    if (wasBlocking && !ShouldBlockInput())
        std::exchange(inputBlocker, nullptr).Get()->Close();
    if (!wasBlocking && ShouldBlockInput() && (inputBlocker = CreateWindow("UI/LoadingView/ThrobberInputBlocker"))) {
        Engine::SceneObject& blocker = inputBlocker.Get()->Object();
        auto& canvas = blocker.GetOrAdd<Engine::Canvas>();
        canvas.SetOverrideSorting(true);
        canvas.SetSortingOrder(BLOCKER_SORTING_ORDER);
        blocker.GetOrAdd<Engine::Raycaster>();
    }
    // Comes last, so listeners find the blocker already set up or released.
    if (BlockingInput() != wasBlocking)
        onInputBlockingChange.Call(BlockingInput());
}

} // namespace Tzor::Trevane::UI
