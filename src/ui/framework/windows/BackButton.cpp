#include "ui/framework/windows/BackButton.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "modes/ITutorial.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/popups/Alert.h"

namespace Tzor::Events {

using Trevane::GameEventsConstants;
using Trevane::GameEventsManager;
using Trevane::Localize;

static const Engine::ComponentClasses<BackButtonEventController, BackButtonEventManager> backButtonClasses;

void BackButtonEventController::OnBackButtonEvent()
{
    // The back key works only when a tap on the button would: not, for example, while its window is closing.
    auto* button = Object().Get<Trevane::UI::ButtonBaseController>();
    if (button && button->IsEnabled() && button->interactable && !button->IsLocked())
        button->onClick.Call();
}

void BackButtonEventController::SetUnregisterOnDisable(bool unregister)
{
    unregisterOnDisable = unregister;
    if (unregister && !Object().IsActive())
        BackButtonEventManager::UnregisterBackButton(*this);
}

void BackButtonEventController::OnEnable()
{
    BackButtonEventManager::RegisterBackButton(*this);
}

void BackButtonEventController::OnDisable()
{
    if (unregisterOnDisable)
        BackButtonEventManager::UnregisterBackButton(*this);
}

void BackButtonEventController::OnDestroy()
{
    BackButtonEventManager::UnregisterBackButton(*this);
}

void BackButtonEventManager::RegisterBackButton(BackButtonEventController& controller)
{
    BackButtonEventManager* manager = Existing();
    if (manager && std::ranges::count(manager->backButtons, Engine::Handle(&controller)) == 0)
        manager->backButtons.emplace_back(&controller);
}

void BackButtonEventManager::UnregisterBackButton(BackButtonEventController& controller)
{
    if (BackButtonEventManager* manager = Existing())
        std::erase(manager->backButtons, Engine::Handle(&controller));
}

void BackButtonEventManager::OnEnable()
{
    GameEventsManager::Instance().RegisterListener(
        GameEventsConstants::BACK_BUTTON_PRESSED,
        Engine::Listener<>(this, &BackButtonEventManager::OnBackButtonPressed));
}

void BackButtonEventManager::OnDisable()
{
    GameEventsManager::Instance().UnregisterListener(
        GameEventsConstants::BACK_BUTTON_PRESSED,
        Engine::Listener<>(this, &BackButtonEventManager::OnBackButtonPressed));
}

void BackButtonEventManager::OnBackButtonPressed()
{
    if (Client::Neighbour<Krel::ITutorial>().InTutorial())
        return;
    std::erase_if(backButtons, [](const auto& controller) { return !controller; });
    if (!backButtons.empty())
        return backButtons.back().Get()->OnBackButtonEvent();
    Alert::Show(Localize("ID_QUITGAME_TITLE"), Localize("ID_QUITGAME_MESSAGE"), Localize("ID_QUITGAME_QUIT"),
                &OnConfirmQuit);
}

void BackButtonEventManager::OnConfirmQuit()
{
    Engine::World::Instance().Quit();
}

} // namespace Tzor::Events
