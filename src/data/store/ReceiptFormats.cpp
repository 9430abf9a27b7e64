/*
 * Encodes the billing key for a header, and reads, signs and checks purchase receipts. A receipt
 * is JSON within JSON: the outer message holds the purchase as text, beside a signature over
 * exactly that text. SignTestPurchase returns the message as plain JSON, whereas CheckTestReceipt
 * expects it in Base64, so the encoding is left to the caller.
 */
#include "data/store/ReceiptFormats.h"

#include "BuildSettings.h"
#include "foundation/storage/Digest.h"
#include "foundation/text/Base64.h"
#include "json/Json.h"

namespace Tzor::Client::Model {

namespace {

// XOR undoes itself, so this both scrambles and unscrambles: 0x41 with a pad byte of 0x20 gives
// 0x61, and that gives 0x41 again.
std::string XORCrypt(std::string text)
{
    constexpr std::string_view PAD = BuildSettings::BILLING_KEY_PAD;
    for (size_t i = 0; i < text.size(); ++i)
        text[i] ^= PAD[i % PAD.size()];
    return text;
}

std::string TestSignature(std::string_view purchaseInfo, std::string_view key)
{
    return Trevane::ToHex(Trevane::HmacSha256(key, purchaseInfo));
}

} // namespace

std::string ScrambleBillingKey(std::string_view key)
{
    return Trevane::ToBase64(XORCrypt(std::string(key)));
}

std::string UnscrambleBillingKey(std::string_view header)
{
    return XORCrypt(Trevane::FromBase64(header).value_or(""));
}

std::optional<AndroidReceipt> ParseReceipt(std::string_view message)
{
    try {
        return Json::Parse<AndroidReceipt>(Json::Parse<PurchaseMessage>(message).purchaseInfo);
    } catch (const Json::Error&) {
        return std::nullopt;
    }
}

std::string SignTestPurchase(const AndroidReceipt& purchase, std::string_view key)
{
    const std::string info = Json::WriteText(purchase);
    return Json::WriteText(PurchaseMessage{info, TestSignature(info, key)});
}

std::optional<AndroidReceipt> CheckTestReceipt(std::string_view receipt, std::string_view key)
{
    const std::string text = Trevane::FromBase64(receipt).value_or("");
    const std::optional<AndroidReceipt> purchase = ParseReceipt(text);
    // HMAC also takes an empty key, so that case is turned down here.
    if (!purchase || key.empty())
        return std::nullopt;
    // This can't throw, as ParseReceipt has already read the same text.
    const auto message = Json::Parse<PurchaseMessage>(text);
    // Digests are compared, so that the time this takes reveals nothing about the signature.
    const bool isSigned =
        Trevane::Sha256(message.signature) == Trevane::Sha256(TestSignature(message.purchaseInfo, key));
    return isSigned ? purchase : std::nullopt;
}

} // namespace Tzor::Client::Model
