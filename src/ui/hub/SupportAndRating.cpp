/*
 * Opens the support desk with facts about the player's account and purchases. OpenSupport first
 * sets the player's identifier and then passes the configuration, in which the account data is
 * nested as custom metadata. If the desk reports that it can't show its pages, the player gets a
 * message instead.
 */
#include "ui/hub/SupportAndRating.h"

#include "data/player/PlayerRecords.h"
#include "engine/Port.h"
#include "foundation/Constants.h"
#include "foundation/text/Culture.h"
#include "foundation/text/Text.h"
#include "store/ProductsManager.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/GlobalCalloutsController.h"

namespace Krel {

namespace {

std::string ConvertUTCToString(int utcSeconds)
{
    using Tzor::Trevane::Culture;
    return Culture::Current().FormatDate(utcSeconds, "yyyy-MM-dd HH:mm:ss", Culture::Zone::UTC);
}

// The code comes from the first product of the store. It is empty as long as there is no store
// manager, no product, or no product information.
std::string StoreCurrencyCode()
{
    const ProductsManager* store = ProductsManager::Existing();
    const auto products = store ? store->Products() : decltype(store->Products())();
    return !products.empty() && products.front()->productInfo ? products.front()->productInfo->currency : "";
}

boost::json::object SupportConfiguration()
{
    const auto& user = LocalPlayer::User();
    const auto& stat = LocalPlayer::Stat();
    // The amount and the currency code are joined, so 12 and "USD" give "12(USD)", and 12 without
    // a known code gives "12()".
    return {{"enableContactUs", "after_marking_answer_unhelpful"},
            {"showSearchOnNewConversation", "yes"},
            {"showConversationResolutionQuestion", "no"},
            {"enableInAppNotification", "yes"},
            {"enableDefaultFallbackLanguage", "no"},
            {"hs-custom-metadata",
             boost::json::object{{"User Id", user.id.value_or("")},
                                 {"User Name", user.nickname.value_or("")},
                                 {"Install Date", ConvertUTCToString(user.createdAt)},
                                 {"Premium Currency", GetTotalPremiumCurrency(stat)},
                                 {"IAP Currency", fmt::format("{}({})", stat.iapCurrency, StoreCurrencyCode())},
                                 {"Last purchase date", ConvertUTCToString(stat.lastIap)}}}};
}

} // namespace

void OpenSupport()
{
    SupportDesk& desk = Engine::Port<SupportDesk>::Get();
    desk.SetUserIdentifier(LocalPlayer::User().id.value_or("") + Constants::HS_MIGRATION_USER_ID_POSTFIX);
    // The base class returns false here, so on a desktop the message is what the player gets.
    if (!desk.ShowFAQs(SupportConfiguration()))
        UI::GlobalCalloutsController::ShowMessage(Tzor::Trevane::Localize("ID_SETTINGS_NO_SUPPORT"));
}

} // namespace Krel
