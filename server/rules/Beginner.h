#pragma once
// The server's part in the tutorial.

#include "server/records/Account.h"

namespace Tzor::Client::Gamedata {
struct GamedataWrapper;
}

namespace Tzor::Server {

// For the first win. It unlocks in seconds.
inline constexpr char TUTORIAL_CHEST[] = "pvp_chest_bark_tutorial";

// As many victories bring chests of the first league, which unlock within minutes, so that nobody's first hour
// ends with all places taken.
inline constexpr int WINS_WITH_QUICK_CHESTS = 9;

// Among the completed steps, once the player has picked their starter card.
inline constexpr char CHOSEN_CARD_STEP[] = "chosen_card";

// What a won lesson brings: the last one leads into the first league.
int TrophiesForLesson(const Client::Gamedata::GamedataWrapper& gamedata);

// Completes the sequences whose goal the player has reached, as the "contextual_conditions" of their steps say. Their
// client may have ended before it could tell, and would then ask them for what they can't do a second time.
void CompleteWhatWasLearned(Account& player, const Client::Gamedata::GamedataWrapper& gamedata);

} // namespace Tzor::Server
