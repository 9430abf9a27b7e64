#pragma once
// Code that runs with a state of an animator. Every animator creates its own behaviours, and keeps them until it is
// destroyed or gets other states. A class lists its Fields and is registered next to its code; controllers name it
// without its namespaces:
//
//     static const Engine::StateBehaviourClass<Footsteps> footstepsClass;

#include "engine/scene/Handle.h"
#include "json/Json.h"

#include <memory>
#include <string_view>

namespace Engine {

class Animator;

// A number for a name, the same on every machine.
constexpr int NameHash(std::string_view name)
{
    uint32_t hash = 2166136261u;
    for (const char letter : name)
        hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619u;
    return static_cast<int>(hash);
}

struct AnimatorStateInfo
{
    std::string_view name;    // valid as long as the controller lives
    float length = 0;         // of the state's clip, in seconds
    float normalizedTime = 0; // how often the clip has played, such as 2.5 in the middle of the third time
    bool loops = false;

    bool IsName(std::string_view other) const { return name == other; }
};

// Animators have one layer, so the last argument is always 0.
class StateBehaviour : public Tracked
{
public:
    ~StateBehaviour() override = default;

    virtual void OnStateEnter(Animator&, const AnimatorStateInfo&, int /*layer*/) {}
    virtual void OnStateUpdate(Animator&, const AnimatorStateInfo&, int /*layer*/) {} // every frame, before posing
    virtual void OnStateIK(Animator&, const AnimatorStateInfo&, int /*layer*/) {} // after posing, to correct the pose
    virtual void OnStateExit(Animator&, const AnimatorStateInfo&, int /*layer*/) {}

    template <class F> static void Fields(F&) {}
};

// A behaviour as a controller's file names it: {"type_name": CLASS, FIELD: VALUE, ...}
struct StateBehaviourDescription
{
    using Factory = std::unique_ptr<StateBehaviour> (*)(const Json::Value& fields, const Json::ReadOptions&);

    Json::Value json;

    static void Register(const std::type_info& type, Factory factory);
    std::unique_ptr<StateBehaviour> Create(const Json::ReadOptions& options = {}) const; // throws Json::Error

    bool operator==(const StateBehaviourDescription&) const = default;
};

template <class T> struct StateBehaviourClass
{
    StateBehaviourClass() { StateBehaviourDescription::Register(typeid(T), &Create); }

private:
    static std::unique_ptr<StateBehaviour> Create(const Json::Value& fields, const Json::ReadOptions& options)
    {
        auto behaviour = std::make_unique<T>();
        Json::Read(fields, *behaviour, options);
        return behaviour;
    }
};

} // namespace Engine

template <> struct Json::Codec<Engine::StateBehaviourDescription>
{
    static void Read(const Value& json, Engine::StateBehaviourDescription& into, const ReadOptions& options);
    static Value Write(const Engine::StateBehaviourDescription& description, const WriteOptions& options);
};
