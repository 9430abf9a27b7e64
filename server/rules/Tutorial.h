#pragma once
// The server's part in the tutorial.

#include "server/records/Account.h"

namespace Tzor::Client::Gamedata {
struct GamedataWrapper;
}

namespace Tzor::Server {

// The chest for the first win, which unlocks in seconds.
inline constexpr char TUTORIAL_CHEST[] = "pvp_chest_bark_tutorial";

// Up to this number of wins, a player in the first league gets chests with "quick" in their ids. These unlock within
// minutes, so that nobody has all slots full in their first hour.
inline constexpr int WINS_WITH_QUICK_CHESTS = 9;

// Whether the player has taken the card that the tutorial gives away.
bool HasChosenCard(const Account& player);

// The trophies for a won lesson. After the last lesson, the player has enough for the first league.
int TrophiesForLesson(const Client::Gamedata::GamedataWrapper& gamedata);

// Completes the tutorial's sequences whose "contextual_conditions" the player meets. A client may end before it reports
// such a sequence. The tutorial would then ask the player again for something that can be done only once.
void CompleteWhatWasLearned(Account& player, const Client::Gamedata::GamedataWrapper& gamedata);

} // namespace Tzor::Server
