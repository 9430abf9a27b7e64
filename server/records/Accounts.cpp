#include "server/records/Accounts.h"

#include "engine/time/Clock.h"
#include "foundation/storage/Digest.h"
#include "foundation/text/Text.h"
#include "json/Find.h"

#include <functional>
#include <numeric>

namespace Tzor::Server {

namespace {

constexpr size_t TOKENS_PER_ACCOUNT = 4;

// Whether the texts are the same, except for one letter that the disk may have damaged. Different digests differ by
// more, and so do the names of services.
bool IsAlike(std::string_view stored, std::string_view text)
{
    return stored.size() == text.size() &&
           std::inner_product(stored.begin(), stored.end(), text.begin(), 0, std::plus(), std::not_equal_to()) <= 1;
}

} // namespace

std::string Accounts::Digest(std::string_view credential)
{
    return Trevane::Sha256(credential);
}

void Accounts::IndexTokens()
{
    for (const auto& [id, account] : records.All())
        for (const AccessToken& token : account.tokens)
            byToken[token.digest] = id;
}

Account& Accounts::Create(const std::string& id)
{
    Account& account = records[id];
    account.id = id;
    changed.insert(id);
    return account;
}

Account* Accounts::Change(const std::string& id)
{
    Account* account = records.Change(id);
    if (account)
        changed.insert(id);
    return account;
}

const Account* Accounts::FindByNickname(std::string_view nickname) const
{
    for (const auto& [id, account] : records.All())
        if (!nickname.empty() && (account.user->nickname == nickname || id == nickname))
            return &account;
    return nullptr;
}

Account* Accounts::ChangeByNickname(std::string_view nickname)
{
    const Account* found = FindByNickname(nickname);
    return found ? Change(found->id) : nullptr;
}

Account* Accounts::FindByIdentity(std::string_view service, std::string_view credential)
{
    const std::string digest = Digest(credential);
    for (const auto& [id, account] : records.All())
        if (HasIdentity(account, service, digest))
            return Change(id);
    return nullptr;
}

bool Accounts::HasIdentity(const Account& account, std::string_view service, std::string_view digest)
{
    return std::ranges::any_of(account.identities, [&](const auto& identity) {
        return IsAlike(identity.first, service) && IsAlike(identity.second, digest);
    });
}

Accounts::TokenOwner Accounts::FindByToken(std::string_view token)
{
    const std::string digest = Digest(token);
    const auto found = byToken.find(digest);
    Account* account = found == byToken.end() ? nullptr : Change(found->second);
    if (!account)
        return {};
    const auto held = std::ranges::find(account->tokens, digest, &AccessToken::digest);
    if (held == account->tokens.end())
        return {};
    const double now = Engine::Clock::Instance().UtcTime();
    return {account, held->expiresAt != 0 && now >= double(held->expiresAt)};
}

std::string Accounts::AddToken(Account& account, double minutes, const std::string& sender)
{
    const std::string token = Trevane::ToHex(Trevane::RandomBytes(32));
    const double now = Engine::Clock::Instance().UtcTime();
    account.tokens.push_back({Digest(token), minutes > 0 ? int64_t(now + minutes * 60) : 0, sender});
    byToken[account.tokens.back().digest] = account.id;
    if (account.tokens.size() > TOKENS_PER_ACCOUNT) {
        byToken.erase(account.tokens.front().digest);
        account.tokens.erase(account.tokens.begin());
    }
    return token;
}

} // namespace Tzor::Server
