// An empty mode between two battles. Its TransitionConfig says what comes next.

#include "app/modes/ModeSwitchSteps.h"
#include "assets/AssetManager.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Tzor::Trevane {

// Shows nothing of its own: it covers the screen, loads a small scene and hands over to the
// config's callback.
class TransitionMode : public GameMode
{
    Engine::Routine FadeOut() override { return ScreenCovered(); }

    Engine::Routine OnLoad() override
    {
        Engine::Awaited<bool> loaded;
        AssetManager::Instance().LoadScene("Transition_Bundle/Transition", loaded);
        co_await loaded;
    }

    Engine::Routine FadeIn() override
    {
        co_await Engine::NextFrame();
        // The lambda shares ownership of the config, which therefore survives until the fade has
        // ended, even if the mode's data is replaced. OnReady is emptied before it is called, so
        // it runs at most once.
        Krel::UI::WindowsManager::FadeIn([config = ModeDataAs<TransitionConfig>(Data)] {
            if (config && config->OnReady)
                std::exchange(config->OnReady, {})();
        });
    }

    Engine::Routine OnUnload() override { co_await Engine::NextFrame(); }
};

static const Engine::ComponentClasses<TransitionMode> transitionModeClass;

} // namespace Tzor::Trevane
