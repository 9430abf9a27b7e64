/*
 * Stores each value in the preferences next to two companions: a digest of the value and the
 * number of the salt that went into it. The setters and getters all lead to the templates Set and
 * Get, which a small struct per value type adapts to the matching preference calls. The digests
 * rest on keys derived from one secret, shared by all calls. SetSecret therefore has to run before
 * the first access to values from earlier runs.
 */
#include "foundation/storage/EncryptedPlayerPrefs.h"

#include "engine/device/Preferences.h"
#include "foundation/storage/Digest.h"

#include <fmt/format.h>

#include <array>
#include <optional>

namespace Tzor::Trevane {

namespace {

// Stored salt numbers run from 0 to 5. With a smaller count, values that were stored with a
// dropped salt would read as their defaults.
constexpr int SALT_COUNT = 6;

struct Keys
{
    std::string integrity;
    std::array<std::string, SALT_COUNT> salts;

    explicit Keys(std::string_view secret) : integrity(Derive(secret, "integrity", 20))
    {
        for (int i = 0; i < SALT_COUNT; ++i)
            salts[i] = Derive(secret, fmt::format("salt {}", i), 26);
    }

    // Each purpose gives an unrelated key from the same secret. The length counts hexadecimal
    // digits, of which there are 64 to cut from. Changing a purpose or a length invalidates every
    // digest stored so far.
    static std::string Derive(std::string_view secret, std::string_view purpose, size_t length)
    {
        return ToHex(HmacSha256(secret, purpose)).substr(0, length);
    }
};

Keys& InstalledKeys()
{
    // Random keys stand in until SetSecret replaces them. They differ in each run, so digests made
    // with them match nothing later.
    static Keys keys(RandomBytes(32));
    return keys;
}

std::string CheckKey(std::string_view key)
{
    // For the key token, the companions are token_encryption_check and token_used_key.
    return fmt::format("{}_encryption_check", key);
}
std::string SaltKey(std::string_view key)
{
    return fmt::format("{}_used_key", key);
}

// Each of these structs reads and writes one type of value. Its NAME is part of what the value's digest covers.
struct Text
{
    using Value = std::string;
    // Since the type is covered, the text 5 and the number 5 have different digests, and a value
    // read as another type than it was written doesn't match.
    static constexpr std::string_view NAME = "string";
    static Value Read(std::string_view key) { return Engine::Preferences::Instance().GetString(key); }
    static void Write(std::string_view key, const Value& value)
    {
        Engine::Preferences::Instance().SetString(key, value);
    }
};

struct Integer
{
    using Value = int;
    static constexpr std::string_view NAME = "int";
    static Value Read(std::string_view key) { return Engine::Preferences::Instance().GetInt(key); }
    static void Write(std::string_view key, Value value) { Engine::Preferences::Instance().SetInt(key, value); }
};

struct Float
{
    using Value = float;
    static constexpr std::string_view NAME = "float";
    static Value Read(std::string_view key) { return Engine::Preferences::Instance().GetFloat(key); }
    static void Write(std::string_view key, Value value) { Engine::Preferences::Instance().SetFloat(key, value); }
};

template <class Kind> std::string Check(const typename Kind::Value& value, int salt)
{
    const Keys& keys = InstalledKeys();
    // The number 5 with salt 2 is digested as int, the integrity key, salts[2] and 5, joined by
    // underscores. Any change to this format invalidates the stored digests.
    return Md5(fmt::format("{}_{}_{}_{}", Kind::NAME, keys.integrity, keys.salts[salt], value));
}

template <class Kind> bool IsIntact(std::string_view key, const typename Kind::Value& value)
{
    const auto& preferences = Engine::Preferences::Instance();
    const int salt = preferences.GetInt(SaltKey(key));
    // The range has to be tested first, because the stored number is used as an index into the
    // salts.
    return salt >= 0 && salt < SALT_COUNT && Check<Kind>(value, salt) == preferences.GetString(CheckKey(key));
}

template <class Kind> void Set(std::string_view key, const typename Kind::Value& value)
{
    // Equal values alone aren't enough: a key that was never written reads as 0, and setting it to
    // 0 must still store the value and its digest.
    if (Kind::Read(key) == value && IsIntact<Kind>(key, value))
        return; // the value is already there, and writing it with another salt would only cost time
    auto& preferences = Engine::Preferences::Instance();
    // The cast keeps the index from being negative. A random byte of 200 gives salt 2.
    const int salt = static_cast<unsigned char>(RandomBytes(1)[0]) % SALT_COUNT;
    Kind::Write(key, value);
    preferences.SetString(CheckKey(key), Check<Kind>(value, salt));
    preferences.SetInt(SaltKey(key), salt);
}

template <class Kind> typename Kind::Value Get(std::string_view key, const typename Kind::Value& defaultValue)
{
    const auto value = Kind::Read(key);
    // The presence of a digest decides: with one, the value must match it or the default is
    // returned, and nothing is written.
    if (Engine::Preferences::Instance().HasKey(CheckKey(key)))
        return IsIntact<Kind>(key, value) ? value : defaultValue;
    // No digest yet, so this read also writes. A later read of the same key takes the branch
    // above.
    Set<Kind>(key, value);
    return value;
}

} // namespace

void EncryptedPlayerPrefs::SetSecret(std::string_view secret)
{
    InstalledKeys() = Keys(secret);
}

void EncryptedPlayerPrefs::SetString(std::string_view key, std::string_view value)
{
    Set<Text>(key, std::string(value));
}

void EncryptedPlayerPrefs::SetInt(std::string_view key, int value)
{
    Set<Integer>(key, value);
}

void EncryptedPlayerPrefs::SetFloat(std::string_view key, float value)
{
    Set<Float>(key, value);
}

std::string EncryptedPlayerPrefs::GetString(std::string_view key, std::string_view defaultValue)
{
    return Get<Text>(key, std::string(defaultValue));
}

int EncryptedPlayerPrefs::GetInt(std::string_view key, int defaultValue)
{
    return Get<Integer>(key, defaultValue);
}

float EncryptedPlayerPrefs::GetFloat(std::string_view key, float defaultValue)
{
    return Get<Float>(key, defaultValue);
}

bool EncryptedPlayerPrefs::HasKey(std::string_view key)
{
    // Looks for the value without testing its digest, so a key can exist and still read as the
    // default.
    return Engine::Preferences::Instance().HasKey(key);
}

void EncryptedPlayerPrefs::DeleteKey(std::string_view key)
{
    // All three entries must go. A digest left behind would make the next Get compare it with an
    // empty value and return the default.
    auto& preferences = Engine::Preferences::Instance();
    preferences.DeleteKey(key);
    preferences.DeleteKey(CheckKey(key));
    preferences.DeleteKey(SaltKey(key));
}

bool EncryptedPlayerPrefs::Save()
{
    return Engine::Preferences::Instance().Flush();
}

} // namespace Tzor::Trevane
