/*
 * Works out stamp progress and rewards for store sections, and holds the player's events sorted by
 * start. A table ties each section to its fields, so the free functions share one set of rules,
 * and the manager applies them to the event it finds first. UpdateEvents must sort the list, since
 * both getters rely on that order.
 */
#include "data/events/StampEventsManager.h"

#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "net/client/ClientManager.h"
#include "json/Find.h"

#include <algorithm>

namespace Tzor::Client::Model {

namespace {

// Member pointers that say where a section's stamps collected, stamps needed and reward are found.
struct Stamps
{
    Section section;
    int UserStampEvent::*collected;
    int StampEvent::*needed;
    std::string StampEvent::*reward;
};

// A section without a row here has no stamps: FindStamps then gives null, which the functions
// below check.
constexpr Stamps ALL_STAMPS[] = {
    {Section::CHESTS, &UserStampEvent::chestCount, &StampEvent::chestCount, &StampEvent::chestReward},
    {Section::HARD_CURRENCY, &UserStampEvent::hcCount, &StampEvent::hcCount, &StampEvent::hcReward},
    {Section::SOFT_CURRENCY, &UserStampEvent::scCount, &StampEvent::scCount, &StampEvent::scReward},
};

const Stamps* FindStamps(Section section)
{
    return Json::FindRow(ALL_STAMPS, section, &Stamps::section);
}

} // namespace

bool CollectsStamps(const StampEvent& event, Section section)
{
    const Stamps* stamps = FindStamps(section);
    return stamps && event.*stamps->needed > 0;
}

bool HasUnclaimedReward(const UserStampEvent& event, Section section)
{
    const Stamps* stamps = FindStamps(section);
    // CollectsStamps comes first because it rules out a null row and a need of 0, which 0
    // collected stamps would otherwise meet. With 5 needed, 4 stamps aren't enough and 5 are.
    return CollectsStamps(event.stampEvent, section) && event.*stamps->collected >= event.stampEvent.*stamps->needed;
}

bool HasUnclaimedRewards(const UserStampEvent& event)
{
    return std::ranges::any_of(ALL_STAMPS,
                               [&](const Stamps& stamps) { return HasUnclaimedReward(event, stamps.section); });
}

std::string GetRewardForSection(const UserStampEvent& event, Section section)
{
    const Stamps* stamps = FindStamps(section);
    // Returns the reward whether or not it has been earned.
    return stamps ? event.stampEvent.*stamps->reward : "";
}

} // namespace Tzor::Client::Model

namespace Krel {

using namespace Tzor::Client;

void StampEventsManager::UpdateEvents(const std::optional<std::vector<UserStampEvent>>& update)
{
    if (update) {
        events = *update;
        // Events with the same start keep the order of the reply.
        std::ranges::stable_sort(events, {}, [](const UserStampEvent& event) { return event.stampEvent.startsAt; });
    }
    using namespace Tzor::Trevane;
    // Sent after the list is replaced, so listeners that ask the manager see the new events.
    GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::ON_STAMP_EVENT_UPDATED);
}

const Model::UserStampEvent* StampEventsManager::GetUnclaimedEvent() const
{
    return Json::FindRowIf(events, Model::HasUnclaimedRewards);
}

const Model::UserStampEvent* StampEventsManager::GetCurrentEvent() const
{
    // With an end of 100, a time of 100.9 is cut to 100 and the event still runs.
    const auto now = static_cast<int64_t>(ClientManager::Instance().GetUTCTime()); // an event fills its last second
    return Json::FindRowIf(events, [&](const UserStampEvent& event) {
        return event.stampEvent.startsAt <= now && now <= event.stampEvent.endsAt;
    });
}

bool StampEventsManager::HasUnclaimedRewardForSection(Section section) const
{
    const UserStampEvent* event = GetUnclaimedEvent();
    // Only the earliest event with an unclaimed reward is looked at, whatever later ones hold for
    // this section.
    return event && Model::HasUnclaimedReward(*event, section);
}

bool StampEventsManager::HasCurrentEventForSection(Section section) const
{
    const UserStampEvent* event = GetCurrentEvent();
    return event && Model::CollectsStamps(event->stampEvent, section);
}

bool StampEventsManager::EventForSection(Section section) const
{
    return HasUnclaimedRewardForSection(section) || HasCurrentEventForSection(section);
}

} // namespace Krel
