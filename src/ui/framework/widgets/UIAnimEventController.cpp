#include "ui/framework/widgets/UIAnimEventController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsManager.h"

static const Engine::ComponentClasses<UI::UIAnimEventController> animEventClass;

void UI::UIAnimEventController::TriggerEvent()
{
    if (!eventString.empty())
        Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(eventString);
}

void UI::UIAnimEventController::TriggerEventWithId(std::string id)
{
    if (const auto callback = onAnimEvent)
        callback(id);
}
