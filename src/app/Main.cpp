// The client: vortiglade [options]

#include "app/Game.h"
#include "app/console/ConsoleGame.h"
#include "engine/device/FolderLock.h"
#include "modes/Setup.h"
#include "net/login/AccountTokens.h"
#include "net/transport/Url.h"
#include "platform/Window.h"
#include "sound/SoundOutput.h"
#include "ui/common/hub/DeepLinksManager.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>

namespace {

using Tzor::Trevane::Core;

constexpr const char* USAGE = R"(usage: vortiglade [options] [LINK]
  LINK             such as vortiglade://store; followed once the hub is there
  --server URL     http://127.0.0.1:3000/; where it learns of the game server
  --data FOLDER    ~/.vortiglade; what this installation remembers
  --texts FOLDER   the offline texts; beside the program
  --language CODE  in place of the system's
  --account FILE   holds the guest token of the account that a new installation plays with
  --dev            begins with the developers' start menu
  --console        without a window: plays one match by itself, and tells of it
With --console:
  --replay FILE    where the match is saved
  --fast           a faster clock for battles against the bot
)";

constexpr auto CONSOLE_FRAME = std::chrono::milliseconds(16);

struct Options
{
    Core::Settings settings;
    bool console = false;
    bool dev = false;
    bool fast = false;
    bool help = false;
    std::string accountFile;
    std::string replayFile;
};

std::filesystem::path HomeFolder()
{
    const char* home = std::getenv("HOME");
    return std::filesystem::path(home ? home : ".") / ".vortiglade";
}

// None if they make no sense.
std::optional<Options> ReadOptions(const std::vector<std::string>& words)
{
    Options options{.settings = {.dataFolder = HomeFolder()}};
    Core::Settings& settings = options.settings;
    settings.offlineTexts = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "offline";
    settings.addresses.contentNetwork = "http://127.0.0.1:3000/";

    const std::map<std::string, bool*> flags{
        {"--console", &options.console}, {"--dev", &options.dev}, {"--fast", &options.fast}, {"--help", &options.help}};
    const std::map<std::string, std::function<void(const std::string&)>> values{
        {"--server",
         [&](auto& value) { settings.addresses.contentNetwork = value.ends_with('/') ? value : value + "/"; }},
        {"--data", [&](auto& value) { settings.dataFolder = value; }},
        {"--texts", [&](auto& value) { settings.offlineTexts = value; }},
        {"--language", [&](auto& value) { Setup::DebugLocale = value; }},
        {"--account", [&](auto& value) { options.accountFile = value; }},
        {"--replay", [&](auto& value) { options.replayFile = value; }},
    };
    for (auto word = words.begin(); word != words.end(); ++word) {
        if (const auto flag = flags.find(*word); flag != flags.end())
            *flag->second = true;
        else if (const auto setter = values.find(*word); setter != values.end() && word + 1 != words.end())
            setter->second(*++word);
        else if (word->starts_with(Krel::DeepLinksManager::SCHEME))
            Krel::DeepLinksManager::pendingLink = *word;
        else
            return std::nullopt;
    }
    return options;
}

int PlayInConsole(const Options& options)
{
    Core core(options.settings);
    auto& game = core.world.Create("ConsoleGame").Add<Krel::ConsoleGame>();
    game.battleSpeed = options.fast ? Krel::ConsoleGame::FAST : 1;
    game.replayFile = options.replayFile;
    game.Begin();
    while (!game.ExitCode()) {
        const auto next = std::chrono::steady_clock::now() + CONSOLE_FRAME;
        core.world.Step();
        std::this_thread::sleep_until(next);
    }
    const int code = *game.ExitCode();
    core.world.Quit();
    return code;
}

int PlayInWindow(const Options& options)
{
    const Engine::SoundOutput sound;
    using Tzor::Trevane::Game;
    Game game(options.settings, options.dev ? Game::Start::DEVELOPER_MENU : Game::Start::BOOT);
    Engine::Window window(game.World(), "Vortiglade");
    while (!game.World().IsQuitting()) {
        game.World().Step();
        window.EndFrame();
    }
    return 0;
}

int Fail(int code, std::string_view reason)
{
    std::fprintf(stderr, "vortiglade: %.*s\n", static_cast<int>(reason.size()), reason.data()); // never throws
    return code;
}

} // namespace

int main(int count, char** arguments)
{
    std::optional<Options> options = ReadOptions({arguments + 1, arguments + count});
    if (!options || options->help) {
        std::fputs(USAGE, options ? stdout : stderr);
        return options ? 0 : 2;
    }
    if (!Tzor::Client::ParseUrl(options->settings.addresses.contentNetwork))
        return Fail(2, "the server's address must begin with http:// or https://");
    if (!options->accountFile.empty()) {
        options->settings.guestToken = Tzor::Client::AccountTokens::ReadGuestToken(options->accountFile);
        if (options->settings.guestToken.empty())
            return Fail(2, fmt::format("can't read an account from {}", options->accountFile));
    }

    const Engine::FolderLock lock(options->settings.dataFolder);
    if (lock.IsHeldByAnother())
        return Fail(1, fmt::format("another client is using {}", options->settings.dataFolder.string()));

    try {
        return options->console ? PlayInConsole(*options) : PlayInWindow(*options);
    } catch (const std::runtime_error& error) {
        return Fail(1, error.what());
    }
}
