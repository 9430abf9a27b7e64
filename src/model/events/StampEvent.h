#pragma once
// Purchases in three sections of the store collect stamps, and enough stamps of a section bring a reward. The sections
// are chests, products for hard currency (HC) and products for soft currency (SC).

#include "json/Fields.h"

#include <cstdint>
#include <string>

namespace Tzor::Client::Model {

// An event in which players collect stamps. It has up to three rewards, each with the number of stamps that it takes. A
// reward whose number is 0 isn't offered.
struct StampEvent
{
    std::string id;
    int hcCount = 0;
    std::string hcReward;
    int scCount = 0;
    std::string scReward;
    int chestCount = 0;
    std::string chestReward;
    int64_t startsAt = 0; // UTC seconds
    int64_t endsAt = 0;   // the event's last second
    bool isActive = false;

    template <class F> static void Fields(F& f)
    {
        f("_id", &StampEvent::id);
        f("hc_count", &StampEvent::hcCount);
        f("hc_reward", &StampEvent::hcReward);
        f("sc_count", &StampEvent::scCount);
        f("sc_reward", &StampEvent::scReward);
        f("chest_count", &StampEvent::chestCount);
        f("chest_reward", &StampEvent::chestReward);
        f("start_time", &StampEvent::startsAt);
        f("end_time", &StampEvent::endsAt);
        f("is_active", &StampEvent::isActive);
    }
};

// A stamp event, and how many stamps the player has collected in each section.
struct UserStampEvent
{
    std::string id;
    int hcCount = 0;
    int scCount = 0;
    int chestCount = 0;
    StampEvent stampEvent;

    template <class F> static void Fields(F& f)
    {
        f("e_id", &UserStampEvent::id);
        f("hc_count", &UserStampEvent::hcCount);
        f("sc_count", &UserStampEvent::scCount);
        f("chest_count", &UserStampEvent::chestCount);
        f("config", &UserStampEvent::stampEvent);
    }
};

} // namespace Tzor::Client::Model
