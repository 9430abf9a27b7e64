#pragma once
// The ways from a guild's screens into a battle. All of them go on if the screen that began them has gone.

#include "model/guild/ChatMessage.h"
#include "model/match/MatchFound.h"

#include <functional>

namespace Krel::UI::Guilds {

void EnterFriendlyBattle(const Tzor::Client::Model::KrelMatchFoundResponse& match);

// These wait for the server behind the loading view. Their callbacks capture Handles.
void AcceptFriendlyBattle(int64_t invitation, std::function<void()> onFailure); // fights with the selected deck
void Spectate(const std::string& nickname, bool isFriendly, std::function<void()> onFailure);

// Both take the match that a message of the chat is about. They return false if there is none.
bool WatchReplay(const Tzor::Client::Model::ChatMessage& message);
bool ShowBattleResult(const Tzor::Client::Model::ChatMessage& message);

} // namespace Krel::UI::Guilds
