#pragma once
// Receipts of purchases that were paid for and that the server hasn't yet accepted or refused for good. They are kept
// in the protected preferences, and every change is on the disk before its call returns. Main thread only.

#include <string>
#include <vector>

namespace Krel {

inline constexpr char LOCAL_PURCHASES_KEY[] = "__local_purchases__";

struct LocalPurchase
{
    std::string productId;
    std::string receipt;

    template <class F> static void Fields(F& f)
    {
        f("ProductId", &LocalPurchase::productId);
        f("Receipt", &LocalPurchase::receipt);
    }
};

struct LocalPurchaseData
{
    std::vector<LocalPurchase> purchases; // the oldest first

    template <class F> static void Fields(F& f) { f("Purchases", &LocalPurchaseData::purchases); }
};

LocalPurchaseData GetLocalPurchases();
void SaveLocalPurchases(const LocalPurchaseData& data);

// The same receipt is kept only once, as the newest. Other receipts of the same product stay: each was paid for.
void StoreLocalPurchase(const std::string& productId, const std::string& receipt);
void DeleteLocalPurchase(const std::string& receipt);

} // namespace Krel
