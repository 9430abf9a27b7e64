/*
 * Signs the player in to the social network, hands the access token to UserService to link the
 * accounts, and gets the friends' ranking from GuildService. The ranking runs as a loop of
 * callbacks: Query links the accounts when needed and then calls itself with the next attempt
 * number, until it has an answer, linking fails or the attempts run out.
 */
#include "net/login/SocialAccount.h"

#include "engine/Port.h"
#include "engine/ports/SocialNetwork.h"
#include "net/client/ClientErrorManager.h"
#include "net/client/ClientManager.h"
#include "net/services/GuildService.h"
#include "net/services/UserService.h"

namespace Tzor::Client {

namespace {

// Used in two ways: Query compares it with the error of the ranking request to decide on linking
// again, and a failed sign-in shows and returns it.
constexpr char NOT_LINKED[] = "ID_ERROR_VALIDATING_FACEBOOK";
constexpr int MAX_ATTEMPTS = 3;

} // namespace

bool SocialAccount::IsLinked()
{
    const auto* user = ClientManager::Instance().User();
    return user && user->facebook && !user->facebook->id.value_or("").empty();
}

void SocialAccount::GetFacebookCredentials(
    std::function<void(const std::string& error, const std::string& token)> callback)
{
    Engine::Port<Engine::SocialNetwork>::Get().LogIn(
        {"public_profile", "email"},
        [callback = std::move(callback)](const std::string& error, const std::string& token) {
            // Neither an error nor a token counts as "Cancel", so an empty error guarantees the
            // callback a token.
            callback(error.empty() && token.empty() ? "Cancel" : error, token);
        });
}

void SocialAccount::ConnectFacebookAccount(Done callback)
{
    GetFacebookCredentials([callback = std::move(callback)](const std::string& error, const std::string& token) {
        // The sign-in's own error, "Cancel" included, is replaced by NOT_LINKED, and the player
        // sees the message before the callback runs.
        if (error.empty())
            return ClientManager::Instance().Get<UserService>().ConnectFacebookAccount(token, callback);
        ClientErrorManager::Instance().ShowErrorMessage(NOT_LINKED);
        if (callback)
            callback(ResponseError{.message = NOT_LINKED});
    });
}

void SocialAccount::GetFacebookFriendsLeaderboard(Answer<std::vector<Model::UserLeaderboardInfo>> callback)
{
    Query(std::move(callback), 1);
}

void SocialAccount::Query(Answer<std::vector<Model::UserLeaderboardInfo>> callback, int attempt)
{
    // With a limit of 3, attempts 1 to 3 may each link the accounts, and the call with 4 answers
    // Aborted. This ends the loop if linking succeeds but the link is still not accepted.
    if (attempt > MAX_ATTEMPTS)
        return callback(ResponseError::Aborted(), {});
    const auto link = [callback, attempt] {
        ConnectFacebookAccount([callback, attempt](const Error& error) {
            if (error)
                callback(error, {});
            else
                Query(callback, attempt + 1);
        });
    };
    if (!IsLinked())
        return link();
    ClientManager::Instance().Get<GuildService>().GetFriendsLeaderboard(
        [callback, link](const Error& error, const std::vector<Model::UserLeaderboardInfo>& friends) {
            // The local user can look linked while the request is refused for want of a link. Only
            // this error leads to linking again; others go to the caller.
            if (error && error->message == NOT_LINKED)
                link();
            else
                callback(error, friends);
        });
}

} // namespace Tzor::Client
