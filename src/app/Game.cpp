/*
 * Puts the first screen into the world of a finished Core; if something needed for it is missing,
 * a std::runtime_error goes up to main, which reports it.
 */
#include "app/Game.h"

#include "app/startup/BootSequence.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Template.h"

namespace Tzor::Trevane {

// display and modeSwitchSteps are declared before core, so they exist while it is built and while
// it is taken down.
Game::Game(const Core::Settings& settings, Start start) : core(settings)
{
    if (start == Start::BOOT)
        Boot();
    else if (const Engine::ComponentClass* menu = Engine::ComponentClass::Find("SelectorMenu"))
        core.world.Create("SelectorMenu").Add(menu->create());
    else
        throw std::runtime_error("this build has no developers' menu");
}

void Game::Boot()
{
    auto& library = Engine::AssetLibrary::Instance();
    const auto boot = std::dynamic_pointer_cast<Engine::Template>(library.Load("Boot", Engine::Scenes::KIND));
    // Without the title screen, nothing could show an error message.
    if (!boot || !library.Load<Engine::Template>("ui_bundle/Krel/0.0_Global/TitleScreen"))
        throw std::runtime_error(
            fmt::format("the game's files are missing or damaged in {}", library.Folder().string()));
    core.world.scenes.Open(*boot, "Boot", Engine::SceneMode::REPLACE);
    // Sits on the object that is kept across scenes, so a change of scene doesn't end it. A second
    // call of Boot would add another.
    core.Object().Add<BootSequence>();
}

} // namespace Tzor::Trevane
