#pragma once
// The base of windows, buttons, list cells and tab pages. All other components of a screen derive from
// Engine::Component. This class gives access to the providers of game data and texts, for code that must wait for them.
// Code that only reads calls CurrentGamedata() and Localize().

#include "engine/scene/Component.h"
#include "foundation/Providers.h"

#include <functional>

namespace Tzor::Trevane::UI {

class UIComponentBase : public Engine::Component
{
public:
    // Each of these is null until start-up has registered the provider.
    static Services::IGamedataProvider* GamedataProvider();
    static Services::ILocalizationProvider* LocalizationProvider();

    // Calls back as soon as there is game data, at once if there is some already. The callback may be empty.
    static Engine::Routine WaitForSetup(std::function<void()> callback = {});
};

} // namespace Tzor::Trevane::UI
