#pragma once
// A motion of an object and those below it: tracks of keys, and events. Played by a ClipPlayer or an Animator; shared
// by all who play it. In JSON (NAME.clip.yaml):
//
//     {"wrap": "loop", "length": 1.5, "name": "Intro",                  all three may be left out
//      "alpha": {"0": 0, "0.12": 1},                                    a property of the clip's own object
//      "Panel.scale": {"0": 0.7, "0.25": "1 out-back"},                 of one below it, by its path or name
//      "Panel/Icon.offset": {"0": [0, 40], "0.3": "0 0 out"},
//      "Shine.position.x": [[0, -80], [1, 80, "in-out"]],               one part alone: x, y, z, w or r, g, b, a
//      "Glow.active": true,                                             constant
//      "events": {"0.25": "TriggerEvent", "0.4": ["PlayParticle 2", "TriggerEventWithId open"]}}
//
// Times are seconds. A word after a value is the ease on the way to it. One number stands for all parts of a vector;
// parts that are left out stay as they are. animation/AnimatedProperty.h lists the properties. A track whose object
// isn't there is skipped.
//
// An event is the name of a method, which is called on the components of the clip's own object. The text after the
// first blank is the argument.

#include "animation/Ease.h"
#include "engine/Asset.h"
#include "engine/Math.h"
#include "json/Json.h"

#include <vector>

namespace Engine {

class SceneObject;

enum class WrapMode
{
    DEFAULT, // as the ClipPlayer or the Animator's state says, else ONCE
    ONCE,    // ends; the objects keep its last pose
    LOOP,
    PING_PONG,
    CLAMP, // holds its last pose, and never ends
};
JSON_ENUM(WrapMode, DEFAULT, ONCE, LOOP, PING_PONG, CLAMP)

// A skeleton's tracks drive "position", "scale" and "orientation", the last with values x, y, z, w.
struct ClipTrack
{
    std::string path; // empty for the clip's own object
    std::string property;
    std::vector<float> times;          // ascending; at least one
    std::vector<glm::vec4> values;     // one for each time
    std::vector<Ease> eases;           // the ease on the way to each key; empty: all linear
    std::vector<std::string> assetIds; // used instead of the values if the property is an asset
    glm::bvec4 parts{true};            // which of the property's x, y, z and w it drives
};

struct ClipEvent
{
    float time = 0;
    std::string method;
    Json::Value argument; // null: none
};

class Clip : public Asset
{
public:
    static constexpr std::string_view KIND = "clip";

    float length = 0; // seconds
    WrapMode wrap = WrapMode::DEFAULT;
    std::vector<ClipTrack> tracks; // must not change once the clip has been played
    std::vector<ClipEvent> events; // in the order of their times

    static std::shared_ptr<Clip> FromJson(const Json::Value& json, const Json::ReadOptions& options = {});

    void AddTrack(ClipTrack track); // makes the clip longer if the track is longer

    // Poses the objects now, and sends no events. It looks up the objects each time, so a Poser is better for code that
    // runs in every frame.
    void Sample(SceneObject& root, float time) const;

    // Turns the seconds since the clip began into a time within the clip.
    float LocalTime(float time, WrapMode mode) const;

    // Sends the events between two times of playing, forward or backward. Events at the first of the two times are sent
    // only if playing has just begun.
    void SendEvents(SceneObject& root, float from, float to, WrapMode mode, bool hasJustBegun) const;
};

} // namespace Engine
