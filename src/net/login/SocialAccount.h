#pragma once
// The player's account with the social network: signing in, linking it to the game's account, and the ranking of the
// player's friends. Main thread only.

#include "model/events/Leaderboard.h"
#include "net/requests/Answer.h"

#include <string>
#include <vector>

namespace Tzor::Client {

struct SocialAccount
{
    // Answers with the network's access token or with an error, which is "Cancel" if the player has closed the sign-in.
    static void
    GetFacebookCredentials(std::function<void(const std::string& error, const std::string& token)> callback);

    static bool IsLinked();

    // Links the social network's account to the game's.
    static void ConnectFacebookAccount(Done callback);

    // Links the accounts first if need be.
    static void GetFacebookFriendsLeaderboard(Answer<std::vector<Model::UserLeaderboardInfo>> callback);

private:
    static void Query(Answer<std::vector<Model::UserLeaderboardInfo>> callback, int attempt);
};

} // namespace Tzor::Client
