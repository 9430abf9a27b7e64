/*
 * Runs the mode manager on a real world with prefabs from an archive, and checks the order of what
 * happens. The test mode, the screen callbacks, the log sink and the ready listener append to one
 * string, `story`. A test requests modes with Set(), lets Run() step the frames, and compares the
 * text that Run() takes out. As the string is global, text that is neither taken nor cleared would
 * turn up in the next comparison.
 */
#include "modes/GameModeManager.h"

#include "assets/AssetLibrary.h"
#include "engine/device/Screen.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <zip.h>

#include <deque>

namespace Tzor::Trevane {

using enum GameModeType;

namespace {

std::string story;

// A mode that writes its steps to `story`. Its data is the name that it writes there. The mode named "broken" throws
// while it loads.
class TellingMode : public GameMode
{
    Engine::Routine Tell(std::string step)
    {
        // The copy stays with the routine across the wait below, so the check after it doesn't
        // depend on `Data` any more.
        const std::string name = *ModeDataAs<std::string>(Data);
        story += fmt::format("{}.{} ", name, step);
        // Makes each step last into a later frame, so a test can place a request in the middle of
        // one. A "broken" load thus fails after it has been resumed, not while it is being
        // started.
        co_await Engine::NextFrame();
        if (name == "broken" && step == "load")
            throw std::runtime_error("it broke");
    }

    Engine::Routine FadeOut() override { return Tell("out"); }
    Engine::Routine OnLoad() override { return Tell("load"); }
    Engine::Routine FadeIn() override { return Tell("in"); }
    Engine::Routine OnUnload() override { return Tell("unload"); }
    // Writes no name and no step. The number after it in the expected texts comes from the
    // listener to the ready event, so "ready 0 " also shows that the mode hears before the
    // listeners do.
    void OnReady() override { story += "ready "; }
};
const Engine::ComponentClasses<TellingMode> tellingModeClass;

struct Modes : testing::Test, IModeSwitchSteps, Engine::Tracked
{
    TemporaryFolder folder;
    Engine::ManualClock clock;
    Engine::AssetLibrary library{folder.path};
    Engine::World world;
    GameModeManager& manager = world.Create("Core").Add<GameModeManager>();
    // The sink ignores the level, so a mere warning would also add "error " and break an exact
    // comparison.
    Engine::LogSink previousSink = Engine::SetLogSink([](Engine::LogLevel, std::string_view) { story += "error "; });

    Modes()
    {
        // libzip keeps pointers to these texts until the archive is closed. A deque doesn't move
        // its elements when it grows, so the pointers stay valid.
        std::deque<std::string> templates;
        zip_t* archive = zip_open((folder.path / "Resources").c_str(), ZIP_CREATE, nullptr);
        for (const char* name : {"titlescreenmode", "krelmenumode", "krelmode", "transitionmode", "protomode"}) {
            const std::string& text = templates.emplace_back(
                fmt::format(R"({{"name": "{}", "components": [{{"type_name": "TellingMode"}}]}})", name));
            zip_file_add(archive, fmt::format("assets/bundles/gamemode/{}.prefab", name).c_str(),
                         zip_source_buffer(archive, text.data(), text.size(), 0), 0);
        }
        // Only now are the entries read and written to disk. It has to come before the first
        // Set(), which needs the prefabs, and before `templates` goes out of scope.
        zip_close(archive);

        Services::ServiceLocator::Register<IModeSwitchSteps>(*this);
        GameEventsManager::Instance().RegisterListener(GameEventsConstants::ON_GAME_MODE_READY,
                                                       {this, &Modes::OnReady});
        // Each test therefore starts in the title mode with an empty `story`. No "unload" is
        // expected here, since there is no earlier mode to remove.
        Set(TitleScreenMode, "title");
        EXPECT_EQ(Run(), "cover title.out drop title.load title.in ready 0 ");
    }

    ~Modes() override
    {
        Services::ServiceLocator::Unregister<IModeSwitchSteps>(*this);
        Engine::SetLogSink(previousSink);
    }

    void CoverScreen(std::function<void()> covered) override
    {
        story += "cover ";
        covered();
    }
    void UncoverScreen() override { story += "uncover "; }
    void DropCaches() override { story += "drop "; }
    void OnReady(const std::any& type)
    {
        story += fmt::format("{} ", static_cast<int>(std::any_cast<GameModeType>(type)));
    }

    void Set(GameModeType type, const char* name, bool force = false)
    {
        manager.SetMode(type, std::make_shared<std::string>(name), {}, force);
    }

