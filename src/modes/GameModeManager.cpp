/*
 * Switches the game from one mode to another. SetMode has the screen covered; then StartSetMode
 * either parks the request in next or loads the template and starts SwitchMode. That routine
 * unloads the old mode, creates and loads the new one, and at its end takes up a parked request.
 * isBusy is set from StartSetMode until the new mode has faded in, or until GiveUp ends the
 * attempt.
 */
#include "modes/GameModeManager.h"

#include "assets/AssetLibrary.h"
#include "engine/device/Screen.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "json/Find.h"

namespace Tzor::Trevane {

namespace {

const Engine::ComponentClasses<GameModeManager> managerClass;

IModeSwitchSteps& SwitchSteps()
{
    return Client::Neighbour<IModeSwitchSteps>();
}

std::string_view NameOf(GameModeType type)
{
    const auto names = EnumNames(type);
    const auto* found = Json::FindRow(names, static_cast<long long>(type), &Json::EnumName::value);
    return found ? found->name : "";
}

} // namespace

void GameModeManager::OnCreate()
{
    Object().keptAcrossScenes = true;
}

std::string_view GameModeManager::CurrentModeName() const
{
    return NameOf(CurrentModeType);
}

void GameModeManager::SetMode(GameModeType type, ModeData data, std::function<void()> onFadedOut, bool forceLoad)
{
    if (!forceLoad && type == CurrentModeType)
        return next.reset(); // cancels a waiting request, which would lead away from this mode
    // The manager may be gone once the screen is covered, so the callback holds a handle and
    // checks it; onFadedOut runs either way.
    SwitchSteps().CoverScreen([=, self = Engine::Handle(this)] {
        if (onFadedOut)
            onFadedOut();
        if (GameModeManager* manager = self.Get())
            manager->StartSetMode(type, data, forceLoad);
    });
}

void GameModeManager::StartSetMode(GameModeType type, ModeData data, bool forceLoad)
{
    next.reset();
    if (isBusy && !forceLoad) {
        // onFadedOut has already run by now, so a Request needs only the type and the data.
        if (type != CurrentModeType)
            next = {type, std::move(data)};
        return;
    }
    StopRoutines();
    isBusy = true;

    auto original = Engine::Resources::Load<Engine::Template>(fmt::format("GameMode/{}", NameOf(type)));
    if (!original || !original->Root().Get<GameMode>())
        return GiveUp(type, "it has no template");
    // Set only after the template check, so that a GiveUp above leaves the old type and data in
    // place.
    CurrentModeData = data;
    CurrentModeType = type;
    StartRoutine(SwitchMode(type, std::move(original), std::move(data), forceLoad));
}

// isBusy must be cleared here, or later unforced requests would be parked and never started.
void GameModeManager::GiveUp(GameModeType type, std::string_view reason)
{
    Engine::LogError("can't switch to {}: {}", NameOf(type), reason);
    isBusy = false;
    Engine::Screen::keepAwake = false;
    SwitchSteps().UncoverScreen();
}

// Each of a mode's routines is started on its own, so that an exception in one doesn't leave the screen covered for
// good.
Engine::Routine GameModeManager::SwitchMode(GameModeType type, std::shared_ptr<Engine::Template> original,
                                            ModeData data, bool forceLoad)
{
    Engine::Screen::keepAwake = true;
    // After a forced switch, this may be a mode whose loading was cut off; it still gets FadeOut
    // and OnUnload.
    if (GameMode* old = currentGameMode ? currentGameMode.Get()->Get<GameMode>() : nullptr) {
        if (!forceLoad && old->Object().name == original->Root().name) {
            GiveUp(type, "it is the current mode");
            co_return;
        }
        co_await StartRoutine(old->FadeOut());
        co_await StartRoutine(old->OnUnload());
        old->Object().Destroy();
    }

    Engine::SceneObject& object = original->Instantiate();
    // The check for the current mode above compares this name on the next switch, so it must equal
    // the template's.
    object.name = original->Root().name;
    object.keptAcrossScenes = true;
    currentGameMode = &object;
    GameMode& mode = *object.Get<GameMode>();
    mode.Data = std::move(data);
    co_await StartRoutine(mode.FadeOut());

    SwitchSteps().DropCaches();
    Engine::AssetLibrary::Instance().ReleaseUnused();
    co_await StartRoutine(mode.OnLoad());
    SwitchSteps().SetUpScene();
    co_await StartRoutine(mode.FadeIn());

    Engine::Screen::keepAwake = false;
    // Cleared before OnReady and the broadcast, so that StartSetMode doesn't park a request made
    // by them.
    isBusy = false;
    mode.OnReady();
    GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::ON_GAME_MODE_READY, type);
    if (auto request = std::exchange(next, {}))
        SetMode(request->type, std::move(request->data));
}

} // namespace Tzor::Trevane
