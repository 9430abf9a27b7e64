#pragma once
// Builds the record that a battle starts from, out of a found match, a watched one or a stored replay. Their contents
// come from outside, so commands that make no sense are left out.

#include "model/match/KrelData.h"
#include "model/match/MatchAction.h"
#include "model/match/MatchFound.h"
#include "model/match/MatchHistory.h"

#include <optional>
#include <string>
#include <vector>

namespace Krel {

using Tzor::Client::Model::KrelData;

// Reads a mode from its name, in any letter case. An unknown name leaves the mode as it is.
void ReadBattleMode(const std::string& name, Tzor::Client::Gamedata::DataBattleMode& mode);

KrelData NewBattleRecord(); // with the versions of this client and its game data

KrelData BuildDataFromResponse(const Tzor::Client::Model::KrelMatchFoundResponse& match, bool isReconnect);
KrelData BuildDataFromResponse(const Tzor::Client::Model::SpectateMatchResponse& watched);

// A copy of the record without debug settings, sandbox mode, a forced reconnect and a tournament's own game data.
KrelData CloneRecord(const KrelData& record);

// The battle as it is stored after its end: JSON of a replay record with all commands.
std::string SerializedGameData(const KrelData& record, const Tzor::Simulation::AISystemCommands& commands,
                               int localSlot);

// Nothing if the replay holds no game data, or none that can be read.
std::optional<KrelData> FormatReplayData(const Tzor::Client::Model::GetMatchReplayResponse& replay);

// Makes commands from the loosely typed maps of a stored replay, in which numbers may be texts.
Tzor::Simulation::AISystemCommands CreateCommandsFromList(const std::vector<Json::Value>& maps);

} // namespace Krel
