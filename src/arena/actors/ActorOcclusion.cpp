#include "arena/actors/ActorOcclusion.h"

#include "arena/actors/KrelActor.h"
#include "arena/healthbars/HealthBarController.h"

namespace Krel {

using GameplayCommon::MovementTypes;

namespace {

constexpr float BODY = 0.75f;  // a figure's width, as a share of its ring on the ground
constexpr float SLOPE = 0.73f; // tiles of ground that each tile of height hides from the camera

// Shares of a unit that are covered. From HIDDEN on the unit counts as hidden, and below SEEN_AGAIN as seen again.
// Between the two nothing changes, so that no unit flickers.
constexpr float HIDDEN = 0.5f;
constexpr float SEEN_AGAIN = 0.3f;
constexpr float BAR_MARGIN = 0.15f; // tiles; a bar this far inside a figure rises, and one this far outside sinks

// Whether the unit behind needs help to be seen. A flyer behind another flyer soon moves on by itself, but a unit
// behind a building is hidden even if it flies.
bool IsMissed(const KrelActor& behind, const KrelActor& before)
{
    const bool isBuilding = before.Data().GetMoveType() == MovementTypes::BUILDING;
    return behind.Data().GetMoveType() == MovementTypes::GROUND || (isBuilding && behind.Data().IsTroop());
}

glm::vec2 AsSeen(const glm::vec3& place)
{
    return {place.x, place.z + place.y * SLOPE};
}

} // namespace

void ActorOcclusion::Update(const std::map<int, Engine::Handle<KrelActor>>& actors)
{
    outlines.clear();
    for (const auto& [index, handle] : actors)
        if (KrelActor* actor = handle.Get(); actor && actor->Radius() > 0)
            outlines.push_back(OutlineOf(*actor));
    for (const Outline& outline : outlines) {
        outline.actor->SetHidesOthers(HidesSomebody(outline));
        PlaceBar(outline);
    }
}

ActorOcclusion::Outline ActorOcclusion::OutlineOf(KrelActor& actor)
{
    const glm::vec3 foot = actor.Foot();
    const glm::vec2 half(actor.Radius() * BODY, 0);
    return {.actor = &actor, .min = AsSeen(foot) - half, .max = AsSeen(actor.Head()) + half, .distance = foot.z};
}

float ActorOcclusion::HiddenShare(const Outline& behind, const Outline& before)
{
    if (before.distance >= behind.distance)
        return 0;
    const glm::vec2 shared = glm::min(behind.max, before.max) - glm::max(behind.min, before.min);
    const glm::vec2 size = glm::max(behind.max - behind.min, 0.1f);
    return shared.x > 0 && shared.y > 0 ? shared.x * shared.y / (size.x * size.y) : 0;
}

bool ActorOcclusion::HidesSomebody(const Outline& before) const
{
    if (before.actor->Data().GetMoveType() == MovementTypes::GROUND)
        return false;
    const float least = before.actor->HidesOthers() ? SEEN_AGAIN : HIDDEN;
    return std::ranges::any_of(outlines, [&](const Outline& behind) {
        return IsMissed(*behind.actor, *before.actor) && HiddenShare(behind, before) > least;
    });
}

void ActorOcclusion::PlaceBar(const Outline& owner) const
{
    UI::HealthBarBaseController* bar = owner.actor->HealthBarController();
    if (!bar || !bar->IsShown() || !bar->CanRise())
        return;
    const glm::vec2 place = AsSeen(bar->PlaceAtFoot());
    const float margin = bar->IsRaised() ? BAR_MARGIN : -BAR_MARGIN;
    bar->Raise(std::ranges::any_of(outlines, [&](const Outline& other) {
        return other.actor != owner.actor && other.distance < owner.distance &&
               glm::all(glm::greaterThan(place, other.min - margin)) &&
               glm::all(glm::lessThan(place, other.max + margin));
    }));
}

} // namespace Krel
