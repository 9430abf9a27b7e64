/*
 * Plays clips on an object through a list of states, each with its clip, time, speed and wrap
 * mode. Begin enables a state and registers the player for the ANIMATION phase, where Advance
 * moves each enabled state on, shows it and sends its events. Once nothing plays, the next queued
 * state begins, or the player leaves the phase until it is needed again.
 */
#include "animation/ClipPlayer.h"

#include "animation/Poser.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"

namespace Engine {

static const ComponentClasses<ClipPlayer> clipPlayerClass;

ClipPlayer::ClipPlayer() = default;
ClipPlayer::~ClipPlayer() = default;

ClipState ClipPlayer::MakeEntry(std::shared_ptr<Clip> entryClip, std::string name) const
{
    ClipState state;
    state.name = name.empty() && entryClip ? entryClip->name : std::move(name);
    state.wrap = entryClip && entryClip->wrap != WrapMode::DEFAULT ? entryClip->wrap : wrap;
    state.clip = std::move(entryClip);
    return state;
}

// `queue` holds pointers to these entries. They stay valid when clips are added, because push_back
// on a deque doesn't move its elements.
std::deque<ClipState>& ClipPlayer::Entries() const
{
    if (!entries) {
        entries.emplace();
        for (const AssetRef<Clip>& entry : clips)
            entries->push_back(MakeEntry(entry.Shared(), {}));
        for (const auto& [name, entry] : named)
            entries->push_back(MakeEntry(entry.Shared(), name));
    }
    // Checked at every call, since code may set another default clip at any time.
    if (const Clip* usual = clip.Get())
        if (std::ranges::none_of(*entries, [usual](const ClipState& state) { return state.clip.get() == usual; }))
            entries->push_back(MakeEntry(clip.Shared(), {}));
    return *entries;
}

ClipState* ClipPlayer::StateAt(int index) const
{
    return index >= 0 && index < Count() ? &Entries()[index] : nullptr;
}

ClipState* ClipPlayer::State(std::string_view name) const
{
    // An empty name finds the default clip by identity, whatever it is called. Entries without a
    // clip are passed over, and the first of several equal names wins.
    for (ClipState& state : Entries())
        if (state.clip && (name.empty() ? state.clip.get() == clip.Get() : state.name == name))
            return &state;
    return nullptr;
}

ClipState& ClipPlayer::AddClip(std::shared_ptr<Clip> added, std::string name)
{
    ClipState entry = MakeEntry(std::move(added), std::move(name));
    // A nameless clip is added without a search, as an empty name would find the default clip. A
    // known entry is overwritten in place, so a queued pointer to it leads to the new clip.
    ClipState* known = entry.name.empty() ? nullptr : State(entry.name);
    return known ? *known = std::move(entry) : Entries().emplace_back(std::move(entry));
}

void ClipPlayer::SetWrap(WrapMode mode)
{
    wrap = mode;
    for (ClipState& state : Entries())
        state.wrap = mode;
}

bool ClipPlayer::Play(std::string_view name)
{
    return Start(State(name));
}

bool ClipPlayer::Replay(std::string_view name)
{
    Stop(name);
    return Play(name);
}

bool ClipPlayer::Start(ClipState* state)
{
    if (!state || !state->clip)
        return false;
    queue.clear();
    // The state itself isn't halted, so playing a clip that already runs lets it go on. Replay
    // halts it first.
    for (ClipState& other : Entries())
        if (&other != state)
            Halt(other);
    Begin(*state);
    return true;
}

void ClipPlayer::Begin(ClipState& state)
{
    // Played backward from 0, a clip that plays once would be over in its first frame, so it
    // begins at its end.
    if (!std::exchange(state.enabled, true) && state.speed < 0 && state.time <= 0)
        state.time = state.Length();
    Listen();
    Posing().Rebind(state.clip);
    if (IsEnabled())
        Show(state);
}

void ClipPlayer::Queue(std::string_view name)
{
    ClipState* state = State(name);
    if (state && IsPlaying())
        queue.push_back(state);
    else
        Start(state);
}

void ClipPlayer::Halt(ClipState& state)
{
    // Clearing hasAdvanced lets events at the very beginning be sent again the next time.
    state.enabled = state.hasAdvanced = false;
    state.time = 0;
}

void ClipPlayer::Stop()
{
    queue.clear();
    if (entries)
        std::ranges::for_each(*entries, Halt);
}

void ClipPlayer::Stop(std::string_view name)
{
    if (ClipState* state = State(name))
        Halt(*state);
}

bool ClipPlayer::IsPlaying() const
{
    return entries && std::ranges::any_of(*entries, &ClipState::enabled);
}

bool ClipPlayer::IsPlaying(std::string_view name) const
{
    const ClipState* state = State(name);
    return state && state->enabled;
}

void ClipPlayer::Sample()
{
    for (int i = 0; i < Count(); i++)
        if (const ClipState& state = *StateAt(i); state.enabled)
            Show(state);
}

void ClipPlayer::Show(const ClipState& state)
{
    if (state.clip && state.weight > 0)
        Posing().Apply(state.clip, state.clip->LocalTime(state.time, state.wrap));
}

Poser& ClipPlayer::Posing()
{
    if (!poser)
        poser = std::make_unique<Poser>(Object());
    return *poser;
}

void ClipPlayer::OnEnable()
{
    if (!std::exchange(isPaused, false) && autoPlay && !IsPlaying())
        Play();
    if (IsPlaying())
        Listen();
}

void ClipPlayer::OnDisable()
{
    // A player that is disabled while its object stays active keeps its states and goes on from
    // there in OnEnable. Otherwise everything stops and the times return to 0.
    isPaused = Object().IsActive() && IsPlaying();
    if (!isPaused)
        Stop();
}

void ClipPlayer::Listen()
{
    if (IsActive() && !std::exchange(isListening, true))
        World::Instance().At(FramePhase::ANIMATION).Add({this, &ClipPlayer::OnAnimationPhase});
}

void ClipPlayer::OnAnimationPhase()
{
    const double seconds = Clock::Instance().MotionTime(realTime);
    // The events sent by Advance may add clips or disable the player. So the size and IsActive are
    // checked in each round, and an index is used, as adding invalidates a deque's iterators.
    for (size_t i = 0; i < entries->size() && IsActive(); i++)
        if (ClipState& state = (*entries)[i]; state.enabled && state.clip)
            Advance(state, static_cast<float>(seconds));

    if (!IsPlaying() && !queue.empty()) {
        ClipState& next = *queue.front();
        queue.erase(queue.begin());
        // Start would clear the rest of the queue.
        Begin(next);
    }
    // Most players play nothing most of the time, and needn't be called in every frame.
    if (!IsPlaying() || !IsActive()) {
        isListening = false;
        World::Instance().At(FramePhase::ANIMATION).RemoveAllOf(this);
    }
}

void ClipPlayer::Advance(ClipState& state, float seconds)
{
    constexpr float ROUNDING = 1e-5f; // a sum of frames may fall short of the end by this much
    // Keeps the clip alive until its events are sent, even if one of them replaces it through
    // AddClip.
    const std::shared_ptr<Clip> playing = state.clip;
    const bool hasJustBegun = !std::exchange(state.hasAdvanced, true);
    const float from = state.time;
    float to = from + seconds * state.speed;
    // With a length of 1.5, a time of 1.499995 already counts as the end and is then set to 1.5.
    const bool ends = state.PlaysOnce() && (state.speed < 0 ? to <= ROUNDING : to >= playing->length - ROUNDING);
    if (ends)
        to = state.speed < 0 ? 0 : playing->length;
    state.time = to;
    Show(state);
    if (ends)
        Halt(state); // comes before the events, so that the last event may play the clip again
    playing->SendEvents(Object(), from, to, state.wrap, hasJustBegun);
}

} // namespace Engine
