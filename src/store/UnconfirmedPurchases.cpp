/*
 * Keeps the unconfirmed purchases as one JSON text under a single key. Each change reads the whole
 * list, edits that copy and writes it back, so no list is held in memory between calls.
 */
#include "store/UnconfirmedPurchases.h"

#include "engine/Log.h"
#include "foundation/storage/EncryptedPlayerPrefs.h"
#include "json/Json.h"

namespace Krel {

using Tzor::Trevane::EncryptedPlayerPrefs;

namespace {

LocalPurchaseData PurchasesWithout(const std::string& receipt)
{
    LocalPurchaseData data = GetLocalPurchases();
    std::erase_if(data.purchases, [&](const LocalPurchase& purchase) { return purchase.receipt == receipt; });
    return data;
}

} // namespace

LocalPurchaseData GetLocalPurchases()
{
    const std::string text = EncryptedPlayerPrefs::GetString(LOCAL_PURCHASES_KEY);
    try {
        // An empty text means that nothing has been stored, and isn't parsed.
        return text.empty() ? LocalPurchaseData() : Json::Parse<LocalPurchaseData>(text);
    } catch (const Json::Error&) {
        Engine::LogError("the stored purchases can't be read"); // the platform still reports unconsumed purchases
        return {};
    }
}

void SaveLocalPurchases(const LocalPurchaseData& data)
{
    EncryptedPlayerPrefs::SetString(LOCAL_PURCHASES_KEY, Json::WriteText(data));
    EncryptedPlayerPrefs::Save();
}

void StoreLocalPurchase(const std::string& productId, const std::string& receipt)
{
    // Removing before appending moves a known receipt to the end: storing A again in A, B gives B,
    // A.
    LocalPurchaseData data = PurchasesWithout(receipt);
    data.purchases.push_back({productId, receipt});
    SaveLocalPurchases(data);
}

void DeleteLocalPurchase(const std::string& receipt)
{
    SaveLocalPurchases(PurchasesWithout(receipt));
}

} // namespace Krel
