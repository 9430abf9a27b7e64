// The real window on a display of its own, with a mouse and a keyboard that xdotool controls.

#include "platform/Window.h"

#include "animation/ClipPlayer.h"
#include "assets/AssetLibrary.h"
#include "canvas/Canvas.h"
#include "canvas/controls/ScrollRect.h"
#include "canvas/pointer/PointerEvent.h"
#include "canvas/text/TextField.h"
#include "engine/Port.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/ports/Shell.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "graphics/Graphics.h"
#include "particles/ParticleSystem.h"
#include "sound/AudioSource.h"
#include "sound/SoundOutput.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <csignal>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

using namespace Engine;

// The pointers in arguments refer to the characters of words, which is taken by value because
// posix_spawnp wants them writable. The program is looked up in PATH and inherits this process's
// environment. The caller owns the child and has to wait for it, or it stays behind as a zombie.
pid_t Spawn(std::vector<std::string> words)
{
    std::vector<char*> arguments;
    for (std::string& word : words)
        arguments.push_back(word.data());
    arguments.push_back(nullptr);
    pid_t process = 0;
    if (posix_spawnp(&process, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0)
        throw std::runtime_error(words[0] + " can't be started");
    return process;
}

// Xvfb picks a free display number itself and writes it to the pipe once it accepts connections,
// so the constructor blocks until then. The environment it sets is inherited by the programs that
// Spawn starts later.
struct VirtualDisplay
{
    pid_t server;

    VirtualDisplay()
    {
        int ends[2];
        EXPECT_EQ(pipe(ends), 0);
        // Keys don't repeat, since a busy machine may hold one down for long.
        server = Spawn({"Xvfb", "-displayfd", std::to_string(ends[1]), "-screen", "0", "800x700x24", "-noreset", "-r",
                        "-ardelay", "30000"});
        // The server now has the only writing end. If it dies early, read returns 0 and the loop
        // below ends instead of waiting for ever.
        close(ends[1]);
        std::string name = ":";
        // The number ends with a line break: the bytes "99" and a line break make the name ":99".
        for (char digit; read(ends[0], &digit, 1) == 1 && digit != '\n';)
            name += digit;
        close(ends[0]);
        setenv("DISPLAY", name.c_str(), 1);
        setenv("SDL_VIDEODRIVER", "x11", 1);
        // xdotool decodes its arguments by the locale, and needs UTF-8 for characters such as Ж.
        setenv("LC_ALL", "C.UTF-8", 1);
    }

    // Waiting after the signal reaps the server, and makes sure that it has ended before the next
    // test starts one.
    ~VirtualDisplay()
    {
        kill(server, SIGTERM);
        waitpid(server, nullptr, 0);
    }
};

// The order of the members matters. The display comes first, since the window needs DISPLAY to
// open, and goes last, when the window has already closed. The window refers to the world, so it
// is declared after it.
struct RealWindow : testing::Test
{
    static constexpr const char* TITLE = "Sample";

    VirtualDisplay display;
    SoundOutput sound{SoundOutput::Kind::LOOPBACK};
    AssetLibrary assets;
    World world;
    Window window{world, TITLE, glm::ivec2(300, 640)};

    // Screen and Input are static and would carry their values into the next test.
    ~RealWindow() override
    {
        Screen::Reset();
        Input::Reset();
    }

    // Runs at least one frame before it asks the condition, which is then asked after each whole
    // frame. The result tells whether the minute has not passed yet, so a condition that comes
    // true only in a frame ending too late still counts as a failure.
    bool RunUntil(const std::function<bool()>& condition)
    {
        const auto deadline = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        do {
            world.Step();
            window.EndFrame();
        } while (!condition() && std::chrono::steady_clock::now() < deadline);
        return std::chrono::steady_clock::now() < deadline;
    }

    // In the commands, %1 is the window.
    static pid_t Begin(std::vector<std::string> commands)
    {
        // xdotool chains commands, so one process finds the window and then acts on it: {"click",
        // "1"} becomes "xdotool search --name Sample click 1".
        commands.insert(commands.begin(), {"xdotool", "search", "--name", TITLE});
        return Spawn(commands);
    }

    // Frames go on while xdotool works, so the window can answer it. With WNOHANG, waitpid returns
    // 0 while the process runs and its id once it has ended, which also reaps it. A failed
    // assertion leaves only this method, not the test that called it.
    void Do(std::vector<std::string> commands)
    {
        const pid_t hands = Begin(std::move(commands));
        ASSERT_TRUE(RunUntil([&] { return waitpid(hands, nullptr, WNOHANG) == hands; }));
    }

    // Moves the mouse to the middle of the object's visible part. Canvas pixels count from the
    // bottom and xdotool's from the top, hence the subtraction from the height. The path must
    // exist, since the result of Find is dereferenced unchecked.
    void PointAt(const char* path, int windowWidth = 300)
    {
        const SceneObject& object = *world.Find(path);
        const glm::ivec2 pixel = Canvas::RootOf(object)->VisiblePixels(*object.Get<RectTransform>()).Center();
        // The game is centred in a wider window: 780 pixels with a game of 450 leave a margin of
        // 165 on each side.
        const int margin = (windowWidth - Screen::Width()) / 2;
        Do({"mousemove", "--window", "%1", std::to_string(margin + pixel.x),
            std::to_string(Screen::Height() - pixel.y)});
    }
};

struct ClickCounter : Component, IPointerClickHandler
{
    int clicks = 0;
    void OnPointerClick(PointerEvent&) override { ++clicks; }
};

// Notes each pause and resume, and runs whilePaused from inside the pause's own callback. While
// the last entry of heard is true, an update fails the test. whilePaused must be set before the
// first pause, because calling an empty std::function throws.
struct PauseWatcher : Component
{
    std::function<void()> whilePaused;
    std::vector<bool> heard;

    void OnUpdate() override { EXPECT_TRUE(heard.empty() || !heard.back()) << "a frame ran during the pause"; }
    void OnPause(bool paused) override
    {
        heard.push_back(paused);
        if (paused)
            whilePaused();
    }
};

// The display has no window manager, so the test unmaps the window, which is how a manager minimises it.
TEST_F(RealWindow, PausesWhileMinimisedAndCanBeClosedThen)
{
    auto& watcher = world.Create("Watcher").Add<PauseWatcher>();
    // Do can't be used here, as it would run frames from inside the pause. Waiting for the process
    // directly keeps the world still until the window is mapped again.
    watcher.whilePaused = [] { waitpid(Begin({"windowmap", "%1"}), nullptr, 0); };
    Do({"windowunmap", "%1"});
    ASSERT_TRUE(RunUntil([&] { return !watcher.heard.empty(); }));
    // RunUntil looks only between frames, so finding both entries shows that the pause and the
    // resume fell within a single one.
    EXPECT_EQ(watcher.heard, (std::vector{true, false}));

    // This time nothing maps the window again, so only the signal can end the pause. No resume is
    // expected before the world quits.
    watcher.whilePaused = [] { raise(SIGTERM); };
    // Begin doesn't wait, so the process is reaped by hand at the end.
    const pid_t hands = Begin({"windowunmap", "%1"});
    EXPECT_TRUE(RunUntil([&] { return world.IsQuitting(); }));
    EXPECT_EQ(watcher.heard, (std::vector{true, false, true}));
    waitpid(hands, nullptr, 0);
}

TEST_F(RealWindow, OpensAddressesOnlyIfTheSystemCan)
{
    const Tzor::Trevane::TemporaryFolder folder(BuildPath("bin")); // some systems run no program from /tmp
    // Copied into a string, because the pointer from getenv may not survive the setenv below.
    const std::string path = std::getenv("PATH");
    setenv("PATH", relative(folder.path).c_str(), 1); // without the colons that a path from the root may have
    Shell& shell = Port<Shell>::Get();
    EXPECT_FALSE(shell.OpenUrl("https://example.org/"));

    const std::string opener = folder.path / "xdg-open";
    const std::filesystem::path noted = opener + ".url";
    // dup yields a descriptor without the close-on-exec flag, so a child inherits it unless the
    // shell closes it on purpose.
    const int lock = dup(STDERR_FILENO); // as ./run leaves one to the game
    // The script adds "kept" to the address if the descriptor is still open in it. It writes to
    // another name and then renames, so that the awaited file is complete as soon as it exists. mv
    // needs its full path, since PATH holds only the test's folder.
    Tzor::Trevane::WriteFile(opener, fmt::format("#!/bin/sh\n[ -e /proc/$$/fd/{} ] && kept=kept\n"
                                                 "echo $1 $kept > \"$0.new\" && /bin/mv \"$0.new\" \"$0.url\"\n",
                                                 lock));
    std::filesystem::permissions(opener, std::filesystem::perms::owner_all);
    EXPECT_TRUE(shell.OpenUrl("https://example.org/"));
    EXPECT_TRUE(RunUntil([&] { return exists(noted); }));
    EXPECT_EQ(Tzor::Trevane::ReadFile(noted), "https://example.org/\n") << "the browser may outlive the game";
    // The opener is in place now, so it is the address itself that is refused.
    EXPECT_FALSE(shell.OpenUrl("file:///etc/passwd"));
    close(lock);
    setenv("PATH", path.c_str(), 1);
}

TEST_F(RealWindow, IsScrolledClickedTypedIntoResizedAndClosed)
{
    world.scenes.Open(*assets.Load<Template>("samples_bundle/samplewindow.scene"), "SampleWindow", SceneMode::REPLACE);
    const auto& counter = world.Find("Canvas/Play")->Add<ClickCounter>();
    auto& field = *world.Find("Canvas/Field")->GetBelow<TextField>();
    const SceneObject& content = world.Find("Canvas/List")->GetBelow<ScrollRect>()->content.Get()->Object();
    // Without a window manager nothing else gives the window the keyboard's focus.
    Do({"windowfocus", "%1"});

    PointAt("Canvas/List");
    const float top = content.Position().y;
    // Button 5 is the wheel turned down, here by two notches, which moves the content up.
    Do({"click", "--repeat", "2", "5"});
    EXPECT_TRUE(RunUntil([&] { return content.Position().y > top + 10; }));

    PointAt("Canvas/Field");
    Do({"click", "1"});
    ASSERT_TRUE(RunUntil([] { return Input::wantsText; }));

    // xdotool maps a key to each character that the keyboard lacks, but only briefly. Nothing is drawn meanwhile, so
    // that the window reads each key in time.
    Graphics::skipsFrames = true;
    // Window 0 stands for the one with the focus, so the keys arrive as from a real keyboard
    // rather than as events sent to %1.
    Do({"key", "--window", "0", "--delay", "600", "shift+udiaeresis"});
    Do({"type", "--window", "0", "--delay", "600", "nï Ж 🙂"});
    Graphics::skipsFrames = false;
    EXPECT_TRUE(RunUntil([&] { return field.Text() == "Ünï Ж 🙂"; })) << field.Text();

    // In a wide window the game is in the middle, and the pointer's positions must take that into account.
    Do({"windowmove", "%1", "0", "0", "windowsize", "%1", "780", "600"});
    ASSERT_TRUE(RunUntil([] { return Screen::Size() == glm::ivec2(450, 600); }));
    PointAt("Canvas/Play", 780);
    Do({"click", "1"});
    EXPECT_TRUE(RunUntil([&] { return counter.clicks == 1; }));

    // Rows 380 to 599, the last of the 600, over the game's whole width.
    const auto lowerHalf = [] { return Graphics::ScreenTarget().Read().Cut({0, 380, 450, 220}); };
    const Picture still = lowerHalf();
    auto& sparks = *world.Find("Sparks")->Get<ParticleSystem>();
    sparks.Emit(20);
    EXPECT_TRUE(RunUntil([&] { return lowerHalf() != still; })) << "the particles aren't drawn";
    sparks.Clear();
    // The picture has to be as before, or sparks still on screen would pass for a movement of the
    // model.
    ASSERT_TRUE(RunUntil([&] { return lowerHalf() == still; }));
    world.Find("Fighter")->Get<ClipPlayer>()->Play("an_chr_move_default");
    EXPECT_TRUE(RunUntil([&] { return lowerHalf() != still; })) << "the model doesn't move";

    sparks.Emit(20);
    auto& source = world.Create("Sound").Add<AudioSource>();
    source.clip = assets.Load<AudioClip>("audio_bundle/audiobanks/ui_click.ogg");
    // A short clip could be over before a frame's samples are looked at. Looping keeps it
    // sounding.
    source.loop = true;
    source.Play();
    EXPECT_TRUE(RunUntil([&] { return std::ranges::max(sound.Render(1024)) > 0.01f; }));
    Graphics::ScreenTarget().Read().SavePng(BuildPath("screens/window.png"));

    raise(SIGTERM);
    EXPECT_TRUE(RunUntil([&] { return world.IsQuitting(); }));
}

} // namespace
