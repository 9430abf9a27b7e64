// Runs vortiglade-sim from the command line.

#include "SmallData.h"
#include "support/Folders.h"

#include "support/TemporaryFolder.h"
#include "json/Json.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <array>
#include <cstdio>
#include <sys/wait.h>

namespace Krel {

using testing::AllOf;
using testing::HasSubstr;
using testing::StartsWith;

namespace {

struct Outcome
{
    // 0 when all went well, 1 when a comparison found a difference, 2 when the call or its files
    // can't be used.
    int code = 0;
    std::string output;
};

class ProgramTest : public testing::Test
{
protected:
    // Runs the program through the shell in the test's folder and waits for its end. The
    // redirection comes last in the command and decides what the pipe receives: by default both
    // normal output and errors.
    Outcome Run(const std::string& arguments, const char* redirection = "2>&1") const
    {
        const std::string command = "cd " + Quoted(folder.path) + " && " + Quoted(BuildPath("bin/vortiglade-sim")) +
                                    ' ' + arguments + ' ' + redirection;
        FILE* program = popen(command.c_str(), "r");
        Outcome outcome;
        std::array<char, 4096> buffer;
        // Reads to the end before pclose: fread gives 0 only when nothing more comes, and longer
        // output arrives in several pieces of up to 4096 bytes.
        while (const size_t size = fread(buffer.data(), 1, buffer.size(), program))
            outcome.output.append(buffer.data(), size);
        // pclose returns a wait status, of which the exit code is only a part; WEXITSTATUS takes
        // it out.
        outcome.code = WEXITSTATUS(pclose(program));
        return outcome;
    }
    void Write(const std::string& name, const std::string& text) const
    {
        Tzor::Trevane::WriteFile(folder.path / name, text);
    }

    const Tzor::Trevane::TemporaryFolder folder;
    // Begins with a space so that it can be put right behind other arguments.
    const std::string content = " --data " + Quoted(SourcePath("content"));
};

} // namespace

TEST_F(ProgramTest, AMatchOfBotsIsPlayedAgainAndChecked)
{
    const Outcome played = Run("play --seed 7 --save record.json" + content);
    EXPECT_EQ(played.code, 0);
    EXPECT_THAT(played.output, HasSubstr("slot 1 plays "));
    // The replay has to print the very same lines, so the record must be enough to repeat what the
    // bots did.
    EXPECT_EQ(Run("replay record.json" + content).output, played.output);
    for (const char* check : {"determinism record.json", "sides record.json", "sides record.json record.json"}) {
        const Outcome checked = Run(check + content);
        EXPECT_EQ(checked.code, 0) << check;
        EXPECT_EQ(checked.output, "") << check;
    }

    const std::string record = Tzor::Trevane::ReadFile(folder.path / "record.json");
    // The record goes in as a string that itself holds JSON. With no hashes beside it, the very
    // first tick is already a difference.
    Write("result.json", Json::ToText({{"game_data_p1", record}, {"hashes", boost::json::object()}}));
    const Outcome compared = Run("server result.json" + content);
    EXPECT_EQ(compared.code, 1);
    EXPECT_EQ(compared.output, "DESYNC AT TICK 1; the server has no such tick\n");
}

TEST_F(ProgramTest, AScriptIsPlayedOnDataOfItsOwn)
{
    Write("data.json", SMALL_DATA);
    // The second ox comes one tick after the first and is refused; the match still goes on to its
    // end. Tick 60 is shown as 0:02, so a second has 30 ticks.
    Write("script.json", R"([{"tick": 60, "slot": 0, "card": "ox"}, {"tick": 61, "slot": 0, "card": "ox"}])");
    EXPECT_THAT(Run("play script.json --data data.json").output,
                AllOf(StartsWith("[0:02] slot 0 plays Ox, the \"strong\" at 9500, 10500\n"
                                 "slot 0 can't play ox in tick 61\n"),
                      HasSubstr("slot 0 wins, 3 : 0")));
}

TEST_F(ProgramTest, ReportsAreWritten)
{
    const std::vector<std::pair<const char*, const char*>> reports{
        {"mirror", "card,tick,pair,value,slot 0,slot 1\n"},
        {"undefended", "card_thornguard,3,"},
        {"matrix", "SKARN,Thornguard,Mossback,\nThornguard,DRAW,"},
    };
    for (const auto& [command, beginning] : reports) {
        const Outcome report = Run(command + content + " --cards card_thornguard,card_mossback");
        EXPECT_EQ(report.code, 0) << command;
        EXPECT_THAT(report.output, StartsWith(beginning)) << command;
    }
}

TEST_F(ProgramTest, WhatCantBeUsedGetsOneLine)
{
    Write("data.json", SMALL_DATA);
    Write("broken.json", "{");
    Write("empty.json", "{}");
    Write("script.json", R"([{"card": "cat"}])");
    // Without --data the program looks for "content" in its working folder, which has none here.
    // "{" is broken JSON, while "{}" can be read but holds nothing of use.
    const std::vector<std::pair<const char*, const char*>> calls{
        {"matrix", "content: can't be read"},
        {"matrix --data .", ".: no game data in ."},
        {"matrix --data empty.json", "empty.json: holds no cards"},
        {"matrix --data data.json --cards cat", "there is no troop cat"},
        {"replay nowhere.json --data data.json", "nowhere.json: can't be read"},
        {"replay . --data data.json", ".: can't be read"},
        {"determinism empty.json --data data.json", "empty.json: holds no commands of a match"},
        {"server broken.json --data data.json", "broken.json: "},
        {"server empty.json --data data.json", "empty.json: "},
        {"play script.json --data data.json", "unknown card cat"},
        {"play --save no/folder --data data.json", "no/folder can't be written"},
    };
    for (const auto& [arguments, complaint] : calls) {
        // The order of the redirections matters: errors go to the pipe first, then normal output
        // is thrown away. The other way round, both would be lost.
        const Outcome refused = Run(arguments, "2>&1 >/dev/null");
        EXPECT_EQ(refused.code, 2) << arguments;
        EXPECT_THAT(refused.output, StartsWith(std::string("vortiglade-sim: ") + complaint)) << arguments;
        // The first line break must also be the last character, so there is exactly one line.
        // Empty output would pass here, as npos equals 0 - 1 in size_t, but it fails at
        // StartsWith.
        EXPECT_EQ(refused.output.find('\n'), refused.output.size() - 1) << arguments;
    }
    // Mistakes in the command line itself are held to less: the answer may have several lines, but
    // it has to name the word at fault.
    for (const auto& [arguments, word] :
         std::vector<std::pair<const char*, const char*>>{{"", "subcommand"},
                                                          {"dance", "dance"},
                                                          {"replay", "RECORD"},
                                                          {"matrix extra", "extra"},
                                                          {"sides a --from noon", "noon"},
                                                          {"play --seed", "--seed"}}) {
        const Outcome refused = Run(arguments);
        EXPECT_EQ(refused.code, 2) << arguments;
        EXPECT_THAT(refused.output, AllOf(StartsWith("vortiglade-sim: "), HasSubstr(word))) << arguments;
    }
}

} // namespace Krel
