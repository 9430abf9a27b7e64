/*
 * Tests the simulator that plays a recorded match again and tells where two accounts of it part.
 * The fixture plays a short script on the small test data and keeps its record; tests then change
 * copies of that record, or snapshots taken during a replay, and compare them with the untouched
 * one. An empty list of messages means that no difference was found. The tests of SaveGame need no
 * match, only a folder.
 */
#include "devtools/KrelMatchSimulator.h"

#include "SmallData.h"
#include "data/simulation/MatchSetUp.h"
#include "devtools/MatchLog.h"
#include "devtools/PlayMatch.h"
#include "support/TemporaryFolder.h"
#include "json/Json.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

namespace Krel {

using namespace Tzor::Simulation;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

class KrelMatchSimulatorTest : public testing::Test
{
protected:
    KrelMatchSimulatorTest()
    {
        testing::internal::CaptureStdout();
        record = PlayScript(data, "a match",
                            {{.tick = 60, .slot = 0, .card = "ox", .x = 3}, {.tick = 70, .slot = 1, .card = "mouse"}});
        testing::internal::GetCapturedStdout();
    }

    // A copy of the record whose plays are changed.
    KrelData Changed(const std::function<void(UseCardAISystemCommand&)>& change) const
    {
        // Copying the record copies only the pointers to its commands. Without the deep copy, a
        // change would reach the fixture's record too, and the two sides could no longer differ.
        KrelData copy = record;
        copy.serializedCommands = Json::Copy(*record.serializedCommands);
        for (const AISystemCommand& command : *copy.serializedCommands)
            if (const auto* play = std::get_if<std::shared_ptr<UseCardAISystemCommand>>(&command))
                change(**play);
        return copy;
    }

    const ToolData data = SmallData();
    const KrelMatchSimulator simulator{data};
    KrelData record;
};

// Records the match as the server does.
class Recorder : public AISystem::IAISystemProfiler
{
public:
    bool ShouldTakeSnapshot(int) override { return true; }
    void PublishSnapshot(const AISystemSnapshotDescription& description, int tick) override
    {
        result.hashes[tick] = description.snapshotMD5;
    }
    void CommandAdded(const AISystemCommand&) override {}

    Tzor::Client::Model::MatchSimResult result;
};

} // namespace

TEST_F(KrelMatchSimulatorTest, ARecordIsTheSameMatchForEverybody)
{
    EXPECT_THAT(simulator.TestDeterminism(record), IsEmpty());
    EXPECT_THAT(simulator.SimulateMatch(record, RecordOfOpponent(record), {}), IsEmpty());
}

TEST_F(KrelMatchSimulatorTest, NamesTheFirstDifferenceBetweenTheSides)
{
    // Only slot 1 moves, as slot * 1000 is 0 for the ox. The mouse is played in tick 70, so the
    // sides part in tick 71, with 1000 between the positions.
    const KrelData moved = RecordOfOpponent(Changed([](auto& play) { play.positionX += play.slot * 1000; }));
    EXPECT_THAT(simulator.SimulateMatch(record, moved, {}),
                ElementsAre(AllOf(StartsWith("Dsync at 71 - agents."), HasSubstr("PosX: 8500 against 7500"))));
    // The range limits what is compared: from 80 on, the difference that began in tick 71 is first
    // met at 80, and up to 70 there is none yet.
    EXPECT_THAT(simulator.SimulateMatch(record, moved, {.first = 80}), ElementsAre(StartsWith("Dsync at 80 - ")));
    EXPECT_THAT(simulator.SimulateMatch(record, moved, {.last = 70}), IsEmpty());

    // Assignments run from right to left: spawnTick grows by the slot, then tick takes its value.
    // The ox stays at 60 and the mouse goes from 70 to 71. The differing plays are reported as
    // well as the state that follows from them.
    const KrelData late = Changed([](auto& play) { play.tick = play.spawnTick += play.slot; });
    EXPECT_THAT(simulator.SimulateMatch(record, late, {}),
                ElementsAre("Dsync! - Cards Don't Match mouse 70\n                           mouse 71",
                            StartsWith("Dsync at 71 - ")));

    KrelData shorter = record;
    shorter.serializedCommands->pop_back();
    EXPECT_THAT(simulator.SimulateMatch(record, shorter, {}),
                ElementsAre("Dsync! - Commands Don't Match 2 1", StartsWith("Dsync at 71 - ")));
}

TEST_F(KrelMatchSimulatorTest, SavesWhatEachSideSaw)
{
    // The logs are read before the temporary folder goes out of scope. A directory is listed in no
    // fixed order, so the checks below compare the two logs without saying which side wrote which.
    const auto logsOf = [&](const KrelData& other) {
        const Tzor::Trevane::TemporaryFolder folder;
        simulator.SimulateMatch(record, other, {}, folder.path);
        std::vector<std::string> logs;
        for (const auto& file : std::filesystem::directory_iterator(folder.path / "Resources/GameSaveFiles"))
            logs.push_back(ReadFile(file.path()));
        return logs;
    };
    const auto same = logsOf(RecordOfOpponent(record));
    ASSERT_EQ(same.size(), 2);
    EXPECT_EQ(same[0], same[1]);
    // Cell 3 becomes 3500, its middle: 3 * 1000 + 500. The play of tick 60 is logged in tick 61.
    EXPECT_THAT(same[0], HasSubstr(": 61: DEPLOY 7_1 at 3500, 10500 with 3100"));

    const auto parted = logsOf(RecordOfOpponent(Changed([](auto& play) { play.positionX += play.slot * 1000; })));
    ASSERT_EQ(parted.size(), 2);
    EXPECT_NE(parted[0], parted[1]);
}

