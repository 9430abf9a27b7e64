#pragma once
// The account that the player has with the phone's game platform. A desktop has none.

#include <functional>
#include <memory>
#include <string>

namespace Engine {

class GamePlatform
{
public:
    virtual ~GamePlatform() = default;

    // Signs in again if need be. With the code a server can ask the platform who
    // the player is; empty if there is none.
    virtual void GetServerAuthCode(std::function<void(std::string code)> done) = 0;

    // How far the player is, under the platform's own id of the achievement.
    virtual void ReportAchievement(const std::string& id, double percent) = 0;
    // Answers whether they have been loaded, which takes a player who is signed in.
    virtual void LoadAchievements(std::function<void(bool loaded)> done) = 0;

    static std::unique_ptr<GamePlatform> Desktop();
};

} // namespace Engine
