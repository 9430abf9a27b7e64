/*
 * Turns the connection's requests into windows, popups and log lines, so that the connection
 * itself needs to know none of them. Each wait is kept in `waits` as a shared hold on the loading
 * layer; dropping the hold is what allows the layer to hide the view. Texts pass through Localize
 * on their way to the screen. Nothing else is kept between calls.
 */
#include "app/startup/ClientDisplay.h"

#include "app/startup/ConsentController.h"
#include "app/startup/LoginManager.h"
#include "battle/game/IBattleHud.h"
#include "canvas/text/Markup.h"
#include "engine/time/Clock.h"
#include "foundation/Neighbour.h"
#include "foundation/ServiceLocator.h"
#include "foundation/text/Text.h"
#include "ui/common/hub/DeepLinksManager.h"
#include "ui/framework/popups/Alert.h"
#include "ui/framework/windows/LoadingLayerController.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Tzor::Trevane {

using Client::LoadingView;
using Krel::UI::UILayer;
using Krel::UI::WindowsManager;

namespace {

LoadingViewType TypeOf(LoadingView view)
{
    static const std::map<LoadingView, LoadingViewType> types = {
        {LoadingView::SERVER, LoadingViewType::SERVER},
        {LoadingView::DESYNC, LoadingViewType::DESYNC},
        {LoadingView::NO_CONNECTION, LoadingViewType::NO_CONNECTION},
        {LoadingView::BLOCKING_THROBBER, LoadingViewType::BLOCKING_THROBBER},
    };
    // Throws std::out_of_range for a view without an entry, so a new LoadingView needs a line in
    // this table.
    return types.at(view);
}

// Markup is escaped, since the text may be the server's own and not a key.
std::string Shown(const std::string& text)
{
    return Engine::EscapeMarkup(Localize(text));
}

} // namespace

ClientDisplay::ClientDisplay()
{
    Services::ServiceLocator::Register<IClientDisplay>(*this);
}

ClientDisplay::~ClientDisplay()
{
    Services::ServiceLocator::Unregister<IClientDisplay>(*this);
}

void ClientDisplay::ShowLoading(LoadingView view, bool blocksInput)
{
    const WindowsManager* windows = WindowsManager::Instance();
    Krel::UI::LoadingLayerController* layer = windows ? windows->LoadingLayer() : nullptr;
    // Leaves before `waits` is touched, so a wait that couldn't be shown isn't recorded either.
    if (!layer)
        return;
    Wait& wait = waits[view];
    // Blocking only ever grows during a wait: after a call with true, one with false still blocks,
    // until HideLoading erases the entry.
    wait.blocksInput |= blocksInput;
    // The new hold is taken before the assignment drops the old one, so the view is held without a
    // gap.
    wait.hold = layer->Hold(TypeOf(view), wait.blocksInput);
}

// Also called while the world ends. WindowsManager::Instance would then make a new root for windows, Existing doesn't.
void ClientDisplay::HideLoading(LoadingView view)
{
    // The hold must go first, as HideReleased would otherwise still find the view held. Erasing a
    // view that isn't waiting does nothing.
    waits.erase(view);
    const WindowsManager* windows = WindowsManager::Existing();
    if (Krel::UI::LoadingLayerController* layer = windows ? windows->LoadingLayer() : nullptr)
        layer->HideReleased();
}

void ClientDisplay::ShowAlert(const Client::ClientAlert& alert)
{
    // Windows move in game time, so this one would never appear over a paused replay.
    if (Engine::TimeScale& scale = Engine::Clock::Instance().timeScale; scale.Value() == 0)
        scale.Reset();
    Alert::Config config{.title = Shown(alert.title),
                         .message = Shown(alert.message),
                         .isFailure = alert.isFailure,
                         .showClose = alert.button.empty(),
                         .uiLayer = alert.isCritical ? UILayer::CRITICAL : UILayer::POPUP};
    for (const auto& [label, action] :
         {std::tie(alert.button, alert.action), std::tie(alert.secondButton, alert.secondAction)})
        if (!label.empty()) {
            // Label and action are added together, so their positions match. If only the second
            // button has a label, it lands at position 0 with its own action.
            config.buttonInfo.push_back(Shown(label));
            config.windowActions.push_back(action);
        }
    Alert::Show(std::move(config));
}

void ClientDisplay::ShowCallout(const std::string& text)
{
    Client::Neighbour<Krel::IBattleHud>().ShowCallout(Shown(text));
}

void ClientDisplay::AppendLoginLog(const std::string& text)
{
    if (LoginManager* login = LoginManager::Existing())
        login->AppendLog(Localize(text));
}

void ClientDisplay::AskForConsent(std::function<void()> accepted)
{
    UI::ConsentController::Ask(std::move(accepted));
}

void ClientDisplay::CloseBattleWindows()
{
    // LOADING and CRITICAL are left out, so waits and critical alerts stay open when a battle
    // ends.
    for (const UILayer layer : {UILayer::DIALOGUE, UILayer::POPUP, UILayer::OVERLAY, UILayer::BATTLE})
        WindowsManager::CloseAllOnLayer(layer);
}

void ClientDisplay::OpenUrl(const std::string& url)
{
    // Links with the game's own scheme are followed inside the game, others are handed outside.
    if (url.starts_with(Krel::DeepLinksManager::SCHEME))
        Krel::DeepLinksManager::GoTo(url);
    else
        Krel::DeepLinksManager::OpenOutside(url);
}

} // namespace Tzor::Trevane
