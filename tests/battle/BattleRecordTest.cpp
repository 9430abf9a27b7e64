// Records come from outside and from older versions, so they may be broken or lack members.

#include "BattleTest.h"

using namespace Krel;
using namespace Tzor::Simulation;
using Tzor::Client::Gamedata::DataBattleMode;

TEST_F(BattleTest, IsSetUpFromAFoundMatch)
{
    struct Case
    {
        int league;
        bool isAsync;
        const char* mode;
        DataBattleMode expected;
    };
    // An unknown or empty mode falls back to REGULAR. A known one is kept, except in league 0 when
    // the match is asynchronous; against a live opponent, the league makes no difference.
    for (const auto& [league, isAsync, mode, expected] : {Case{1, true, "tournament", DataBattleMode::TOURNAMENT},
                                                          {1, true, "no such mode", DataBattleMode::REGULAR},
                                                          {1, true, "", DataBattleMode::REGULAR},
                                                          {0, true, "tournament", DataBattleMode::REGULAR},
                                                          {0, false, "tournament", DataBattleMode::TOURNAMENT}}) {
        client.Session().stat->league = league;
        const KrelData record = BuildDataFromResponse({.matchId = "m", .isAsync = isAsync, .gameMode = mode}, false);
        EXPECT_EQ(record.battleMode, expected) << league << mode;
        EXPECT_EQ(record.gameType, isAsync ? GameTypes::PVE : GameTypes::PVP);
        // The response names no level here, so one must have been chosen for it.
        EXPECT_NE(record.levelId, "");
    }
    // With true as the second argument, the record must take over the slot from the response and
    // force it, so that the player returns to the same side.
    Tzor::Client::Model::KrelMatchFoundResponse running{.matchId = "m"};
    running.pc.slot = 1;
    const KrelData record = BuildDataFromResponse(running, true);
    EXPECT_EQ(record.gameType, GameTypes::PVP);
    EXPECT_TRUE(record.forceClientSlot);
    EXPECT_EQ(record.clientSlot, 1);
}

TEST_F(BattleTest, HasTheTowersOfAWatchedMatchInWhichNothingHasBeenPlayed)
{
    // The response has a tower but no plays. The list of commands must exist all the same, or the
    // towers would be lost.
    const KrelData record =
        BuildDataFromResponse({.createTowerCommands = {{std::make_shared<CreateTowerAISystemCommand>()}}});
    ASSERT_TRUE(record.serializedCommands);
    EXPECT_EQ(record.serializedCommands->size(), 1u);
}

TEST_F(BattleTest, ReadsReplaysWithCare)
{
    // Missing, cut off or mistyped data gives an empty result and no exception.
    EXPECT_FALSE(FormatReplayData({}));
    EXPECT_FALSE(FormatReplayData({.gameData = "[1"}));
    EXPECT_FALSE(FormatReplayData({.gameData = R"({"Player":7})"}));

    // Three of these seven entries are usable. A tick may be a number in quotes, but "soon" rules
    // its entry out, as do an unknown type, a missing type and a value that is no object.
    const auto maps = Json::Read<std::vector<Json::Value>>(Json::ParseText(R"([
        {"type_name":"Tzor.Simulation.UseCardAISystemCommand","tick":"120","slot":1,"card_id":"a"},
        {"type_name":"Tzor.Simulation.UseCardAISystemCommand","tick":"soon"},
        {"type_name":"Tzor.Simulation.SomethingElse","tick":1},
        {"tick":1},
        7,
        {"type_name":"Tzor.Simulation.PlayEmoteAISystemCommand","tick":5,"EmoteObj":"{\"EmoteId\":\"laugh\"}"},
        {"type_name":"Tzor.Simulation.CreateTowerAISystemCommand","objective_index":"4","tower_level":3}])"));
    const auto replay = FormatReplayData({.gameData = R"({"SerializedCommands":[]})", .commands = maps});
    ASSERT_TRUE(replay && replay->serializedCommands);
    EXPECT_EQ(replay->gameType, GameTypes::REPLAY);
    EXPECT_EQ(replay->version, NewBattleRecord().version) << "an old one doesn't say";
    const AISystemCommands& commands = *replay->serializedCommands;
    // One bad entry doesn't spoil the rest, and those that remain keep their order.
    ASSERT_EQ(commands.size(), 3u);
    EXPECT_EQ(std::get<std::shared_ptr<UseCardAISystemCommand>>(commands[0])->tick, 120);
    // The emote arrives as JSON inside a string, so it has to be parsed a second time.
    EXPECT_EQ(std::get<std::shared_ptr<PlayEmoteAISystemCommand>>(commands[1])->emoteObj.at("EmoteId"), "laugh");
    // The tower's entry has no tick and is still accepted.
    EXPECT_EQ(std::get<std::shared_ptr<CreateTowerAISystemCommand>>(commands[2])->objectiveIndex, 4);
}
