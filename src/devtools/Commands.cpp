/*
 * Turns the command line of vortiglade-sim into one call on the match tools. RunCommand declares
 * the shared options and one subcommand per entry of the COMMANDS table; parsing fills a single
 * Arguments object and picks a function, which then runs on the loaded game data. The functions
 * read their input files through Load, hand the work to the simulator, the tester or the functions
 * that play matches, and return the exit code. A Json::Error from any of them ends in RunCommand,
 * which prints it and returns 2.
 */
#include "devtools/Commands.h"

#include "devtools/KrelMatchSimulator.h"
#include "devtools/KrelMatchTester.h"
#include "devtools/PlayMatch.h"
#include "foundation/CommandLine.h"
#include "net/client/BuildInfo.h"
#include "simulation/data/SplitText.h"
#include "json/Json.h"

#include <fmt/format.h>

#include <cstdio>
#include <fstream>
#include <optional>

namespace Krel {

using Tzor::Client::Model::MatchSimResult;
using Tzor::Simulation::SplitText;

namespace {

// One object serves all commands; each function reads only the fields it needs, so an option such
// as --save has no effect on a check.
struct Arguments
{
    std::vector<std::string> files;
    std::string dataPath = "content";
    std::string saveFile;
    std::string seed = "1";
    std::string cards; // separated by commas
    KrelMatchSimulator::TickWindow window;
    std::string logFolder;
};

// Reads a file, and puts its name before the text of every error.
template <class Read> auto Load(const std::string& path, Read read)
{
    try {
        return read(path);
    } catch (const Json::Error& error) {
        throw Json::Error(path + ": " + error.what());
    }
}

KrelData LoadRecord(const std::string& path)
{
    return Load(path, [](const std::string& file) { return ReadRecord(ReadFile(file)); });
}

Script LoadScript(const std::string& path)
{
    return Load(path, [](const std::string& file) { return Json::Parse<Script>(ReadFile(file)); });
}

int Play(const ToolData& data, const Arguments& arguments)
{
    // The match is played before the file is opened, so a script that can't be read leaves an
    // older record as it was.
    const KrelData record = arguments.files.empty() ? PlayBots(data, arguments.seed)
                                                    : PlayScript(data, arguments.seed, LoadScript(arguments.files[0]));
    if (arguments.saveFile.empty())
        return 0;
    std::ofstream file(arguments.saveFile);
    file << Json::WriteText(record);
    // Flushed here because the destructor would drop a write error; a file that couldn't be opened
    // fails this test too.
    if (!file.flush())
        throw Json::Error(arguments.saveFile + " can't be written");
    return 0;
}

int Replay(const ToolData& data, const Arguments& arguments)
{
    PlayRecord(data, LoadRecord(arguments.files[0]));
    return 0;
}

int Tell(const KrelMatchSimulator::Findings& findings)
{
    for (const std::string& finding : findings)
        fmt::print("{}\n", finding);
    return findings.empty() ? 0 : 1;
}

int CheckDeterminism(const ToolData& data, const Arguments& arguments)
{
    return Tell(KrelMatchSimulator(data).TestDeterminism(LoadRecord(arguments.files[0])));
}

int CheckSides(const ToolData& data, const Arguments& arguments)
{
    const KrelData record = LoadRecord(arguments.files[0]);
    // A derived record has the same commands as its source, so then only the replays can differ,
    // not the lists of plays.
    const KrelData other = arguments.files.size() > 1 ? LoadRecord(arguments.files[1]) : RecordOfOpponent(record);
    return Tell(KrelMatchSimulator(data).SimulateMatch(record, other, arguments.window, arguments.logFolder));
}

int CheckServer(const ToolData& data, const Arguments& arguments)
{
    // The simulation runs inside Load too, so that an error in the record within the server's
    // result also carries the file's name.
    return Load(arguments.files[0], [&](const std::string& file) {
        return Tell(KrelMatchSimulator(data).SimulateWithServerData(Json::Parse<MatchSimResult>(ReadFile(file))));
    });
}

// The test is a template argument, not a parameter, so that each instance is a plain function with
// the signature that Command::run needs.
template <std::string (KrelMatchTester::*Test)() const> int Report(const ToolData& data, const Arguments& arguments)
{
    std::vector<std::string> cards;
    // Empty parts are dropped, so "A,,B" names two cards. KrelMatchTester would refuse an empty id
    // as an unknown troop, whereas an empty list means all troops.
    for (std::string_view card : SplitText(arguments.cards, ","))
        if (!card.empty())
            cards.emplace_back(card);
    fmt::print("{}", (KrelMatchTester(data, cards).*Test)());
    return 0;
}

struct Command
{
    const char* name;
    const char* files; // as the help names them; empty: the command takes none
    // Must be at least 1 for a command whose function reads files[0] without a check; play tests
    // for an empty list itself.
    int fewestFiles;
    int mostFiles;
    int (*run)(const ToolData& data, const Arguments& arguments);
    const char* help;
};

constexpr const char* GAMES = "Matches";
constexpr const char* CHECKS = "Checks; they fail if they find something";
constexpr const char* REPORTS = "Reports as comma-separated text";

const std::vector<std::pair<const char*, std::vector<Command>>> COMMANDS = {
    {GAMES,
     {{"play", "SCRIPT", 0, 1, Play, "two bots play, or the card plays that a file lists"},
      {"replay", "RECORD", 1, 1, Replay, "the same match again"}}},
    {CHECKS,
     {{"determinism", "RECORD", 1, 1, CheckDeterminism, "is it the same match each time?"},
      {"sides", "RECORD", 1, 2, CheckSides,
       "have both players seen the same? Without the other's record: would they have?"},
      {"server", "RESULT", 1, 1, CheckServer, "has the server computed the same match?"}}},
    {REPORTS,
     {{"mirror", "", 0, 0, Report<&KrelMatchTester::TestMirroredSpawns>,
       "every troop against itself: where both sides differ"},
      {"undefended", "", 0, 0, Report<&KrelMatchTester::TestUndefendedTowers>,
       "every troop against towers that nobody defends"},
      {"matrix", "", 0, 0, Report<&KrelMatchTester::TestUnitMatrix>, "every troop against every other"}}},
};

} // namespace

int RunCommand(int count, char** words)
{
    Tzor::Trevane::CommandLine line("vortiglade-sim", Tzor::Client::BuildInfo::APP_VERSION,
                                    "Plays, replays and compares matches without players or a screen.");
    Arguments arguments;
    // The parser keeps a reference to the field, so arguments must outlive line.Read. The type
    // name only labels the value in the help.
    const auto add = [&](const char* name, const char* value, auto& into, const char* help) {
        line.add_option(name, into, help)->type_name(value);
    };
    add("--data", "PATH", arguments.dataPath, "content; a folder like it, or a file with the game data");
    add("--save", "FILE", arguments.saveFile, "where play puts the record");
    add("--seed", "TEXT", arguments.seed, "what decides a match that play makes");
    add("--cards", "A,B...", arguments.cards, "only these troops in reports");
    add("--from", "TICK", arguments.window.first, "the first that sides compares");
    add("--to", "TICK", arguments.window.last, "and the last");
    add("--log", "FOLDER", arguments.logFolder, "where sides puts what happened, as each player saw it");

    // Set by the callback of the command that is parsed. Exactly one command is required, so this
    // isn't null once Read has returned no code.
    int (*run)(const ToolData& data, const Arguments& arguments) = nullptr;
    line.require_subcommand(1)->fallthrough(); // so the options may follow the command
    for (const auto& [group, commands] : COMMANDS)
        for (const Command& command : commands) {
            CLI::App* parsed = line.add_subcommand(command.name, command.help)->group(group);
            // The callback runs later, during Read; the reference to command stays valid because
            // COMMANDS lives as long as the program.
            parsed->callback([&run, &command] { run = command.run; });
            parsed->footer("The options that all commands share: vortiglade-sim --help");
            if (command.mostFiles > 0)
                parsed->add_option(command.files, arguments.files)
                    ->expected(command.fewestFiles, command.mostFiles)
                    ->required(command.fewestFiles > 0);
        }
    if (const std::optional<int> code = line.Read(count, words))
        return *code;
    try {
        return run(Load(arguments.dataPath, LoadToolData), arguments);
    } catch (const Json::Error& error) {
        fmt::print(stderr, "vortiglade-sim: {}\n", error.what());
        return 2;
    }
}

} // namespace Krel
