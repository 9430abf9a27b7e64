#pragma once
// Banners at the top of the screen, one after the other. Senders broadcast ON_SEND_GLOBAL_NOTIFICATION with a
// Krel::NotificationInfo, which the menu's HUD passes to the manager. The manager is on Core's object for the whole
// run.

#include "canvas/Image.h"
#include "canvas/text/Label.h"
#include "engine/scene/Singleton.h"
#include "modes/GameModeManager.h"

#include <any>

namespace Krel {

struct NotificationInfo
{
    std::string icon; // a sprite's name, as KrelSpriteManager knows it
    std::string text; // may contain markup; in the player's language
    Tzor::Trevane::GameModeType modeToShow = Tzor::Trevane::GameModeType::KrelMenuMode; // shown in this mode only
};

// The component on the root of a banner's template.
class GlobalNotifierController : public Engine::Component
{
public:
    void PlayNotification(const NotificationInfo& info, std::function<void()> onComplete);

    template <class F> static void Fields(F& f)
    {
        f("icon", &GlobalNotifierController::icon);
        f("label", &GlobalNotifierController::label);
    }

private:
    void OnCreate() override;

    Engine::Handle<Engine::Image> icon;
    Engine::Handle<Engine::Label> label;
};

class GlobalNotifierManager : public Engine::Singleton<GlobalNotifierManager>
{
public:
    // Both do nothing without the manager.
    static void AddNotification(NotificationInfo info);
    static void CleanUp(); // removes the current banner; the waiting ones are shown later

private:
    void OnCreate() override;
    void OnModeReady(const std::any& mode);
    void TryToPlay();
    Engine::Routine PlayAllThatAreDue();

    std::vector<NotificationInfo> waiting;
    Tzor::Trevane::GameModeType currentModeType = Tzor::Trevane::GameModeType::TitleScreenMode;
    Engine::Handle<GlobalNotifierController> banner;
    Engine::RoutineHandle playing;
};

} // namespace Krel
