#include "devtools/Commands.h"

#include "devtools/KrelMatchSimulator.h"
#include "devtools/KrelMatchTester.h"
#include "devtools/PlayMatch.h"
#include "simulation/data/ParseNumber.h"
#include "simulation/data/SplitText.h"
#include "json/Json.h"

#include <fmt/format.h>

#include <cstdio>
#include <fstream>
#include <map>
#include <optional>
#include <variant>

namespace Krel {

using Tzor::Client::Model::MatchSimResult;
using Tzor::Simulation::ParseNumber;
using Tzor::Simulation::SplitText;

namespace {

constexpr const char* USAGE = R"(usage: vortiglade-sim COMMAND [FILES] [options]
  play [SCRIPT]         two bots play, or the card plays that a file lists
  replay RECORD         the same match again
Checks; they fail if they find something:
  determinism RECORD    is it the same match each time?
  sides RECORD [OTHER]  have both players seen the same? Without the other's record: would they have?
  server RESULT         has the server computed the same match?
Reports as comma-separated text:
  mirror                every troop against itself: where both sides differ
  undefended            every troop against towers that nobody defends
  matrix                every troop against every other
Options:
  --data PATH     content; a folder like it, or a file with the game data
  --save FILE     where play puts the record
  --seed TEXT     what decides a match that play makes
  --cards A,B...  only these troops in reports
  --from TICK     what sides compares
  --to TICK
  --log FOLDER    where sides puts what happened, as each player saw it
)";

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

// What is read from a file, with the file's name in every complaint.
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
    const KrelData record = arguments.files.empty() ? PlayBots(data, arguments.seed)
                                                    : PlayScript(data, arguments.seed, LoadScript(arguments.files[0]));
    if (arguments.saveFile.empty())
        return 0;
    std::ofstream file(arguments.saveFile);
    file << Json::WriteText(record);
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
    const KrelData other = arguments.files.size() > 1 ? LoadRecord(arguments.files[1]) : RecordOfOpponent(record);
    return Tell(KrelMatchSimulator(data).SimulateMatch(record, other, arguments.window, arguments.logFolder));
}

int CheckServer(const ToolData& data, const Arguments& arguments)
{
    return Load(arguments.files[0], [&](const std::string& file) {
        return Tell(KrelMatchSimulator(data).SimulateWithServerData(Json::Parse<MatchSimResult>(ReadFile(file))));
    });
}

template <std::string (KrelMatchTester::*Test)() const> int Report(const ToolData& data, const Arguments& arguments)
{
    std::vector<std::string> cards;
    for (std::string_view card : SplitText(arguments.cards, ","))
        if (!card.empty())
            cards.emplace_back(card);
    fmt::print("{}", (KrelMatchTester(data, cards).*Test)());
    return 0;
}

struct Command
{
    size_t fewestFiles;
    size_t mostFiles;
    int (*run)(const ToolData& data, const Arguments& arguments);
};

const std::map<std::string, Command> COMMANDS = {
    {"play", {0, 1, Play}},
    {"replay", {1, 1, Replay}},
    {"determinism", {1, 1, CheckDeterminism}},
    {"sides", {1, 2, CheckSides}},
    {"server", {1, 1, CheckServer}},
    {"mirror", {0, 0, Report<&KrelMatchTester::TestMirroredSpawns>}},
    {"undefended", {0, 0, Report<&KrelMatchTester::TestUndefendedTowers>}},
    {"matrix", {0, 0, Report<&KrelMatchTester::TestUnitMatrix>}},
};

using Option = std::variant<std::string*, int*>; // where its value goes

bool Take(const std::string& text, const Option& option)
{
    if (auto* const* into = std::get_if<std::string*>(&option)) {
        **into = text;
        return true;
    }
    const std::optional<int> number = ParseNumber<int>(text);
    *std::get<int*>(option) = number.value_or(0);
    return number.has_value();
}

// False if there is something that it doesn't understand.
bool ReadArguments(int count, char** texts, Arguments& arguments)
{
    const std::map<std::string, Option> options{
        {"--data", &arguments.dataPath}, {"--save", &arguments.saveFile},     {"--seed", &arguments.seed},
        {"--cards", &arguments.cards},   {"--from", &arguments.window.first}, {"--to", &arguments.window.last},
        {"--log", &arguments.logFolder},
    };
    for (int i = 0; i < count; ++i) {
        const auto option = options.find(texts[i]);
        if (option == options.end() && texts[i][0] != '-')
            arguments.files.push_back(texts[i]);
        else if (option == options.end() || ++i == count || !Take(texts[i], option->second))
            return false;
    }
    return true;
}

} // namespace

int RunCommand(int count, char** texts)
{
    Arguments arguments;
    const auto command = count > 1 ? COMMANDS.find(texts[1]) : COMMANDS.end();
    if (command == COMMANDS.end() || !ReadArguments(count - 2, texts + 2, arguments) ||
        arguments.files.size() < command->second.fewestFiles || arguments.files.size() > command->second.mostFiles) {
        std::fputs(USAGE, stderr);
        return 2;
    }
    try {
        return command->second.run(Load(arguments.dataPath, LoadToolData), arguments);
    } catch (const Json::Error& error) {
        fmt::print(stderr, "vortiglade-sim: {}\n", error.what());
        return 2;
    }
}

} // namespace Krel