TEST_F(KrelMatchSimulatorTest, LogsEventsThatHaveOnlyANumber)
{
    const auto match = StartReplay(data, record);
    const MatchLog log(*match);
    match->PostEvent({.eventType = static_cast<AIEventTypes>(4711)});
    EXPECT_THAT(match->Traces().LambdaLogs(), ElementsAre(HasSubstr("EVENT 4711")));
}

TEST(SavedGames, StayInTheirFolderWhateverTheMatchIsCalled)
{
    const Tzor::Trevane::TemporaryFolder folder;
    // Used as a file name just as it is, the first id would climb out of the folder.
    for (const char* id : {"/../../x", "ab"}) {
        const auto path = SaveGame(folder.path, id, "[]");
        EXPECT_TRUE(std::filesystem::exists(path)) << id;
        EXPECT_EQ(path.parent_path(), folder.path / "Resources/GameSaveFiles") << id;
    }
    EXPECT_TRUE(SaveGame(folder.path, "", "[]").empty());
}

TEST(SavedGames, DontReplaceOneAnother)
{
    const Tzor::Trevane::TemporaryFolder folder;
    // Both ids begin with "0_123", so a name made from that beginning alone would let the second
    // game overwrite the first.
    const auto first = SaveGame(folder.path, "0_123abc", "first");
    const auto second = SaveGame(folder.path, "0_123def", "second");
    EXPECT_EQ(ReadFile(first), "first");
    EXPECT_EQ(ReadFile(second), "second");
}

TEST_F(KrelMatchSimulatorTest, NamesTheFirstDifferenceFromTheServer)
{
    Recorder recorder;
    const auto match = Tzor::Client::Gamedata::CreateReplay(*data.gamedata, data.version, record);
    match->RegisterProfiler(recorder);
    while (Tzor::Client::Gamedata::RunTick(*match))
        match->SnapshotAISystemProfile();
    recorder.result.gameData = Json::WriteText(record);
    EXPECT_THAT(simulator.SimulateWithServerData(recorder.result), IsEmpty());

    auto wrong = recorder.result;
    std::string& hash = wrong.hashes[100];
    // Both texts have 6 characters, so nothing else in the snapshot moves. If the health weren't
    // found, replace would throw, and the test would fail rather than compare an unchanged hash.
    hash.replace(hash.find(";3100;"), 6, ";3099;"); // the health of the ox
    EXPECT_THAT(
        simulator.SimulateWithServerData(wrong),
        ElementsAre(AllOf(StartsWith("DESYNC AT TICK 100; "), HasSubstr(" Health; CLIENT: 3100, SERVER: 3099"))));

    auto shorter = recorder.result;
    shorter.hashes.erase(200);
    EXPECT_THAT(simulator.SimulateWithServerData(shorter), ElementsAre(StartsWith("DESYNC AT TICK 200; ")));

    auto longer = recorder.result;
    const int last = match->TotalTicks();
    longer.hashes[last + 1] = "";
    EXPECT_THAT(simulator.SimulateWithServerData(longer),
                ElementsAre(fmt::format("Dsync - Server has more ticks to evaluate {} vs {}", last + 1, last)));
}

TEST_F(KrelMatchSimulatorTest, ANonsensicalRecordIsStillOnlyAMatch)
{
    // The level still fits into a 32-bit int, whose largest value is 2,147,483,647, but twice the
    // level would not. It goes into plays, towers and cards alike. This local record hides the
    // fixture's.
    KrelData record = Changed([](auto& play) { play.level = 2'000'000'000; });
    record.serializedCommands->push_back({});
    for (const AISystemCommand& command : *record.serializedCommands)
        if (const auto* tower = std::get_if<std::shared_ptr<CreateTowerAISystemCommand>>(&command))
            (*tower)->level = 2'000'000'000;
    for (const auto& card : record.player.cards)
        card->level = 2'000'000'000;
    EXPECT_THAT(simulator.TestDeterminism(record), IsEmpty());
}

TEST_F(KrelMatchSimulatorTest, RefusesWhatIsNoMatch)
{
    // Text that is valid JSON is refused as well if its commands are missing, empty or no list.
    for (const char* text : {"", "[]", "{}", R"({"SerializedCommands":[]})", R"({"SerializedCommands":7})"})
        EXPECT_THROW(ReadRecord(text), Json::Error) << text;

    KrelData foreign = record;
    foreign.player.cards.front() = std::make_shared<Tzor::Client::Model::UserCard>();
    EXPECT_THROW(simulator.TestDeterminism(foreign), Json::Error);
}

} // namespace Krel
