#pragma once
// Plays clips on its object and those below it, one at a time:
//
//     player.Play("Intro");
//     player.Queue("Idle");
//
// Switching the component off pauses it; switching the object off stops it. animation/AnimatorExtension.h waits for the
// end of a clip.

#include "animation/Clip.h"
#include "engine/scene/Codecs.h"
#include "engine/scene/Component.h"

#include <deque>

namespace Engine {

class Poser;

// An entry of a ClipPlayer: a clip, and how it is being played. Its address doesn't change while the player lives.
struct ClipState
{
    std::string name;
    std::shared_ptr<Clip> clip; // null for an empty entry
    float time = 0;             // seconds since the clip's start, also across loops; back to 0 when it stops
    float speed = 1;            // below 0 it plays backward
    float weight = 1;           // at 0 it runs without an effect
    bool enabled = false;       // whether it is playing; setting it by hand only makes Sample show the clip
    WrapMode wrap = WrapMode::DEFAULT;

    float Length() const { return clip ? clip->length : 0; }
    bool PlaysOnce() const { return wrap == WrapMode::DEFAULT || wrap == WrapMode::ONCE; }

private:
    friend class ClipPlayer;
    bool hasAdvanced = false;
};

class ClipPlayer : public Component
{
public:
    // The clips to play. Entries() is made from `clips` and `named` at its first call, so later changes to them have no
    // effect. `clip` can change at any time.
    std::vector<AssetRef<Clip>> clips;                   // played by the clips' own names
    Json::OrderedMap<std::string, AssetRef<Clip>> named; // played by these names, for clips that are shared
    AssetRef<Clip> clip;                                 // the default clip
    bool autoPlay = true;                                // plays the default clip whenever the object is switched on
    WrapMode wrap = WrapMode::DEFAULT;                   // for clips that don't name one
    bool realTime = false;                               // goes on while the game is paused

    ClipPlayer();
    ~ClipPlayer() override;

    // Plays this clip alone: stops all others, forgets the queue and shows the first pose at once. If it is already
    // playing, it goes on from where it is. False if there is no such clip. An empty name means the default clip.
    bool Play(std::string_view name = {});
    bool Replay(std::string_view name = {}); // always plays it from its beginning
    void Queue(std::string_view name);       // plays it when all before it have ended, or at once if none plays
    void Stop();                             // leaves the pose as it is
    void Stop(std::string_view name);

    bool IsPlaying() const;
    bool IsPlaying(std::string_view name) const;

    void Sample(); // poses the object at once, by the current times of all enabled entries

    int Count() const { return static_cast<int>(Entries().size()); }
    ClipState* StateAt(int index) const;           // null beyond the entries
    ClipState* State(std::string_view name) const; // null if no entry of this name has a clip
    std::deque<ClipState>& Entries() const;
    // Without a name, the entry gets that of the clip. An older entry of the same name is replaced.
    ClipState& AddClip(std::shared_ptr<Clip> added, std::string name = {});
    void SetWrap(WrapMode mode); // for all entries

    template <class F> static void Fields(F& f)
    {
        f("clips", &ClipPlayer::clips);
        f("named", &ClipPlayer::named);
        f("clip", &ClipPlayer::clip);
        f("autoPlay", &ClipPlayer::autoPlay);
        f("wrap", &ClipPlayer::wrap);
        f("realTime", &ClipPlayer::realTime);
        f.Method("Play", &ClipPlayer::ReplayDefault);
        f.Method("Play", &ClipPlayer::ReplayNamed);
        f.Method("Stop", static_cast<void (ClipPlayer::*)()>(&ClipPlayer::Stop));
    }

private:
    void OnEnable() override;
    void OnDisable() override;
    void ReplayDefault() { Replay(); }
    void ReplayNamed(const std::string& name) { Replay(name); }

    ClipState MakeEntry(std::shared_ptr<Clip> entryClip, std::string name) const;
    bool Start(ClipState* state);
    void Begin(ClipState& state);
    static void Halt(ClipState& state);
    void Show(const ClipState& state);
    void Listen();
    void OnAnimationPhase();
    void Advance(ClipState& state, float seconds);
    Poser& Posing();

    mutable std::optional<std::deque<ClipState>> entries;
    std::vector<ClipState*> queue;
    std::unique_ptr<Poser> poser;
    bool isListening = false;
    bool isPaused = false;
};

} // namespace Engine
