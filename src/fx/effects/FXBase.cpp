/*
 * Drives a list of tracks along a shared time. Play resets the time and begins the tracks,
 * UpdateState passes them the time in each step, and at the end of the length the effect waits
 * until HasFinished agrees. The listener is then told and, in the game, the object is destroyed.
 * Derived effects change the length, the stopping and the finish by overriding virtual methods,
 * which the code here calls.
 */
#include "fx/effects/FXBase.h"

#include "engine/time/Clock.h"
#include "foundation/Setup.h"
#include "fx/FXGlobals.h"

using namespace Engine;

// Not done in OnCreate, since FXManager also reads the tracks of templates, on which OnCreate never runs.
void FXBase::GatherTracks()
{
    // Set first, because ForEachTrack below would otherwise call this method again without end.
    hasGatheredTracks = true;
    if (fxTrackList.empty())
        for (FXTrack* track : Object().GetAllBelow<FXTrack>(Search::ALL))
            fxTrackList.emplace_back(track);
    ForEachTrack([this](FXTrack& track) { track.parentContainer = this; });
}

void FXBase::ForEachActiveTrack(void (FXTrack::*work)())
{
    ForEachTrack([work](FXTrack& track) {
        if (track.isActive)
            (track.*work)();
    });
}

bool FXBase::AnyActiveTrack(bool (FXTrack::*question)() const)
{
    bool answer = false;
    // Once a track has said yes, the others aren't asked.
    ForEachTrack([&](const FXTrack& track) { answer = answer || (track.isActive && (track.*question)()); });
    return answer;
}

void FXBase::SerializeIn(std::string_view effectId)
{
    if (!hasGatheredTracks)
        GatherTracks();
    // A track is known by its place in the list. Destroyed tracks still hold theirs, but CleanUp
    // moves the later ones up.
    for (size_t i = 0; i < fxTrackList.size(); i++)
        if (FXTrack* track = fxTrackList[i].Get(); track && track->isActive)
            track->SerializeEventsIn(static_cast<int>(i), effectId);
}

void FXBase::InitializeAssets(std::optional<int> team)
{
    // The team is set before Initialize, so that the tracks already know it there.
    if (team)
        ForEachTrack([&](FXTrack& track) { track.TakeTeam(*team); });
    ForEachActiveTrack(&FXTrack::Initialize);
}

void FXBase::Play()
{
    projectileIndex = 0;
    // Passing through IDLE takes the length anew from OwnLength, even if the effect was already
    // playing.
    SetFXState(FXState::IDLE);
    SetFXState(FXState::PLAYING);
}

void FXBase::Stop()
{
    ForEachActiveTrack(&FXTrack::Stop);
}

void FXBase::Reset()
{
    ForEachActiveTrack(&FXTrack::Reset);
}

void FXBase::DestroyAssets()
{
    // This can run twice, when the effect ends and again in OnDestroy.
    ForEachActiveTrack(&FXTrack::ClearPrefab);
    DropTimeScale();
}

void FXBase::OnDestroy()
{
    DestroyAssets();
    listener = nullptr;
}

void FXBase::ClearInstances(const std::type_info* trackClass)
{
    ForEachTrack([trackClass](FXTrack& track) {
        if (!trackClass || track.Class() == *trackClass)
            track.ClearPrefab();
    });
}

void FXBase::CleanUp()
{
    std::erase_if(fxTrackList, [](const auto& track) { return !track; });
}

void FXBase::SetFXState(FXState state)
{
    currentState = state;
    switch (state) {
    case FXState::IDLE:
        currentTime = 0;
        fxLength = OwnLength();
        break;
    case FXState::PLAYING:
        currentTime = 0;
        // Unlike Initialize and Reset, Begin also reaches tracks that aren't active.
        ForEachTrack([](FXTrack& track) { track.Begin(); });
        break;
    case FXState::WAIT_AFTER_PLAYING:
        if (StopsAtItsLength())
            ForEachTrack([](FXTrack& track) { track.Stop(); });
        break;
    }
}

void FXBase::UpdateTrack(float time)
{
    ForEachTrack([time](FXTrack& track) { track.UpdateTrack(time); });
}

void FXBase::Advance(float dt)
{
    // Tracks see the time before it grows: with steps of 0.1 they get 0, 0.1, 0.2, so events at
    // time 0 aren't passed over.
    UpdateTrack(currentTime);
    currentTime += dt;
}

void FXBase::UpdateIdle(float dt)
{
    if (preview) {
        Advance(dt);
        return;
    }
    ForEachTrack([this](FXTrack& track) {
        if (track.UpdatesWhileIdle())
            track.UpdateTrack(currentTime);
    });
}

void FXBase::UpdateState(float dt)
{
    switch (currentState) {
    case FXState::IDLE:
        UpdateIdle(dt);
        break;
    case FXState::PLAYING:
        Advance(dt);
        // Without Setup::fromMenu, the effect keeps playing past its length.
        if (fxLength <= currentTime && Setup::fromMenu)
            SetFXState(FXState::WAIT_AFTER_PLAYING);
        break;
    case FXState::WAIT_AFTER_PLAYING:
        if (HasFinished()) {
            Tell("OnFXEvent", {});
            if (Setup::fromMenu) {
                Object().Destroy();
                return;
            }
        }
        Advance(dt);
        break;
    }
}

void FXBase::Tell(std::string_view message, FXEventPayload payload)
{
    if (SceneObject* object = listener.Get())
        object->SendMessage(message, std::move(payload));
}

void FXBase::EmitEvent(std::string_view message, std::any value)
{
    Tell(message, {FXEventType::CUSTOM, std::move(value)});
}

void FXBase::SetTimeScale(float ts)
{
    timeScale = ts;
    if (!Setup::fromMenu || FXGlobals::isAuthoring)
        return;
    // The name is kept so that DropTimeScale can remove this effect's factor and leave those of
    // others.
    if (timeScaleName.empty())
        timeScaleName = fmt::format("effect {}", Object().Id());
    Clock::Instance().timeScale.Set(timeScaleName, ts);
}

void FXBase::DropTimeScale()
{
    // The exchange empties the name, so a second call does nothing.
    if (!timeScaleName.empty())
        Clock::Instance().timeScale.Remove(std::exchange(timeScaleName, {}));
}
