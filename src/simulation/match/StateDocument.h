#pragma once
// The state of a match as a document: for tools, for start records that hold a snapshot, and to compare two runs. Its
// "agents" maps AgentIDs to the agents in the register, in the register's order; "otherAgents" lists the rest. Agents
// are numbered from 0, first those in "agents", then those in "otherAgents". Commands and towers refer to them by these
// numbers.

#include "json/Json.h"

#include <cstdint>
#include <string>

namespace Tzor::Simulation {

class Match;
struct AISystemState;
struct MatchState;

Json::Value WriteState(const MatchState& state);
Json::Value WriteState(const AISystemState& state);
// Stats come from the match's own game data. Throws Json::Error for what can't be read and for an unknown unit.
MatchState ReadState(const Json::Value& json, const Match& match);

// Whether a match can be in this state. Every tick needs such a state and leaves one. The check is slow, so only
// ReadState and tests make it.
bool IsPossible(const MatchState& state);

// A hash of all that decides how the match goes on, and of nothing else, so it is the same for both players.
uint64_t DigestState(const MatchState& state);
// The first difference in a value that decides the match, with its path and both values; empty if there is none.
std::string FindDifference(const MatchState& a, const MatchState& b);

} // namespace Tzor::Simulation
