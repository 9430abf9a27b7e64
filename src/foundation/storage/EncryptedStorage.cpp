/*
 * Seals the preferences with authenticated encryption before they reach the file, and opens them
 * on the way back. Write draws a nonce, enciphers and joins the parts into one string; Decipher
 * takes that string apart in the same order and yields nothing unless the tag matches. The file
 * object gets Decipher as its test of whether stored bytes are usable, so the same check serves
 * there and in Read.
 */
#include "foundation/storage/EncryptedStorage.h"

#include "engine/Log.h"
#include "foundation/storage/Digest.h"

#include <openssl/evp.h>

#include <utility>

namespace Tzor::Trevane {

namespace {

// Stored form: HEADER, nonce, tag, enciphered bytes (AES-256 in Galois counter mode).
constexpr std::string_view HEADER = "VGP1";
// The sizes fix the layout: header in bytes 0 to 3, nonce from 4, tag from 16, enciphered bytes
// from 32. Changing one makes existing files unreadable.
constexpr size_t NONCE_SIZE = 12;
constexpr size_t TAG_SIZE = 16;

struct FreeContext
{
    void operator()(EVP_CIPHER_CTX* context) const { EVP_CIPHER_CTX_free(context); }
};
using Context = std::unique_ptr<EVP_CIPHER_CTX, FreeContext>;

const unsigned char* In(std::string_view bytes)
{
    return reinterpret_cast<const unsigned char*>(bytes.data());
}
unsigned char* Out(std::string& bytes)
{
    return reinterpret_cast<unsigned char*>(bytes.data());
}

// Enciphers or deciphers all but the tag. Null on failure.
Context Process(bool encrypt, std::string_view key, std::string_view nonce, std::string_view from, std::string& to)
{
    Context context(EVP_CIPHER_CTX_new());
    int size = 0;
    // Galois counter mode doesn't pad, so the output is exactly as long as the input.
    to.resize(from.size());
    // The first update has no output buffer, which makes OpenSSL authenticate the header without
    // enciphering it. It must come before the update with the content.
    const bool done = context &&
                      EVP_CipherInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, In(key), In(nonce), encrypt) &&
                      EVP_CipherUpdate(context.get(), nullptr, &size, In(HEADER), static_cast<int>(HEADER.size())) &&
                      EVP_CipherUpdate(context.get(), Out(to), &size, In(from), static_cast<int>(from.size()));
    return done ? std::move(context) : nullptr;
}

} // namespace

// The lambda holds this, so the object must stay at its address. The key is declared before the
// file and is thus ready whenever the file calls the test.
EncryptedStorage::EncryptedStorage(const std::filesystem::path& path, std::string key)
    : key(std::move(key)), file(path, [this](std::string_view stored) { return Decipher(stored).has_value(); })
{
}

std::optional<std::string> EncryptedStorage::Read()
{
    const std::optional<std::string> stored = file.Read();
    return stored ? Decipher(*stored) : std::nullopt;
}

std::optional<std::string> EncryptedStorage::Decipher(std::string_view rest) const
{
    // The length test keeps the cuts below within bounds. Exactly 32 bytes are valid and stand for
    // empty preferences.
    if (rest.starts_with(HEADER) && rest.size() >= HEADER.size() + NONCE_SIZE + TAG_SIZE) {
        rest.remove_prefix(HEADER.size());
        const std::string_view nonce = rest.substr(0, NONCE_SIZE);
        std::string tag(rest.substr(NONCE_SIZE, TAG_SIZE));
        rest.remove_prefix(NONCE_SIZE + TAG_SIZE);

        std::string bytes;
        const Context context = Process(false, key, nonce, rest, bytes);
        int size = 0;
        // The expected tag must be set before the final call, which compares it. Until that
        // succeeds, the deciphered bytes are unverified and mustn't leave this function. The final
        // call puts out no bytes in this mode; the tag only lends it a valid pointer.
        if (context && EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, TAG_SIZE, tag.data()) &&
            EVP_CipherFinal_ex(context.get(), Out(tag), &size) > 0)
            return bytes;
    }
    return std::nullopt;
}

bool EncryptedStorage::Write(std::string_view bytes)
{
    // Needs to be new for each write: repeating a nonce under the same key breaks this mode's
    // protection.
    const std::string nonce = RandomBytes(NONCE_SIZE);
    std::string enciphered;
    std::string tag(TAG_SIZE, '\0');
    int size = 0;
    const Context context = Process(true, key, nonce, bytes, enciphered);
    // The tag exists only after the final call, so the order matters. On failure the file isn't
    // touched.
    if (!context || !EVP_CipherFinal_ex(context.get(), Out(tag), &size) ||
        !EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, TAG_SIZE, tag.data())) {
        Engine::LogError("the preferences can't be encrypted and stay unsaved");
        return false;
    }
    return file.Write(std::string(HEADER) + nonce + tag + enciphered);
}

} // namespace Tzor::Trevane
