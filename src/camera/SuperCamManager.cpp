/*
 * Drives the battle camera: each frame OnUpdate turns the elapsed time into a share of the current
 * sequence's duration and passes it to the rig with the bones of both sides. Play switches to a
 * sequence and decides whether the rig blends into it, and Finish ends one and returns to the idle
 * sequence. Completions and listeners run in the middle of these steps and may start or stop
 * sequences, so the state is set before they are called and read again afterwards. Until
 * InitializeCamera has made a rig, a started sequence waits at time 0.
 */
#include "camera/SuperCamManager.h"

#include "camera/SuperCamLoader.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "particles/LensFlare.h"

namespace {

const Engine::ComponentClasses<SuperCamManager> sequencerClass;

SuperCamSequence* SequenceNamed(std::string_view name)
{
    return SuperCamUtility::LoadAndCreateSequence(name, SuperCamUtility::GetSequenceContainer());
}

} // namespace

SuperCamController* SuperCamManager::InitializeCamera(Engine::SceneObject* container, std::string_view idleSequence,
                                                      bool useGlobalSettings)
{
    SuperCamManager* self = Existing();
    // With a living rig, the idle sequence and the settings flag passed in are ignored.
    if (!self || self->rig)
        return self ? self->rig.Get() : nullptr;
    self->useGlobalSettings = useGlobalSettings;
    self->rig = SuperCamUtility::LoadAndCreateCamera(container, {5000, 5000, 5000});
    self->current = nullptr; // the new rig has no pose to blend from
    SetIdleSequence(idleSequence, true);
    SuperCamController* made = self->rig.Get();
    if (auto* flares = made ? made->Object().GetBelow<Engine::LensFlareBatch>(Engine::Search::ALL) : nullptr) {
        const Engine::SceneObject* above = flares->Object().Parent();
        flares->gameCamera = made->Cam();
        flares->flareCamera = above ? above->Get<Engine::Camera>() : nullptr;
        flares->Refresh();
    }
    return made;
}

void SuperCamManager::SetIdleSequence(std::string_view name, bool autoPlay)
{
    SuperCamManager* self = Existing();
    if (!self || name.empty())
        return;
    // A name that can't be found leaves idle null, even without autoPlay. Finish then has nothing
    // to return to.
    self->idle = SequenceNamed(name);
    if (autoPlay && self->idle)
        self->Play(*self->idle.Get(), {});
    else if (autoPlay)
        Engine::LogError("Could not play sequence: {}", name);
}

void SuperCamManager::PlaySequence(std::string_view name, Completion onComplete)
{
    if (name.empty())
        Engine::LogError("Could not play sequence that is empty string!");
    else
        PlaySequence(SequenceNamed(name), std::move(onComplete));
}

void SuperCamManager::PlaySequence(SuperCamSequence* sequence, Completion onComplete)
{
    if (!sequence)
        Engine::LogError("Could not play sequence that is null!");
    else if (SuperCamManager* self = Existing())
        self->Play(*sequence, std::move(onComplete));
}

void SuperCamManager::StopSequence()
{
    // The flag is cleared before the completion runs, so a sequence started by the completion
    // keeps playing, and a second stop in a row does nothing.
    if (SuperCamManager* self = Existing(); self && std::exchange(self->isPlaying, false))
        self->MarkComplete();
}

void SuperCamManager::Play(SuperCamSequence& sequence, Completion onComplete)
{
    startPose.reset();
    // This has to happen while current is still the outgoing sequence: its blendWhenInterrupted
    // allows the blend, and the incoming sequence can refuse it with overrideInterruptBlend.
    if (SuperCamController* living = rig.Get(); living && current) {
        startPose = living->LastPose();
        if (current.Get()->blendWhenInterrupted && !sequence.overrideInterruptBlend)
            living->StartInterruptBlend();
        else
            living->StopInterruptBlend();
    }
    completion = std::move(onComplete);
    isComplete = isHolding = false;
    isPlaying = true;
    time = 0;
    current = &sequence;
    // Comes last because a listener may call Play again at once; anything set after this line
    // would overwrite the state of that newer sequence.
    Post(CameraEvents::ON_SEQUENCE_STARTED);
}

void SuperCamManager::OnUpdate()
{
    if (!rig || !isPlaying || !current)
        return;
    // With a duration of 1 and frames of 0.4 seconds, the shares are 0, 0.4 and 0.8. At 1.2 a
    // looping sequence restarts at 0, one that holds stays at share 1, and any other finishes.
    if (const SuperCamSequence& sequence = *current.Get(); time > sequence.Duration()) {
        if (sequence.looping) {
            time = 0;
        } else if (!sequence.holdOnFinish) {
            return Finish();
        } else if (!std::exchange(isHolding, true)) {
            // isHolding lets this happen once, although the time is past the end again in each
            // later frame. The completion may destroy the rig or the sequence, hence the check
            // that follows.
            MarkComplete();
            if (!rig || !current)
                return;
        }
    }
    // Read from current again, since the completion may have started another sequence with a
    // different duration. Duration() is at least 0.01, so the division below never meets zero.
    const float duration = current.Get()->Duration();
    time = std::min(time, duration);
    rig.Get()->UpdateCamera(time / duration, current.Get(), sides[0].bones, sides[1].bones);
    time += static_cast<float>(Engine::Clock::Instance().FrameTime());
}

