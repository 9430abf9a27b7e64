/*
 * Sends icons one after another from around one point of the world to another, and reports each
 * arrival and the end. SpawnObjects turns the amount into a count and starts the routine Run,
 * which calls Launch for each icon and waits in between. The tween from Launch calls onArrival and
 * then Remove, which plays the icon out.
 */
#include "ui/common/callouts/FlyingIconSpawnerController.h"

#include "animation/AnimatorExtension.h"
#include "animation/Tween.h"
#include "engine/Random.h"
#include "engine/scene/ComponentClass.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/text/RichTextExtension.h"
#include "json/Find.h"

namespace Krel::UI {

static const Engine::ComponentClasses<FlyingIcon, FlyingIconSpawnerController> flyingIconClasses;

struct FlyingIconSpawnerController::Burst
{
    int count;
    glm::vec3 target;
    std::string iconPath;
    Engine::AssetRef<Engine::Sprite> sprite;
    Callback onArrival;
    Callback onComplete;
};

void FlyingIcon::Remove()
{
    StartRoutine(Tzor::Trevane::AnimatorExtension::PlayWithCallback(
        Object().Get<Engine::ClipPlayer>(), "FlyingObject_Out", [this] { Object().Destroy(); }));
}

int FlyingIconSpawnerController::GetAmountToSpawn(int amount) const
{
    // Both ends of a row belong to it. With the rows 1 to 10 for 3 icons and 11 to 50 for 8, an
    // amount of 10 gives 3. An amount of 60 is in no row and is returned as it is, so SpawnObjects
    // cuts it to defaultMaxAmount.
    const auto* range =
        Json::FindRowIf(ranges, [&](const Range& each) { return each.min <= amount && amount <= each.max; });
    return range ? range->spawn : amount;
}

int FlyingIconSpawnerController::SpawnObjects(Flight flight)
{
    Object().SetWorldPosition(flight.origin);
    // These values stay in members, which Run and Launch read anew for each icon.
    if (flight.time > 0)
        animTime = flight.time;
    if (flight.interval > 0)
        interval = flight.interval;

    if (Engine::Label* label = amountLabel.Get()) {
        label->SetText("+" + std::to_string(flight.amount));
        if (auto* player = label->Object().Get<Engine::ClipPlayer>())
            player->Replay();
    }
    const int count = std::clamp(GetAmountToSpawn(flight.amount), 0, defaultMaxAmount);
    StartRoutine(
        Run({count, flight.target, "Krel/0.0_Global/FlyingObjects/FlyingObject" + flight.objectType,
             UIPrefabsManager::LoadSprite(flight.sprite), std::move(flight.onArrival), std::move(flight.onComplete)}));
    return count;
}

// Takes the burst by value, so that the coroutine keeps its own copy. A reference would dangle
// once SpawnObjects has returned.
Engine::Routine FlyingIconSpawnerController::Run(Burst burst)
{
    Engine::Tween last;
    for (int launched = 0; launched < burst.count; ++launched) {
        last = Launch(burst);
        co_await Engine::Seconds(interval);
    }
    // The loop has also waited after the last icon. With 3 icons, an interval of 0.1 and a flight
    // of 1, the last one starts at 0.2 and lands at 1.2, and this wait ends at about 1.4.
    co_await Engine::Seconds(animTime + interval);
    co_await last; // a long frame may end the wait just before the icon arrives
    if (burst.onComplete)
        burst.onComplete();
}

// If the icon's template is missing, onArrival is still called, since callers count the arrivals.
Engine::Tween FlyingIconSpawnerController::Launch(const Burst& burst)
{
    constexpr float SCATTER = 0.5f; // world units
    auto* flying = UIPrefabsManager::Load<FlyingIcon>(burst.iconPath, container ? container.Get() : &Object());
    if (!flying) {
        if (burst.onArrival)
            CallAfter(animTime, burst.onArrival);
        return {};
    }
    if (flying->icon && burst.sprite)
        flying->icon.Get()->SetSprite(burst.sprite);
    const glm::vec3 offset{Engine::Random::Range(-SCATTER, SCATTER), Engine::Random::Range(-SCATTER, SCATTER), 0};
    flying->Object().SetWorldPosition(Object().WorldPosition() + offset);
    // The callback is copied and the icon is held by a handle, so the landing depends neither on
    // the burst nor on the icon still being there.
    return Engine::Tween::Move(flying->Object(), burst.target, animTime)
        .With(flying->easeCurve)
        .Then([icon = Engine::Handle(flying), onArrival = burst.onArrival] {
            if (onArrival)
                onArrival();
            if (icon)
                icon.Get()->Remove();
        });
}

} // namespace Krel::UI
