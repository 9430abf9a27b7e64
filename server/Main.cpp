// The local game server: vortiglade-server [options]

#include "foundation/CommandLine.h"
#include "net/client/BuildInfo.h"
#include "net/login/AccountTokens.h"
#include "server/Endpoint.h"
#include "server/GameServer.h"
#include "server/sample/SampleWorld.h"

#include <csignal>
#include <cstdio>
#include <string>

using namespace Tzor::Server;

namespace {

struct Options
{
    // Everything not named here keeps the default from GameServer::Settings; the options in Read
    // then overwrite single fields.
    GameServer::Settings settings{.port = 3000, .inhabited = true};
    Hostility hostility;
    std::string veteranToken;

    // Reads the arguments. Returns the program's exit code if there is nothing left to do.
    std::optional<int> Read(int count, char** words);
};

// Throws the parser's own exception, as it is called from an option's callback while the command
// line is being parsed.
std::string ReadToken(const std::string& file)
{
    if (std::string token = Tzor::Client::AccountTokens::ReadGuestToken(file); !token.empty())
        return token;
    throw CLI::ValidationError("there is no token in " + file);
}

std::optional<int> Options::Read(int count, char** words)
{
    Tzor::Trevane::CommandLine line("vortiglade-server", Tzor::Client::BuildInfo::APP_VERSION,
                                    "The game server of this machine.");
    // Binds an option to a variable by reference. The parser writes to it only during line.Read,
    // so the locals bound below must live until then and mustn't be looked at before.
    const auto add = [&](const char* name, const char* value, auto& into, const char* help) {
        return line.add_option(name, into, help)->type_name(value);
    };
    add("--port", "N", settings.port, "3000; 0 for any free port");
    add("--address", "A", settings.address, "127.0.0.1; any other machine's needs a certificate");
    add("--certificate", "FILE", settings.certificateFile, "PEM, with its chain");
    add("--key", "FILE", settings.keyFile, "PEM");
    add("--public-address", "URL", settings.publicAddress, "what clients are told, if it isn't the address");
    add("--store", "FILE", settings.storeFile, "a database that keeps the players; without it they are forgotten");
    add("--content", "FOLDER", settings.contentFolder, "the game data");
    add("--downloads", "FOLDER", settings.downloadsFolder,
        "files to offer as downloadable content, such as the built assets");
    add("--bot-after", "SECONDS", settings.secondsUntilBot, "5; how long a player waits for an opponent");
    std::string world;
    // Without this option the text stays empty, which counts as "sample": just the word "empty"
    // turns the invented inhabitants off.
    add("--world", "KIND", world, "sample: a new world has invented players and guilds; or empty")
        ->check(CLI::IsMember({"sample", "empty"}).description(""));
    std::string veteran;
    // The bound variable merely receives the file's name. The callback reads the token out of that
    // file into veteranToken, which main uses.
    add("--veteran", "FILE", veteran, "holds the guest token of a player who has everything unlocked")
        ->each([this](const std::string& file) { veteranToken = ReadToken(file); });

    // Options inherit these defaults when they are added, so the group covers just those that
    // follow.
    line.option_defaults()->group("How badly it behaves, for tests");
    add("--delay", "MS", hostility.delayMs, "of every answer");
    add("--jitter", "MS", hostility.jitterMs, "at most so much more");
    add("--lost", "SHARE", hostility.lost, "of all requests, carried out but not answered");
    add("--repeated", "SHARE", hostility.repeated, "of the answers and pushes over a socket, sent twice");
    add("--cut", "SHARE", hostility.cut, "of the answers, in whose place the connection ends");
    add("--refused", "SHARE", hostility.refused, "of the requests, which aren't carried out");
    add("--garbage", "SHARE", hostility.garbage, "of the answers, which make no sense");
    int status = 0;
    add("--status", "CODE", status, "503; of what is refused");

    const std::optional<int> code = line.Read(count, words);
    settings.inhabited = world != "empty";
    // 0 means that the option wasn't given, and hostility.error keeps its default. Otherwise 404,
    // for example, becomes Refuse(404) and 503 becomes ServerUnavailable(503).
    if (status)
        hostility.error = status < 500 ? Refuse(status) : Tzor::Client::ResponseError::ServerUnavailable(status);
    return code;
}

} // namespace

int main(int count, char** arguments)
{
    Options options;
    if (const std::optional<int> code = options.Read(count, arguments))
        return *code;

    std::signal(SIGXFSZ, SIG_IGN); // a write beyond the limit for a file's size then fails without ending the program
    sigset_t ending;
    sigemptyset(&ending);
    sigaddset(&ending, SIGINT);
    sigaddset(&ending, SIGTERM);
    // Must come before the server starts its threads, since a thread inherits the signal mask of
    // its creator. If one of them had these signals unblocked, SIGTERM could end the process
    // there, and Stop would never store the last changes.
    sigprocmask(SIG_BLOCK, &ending, nullptr);

    GameServer server(options.settings);
    if (const std::string failure = server.Start(); !failure.empty()) {
        std::fprintf(stderr, "vortiglade-server: %s\n", failure.c_str());
        return 1;
    }
    // The name is empty if the store already has this guest, so a restart doesn't put the player
    // into the guild again. In a world without the sample guild AddToGuild returns false, and the
    // veteran stays without one.
    if (!options.veteranToken.empty())
        if (const std::string name = server.AddVeteran(options.veteranToken, true); !name.empty())
            server.AddToGuild(name, SAMPLE_GUILD);
    // Set before the address is printed, so that a client that waits for that line meets the
    // faults from its first request.
    server.SetHostility(options.hostility);
    std::printf("%s\n", server.Address().c_str());
    // Into a pipe or file the output is buffered, and the program now sleeps; without the flush a
    // script that waits for the address would get nothing.
    std::fflush(stdout);

    int signal;
    // Takes the blocked signal in this thread like a return value, so that Stop runs as ordinary
    // code and not within a signal handler.
    sigwait(&ending, &signal);
    if (const std::string failure = server.Stop(); !failure.empty()) {
        std::fprintf(stderr, "vortiglade-server: the last changes are lost: %s\n", failure.c_str());
        return 1;
    }
    return 0;
}
