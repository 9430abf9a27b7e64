#pragma once
// Adds a line for every event of a match to its AITraces, with the agent's position and health. Positions are seen from
// slot 0, so that both players' logs are the same, line by line, up to the first difference between their matches.

#include "simulation/AISystem.h"

#include <filesystem>
#include <string_view>

namespace Krel {

class MatchLog : public Tzor::Simulation::IAIEventListener
{
public:
    explicit MatchLog(Tzor::Simulation::AISystem& match); // the match must outlive the log
    ~MatchLog() override;
    MatchLog(const MatchLog&) = delete;

    // Saves the log with SaveGame. The local slot is put before the match's id, so that the two players' logs have
    // different names. Throws Json::Error if the log can't be written.
    void Save(const std::filesystem::path& folder) const;

private:
    void OnAIEvent(const Tzor::Simulation::AIEvent& event) override;

    Tzor::Simulation::AISystem& match;
};

// Writes FOLDER/Resources/GameSaveFiles/TIME_MATCH_gamecommands.json, with the time in UTC and the first five
// characters of the match's id. If a file of this name exists, a number is added to the name. Returns the path. It is
// empty if there is no id, or if the file can't be written.
std::filesystem::path SaveGame(const std::filesystem::path& dataFolder, std::string_view matchId,
                               std::string_view data);

} // namespace Krel
