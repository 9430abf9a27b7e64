#pragma once
// Decides when the player is asked whether they enjoy the game, and what follows from the answer. A streak of wins arms
// the question, and the return to the hub asks it. The server stores that a player has rated or refused, the device
// stores a "later".

namespace UI {

class RateMyAppUtil
{
public:
    static bool Enabled(); // false if the game data forbids the question, or the player has answered it for good

    static void Flag() { flagged = true; }
    static bool IsFlagged() { return flagged; }
    static void Trigger(); // asks the player if the question is armed; while it isn't enabled, it stays armed

    static bool CanStartRMASequence();
    static double GetExpireTime();                  // when the pause ends, in seconds since 1970 by the server's clock
    static void UpdateRMAProgress(bool isComplete); // true: answered for good; false: ask again after a pause
    static void GoToRateApp();
    static void GoToGiveFeedback();

private:
    static inline bool flagged = false;
};

} // namespace UI
