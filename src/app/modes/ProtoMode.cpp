// The mode to which a battle returns if it wasn't started from the menu. Loads the menu's scene, then opens KrelScreen,
// which leads into the game again.

#include "app/modes/ModeSwitchSteps.h"
#include "app/startup/KrelScreen.h"
#include "assets/AssetManager.h"
#include "audio/AudioManager.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"
#include "modes/GameMode.h"
#include "modes/GameModeManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Tzor::Trevane {

// Each fade has a variant without the fader, chosen by the config, so FadeOut and FadeIn must both
// ask UsesFader to stay in step.
class ProtoMode : public GameMode
{
    bool UsesFader() const
    {
        const auto config = ModeDataAs<ProtoConfig>(Data);
        // Without a config the fader is used.
        return !config || config->UseFader;
    }

    Engine::Routine FadeOut() override
    {
        if (UsesFader())
            co_await ScreenCovered();
        else
            co_await Engine::NextFrame();
    }

    Engine::Routine OnLoad() override
    {
        Engine::Awaited<bool> loaded;
        AssetManager::Instance().LoadScene("MainMenu_Bundle/MainMenu", loaded);
        // The result isn't looked at: KrelScreen opens even if the scene couldn't be loaded.
        co_await loaded;
        if (AudioManager* audio = AudioManager::Existing()) {
            audio->StopMusic();
            audio->StopAmbience();
        }
    }

    Engine::Routine FadeIn() override
    {
        const Engine::Awaited<> fading;
        if (UsesFader())
            Krel::UI::WindowsManager::FadeIn(fading);
        else
            fading();
        // Without the fader, `fading` has been called by hand above, so the wait after this frame
        // ends at once. Otherwise it lasts until the fader is done.
        co_await Engine::NextFrame();
        co_await fading;
    }

    void OnReady() override { Krel::KrelScreen::Open(); }
    Engine::Routine OnUnload() override { co_await Engine::NextFrame(); }
};

static const Engine::ComponentClasses<ProtoMode> protoModeClass;

} // namespace Tzor::Trevane