void SuperCamManager::Finish()
{
    // Kept apart because the completion and Play can both change current.
    const Engine::Handle<SuperCamSequence> finished = current;
    time = 0;
    isPlaying = false;
    MarkComplete();
    if (!isPlaying && idle) // unless the completion has started another sequence
        Play(*idle.Get(), {});
    // Spares a sequence that the completion has started again, and the idle one. Without an idle
    // sequence, current still is the finished one, so it stays too.
    if (finished != current && finished != idle)
        SuperCamUtility::CleanUpSequence(finished.Get());
}

void SuperCamManager::MarkComplete()
{
    // Built before the completion runs, so that listeners hear of the sequence that ended and not
    // of one the completion has started.
    const SuperCamEventArgs event{CameraEvents::ON_SEQUENCE_COMPLETE, current};
    isComplete = true;
    // Taken out of the member before the call: it runs at most once, and a completion that it sets
    // by playing another sequence isn't lost.
    if (const Completion done = std::exchange(completion, {}))
        done(current.Get());
    Post(event);
}

void SuperCamManager::Post(const SuperCamEventArgs& event)
{
    std::erase_if(listeners, [](const auto& listener) { return !listener; });
    // Goes through a copy because listeners may register or unregister during the call. The handle
    // is checked at each step, as one listener may destroy another.
    for (const auto& listener : std::vector(listeners))
        if (ISuperCamListener* living = listener.Get())
            living->OnSuperCamEvent(event);
}

void SuperCamManager::RegisterForEvents(ISuperCamListener* listener)
{
    // Removing it first prevents a double entry; a listener that registers again moves to the end
    // of the order.
    UnregisterForEvents(listener);
    if (SuperCamManager* self = Existing())
        self->listeners.emplace_back(listener);
}

void SuperCamManager::UnregisterForEvents(ISuperCamListener* listener)
{
    if (SuperCamManager* self = Existing())
        std::erase(self->listeners, Engine::Handle(listener));
}

float SuperCamManager::RemainingPlayTime() const
{
    // The time can run past the end between two updates, such as 1.2 of 1 second, so the result is
    // kept from going below 0.
    return PlayingIdle() || !current ? 0 : std::max(current.Get()->Duration() - time, 0.f);
}

Engine::Camera* SuperCamManager::BattleCamera()
{
    return Existing() && Existing()->rig ? Existing()->rig.Get()->Cam() : nullptr;
}

SuperCamManager::Side* SuperCamManager::SideOf(PlayerTypes side)
{
    const auto index = static_cast<size_t>(side);
    // A value of PlayerTypes outside the two sides gives null, which the callers treat as nothing
    // to do.
    return Existing() && index < Existing()->sides.size() ? &Existing()->sides[index] : nullptr;
}

std::vector<SuperCamTarget*> SuperCamManager::Targets(PlayerTypes side) const
{
    std::vector<SuperCamTarget*> living;
    if (const Side* listed = SideOf(side))
        for (const auto& target : listed->targets)
            if (target)
                living.push_back(target.Get());
    return living;
}

void SuperCamManager::AddTarget(Engine::SceneObject& object)
{
    if (auto* target = object.Get<SuperCamTarget>())
        AddTarget(*target, target->targetType);
}

void SuperCamManager::AddTarget(SuperCamTarget& target, PlayerTypes side)
{
    Side* listed = SideOf(side);
    if (!listed || std::ranges::count(listed->targets, Engine::Handle(&target)) > 0)
        return;
    listed->targets.emplace_back(&target);
    // The bone is asked for once, here. Both lists must grow and shrink together, as RemoveTarget
    // finds the bone by the target's index.
    listed->bones.emplace_back(&target.TargetBone());
}

void SuperCamManager::RemoveTarget(Engine::SceneObject& object)
{
    if (auto* target = object.Get<SuperCamTarget>())
        RemoveTarget(*target, target->targetType);
}

void SuperCamManager::RemoveTarget(SuperCamTarget& target, PlayerTypes side)
{
    Side* listed = SideOf(side);
    if (!listed)
        return;
    const auto place = std::ranges::find(listed->targets, Engine::Handle(&target));
    if (place == listed->targets.end())
        return;
    // The bone goes first, because its index is computed from place, which erasing the target
    // makes invalid.
    listed->bones.erase(listed->bones.begin() + (place - listed->targets.begin()));
    listed->targets.erase(place);
}

void SuperCamManager::InitTargets(Objects players, Objects opponents)
{
    SetTargets(players, PlayerTypes::PLAYER, true);
    SetTargets(opponents, PlayerTypes::OPPONENT, true);
}

void SuperCamManager::SetTargets(Objects objects, PlayerTypes side, bool clear)
{
    Side* listed = SideOf(side);
    if (!listed)
        return;
    // Happens even if objects is empty; ClearTargets relies on this.
    if (clear)
        *listed = {};
    for (Engine::SceneObject* object : objects) {
        if (auto* target = object ? object->GetBelow<SuperCamTarget>() : nullptr) {
            target->Init(side);
            AddTarget(*target, side);
        } else if (object) {
            Engine::LogError("Actor is missing camera target component! {}", object->name);
        }
    }
}

void SuperCamManager::ClearTargets()
{
    InitTargets({}, {});
}
