#pragma once
// Functions that lead from a guild's screens into a battle. They go on even if the screen that called them is gone.

#include "model/guild/ChatMessage.h"
#include "model/match/MatchFound.h"

#include <functional>

namespace Krel::UI::Guilds {

void EnterFriendlyBattle(const Tzor::Client::Model::KrelMatchFoundResponse& match);

// These two show the loading view while they wait for the server. Their callbacks must capture Handles.
void AcceptFriendlyBattle(int64_t invitation, std::function<void()> onFailure); // fights with the selected deck
void Spectate(const std::string& nickname, bool isFriendly, std::function<void()> onFailure);

// These two show the match that a message of the chat is about. They return false if the message is about no match.
bool WatchReplay(const Tzor::Client::Model::ChatMessage& message);
bool ShowBattleResult(const Tzor::Client::Model::ChatMessage& message);

} // namespace Krel::UI::Guilds
