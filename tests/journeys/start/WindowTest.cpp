// The program itself, in a real window on a display of its own.

#include "../player/TestPlayer.h"
#include "support/Folders.h"

#include <gtest/gtest.h>

#include <csignal>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace Journeys {

namespace {

// Runs a shell command, and ends it when this object is destroyed.
class Process
{
public:
    explicit Process(const std::string& command)
    {
        const std::string line = "exec " + command;
        if ((id = fork()) == 0) {
            execl("/bin/sh", "sh", "-c", line.c_str(), nullptr);
            _exit(127);
        }
    }
    ~Process() { End(); }
    Process(const Process&) = delete;

    // Asks the process to end, and returns its status.
    int End()
    {
        int status = -1;
        if (id > 0 && kill(id, SIGTERM) == 0)
            waitpid(std::exchange(id, 0), &status, 0);
        return status;
    }

private:
    pid_t id = 0;
};

bool Eventually(const std::function<bool()>& condition)
{
    const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(120);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > limit)
            return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
    }
    return true;
}

} // namespace

TEST(Start, InARealWindowTheMouseGivesConsentAndClosingEndsCleanly)
{
    const glm::ivec2 size = PlayerOptions().screen;
    std::vector<glm::ivec2> places;
    {
        TestPlayer scout({.veteran = false});
        scout.Start();
        places = {scout.PlaceOf("ConsentToggle"), scout.PlaceOf("ConsentButton")};
    }

    const Tzor::Trevane::TemporaryFolder folder;
    std::atomic<bool> hasAccount = false;
    Tzor::Server::GameServer server(
        {.contentFolder = SourcePath("content"), .onNewAccount = [&](auto&) { hasAccount = true; }});
    ASSERT_EQ(server.Start(), "");

    const std::filesystem::path displayFile = folder.path / "display";
    // Without -noreset the display restarts whenever xdotool leaves it, and the game may try to connect just then.
    const Process xvfb(
        fmt::format("Xvfb -noreset -displayfd 1 -screen 0 1280x1100x24 > {} 2> /dev/null", displayFile.string()));
    ASSERT_TRUE(Eventually([&] { return Tzor::Trevane::ReadFile(displayFile).ends_with('\n'); }));
    const std::string onDisplay =
        fmt::format("env -u WAYLAND_DISPLAY LANG=en DISPLAY=:{}", std::stoi(Tzor::Trevane::ReadFile(displayFile)));

    Process client(fmt::format("{} {} --language en --server {} --data {} --texts {}", onDisplay,
                               Quoted(BuildPath("bin/vortiglade")), server.Address(), (folder.path / "data").string(),
                               Quoted(SourcePath("content/offline"))));

    // Nothing tells when the popup is up, so the clicks on its box and its button are repeated. Clicks that come too
    // early do no harm. If only the one on the box got through, the next round unticks the box, and the round after
    // that ticks it again.
    std::string clicks =
        fmt::format("{} xdotool search --onlyvisible --name Vortiglade windowsize %1 {} {}", onDisplay, size.x, size.y);
    for (const glm::ivec2 place : places)
        clicks += fmt::format(" mousemove --window %1 {} {} sleep 0.2 mousedown 1 sleep 0.1 mouseup 1", place.x,
                              size.y - place.y);
    EXPECT_TRUE(Eventually([&] { return hasAccount || (std::system(clicks.c_str()) == 0 && hasAccount); }));
    EXPECT_EQ(client.End(), 0);
}

} // namespace Journeys
