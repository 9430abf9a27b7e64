// The client, for now without a screen: vortiglade [options]

#include "app/ConsoleGame.h"
#include "app/Core.h"
#include "engine/FolderLock.h"
#include "engine/SceneObject.h"
#include "net/transport/Url.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <thread>

namespace {

constexpr const char* USAGE = R"(usage: vortiglade [options]
  --server URL    http://127.0.0.1:3000/; where it learns of the game server
  --data FOLDER   ~/.vortiglade; what this installation remembers
  --texts FOLDER  the offline texts; beside the program
  --replay FILE   where the match is saved
  --fast          a faster clock for battles against the bot
)";

constexpr auto FRAME = std::chrono::milliseconds(16);

std::filesystem::path HomeFolder()
{
    const char* home = std::getenv("HOME");
    return std::filesystem::path(home ? home : ".") / ".vortiglade";
}

} // namespace

int main(int count, char** arguments)
{
    Tzor::Trevane::Core::Settings settings{.dataFolder = HomeFolder()};
    settings.offlineTexts = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "offline";
    settings.addresses.contentNetwork = "http://127.0.0.1:3000/";
    double battleSpeed = 1;
    std::string replayFile;
    const std::map<std::string, std::function<void(const char*)>> options{
        {"--server",
         [&](const std::string& value) {
             settings.addresses.contentNetwork = value.ends_with('/') ? value : value + "/";
         }},
        {"--data", [&](const char* value) { settings.dataFolder = value; }},
        {"--texts", [&](const char* value) { settings.offlineTexts = value; }},
        {"--replay", [&](const char* value) { replayFile = value; }},
    };
    for (int i = 1; i < count; ++i) {
        const auto option = options.find(arguments[i]);
        if (arguments[i] == std::string("--fast")) {
            battleSpeed = Krel::ConsoleGame::FAST;
        } else if (arguments[i] == std::string("--help")) {
            std::fputs(USAGE, stdout);
            return 0;
        } else if (option != options.end() && i + 1 < count) {
            option->second(arguments[++i]);
        } else {
            std::fputs(USAGE, stderr);
            return 2;
        }
    }

    if (!Tzor::Client::ParseUrl(settings.addresses.contentNetwork)) {
        std::fputs("vortiglade: the server's address must begin with http:// or https://\n", stderr);
        return 2;
    }
    const Engine::FolderLock lock(settings.dataFolder);
    if (lock.IsHeldByAnother()) {
        std::fprintf(stderr, "vortiglade: another client is using %s\n", settings.dataFolder.c_str());
        return 1;
    }

    Tzor::Trevane::Core core(settings);
    auto& game = core.world.Create("ConsoleGame").Add<Krel::ConsoleGame>();
    game.battleSpeed = battleSpeed;
    game.replayFile = replayFile;
    game.Begin();
    while (!game.ExitCode()) {
        const auto next = std::chrono::steady_clock::now() + FRAME;
        core.world.Step();
        std::this_thread::sleep_until(next);
    }
    const int code = *game.ExitCode();
    core.world.Quit();
    return code;
}
