// The client: vortiglade [options]

#include "app/Game.h"
#include "app/console/ConsoleGame.h"
#include "engine/device/FolderLock.h"
#include "foundation/CommandLine.h"
#include "foundation/Setup.h"
#include "net/client/BuildInfo.h"
#include "net/login/AccountTokens.h"
#include "net/transport/Url.h"
#include "platform/Window.h"
#include "sound/SoundOutput.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>

namespace {

using Tzor::Trevane::Core;

// 16 ms make about 62 frames a second.
constexpr auto CONSOLE_FRAME = std::chrono::milliseconds(16);

struct Options
{
    Core::Settings settings;
    bool console = false;
    // Has no effect together with console, which main looks at first.
    bool dev = false;
    bool fast = false;
    std::string accountFile;
    std::string replayFile;
};

// Without HOME, the folder lies in the working directory.
std::filesystem::path HomeFolder()
{
    const char* home = std::getenv("HOME");
    return std::filesystem::path(home ? home : ".") / ".vortiglade";
}

// Reads the arguments. Returns the program's exit code if there is nothing left to do.
std::optional<int> ReadOptions(int count, char** words, Options& options)
{
    // The defaults are set before the parsing, so an option that isn't given leaves them as they
    // are. The options write straight into these fields.
    Core::Settings& settings = options.settings;
    settings.dataFolder = HomeFolder();
    // Linux's link to the running program, so the texts are found from whatever directory it is
    // started in.
    settings.offlineTexts = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "offline";
    settings.addresses.contentNetwork = "http://127.0.0.1:3000/";
    std::string& server = settings.addresses.contentNetwork;

    Tzor::Trevane::CommandLine line("vortiglade", Tzor::Client::BuildInfo::APP_VERSION, "The game.");
    line.add_option("--server", server, "http://127.0.0.1:3000/; where it learns of the game server")
        ->type_name("URL")
        ->check([](const std::string& url) {
            // An empty text accepts the address; any other text is the complaint.
            return Tzor::Client::ParseUrl(url) ? "" : "an address begins with http:// or https://";
        });
    line.add_option("--data", settings.dataFolder, "~/.vortiglade; what this installation remembers")
        ->type_name("FOLDER");
    line.add_option("--texts", settings.offlineTexts, "the offline texts; beside the program")->type_name("FOLDER");
    // Written to a global that Core's constructor reads, so the options have to be read before a
    // Core is made.
    line.add_option("--language", Setup::DebugLocale, "in place of the system's")->type_name("CODE");
    line.add_option("--account", options.accountFile,
                    "holds the guest token of the account that a new installation plays with")
        ->type_name("FILE");
    line.add_flag("--dev", options.dev, "begins with the developers' start menu");
    line.add_flag("--console", options.console, "without a window: plays one match by itself, and tells of it");

    // Both options are used only by PlayInConsole; without --console they are accepted and change
    // nothing.
    const std::string group = "With --console";
    line.add_option("--replay", options.replayFile, "where the match is saved")->type_name("FILE")->group(group);
    line.add_flag("--fast", options.fast, "a faster clock for battles against the bot")->group(group);

    const std::optional<int> code = line.Read(count, words);
    // Lets a path be appended directly.
    if (!server.ends_with('/'))
        server += '/';
    return code;
}

int PlayInConsole(const Options& options)
{
    Core core(options.settings);
    auto& game = core.world.Create("ConsoleGame").Add<Krel::ConsoleGame>();
    // Speed and replay file are set before Begin, because the speed decides which kind of match is
    // asked for.
    game.battleSpeed = options.fast ? Krel::ConsoleGame::FAST : 1;
    game.replayFile = options.replayFile;
    game.Begin();
    while (!game.ExitCode()) {
        // Taken before the step, so that the step's own time counts: after 5 ms of work the loop
        // sleeps for 11, after 20 ms it goes on at once.
        const auto next = std::chrono::steady_clock::now() + CONSOLE_FRAME;
        core.world.Step();
        std::this_thread::sleep_until(next);
    }
    // Copied before quitting, since the game belongs to the world.
    const int code = *game.ExitCode();
    core.world.Quit();
    return code;
}

int PlayInWindow(const Options& options)
{
    using Tzor::Trevane::Game;
    Game game(options.settings, options.dev ? Game::Start::DEVELOPER_MENU : Game::Start::BOOT);
    // Window and sound are made after the game and so destroyed before it, while the window's
    // world still exists.
    Engine::Window window(game.World(), "Vortiglade");
    Engine::SoundOutput sound;
    while (!game.World().IsQuitting()) {
        game.World().Step();
        window.EndFrame();
        sound.FollowSpeakers();
    }
    return 0;
}

// Returns the code, so that a caller can report and leave in one statement. The length is passed
// along because a string_view need not end with a null character.
int Fail(int code, std::string_view reason)
{
    std::fprintf(stderr, "vortiglade: %.*s\n", static_cast<int>(reason.size()), reason.data()); // fprintf never throws
    return code;
}

} // namespace

// The exit code is 2 if the account file yields no token, and 1 if the data folder is in use or a
// std::runtime_error ends the game. Otherwise it comes from the option parser or from the game
// itself.
int main(int count, char** arguments)
{
    Options options;
    if (const std::optional<int> code = ReadOptions(count, arguments, options))
        return *code;
    if (!options.accountFile.empty()) {
        options.settings.guestToken = Tzor::Client::AccountTokens::ReadGuestToken(options.accountFile);
        if (options.settings.guestToken.empty())
            return Fail(2, fmt::format("can't read an account from {}", options.accountFile));
    }

    // Held until main returns, which is after the Core made below has been destroyed, so its last
    // writes are still covered.
    const Engine::FolderLock lock(options.settings.dataFolder);
    if (lock.IsHeldByAnother())
        return Fail(1, fmt::format("another client is using {}", options.settings.dataFolder.string()));

    try {
        // Each of the two functions owns its Core, so everything has been taken down by the time
        // an error is caught here.
        return options.console ? PlayInConsole(options) : PlayInWindow(options);
    } catch (const std::runtime_error& error) {
        return Fail(1, error.what());
    }
}
