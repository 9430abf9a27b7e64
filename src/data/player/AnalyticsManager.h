#pragma once
// Reports purchases with real money to the services that the game works with. The functions for other reports do
// nothing. Made once at start-up, after ClientManager; main thread only.

#include "engine/SingleInstance.h"
#include "model/store/Product.h"
#include "net/neighbours/IAnalytics.h"

#include <string>

namespace Krel {

class AnalyticsManager : public Engine::SingleInstance<AnalyticsManager>, public Tzor::Client::IAnalytics
{
public:
    AnalyticsManager();
    ~AnalyticsManager() override;
    AnalyticsManager(const AnalyticsManager&) = delete;

    // A purchase that the server has confirmed, with the receipt from the server's answer.
    void ReportRevenueEvent(const Tzor::Client::Model::Product& product, const std::string& receipt) const;

    void ReportActivityEvent(const std::string& /*action*/, const std::string& /*target*/) const {}
    void ReportFunnelEvent(const std::string& /*id*/, const std::string& /*step*/, bool /*skipped*/) const {}
    void ReportUserEvent(const Tzor::Client::Model::User& /*user*/) override {}
    void ReportChatEvent(const std::string& /*channel*/, const std::string& /*guildId*/, int /*messageLength*/) const {}
};

} // namespace Krel
