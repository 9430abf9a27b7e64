#include "server/records/Accounts.h"

#include "engine/File.h"
#include "engine/Log.h"
#include "engine/time/Clock.h"
#include "foundation/storage/Digest.h"
#include "foundation/text/Text.h"
#include "json/Find.h"

namespace Tzor::Server {

namespace {

constexpr size_t TOKENS_PER_ACCOUNT = 4;

}

std::string NewId()
{
    return Trevane::ToHex(Trevane::RandomBytes(12));
}

std::string Accounts::Digest(std::string_view credential)
{
    return Trevane::Sha256(credential);
}

bool Accounts::Open(const std::filesystem::path& newPath)
{
    path = newPath;
    std::error_code error;
    if (path.empty() || !std::filesystem::exists(path, error))
        return true;
    try {
        written = Engine::ReadFile(path).value_or("");
        stored = Json::Parse<Stored>(written);
    } catch (const Json::Error& failure) {
        Engine::LogError("can't read {}: {}", path.string(), failure.what());
        return false;
    }
    for (auto& [id, account] : stored.accounts)
        for (const AccessToken& token : account.tokens)
            byToken[token.digest] = &account;
    return true;
}

void Accounts::Save()
{
    if (path.empty())
        return;
    std::string text = Json::WriteText(stored);
    if (text == written)
        return;
    if (!Trevane::IsValidUtf8(text))
        Engine::LogError("{} isn't written: it couldn't be read again", path.string());
    else if (Engine::ReplaceFile(path, text))
        written = std::move(text);
}

Account& Accounts::Create()
{
    const std::string id = NewId();
    Account& account = stored.accounts[id];
    account.id = id;
    return account;
}

Account* Accounts::Find(const std::string& id)
{
    return Json::FindValue(stored.accounts, id);
}

Account* Accounts::FindByNickname(std::string_view nickname)
{
    for (auto& [id, account] : stored.accounts)
        if (!nickname.empty() && (account.user->nickname == nickname || id == nickname))
            return &account;
    return nullptr;
}

Account* Accounts::FindByIdentity(const std::string& service, std::string_view credential)
{
    const std::string digest = Digest(credential);
    for (auto& [id, account] : stored.accounts)
        if (const auto found = account.identities.find(service);
            found != account.identities.end() && found->second == digest)
            return &account;
    return nullptr;
}

Accounts::TokenOwner Accounts::FindByToken(std::string_view token)
{
    const std::string digest = Digest(token);
    const auto found = byToken.find(digest);
    if (found == byToken.end())
        return {};
    const auto held = std::ranges::find(found->second->tokens, digest, &AccessToken::digest);
    const double now = Engine::Clock::Instance().UtcTime();
    return {found->second, held->expiresAt != 0 && now >= double(held->expiresAt)};
}

std::string Accounts::AddToken(Account& account, double minutes)
{
    const std::string token = Trevane::ToHex(Trevane::RandomBytes(32));
    const double now = Engine::Clock::Instance().UtcTime();
    account.tokens.push_back({Digest(token), minutes > 0 ? int64_t(now + minutes * 60) : 0});
    byToken[account.tokens.back().digest] = &account;
    if (account.tokens.size() > TOKENS_PER_ACCOUNT) {
        byToken.erase(account.tokens.front().digest);
        account.tokens.erase(account.tokens.begin());
    }
    return token;
}

} // namespace Tzor::Server
