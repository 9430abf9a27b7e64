#pragma once
// The request to buy a product, the answer to a claim of stamps, and the receipts of the platform's store.

#include "model/events/StampEvent.h"
#include "model/store/ProductDrop.h"

namespace Tzor::Client::Model {

struct BuyProductRequest
{
    std::string productId;
    std::optional<std::string> receipt; // only for a purchase with real money
    bool freeToken = false;

    template <class F> static void Fields(F& f)
    {
        f("productId", &BuyProductRequest::productId);
        f("receipt", &BuyProductRequest::receipt);
        f("free_token", &BuyProductRequest::freeToken);
    }
};

struct ClaimStampEventResponse
{
    std::optional<std::vector<UserStampEvent>> stampEvents;
    std::vector<ProductDrop> drops;

    template <class F> static void Fields(F& f)
    {
        f("stamp_events", &ClaimStampEventResponse::stampEvents);
        f("drops", &ClaimStampEventResponse::drops);
    }
};

// A purchase as the platform's store describes it.
struct AndroidReceipt
{
    std::string notificationId;
    std::string orderId;
    std::string packageName;
    std::string productId;    // the platform's name of the product
    int64_t purchaseTime = 0; // UTC milliseconds
    int purchaseState = 0;

    template <class F> static void Fields(F& f)
    {
        f("notificationId", &AndroidReceipt::notificationId);
        f("orderId", &AndroidReceipt::orderId);
        f("packageName", &AndroidReceipt::packageName);
        f("productId", &AndroidReceipt::productId);
        f("purchaseTime", &AndroidReceipt::purchaseTime);
        f("purchaseState", &AndroidReceipt::purchaseState);
    }
};

// The message of the platform's store about a purchase. The receipt that the server gets is this message in Base64.
struct PurchaseMessage
{
    std::string purchaseInfo; // an AndroidReceipt as JSON
    std::string signature;    // of purchaseInfo

    template <class F> static void Fields(F& f)
    {
        f("purchaseInfo", &PurchaseMessage::purchaseInfo);
        f("signature", &PurchaseMessage::signature);
    }
};

} // namespace Tzor::Client::Model
