#pragma once
// Holds the one current game mode and switches between them, behind the fader:
//
//     GameModeManager::Instance().SetMode(GameModeType::KrelMode, std::make_shared<Model::KrelData>(record));
//
// When a switch is over, ON_GAME_MODE_READY carries its GameModeType. Lives on Core's object for the whole run.

#include "engine/scene/Singleton.h"
#include "engine/scene/Template.h"
#include "modes/GameMode.h"

#include <optional>

namespace Tzor::Trevane {

// Each mode has the same name as its template. The missing numbers belonged to modes that no longer exist.
enum class GameModeType
{
    TitleScreenMode = 0,
    GuildMode = 7, // has no template
    ProtoMode = 9,
    Undefined = 10,    // before the first switch
    KrelMode = 12,     // a battle; its data is a Model::KrelData
    KrelMenuMode = 13, // the menu; its data is a Krel::MenuConfig (modes/MenuMode.h)
    TransitionMode = 14,
};
JSON_ENUM(GameModeType, TitleScreenMode, GuildMode, ProtoMode, Undefined, KrelMode, KrelMenuMode, TransitionMode)

// The data of the transition mode, an empty stop between two battles.
struct TransitionConfig
{
    std::function<void()> OnReady; // called once, when the old battle is gone
};

// The data of the ProtoMode, to which the game returns after a battle that wasn't started from the menu.
struct ProtoConfig
{
    bool UseFader = true;
};

// The steps of a mode switch that other parts of the program carry out, such as fading the screen. Start-up registers
// an implementation; without one, these steps are left out.
class IModeSwitchSteps
{
public:
    virtual ~IModeSwitchSteps() = default;

    virtual void CoverScreen(std::function<void()> covered) { covered(); }
    virtual void UncoverScreen() {}
    virtual void DropCaches() {} // between two modes, before unused assets are released
    virtual void SetUpScene() {} // once the new mode has loaded
};

class GameModeManager : public Engine::Singleton<GameModeManager>
{
public:
    using GameModeType = Trevane::GameModeType;

    // While a switch runs, CurrentModeType and CurrentModeData are already those of the new mode.
    GameModeType CurrentModeType = GameModeType::Undefined;
    ModeData CurrentModeData;

    // Covers the screen, calls onFadedOut, and switches. If another switch is running, a forced request cuts it off;
    // any other request waits for its end, and only the latest one counts. An unforced request for the current type
    // does nothing but cancel a waiting one.
    void SetMode(GameModeType type, ModeData data = {}, std::function<void()> onFadedOut = {}, bool forceLoad = false);

    Engine::SceneObject* GameModeObject() const { return currentGameMode.Get(); } // null before the first switch
    std::string_view CurrentModeName() const;
    bool IsBusy() const { return isBusy; }

private:
    void OnCreate() override;
    void StartSetMode(GameModeType type, ModeData data, bool forceLoad);
    Engine::Routine SwitchMode(GameModeType type, std::shared_ptr<Engine::Template> original, ModeData data,
                               bool forceLoad);
    void GiveUp(GameModeType type, std::string_view reason);

    struct Request
    {
        GameModeType type;
        ModeData data;
    };

    Engine::Handle<Engine::SceneObject> currentGameMode;
    bool isBusy = false;
    std::optional<Request> next; // waits for the end of the switch that runs
};

} // namespace Tzor::Trevane
