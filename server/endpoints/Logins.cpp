// Making accounts, logging in to them, and linking them to other services. This server can't ask those services whether
// a token is genuine: whoever sends an account's token gets into the account.

#include "engine/time/Clock.h"
#include "foundation/storage/Digest.h"
#include "model/player/Login.h"
#include "server/Calendar.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"
#include "server/rules/NewPlayer.h"
#include "server/rules/Rewards.h"
#include "server/store/Offers.h"

#include <openssl/evp.h>

namespace Tzor::Server {

using Client::ClientErrorCodes::CONFLICT;
using Client::ClientErrorCodes::TOKEN_EXPIRE_STATUS_CODE;

namespace {

constexpr size_t MAX_TEXT = 200;
constexpr int LINK_CODE_SECONDS = 600;

constexpr int TOO_MANY_REQUESTS = 429;
// A hash takes some hundredths of a second of processor time, and anybody may cause one.
constexpr int HASHES_AT_ONCE = 4;
// Wrong passwords for one account: from one IP address, and from all together. The second limit doesn't hold for
// addresses from which the account's owner has logged in lately, so that nobody else can lock them out.
constexpr int MAX_GUESSES_OF_SENDER = 10;
constexpr int MAX_GUESSES = 50;
constexpr double GUESSES_SECONDS = 600; // until the wrong passwords are forgotten

// Copies what the client says of its device. Only the server sets the rest of the record.
void TakeDevice(Model::User& user, const Model::User& sent)
{
    user.timeZone = std::clamp(sent.timeZone, -14, 14);
    user.platform = Shorten(sent.platform, MAX_TEXT);
    user.pushToken = Shorten(sent.pushToken, MAX_PUSH_TOKEN);
    user.language = Shorten(sent.language, MAX_TEXT);
    user.country = Shorten(sent.country, MAX_TEXT);
}

Account& CreateAccount(Call& call, const Model::User& sent, const std::string& id = NewId())
{
    Account& account = call.world.accounts.Create(id);
    Model::User& user = account.user.Change();
    TakeDevice(user, sent);
    account.settings.language = user.language;
    SetUpNewPlayer(account, call.world.content.Gamedata());
    if (call.world.onNewAccount)
        call.world.onNewAccount(account);
    return account;
}

Reply LogIn(Call& call, Account& account, const Model::User& sent)
{
    Model::User& user = account.user.Change();
    TakeDevice(user, sent);
    user.lastLogin = static_cast<int>(UtcSeconds());
    GiveLeagueCards(account, call.world.content.Gamedata()); // accounts of older servers lack some
    LimitTimers(call.world, account);
    // The client has started again, and no longer waits for a match. It asks by itself for one that is running, so the
    // news of an old match must not reach it while it waits for the next.
    call.world.matchmaking.GiveUp(account.id);
    call.world.sockets.ForgetUnacknowledged(account.id, "matchFound");
    account.TellAll();
    if (account.store.billingKey.empty())
        account.store.billingKey = NewId() + NewId();
    call.account = &account;
    call.newToken = call.world.accounts.AddToken(account, sent.expireTokenMin, call.request.sender);
    return Model::UserLoginResponse{BattleRewardsLeft(account, call.world.content.Gamedata())};
}

std::string HashPassword(const std::string& password, const std::string& salt)
{
    unsigned char key[32];
    PKCS5_PBKDF2_HMAC(password.data(), static_cast<int>(password.size()),
                      reinterpret_cast<const unsigned char*>(salt.data()), static_cast<int>(salt.size()), 100'000,
                      EVP_sha256(), sizeof key, key);
    return Trevane::ToHex({reinterpret_cast<const char*>(key), sizeof key});
}

// Has another thread hash the password, then goes on with the hash.
Reply AfterHashing(Call& call, const std::string& password, const std::string& salt,
                   const std::function<Reply(Call& call, const std::string& hash)>& goOn)
{
    std::shared_ptr<int>& hashes = call.world.hashes;
    if (hashes.use_count() > HASHES_AT_ONCE)
        return Refuse(TOO_MANY_REQUESTS);
    // A pointer to a shared pointer: the functions that hold it are copied, and a copy mustn't count as another hash.
    const auto claim = std::make_shared<std::shared_ptr<int>>(hashes);
    return Reply::After(
        [=] { return [goOn, claim, hash = HashPassword(password, salt)](Call& later) { return goOn(later, hash); }; });
}

// The key in World::passwordGuesses for this account and this request's sender.
std::string OfSender(const std::string& accountId, const Call& call)
{
    return accountId + " " + call.request.sender;
}

bool MayGuess(const Call& call, const Account& account)
{
    auto& guesses = call.world.passwordGuesses;
    const double now = Engine::Clock::Instance().RealTime();
    std::erase_if(guesses, [&](const auto& entry) { return now >= entry.second.since + GUESSES_SECONDS; });
    const auto isBelow = [&](const std::string& whose, int most) {
        const auto found = guesses.find(whose);
        return found == guesses.end() || found->second.count < most;
    };
    const bool isKnown = std::ranges::count(account.tokens, call.request.sender, &AccessToken::sender) > 0;
    return (isKnown || isBelow(account.id, MAX_GUESSES)) && isBelow(OfSender(account.id, call), MAX_GUESSES_OF_SENDER);
}

void CountGuess(const Call& call, const std::string& accountId)
{
    const double now = Engine::Clock::Instance().RealTime();
    for (const std::string& whose : {accountId, OfSender(accountId, call)})
        ++call.world.passwordGuesses.try_emplace(whose, PasswordGuesses{0, now}).first->second.count;
}

// Logs in with another service's credential. The first time, that makes a new account.
Reply LogInFrom(Call& call, const std::string& service, const std::string& credential, const Model::User& sent)
{
    if (credential.empty())
        return Refuse(401);
    Account* account = call.world.accounts.FindByIdentity(service, credential);
    if (!account) {
        account = &CreateAccount(call, sent);
        account->identities[service] = Accounts::Digest(credential);
    }
    return LogIn(call, *account, sent);
}

Reply Link(Call& call, const std::string& service, const std::string& credential)
{
    if (credential.empty())
        return Refuse();
    const Account* owner = call.world.accounts.FindByIdentity(service, credential);
    if (owner && owner != call.account)
        return Refuse(CONFLICT);
    Account& player = call.Player();
    player.identities[service] = Accounts::Digest(credential);

    const Model::UserAuthService identity{.id = player.identities[service].substr(0, 16)};
    Model::User& user = player.user.Change();
    user.guest = false;
    (service == "facebook" ? user.facebook : service == "google" ? user.google : user.gameCenter) = identity;
    return *player.user;
}

std::string GameCenterPlayer(const std::optional<Model::GameCenterInfo>& info)
{
    return info ? info->playerId : "";
}

} // namespace

Reply CreateGuest(Call& call)
{
    Account& account = CreateAccount(call, call.Body<Model::User>());
    account.user.Change().guest = true;
    const std::string token = Trevane::ToHex(Trevane::RandomBytes(32));
    account.identities["guest"] = Accounts::Digest(token);
    return Model::GuestTokenResponse{token};
}

Reply LoginGuest(Call& call)
{
    const std::string token = call.Header("tzor-guest-token");
    Account* account = token.empty() ? nullptr : call.world.accounts.FindByIdentity("guest", token);
    if (!account)
        return Refuse(404, "ID_ERROR_INVALID_SESSION");
    return LogIn(call, *account, call.Body<Model::User>());
}

Reply LoginToken(Call& call)
{
    if (call.account)
        return LogIn(call, call.Player(), call.Body<Model::User>());
    const bool expired = call.world.accounts.FindByToken(call.Header("tzor-token")).expired;
    return Refuse(expired ? TOKEN_EXPIRE_STATUS_CODE : 401, "ID_ERROR_INVALID_SESSION");
}

Reply Register(Call& call)
{
    const auto sent = call.Body<Model::User>();
    const std::string email = sent.email.value_or("");
    const std::string password = sent.password.value_or("");
    if (email.empty() || email.size() > MAX_TEXT || password.size() < 6 || password.size() > MAX_TEXT)
        return Refuse();
    if (call.world.accounts.FindByIdentity("email", email))
        return Refuse(CONFLICT);

    const std::string id = NewId(); // also the password's salt
    return AfterHashing(call, password, id, [sent, email, id](Call& later, const std::string& hash) -> Reply {
        if (later.world.accounts.FindByIdentity("email", email)) // registered while the password was hashed
            return Refuse(CONFLICT);
        Account& account = CreateAccount(later, sent, id);
        account.user.Change().email = email;
        account.identities["email"] = Accounts::Digest(email);
        account.identities["password"] = hash;
        later.account = &account;
        return *account.user;
    });
}

Reply LoginPassword(Call& call)
{
    const auto sent = call.Body<Model::User>();
    const std::string password = Shorten(sent.password.value_or(""), MAX_TEXT);
    const Account* account = call.world.accounts.FindByIdentity("email", sent.email.value_or(""));
    if (!account)
        return Refuse(401, "ID_ERROR_INVALID_SESSION");
    if (!MayGuess(call, *account))
        return Refuse(TOO_MANY_REQUESTS);
    const std::string& salt = account->passwordSalt.empty() ? account->id : account->passwordSalt;
    return AfterHashing(call, password, salt, [sent, id = account->id](Call& later, const std::string& hash) -> Reply {
        Account* guessed = later.world.accounts.Change(id);
        if (!guessed || !Accounts::HasIdentity(*guessed, "password", hash)) {
            CountGuess(later, id);
            return Refuse(401, "ID_ERROR_INVALID_SESSION");
        }
        later.world.passwordGuesses.erase(OfSender(id, later));
        return LogIn(later, *guessed, sent);
    });
}

Reply LoginFacebook(Call& call)
{
    const auto sent = call.Body<Model::User>();
    return LogInFrom(call, "facebook", sent.facebook ? sent.facebook->token.value_or("") : "", sent);
}

Reply LoginGameCenter(Call& call)
{
    const auto sent = call.Body<Model::User>();
    return LogInFrom(call, "gamecenter", GameCenterPlayer(sent.gcInfo), sent);
}

// Unlike the other logins, this one answers with the user record itself.
Reply LoginGooglePlay(Call& call)
{
    const auto sent = call.Body<Model::User>();
    const Reply reply = LogInFrom(call, "google", sent.gpToken.value_or(""), sent);
    return reply.error ? reply : Reply(*call.Player().user);
}

Reply LinkFacebook(Call& call)
{
    return Link(call, "facebook", call.Text("token"));
}

Reply LinkGameCenter(Call& call)
{
    return Link(call, "gamecenter", GameCenterPlayer(call.Body<Model::User>().gcInfo));
}

Reply LinkGooglePlay(Call& call)
{
    return Link(call, "google", call.Text("_gpToken"));
}

// The code lets another device into the account, once.
Reply GetLinkCode(Call& call)
{
    const std::string code = NewId().substr(0, 12);
    call.world.linkCodes[code] = {call.Player().id, UtcSeconds() + LINK_CODE_SECONDS};
    return Model::GetLinkAccountResponse{code, LINK_CODE_SECONDS};
}

Reply UseLinkCode(Call& call)
{
    const auto used = call.world.linkCodes.extract(call.Text("access_code"));
    if (!used || used.mapped().expiresAt < UtcSeconds())
        return false;
    Account* account = call.world.accounts.Change(used.mapped().account);
    LogIn(call, *account, *account->user);
    return true;
}

} // namespace Tzor::Server
