#pragma once
// Diagnostic events for the server's logs.

#include "json/Fields.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Tzor::Client::Model {

struct AnalyticsEvent
{
    std::string eventType;
    std::optional<std::string> userId; // the ids of device and user, joined; debug events only
    std::optional<std::string> object; // details; their form depends on the kind of event

    template <class F> static void Fields(F& f)
    {
        f("eventType", &AnalyticsEvent::eventType);
        f("e_user_id", &AnalyticsEvent::userId);
        f("e_object", &AnalyticsEvent::object);
    }
};

// The details of a debug event.
struct DebugAnalyticsEventData
{
    std::string className;
    std::string method;
    std::string data;
    std::string build;
    int64_t timestamp = 0; // server time, ms since 1970

    template <class F> static void Fields(F& f)
    {
        f("className", &DebugAnalyticsEventData::className);
        f("method", &DebugAnalyticsEventData::method);
        f("data", &DebugAnalyticsEventData::data);
        f("build", &DebugAnalyticsEventData::build);
        f("timestamp", &DebugAnalyticsEventData::timestamp);
    }
};

// Details of a battle clock that differs from the server's.
struct StartTimeDesync
{
    std::string matchId;
    double clientTime = 0; // ms since 1970
    double serverTime = 0;

    template <class F> static void Fields(F& f)
    {
        f("matchId", &StartTimeDesync::matchId);
        f("clientTime", &StartTimeDesync::clientTime);
        f("serverTime", &StartTimeDesync::serverTime);
    }
};

} // namespace Tzor::Client::Model
