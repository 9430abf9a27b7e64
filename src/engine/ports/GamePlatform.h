#pragma once
// The account that the player has with the phone's game platform. A desktop has none.

#include <functional>
#include <memory>
#include <string>

namespace Engine {

// What the platform knows of a player's habits.
struct PlayerStats
{
    bool valid = false;
    float averageSessionLength = 0; // minutes
    float churnProbability = 0;
    int daysSinceLastPlayed = 0;
    int numberOfPurchases = 0;
    int numberOfSessions = 0;
    float sessionPercentile = 0;
    float spendPercentile = 0;
    float spendProbability = 0;
};

class GamePlatform
{
public:
    virtual ~GamePlatform() = default;

    // A silent sign-in shows the player nothing. It fails if the platform would have to ask them something.
    virtual void SignIn(bool /*silent*/, std::function<void(bool signedIn)> done) { done(false); }
    virtual void SignOut() {}
    virtual std::string PlayerId() { return {}; } // empty if nobody is signed in
    bool IsSignedIn() { return !PlayerId().empty(); }

    // A status above 0 is a failure.
    virtual void GetPlayerStats(std::function<void(int status, const PlayerStats&)> done) { done(1, {}); }

    // Signs in again if need be. With the code, a server can ask the platform who the player is. The code is empty if
    // the platform gives none.
    virtual void GetServerAuthCode(std::function<void(std::string code)> done) = 0;

    // Tells the platform how far the player is with an achievement. The id is the platform's own.
    virtual void ReportAchievement(const std::string& id, double percent) = 0;
    // Loads the achievements, and answers whether that succeeded. The player must be signed in.
    virtual void LoadAchievements(std::function<void(bool loaded)> done) = 0;

    static std::unique_ptr<GamePlatform> Desktop();
};

} // namespace Engine
