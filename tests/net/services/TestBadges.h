#pragma once
// Badges that last as long as the test.

#include "net/neighbours/IBadges.h"

#include <map>
#include <string>

struct TestBadges : Tzor::Client::IBadges
{
    void StoreNewNotification(Tzor::Events::NotificationType type, std::string_view id, Json::Value data) override
    {
        all[type].insert_or_assign(std::string(id), std::move(data));
    }
    void RemoveNotification(Tzor::Events::NotificationType type, std::string_view id) override
    {
        all[type].erase(std::string(id));
    }
    Tzor::Events::Notifications GetNotifications(Tzor::Events::NotificationType type) override { return all[type]; }

    std::string Of(Tzor::Events::NotificationType type)
    {
        std::string ids;
        for (const auto& [id, data] : all[type])
            ids += id;
        return ids;
    }

    std::map<Tzor::Events::NotificationType, Tzor::Events::Notifications> all;
};
