/*
 * Passes one purchase on to several services in turn: the chat, the attribution service, the
 * analytics and, under further conditions, the social network. Price and currency come from the
 * product's store information, so without it no service gets a report. The object is registered as
 * the IAnalytics service as long as it lives.
 */
#include "data/player/AnalyticsManager.h"

#include "engine/Log.h"
#include "engine/Port.h"
#include "engine/ports/Analytics.h"
#include "engine/ports/SocialNetwork.h"
#include "foundation/AnalyticsNames.h"
#include "foundation/Neighbour.h"
#include "foundation/ServiceLocator.h"
#include "foundation/Setup.h"
#include "net/client/ClientManager.h"
#include "net/neighbours/IChat.h"
#include "net/ports/Attribution.h"

#include <cmath>

namespace Krel {

using namespace Tzor::Client;
using Tzor::Trevane::Services::ServiceLocator;

namespace {

// Rounds a price to cents; half a cent is rounded to the even cent.
double RoundPrice(float price)
{
    // Widening a float shows its error: 4.99f becomes about 4.98999977, times 100 is 498.999977,
    // which rounds to 499 and gives 4.99 again.
    return std::nearbyint(static_cast<double>(price) * 100) / 100;
}

} // namespace

AnalyticsManager::AnalyticsManager()
{
    ServiceLocator::Register<IAnalytics>(*this);
}

AnalyticsManager::~AnalyticsManager()
{
    ServiceLocator::Unregister<IAnalytics>(*this);
}

void AnalyticsManager::ReportRevenueEvent(const Model::Product& product, const std::string& receipt) const
{
    using namespace Constants;
    if (!product.productInfo) {
        Engine::LogWarning("the platform's store says no price of {}", product.id);
        return;
    }
    const Model::ProductInfo& info = *product.productInfo;
    const double price = RoundPrice(info.priceVal);
    // The chat gets the product information as it is, with the price not rounded; the two reports
    // after it use the rounded price.
    Neighbour<IHostedChat>().ReportPurchase(info, receipt);
    Engine::Port<Attribution>::Get().TrackRevenue(price, info.currency);
    Engine::Port<Engine::Analytics>::Get().LogEvent(ANALYTICS_IAP_PURCHASE,
                                                    {{ANALYTICS_PARAMETER_IAP_BUNDLE_ID, info.id},
                                                     {ANALYTICS_PARAMETER_PLATFORM, ANALYTICS_VALUE_ANDROID},
                                                     {ANALYTICS_PARAMETER_CURRENCY, info.currency},
                                                     {ANALYTICS_PARAMETER_AMOUNT, price}});
    // This report needs a logged-in user and a setup that calls the server. It sends the price as
    // the store gave it, not the rounded one.
    if (ClientManager::Instance().User() && Setup::ShouldCallServer())
        Engine::Port<Engine::SocialNetwork>::Get().LogPurchase(info.priceVal, info.currency,
                                                               {{"fb_num_items", 1},
                                                                {"fb_content_type", "iap"},
                                                                {"fb_content_id", info.id},
                                                                {"fb_currency", info.currency},
                                                                {FB_IAP_PURCHASE_VALUE_KEY, info.priceVal}});
}

} // namespace Krel
