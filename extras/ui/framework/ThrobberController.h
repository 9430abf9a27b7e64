#pragma once
// Shows throbbers on the older framework's canvas. Callers ask for them by key; only the newest is visible. Input is
// blocked while any of them was asked for with `blockInput`.

#include "extras/ui/framework/FrameworkWindowController.h"

namespace Tzor::Trevane::UI {

namespace ThrobberConstants {
inline constexpr char THROBBER_INPUT_BLOCKER_KEY[] = "input_block";
inline constexpr char DEFAULT_THROBBER_KEY[] = "default_throbber";
inline constexpr char BATTLE_THROBBER_KEY[] = "battle_throbber";
inline constexpr char SERVER_THROBBER_KEY[] = "server_throbber";
inline constexpr char TUTORIAL_THROBBER_KEY[] = "tutorial_throbber";
inline constexpr char HEARTBEAT_THROBBER_KEY[] = "heartbeat_throbber";
inline constexpr char INVISIBLE_THROBBER_KEY[] = "invisible_throbber";
inline constexpr char PVP_WAITING_THROBBER_KEY[] = "pvp_waiting_throbber";
inline constexpr char PVP_RECONNECT_THROBBER_KEY[] = "pvp_reconnect_throbber";
inline constexpr char PVP_OPP_LEFT_THROBBER_KEY[] = "pvp_opp_left_throbber";
inline constexpr char PVP_OPP_ENTERED_THROBBER_KEY[] = "pvp_opp_entered_throbber";
} // namespace ThrobberConstants

class ThrobberController : public Engine::Component
{
public:
    struct Dependency
    {
        std::string key;
        bool blockInput = false;
        Engine::Handle<WindowController> window; // keys with the same template share a window
    };

    Engine::Listeners<bool> onInputBlockingChange;

    // HideThrobber must get the same blockInput as ShowThrobber got for this key.
    void ShowThrobber(std::string_view key, bool blockInput);
    void HideThrobber(std::string_view key, bool blockInput);
    void ClearDependencies(); // closes all throbbers and the input blocker

    bool BlockingInput() const { return inputBlocker.Get() != nullptr; }
    bool ShouldBlockInput() const;
    const std::vector<Dependency>& Dependencies() const { return dependencies; }

    static std::string GetThrobberPrefabID(std::string_view key);

private:
    std::vector<Dependency>::iterator Find(std::string_view key, bool blockInput);
    static WindowController* CreateWindow(const std::string& path);
    void UpdateThrobber();
    void UpdateInputBlocker();

    std::vector<Dependency> dependencies; // oldest first
    Engine::Handle<WindowController> inputBlocker;
};

} // namespace Tzor::Trevane::UI
