/*
 * Writes the events of a match into its traces as readable lines, and saves the traces as a file.
 * A MatchLog listens from its construction to its destruction; Save may be called in between and
 * passes the collected lines to SaveGame, which picks a free file name.
 */
#include "devtools/MatchLog.h"

#include "engine/File.h"
#include "engine/time/Clock.h"
#include "json/Json.h"

#include <fmt/chrono.h>

#include <algorithm>

namespace Krel {

using namespace Tzor::Simulation;

MatchLog::MatchLog(AISystem& match) : match(match)
{
    match.Traces().IncludeAILogs = true;
    match.Events().RegisterForAllEvents(*this);
}

// The match holds a reference to this listener, which must be withdrawn before the object is gone.
MatchLog::~MatchLog()
{
    match.Events().UnRegisterForAllEvents(*this);
}

void MatchLog::OnAIEvent(const AIEvent& event)
{
    if (event.eventType == AIEventTypes::TICK)
        return;
    // A unit's program can post any number.
    const auto* known = std::ranges::find(EVENT_NAMES, event.eventType, [](const auto& name) { return name.second; });
    std::string line = known == std::end(EVENT_NAMES) ? fmt::format("EVENT {}", static_cast<int>(event.eventType))
                                                      : std::string(known->first);
    if (const AgentView agent = match.GetAgentFromID(event.agentIndex)) {
        const IntVector2 place = LocalFrame(match.LocalPriority()).Turn(agent.GetPosition());
        line += fmt::format(" {} at {}, {} with {}", agent.AgentID(), place.x, place.y, agent.Health());
    }
    match.Traces().AddLambdaLog(match.TotalTicks(), line);
}

void MatchLog::Save(const std::filesystem::path& folder) const
{
    const std::string log = Json::WriteText(match.Traces().LambdaLogs(), {}, Json::Layout::INDENTED);
    // SaveGame keeps five characters, so slot 1 and the id abcdef give 1_abc. The name is never
    // empty here, so an empty path means a failed write.
    if (SaveGame(folder, fmt::format("{}_{}", match.LocalPriority(), match.MatchId()), log).empty())
        throw Json::Error(folder.string() + " can't be written");
}

std::filesystem::path SaveGame(const std::filesystem::path& dataFolder, std::string_view matchId, std::string_view data)
{
    if (matchId.empty())
        return {};
    // The id comes from the server, and mustn't lead out of the folder.
    std::string match(matchId.substr(0, 5));
    // The id a/../b, cut to a/../, becomes a____. The test for values above 127 keeps out letters
    // that a locale might accept.
    std::ranges::replace_if(
        match, [](unsigned char letter) { return letter > 127 || (!std::isalnum(letter) && letter != '-'); }, '_');
    const auto now = static_cast<std::time_t>(Engine::Clock::Instance().UtcTime());
    const auto folder = dataFolder / "Resources/GameSaveFiles";
    const std::string name = fmt::format("{:%Y%m%d%H%M}_{}_gamecommands", fmt::gmtime(now), match);
    auto path = folder / (name + ".json");
    std::error_code error;
    // The second file of a name gets -2, the next -3. With an error code, exists returns false on
    // failure instead of throwing, which ends the loop.
    for (int copy = 2; std::filesystem::exists(path, error); ++copy)
        path = folder / fmt::format("{}-{}.json", name, copy);
    return Engine::ReplaceFile(path, data) ? path : std::filesystem::path();
}

} // namespace Krel