    std::string Run()
    {
        // A full switch waits in five steps: out and unload of the old mode, then out, load and in
        // of the new one. Two switches need about ten frames for these.
        for (int frame = 0; frame < 20; ++frame) // enough for two switches
            world.Step();
        EXPECT_FALSE(manager.IsBusy() || Engine::Screen::keepAwake);
        EXPECT_EQ(world.Roots().size(), 2u) << "the manager and one mode";
        return std::exchange(story, {});
    }
};

} // namespace

TEST_F(Modes, OnlyAForcedRequestRepeatsTheCurrentMode)
{
    Set(TitleScreenMode, "again");
    EXPECT_EQ(Run(), "");
    Set(TitleScreenMode, "again", true);
    // The old mode fades out and unloads before the new one starts its own fade. Caches are
    // dropped between the two modes, when neither is loaded.
    EXPECT_EQ(Run(), "cover title.out title.unload again.out drop again.load again.in ready 0 ");
}

// This happens, for example, when a quick login asks for the menu while the title screen is still fading in.
TEST_F(Modes, TheLatestRequestDuringASwitchFollowsIt)
{
    Set(KrelMenuMode, "menu");
    Set(TransitionMode, "transition");
    Set(KrelMode, "battle");
    // Each request covers the screen at once, hence the two extra covers. The menu still loads to
    // its end, then "battle" follows as a switch of its own. "transition" was replaced while it
    // waited and never appears.
    EXPECT_EQ(Run(), "cover title.out cover cover title.unload menu.out drop menu.load menu.in ready 13 "
                     "cover menu.out menu.unload battle.out drop battle.load battle.in ready 12 ");
    EXPECT_EQ(*ModeDataAs<std::string>(manager.CurrentModeData), "battle");

    Set(KrelMenuMode, "menu");
    Set(TitleScreenMode, "title");
    // Asking again for the mode that is being loaded cancels the waiting title. The new data isn't
    // used either: the text ends with "menu.in", not "again.in".
    Set(KrelMenuMode, "again");
    EXPECT_THAT(Run(), testing::EndsWith("menu.in ready 13 ")) << "what would have led away was given up";
}

TEST_F(Modes, AnyRequestAtAnyMomentOfAnySwitchIsHeard)
{
    constexpr GameModeType ALL[] = {TitleScreenMode, KrelMenuMode, KrelMode, TransitionMode, ProtoMode};
    for (const GameModeType first : ALL)
        for (const GameModeType second : ALL)
            for (const bool force : {false, true})
                for (int frames = 0; frames < 9; ++frames) {
                    // Forced, because the round before may have ended in this very mode and the
                    // request would then be ignored.
                    Set(first, "first", true);
                    for (int frame = 0; frame < frames; ++frame)
                        world.Step();
                    Set(second, "second", force);
                    // The name is left out on purpose. If both types are equal and the second
                    // request isn't forced, the mode keeps the data of the first.
                    EXPECT_THAT(Run(), testing::EndsWith(fmt::format(".in ready {} ", int(second))))
                        << int(first) << " " << force << " " << frames;
                    EXPECT_EQ(manager.CurrentModeType, second);
                }
}

TEST_F(Modes, AForcedRequestCutsASwitchOff)
{
    Set(KrelMenuMode, "menu");
    // Stops in the frame in which the title mode has begun to unload, so the forced request meets
    // a step that is still waiting.
    while (!story.ends_with("unload "))
        world.Step();
    story.clear();
    Set(KrelMode, "battle", true);
    // The title mode goes through its steps afresh, as it was not gone yet. The menu leaves no
    // trace.
    EXPECT_EQ(Run(), "cover title.out title.unload battle.out drop battle.load battle.in ready 12 ");
}

TEST_F(Modes, NoFailureLeavesTheScreenCoveredOrTheManagerBusy)
{
    // The archive holds no prefab for this mode. The title mode must stay untouched, so not even
    // "title.out" is expected.
    Set(GuildMode, "missing");
    EXPECT_EQ(Run(), "cover error uncover ");
    EXPECT_EQ(manager.CurrentModeType, TitleScreenMode);

    // Without this, the next request would be ignored as a repetition of the current mode.
    manager.CurrentModeType = Undefined;
    Set(TitleScreenMode, "same");
    EXPECT_EQ(Run(), "cover error uncover ");

    Set(KrelMode, "broken");
    // A mode that fails to load is still faded in and reported as ready, so the manager doesn't
    // get stuck halfway.
    EXPECT_THAT(Run(), testing::EndsWith("broken.load error broken.in ready 12 "));
}

} // namespace Tzor::Trevane
