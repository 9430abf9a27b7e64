#pragma once
// The tokens with which this device logs in. They are stored on the device, protected against changes. A token that
// isn't stored reads as an empty text. Main thread only.

#include <filesystem>
#include <string>
#include <vector>

namespace Tzor::Client {

struct AccountTokens
{
    // The token of the account that logged in last.
    static std::string GetAccessToken();
    static void SetAccessToken(const std::string& token);
    static void DeleteAccessToken();

    // The guest token is the guest's account: without it the account is lost, so a new token is written to the disk at
    // once.
    static std::string GetUserGuestAccessToken();
    static void SetUserGuestAccessToken(const std::string& token);
    static void DeleteUserGuestAccessToken();
    // Reads a guest token from a file, where a line break may follow it. Empty if there is none. Any thread.
    static std::string ReadGuestToken(const std::filesystem::path& file);

    // The tokens of this device's guests, in the order in which a login tries them. Tokens that the server doesn't know
    // are kept, since it may know them again later: it can run with other data for a while. At most eight are kept, the
    // first and the newest.
    static std::vector<std::string> GetGuests();
    static void KeepGuests(const std::vector<std::string>& tokens);
    static bool IsStandInGuest(); // the last login used a later token of GetGuests: the server didn't know the first

    // To be called when the guest's account has been linked to the player's account at the game platform. Keeps a copy
    // of the guest token.
    static void UpgradeUserAccount();

    // The player's id at the game platform, as of the last login; "G" without one.
    static std::string GetLastPlatformId();
    static void SetLastPlatformId(const std::string& id);

    // For a sign-in that may lead to another account: the first function keeps a copy of the stored tokens, and the
    // second puts them back if the player stays with their account.
    static void SwitchAccount_StoreTokens();
    static void SwitchAccount_RestoreTokens();

    // The player has changed accounts: forgets everything on this device but what belongs to the device itself, and
    // asks them to restart the game.
    static void SwitchAccount();
};

} // namespace Tzor::Client
