// The local game server: vortiglade-server [options]

#include "net/login/AccountTokens.h"
#include "server/Endpoint.h"
#include "server/GameServer.h"
#include "server/sample/SampleWorld.h"
#include "simulation/data/ParseNumber.h"

#include <csignal>
#include <cstdio>
#include <map>
#include <string>

using namespace Tzor::Server;

namespace {

constexpr const char* USAGE = R"(usage: vortiglade-server [options]
  --port N              3000; 0 for any free port
  --address A           127.0.0.1; any other machine's needs a certificate
  --certificate FILE    PEM, with its chain
  --key FILE            PEM
  --public-address URL  what clients are told, if it isn't the address
  --store FILE          a database that keeps the players; without it they are forgotten
  --content FOLDER      the game data
  --downloads FOLDER    files to offer as downloadable content, such as the built assets
  --bot-after SECONDS   5; how long a player waits for an opponent
  --world KIND          sample: a new world has invented players and guilds; or empty
  --veteran FILE        holds the guest token of a player who has everything unlocked
How badly it behaves, for tests:
  --delay MS  --jitter MS
  --lost SHARE  --repeated SHARE  --cut SHARE  --refused SHARE  --garbage SHARE
  --status CODE         503; of what is refused
)";

struct Options
{
    GameServer::Settings settings{.port = 3000, .inhabited = true};
    Hostility hostility;
    std::string veteranToken;

    // Throws std::runtime_error with what is wrong, and other exceptions at an unknown option or a bad value.
    void Read(const std::vector<std::string>& words);
};

std::string ReadToken(const std::string& file)
{
    if (std::string token = Tzor::Client::AccountTokens::ReadGuestToken(file); !token.empty())
        return token;
    throw std::runtime_error("there is no token in " + file);
}

void Options::Read(const std::vector<std::string>& words)
{
    const std::map<std::string, bool> worlds{{"sample", true}, {"empty", false}};
    const std::map<std::string, std::function<void(const std::string&)>> readers{
        {"--port", [&](auto& value) { settings.port = Tzor::Simulation::ParseNumber<uint16_t>(value).value(); }},
        {"--address", [&](auto& value) { settings.address = value; }},
        {"--certificate", [&](auto& value) { settings.certificateFile = value; }},
        {"--key", [&](auto& value) { settings.keyFile = value; }},
        {"--public-address", [&](auto& value) { settings.publicAddress = value; }},
        {"--store", [&](auto& value) { settings.storeFile = value; }},
        {"--content", [&](auto& value) { settings.contentFolder = value; }},
        {"--downloads", [&](auto& value) { settings.downloadsFolder = value; }},
        {"--bot-after", [&](auto& value) { settings.secondsUntilBot = std::stod(value); }},
        {"--world", [&](auto& value) { settings.inhabited = worlds.at(value); }},
        {"--veteran", [&](auto& value) { veteranToken = ReadToken(value); }},
        {"--delay", [&](auto& value) { hostility.delayMs = std::stoi(value); }},
        {"--jitter", [&](auto& value) { hostility.jitterMs = std::stoi(value); }},
        {"--lost", [&](auto& value) { hostility.lost = std::stod(value); }},
        {"--repeated", [&](auto& value) { hostility.repeated = std::stod(value); }},
        {"--cut", [&](auto& value) { hostility.cut = std::stod(value); }},
        {"--refused", [&](auto& value) { hostility.refused = std::stod(value); }},
        {"--status",
         [&](auto& value) {
             const int code = std::stoi(value);
             hostility.error = code < 500 ? Refuse(code) : Tzor::Client::ResponseError::ServerUnavailable(code);
         }},
        {"--garbage", [&](auto& value) { hostility.garbage = std::stod(value); }},
    };
    for (size_t i = 0; i < words.size(); i += 2)
        readers.at(words[i])(words.at(i + 1));
}

} // namespace

int main(int count, char** arguments)
{
    if (count == 2 && arguments[1] == std::string("--help")) {
        std::fputs(USAGE, stdout);
        return 0;
    }
    Options options;
    try {
        options.Read({arguments + 1, arguments + count});
    } catch (const std::runtime_error& error) {
        std::fprintf(stderr, "vortiglade-server: %s\n", error.what());
        return 2;
    } catch (const std::exception&) {
        std::fputs(USAGE, stderr);
        return 2;
    }

    std::signal(SIGXFSZ, SIG_IGN); // a file that can't grow is a failed write like others
    sigset_t ending;
    sigemptyset(&ending);
    sigaddset(&ending, SIGINT);
    sigaddset(&ending, SIGTERM);
    sigprocmask(SIG_BLOCK, &ending, nullptr);

    GameServer server(options.settings);
    if (const std::string failure = server.Start(); !failure.empty()) {
        std::fprintf(stderr, "vortiglade-server: %s\n", failure.c_str());
        return 1;
    }
    if (!options.veteranToken.empty())
        if (const std::string name = server.AddVeteran(options.veteranToken, true); !name.empty())
            server.AddToGuild(name, SAMPLE_GUILD);
    server.SetHostility(options.hostility);
    std::printf("%s\n", server.Address().c_str());
    std::fflush(stdout);

    int signal;
    sigwait(&ending, &signal);
    if (const std::string failure = server.Stop(); !failure.empty()) {
        std::fprintf(stderr, "vortiglade-server: the last changes are lost: %s\n", failure.c_str());
        return 1;
    }
    return 0;
}
