#pragma once
// Decides when the player is asked whether they enjoy the game, and what follows from the answer. After a streak of
// wins the question is due, and the hub asks it when the player returns. The server stores that a player has rated or
// refused. The device stores a "later".

namespace UI {

class RateMyAppUtil
{
public:
    static bool Enabled(); // false if the game data forbids the question, or the player has answered it for good

    static void Flag() { flagged = true; }
    static bool IsFlagged() { return flagged; }

    // Asks the question if it is due. If the league or the pause after "later" doesn't allow it, the question becomes
    // due again with the next win in a streak. While Enabled() is false, it stays due.
    static void Trigger();

    static bool CanStartRMASequence();
    static double GetExpireTime();                  // when the pause after "later" ends, in seconds since 1970
    static void UpdateRMAProgress(bool isComplete); // true: answered for good; false: ask again after a pause
    static void GoToRateApp();
    static void GoToGiveFeedback();

private:
    static inline bool flagged = false;
};

} // namespace UI
