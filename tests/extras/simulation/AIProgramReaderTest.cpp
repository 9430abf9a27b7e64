/*
 * Turns JSON descriptions of agent programs into instruction lists and compares them with
 * hand-written ones. A reader parses its text once, in the constructor, where malformed or
 * ambiguous input throws. Later lookups by program ID and module name answer with an empty program
 * when nothing fits.
 */
#include "extras/simulation/AIProgramReader.h"

#include "simulation/agents/AgentUtility.h"
#include "simulation/data/AgentData.h"
#include "json/Json.h"

#include <gtest/gtest.h>

namespace Tzor::Simulation {

TEST(AIProgramReader, BuildsAModuleFromStatsAndNumbers)
{
    AgentData data;
    data.programID = "guard";
    data.deployTime = 50;
    // The first "guard" has no modules and so does not clash with the second. The WAIT names a
    // stat, not a duration, and the 50 ms come from the agent's deployTime.
    const std::string text = R"({"programs": [
        {"id": "guard"},
        {"id": "guard", "modules": [{"commands": []}, {"module": "act", "commands": [
            {"k": "WAIT", "v": )" +
                             std::to_string(static_cast<int>(StatTypes::DEPLOY_TIME)) + R"(},
            {"k": "UPDPATH", "v": 0}, {"k": "GOTO", "v": 2}, {"k": "LABL"}, {"k": "INT", "v": 7}, {"k": "JMP", "v": 1}
        ]}]}]})";

    const AIProgramReader reader(text);
    using enum InstructionCode;
    // 50 ms are rounded to two ticks of 33 ms. UPDPATH and LABL are left out, and jumps don't count them.
    EXPECT_EQ(reader.GetAICommands(data, "act"), (AIProgram{{INT, 2}, {GOTO, 2}, {INT, 1}, {ERR, 0}}));
    EXPECT_TRUE(reader.GetAICommands(data, "death").empty());
    AIProgram program;
    // The calls append to the same program. GETMOVE takes no parameter, so the 50 passed along is
    // ignored.
    for (const char* mnemonic : {"WAIT", "UPDPATH", "GETMOVE"})
        AIProgramReader::GetCommandsByID(mnemonic, 50, program);
    EXPECT_EQ(program, (AIProgram{{INT, 2}, {GETMOVE}}));
    EXPECT_EQ((AIProgramReader::Command{"GOTO", 7}.ToJSON()), "GOTO:7");
    data.programID = "other";
    EXPECT_TRUE(reader.GetAICommands(data, "act").empty());
}

TEST(AIProgramReader, RefusesTextsThatSayAThingTwice)
{
    EXPECT_NO_THROW(AIProgramReader(""));
    EXPECT_THROW(AIProgramReader(R"({"programs": [{"id": "a", "modules": []}, {"id": "a", "modules": []}]})"),
                 Json::Error);
    EXPECT_THROW(AIProgramReader(R"({"programs": [)"), Json::Error);
}

} // namespace Tzor::Simulation
