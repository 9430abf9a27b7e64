#pragma once
// The billing key on its way from the server to the platform's store, and the receipts that come back. Client and local
// server share this. Any thread.

#include "model/store/Purchase.h"

#include <optional>
#include <string>
#include <string_view>

namespace Tzor::Client::Model {

// Turns the billing key, which is ASCII, into the value of the header "android-key", and back.
std::string ScrambleBillingKey(std::string_view key);
std::string UnscrambleBillingKey(std::string_view header); // empty if the header isn't Base64

// The purchase that a PurchaseMessage describes. Doesn't check who has signed it. Nothing if the message can't be read.
std::optional<AndroidReceipt> ParseReceipt(std::string_view message);

// The desktop's test store signs with the billing key itself, so only the local server accepts its purchases.
// CheckTestReceipt returns nothing for a receipt that is unreadable or signed with another key.
std::string SignTestPurchase(const AndroidReceipt& purchase, std::string_view key);
std::optional<AndroidReceipt> CheckTestReceipt(std::string_view receipt, std::string_view key);

} // namespace Tzor::Client::Model
