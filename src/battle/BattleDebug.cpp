#include "battle/BattleDebug.h"

#include "engine/File.h"
#include "engine/time/Clock.h"
#include "json/Json.h"

#include <fmt/chrono.h>

#include <algorithm>

namespace Krel {

std::filesystem::path SaveGame(const std::filesystem::path& dataFolder, std::string_view matchId, std::string_view data)
{
    if (matchId.empty())
        return {};
    // The id comes from the server, and mustn't lead out of the folder.
    std::string match(matchId.substr(0, 5));
    std::ranges::replace_if(
        match, [](unsigned char letter) { return letter > 127 || (!std::isalnum(letter) && letter != '-'); }, '_');
    const auto now = static_cast<std::time_t>(Engine::Clock::Instance().UtcTime());
    const auto path = dataFolder / "Resources/GameSaveFiles" /
                      fmt::format("{:%Y%m%d%H%M}_{}_gamecommands.json", fmt::gmtime(now), match);
    return Engine::ReplaceFile(path, data) ? path : std::filesystem::path();
}

void Debug_SpawnActor(Tzor::Simulation::AISystem& match, Tzor::Simulation::IntVector2 position,
                      const std::string& cardId, int level, int team)
{
    match.AddAISystemCommand(match.NewUseCardCommand(match.TeamToSlot(team), level, cardId, match.TotalTicks() + 1, 0,
                                                     position.x, position.y));
}

bool BattleProfiler::ShouldTakeSnapshot(int totalTicks)
{
    return config && config->takeSnapshots && config->snapshotInterval > 0 &&
           totalTicks % config->snapshotInterval == 0;
}

void BattleProfiler::CommandAdded(const Tzor::Simulation::AISystemCommand& command)
{
    commands.push_back(Json::WriteText(command));
}

} // namespace Krel
