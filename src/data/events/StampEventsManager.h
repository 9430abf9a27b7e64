#pragma once
// The player's stamp events: which one runs, and which rewards the player can claim. ProductsManager makes this object
// with the first answer of the store and registers it with the service registry; main thread only.

#include "model/events/StampEvent.h"
#include "model/store/Section.h"

#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

// Only the sections for chests, hard currency and soft currency can have stamps and rewards.
bool CollectsStamps(const StampEvent& event, Section section);
bool HasUnclaimedReward(const UserStampEvent& event, Section section);
bool HasUnclaimedRewards(const UserStampEvent& event);
std::string GetRewardForSection(const UserStampEvent& event, Section section);

} // namespace Tzor::Client::Model

namespace Krel {

class StampEventsManager
{
public:
    using UserStampEvent = Tzor::Client::Model::UserStampEvent;
    using Section = Tzor::Client::Model::Section;

    // Takes over the events of a reply; a reply without a list changes nothing. Broadcasts ON_STAMP_EVENT_UPDATED in
    // any case.
    void UpdateEvents(const std::optional<std::vector<UserStampEvent>>& update);

    // If several events fit, GetUnclaimedEvent and GetCurrentEvent return the one that starts first. Null if there is
    // none. Valid until the next update.
    const UserStampEvent* GetUnclaimedEvent() const; // the event may be over
    const UserStampEvent* GetCurrentEvent() const;

    bool HasUnclaimedRewardForSection(Section section) const;
    bool HasCurrentEventForSection(Section section) const;
    bool EventForSection(Section section) const; // whether the section shows stamps: one of the two above is true

private:
    std::vector<UserStampEvent> events; // sorted by their start
};

} // namespace Krel
