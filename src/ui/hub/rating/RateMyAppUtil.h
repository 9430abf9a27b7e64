#pragma once
// When the player is asked whether they enjoy the game, and where their answer leads. A streak of wins arms the
// question, and the return to the hub asks it. Having rated or refused is kept by the server, a "later" by the device.

namespace UI {

class RateMyAppUtil
{
public:
    static bool Enabled(); // false if the game data forbids the question, or the player has answered it for good

    static void Flag() { flagged = true; }
    static bool IsFlagged() { return flagged; }
    static void Trigger(); // asks the player if the question is armed; while it isn't enabled, it stays armed

    static bool CanStartRMASequence();
    static double GetExpireTime();                  // of the pause, in seconds since 1970 by the server's clock
    static void UpdateRMAProgress(bool isComplete); // true: answered for good; false: ask again after a pause
    static void GoToRateApp();
    static void GoToGiveFeedback();

private:
    static inline bool flagged = false;
};

} // namespace UI
