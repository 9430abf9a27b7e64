/*
 * Stores the login tokens in encrypted preferences. The guest in use has a key of its own, and a
 * second key holds the list of guests, one per line: GetGuests merges the two, and KeepGuests
 * writes the list back. The order of that list decides which guest a login tries first, so
 * UpgradeUserAccount moves a linked guest to its front and IsStandInGuest compares against its
 * front.
 */
#include "net/login/AccountTokens.h"

#include "engine/File.h"
#include "engine/device/Preferences.h"
#include "foundation/AnalyticsNames.h"
#include "foundation/storage/EncryptedPlayerPrefs.h"
#include "net/client/ClientErrorManager.h"
#include "simulation/data/SplitText.h"

#include <fmt/ranges.h>

#include <algorithm>

namespace Tzor::Client {

namespace {

using Trevane::EncryptedPlayerPrefs;

// Existing installations have stored their tokens under these keys.
constexpr char VARNIX_ACCESS_TOKEN_KEY[] = "__access_token__";
constexpr char VARNIX_GUEST_USER_TOKEN_KEY[] = "__guest_acount_token__";
constexpr char VARNIX_GUEST_USER_TOKEN_BACKUP_KEY[] = "__guest_acount_token_backup__";
constexpr char PLATFORM_ID_KEY[] = "GIP";

constexpr char NO_PLATFORM_ID[] = "G";

constexpr size_t MAX_GUESTS = 8; // a login may have to try them all

// SwitchAccount keeps this preference, since the permission was given for the device.
constexpr char STORAGE_PERMISSION_KEY[] = "StoragePermissionGranted";

struct StoredTokens
{
    std::string access;
    std::string guest;
};

// This copy is held in memory alone, so it doesn't outlast the process.
StoredTokens& Stored()
{
    static StoredTokens tokens;
    return tokens;
}

} // namespace

std::string AccountTokens::GetAccessToken()
{
    return EncryptedPlayerPrefs::GetString(VARNIX_ACCESS_TOKEN_KEY);
}

void AccountTokens::SetAccessToken(const std::string& token)
{
    EncryptedPlayerPrefs::SetString(VARNIX_ACCESS_TOKEN_KEY, token);
}

void AccountTokens::DeleteAccessToken()
{
    EncryptedPlayerPrefs::DeleteKey(VARNIX_ACCESS_TOKEN_KEY);
}

std::string AccountTokens::GetUserGuestAccessToken()
{
    return EncryptedPlayerPrefs::GetString(VARNIX_GUEST_USER_TOKEN_KEY);
}

void AccountTokens::SetUserGuestAccessToken(const std::string& token)
{
    EncryptedPlayerPrefs::SetString(VARNIX_GUEST_USER_TOKEN_KEY, token);
    EncryptedPlayerPrefs::Save();
}

void AccountTokens::DeleteUserGuestAccessToken()
{
    EncryptedPlayerPrefs::DeleteKey(VARNIX_GUEST_USER_TOKEN_KEY);
}

std::string AccountTokens::ReadGuestToken(const std::filesystem::path& file)
{
    std::string token = Engine::ReadFile(file).value_or("");
    // For a text of nothing but blanks the search gives npos, and npos + 1 wraps round to 0, so
    // the whole text is erased.
    token.erase(token.find_last_not_of(" \t\r\n") + 1);
    return token;
}

std::vector<std::string> AccountTokens::GetGuests()
{
    std::vector<std::string> tokens;
    const std::string kept = EncryptedPlayerPrefs::GetString(VARNIX_GUEST_USER_TOKEN_BACKUP_KEY);
    for (const std::string_view token : Simulation::SplitText(kept, "\n"))
        if (!token.empty())
            tokens.emplace_back(token);
    // A guest that isn't in the list yet goes to its end, where it counts as the newest.
    if (const std::string current = GetUserGuestAccessToken();
        !current.empty() && std::ranges::count(tokens, current) == 0)
        tokens.push_back(current);
    return tokens;
}

void AccountTokens::KeepGuests(const std::vector<std::string>& tokens)
{
    std::vector<std::string> kept = tokens;
    // Of ten tokens, those at index 1 and 2 go: the first and the last seven stay.
    if (kept.size() > MAX_GUESTS)
        kept.erase(kept.begin() + 1, kept.end() - (MAX_GUESTS - 1));
    EncryptedPlayerPrefs::SetString(VARNIX_GUEST_USER_TOKEN_BACKUP_KEY, fmt::to_string(fmt::join(kept, "\n")));
}

bool AccountTokens::IsStandInGuest()
{
    const std::string current = GetUserGuestAccessToken();
    // The first test has to come first: with a current token, GetGuests holds at least that one,
    // so front() has something to return. An id that was never stored reads as empty and not as
    // "G", so it gives false.
    return !current.empty() && GetGuests().front() != current && GetLastPlatformId() == NO_PLATFORM_ID;
}

void AccountTokens::UpgradeUserAccount()
{
    // Read before the current token is deleted below, since GetGuests may know that token only
    // from its own key. A, B, C with C in use becomes C, A, B, and the first place also protects C
    // when KeepGuests shortens the list.
    std::vector<std::string> tokens = GetGuests();
    // If the account was linked earlier, its guest token is already gone.
    if (const auto current = std::ranges::find(tokens, GetUserGuestAccessToken()); current != tokens.end())
        std::rotate(tokens.begin(), current, current + 1);
    KeepGuests(tokens);
    DeleteUserGuestAccessToken();
}

std::string AccountTokens::GetLastPlatformId()
{
    return EncryptedPlayerPrefs::GetString(PLATFORM_ID_KEY);
}

void AccountTokens::SetLastPlatformId(const std::string& id)
{
    // Storing "G" keeps a login without a platform id distinct from a device where no login has
    // stored anything.
    EncryptedPlayerPrefs::SetString(PLATFORM_ID_KEY, id.empty() ? NO_PLATFORM_ID : id);
}

void AccountTokens::SwitchAccount_StoreTokens()
{
    Stored() = {GetAccessToken(), GetUserGuestAccessToken()};
}

void AccountTokens::SwitchAccount_RestoreTokens()
{
    // Needs an earlier SwitchAccount_StoreTokens in this run, or both tokens become empty.
    SetAccessToken(Stored().access);
    SetUserGuestAccessToken(Stored().guest);
}

void AccountTokens::SwitchAccount()
{
    using Krel::Constants::APP_LAUNCH_FIRST_EVENT_COUNT_KEY;
    auto& preferences = Engine::Preferences::Instance();
    // Both values must be read before DeleteAll removes them.
    const bool hasStoragePermission = preferences.GetInt(STORAGE_PERMISSION_KEY) == 1;
    const bool wasLaunchedBefore = preferences.GetInt(APP_LAUNCH_FIRST_EVENT_COUNT_KEY) != 0;
    preferences.DeleteAll();
    if (hasStoragePermission)
        preferences.SetInt(STORAGE_PERMISSION_KEY, 1);
    // Only zero or not matters to StartFirebaseLogging, so 1 will do for any earlier count.
    // Without it, the next start would pass for the very first launch.
    if (wasLaunchedBefore)
        preferences.SetInt(APP_LAUNCH_FIRST_EVENT_COUNT_KEY, 1);
    // Written out before the player is asked to quit, since the process may end from then on.
    preferences.Flush();
    ClientErrorManager::Instance().DisplayForceQuit();
}

} // namespace Tzor::Client
