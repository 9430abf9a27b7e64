#pragma once
// Something that happens at a certain time of an effect. An event belongs to one track, which calls its hooks as the
// time passes (FXTrack::ProcessEvent). A class lists its fields once, for track data and for copies, and is registered
// next to its code with the tracks that it belongs on:
//
//     static const FXEventRegistration<FXHitEvent, FXHitTrack> hitEventClass;
//
// Track data is a JSON list of events: [{"eventId": "FXHitEvent", "trigger": 0.4, "duration": -1}]. The other members
// are the class's own fields, in any letter case; "Frame" sets the trigger in frames of 1/30 s.

#include "engine/scene/Codecs.h"

#include <memory>
#include <string>
#include <typeindex>
#include <vector>

class FXTrack;
struct FXEventClass;

class FXEvent
{
public:
    static constexpr float FRAMES_PER_SECOND = 30;
    static constexpr float OPEN_ENDED = -1;

    FXTrack* parentTrack = nullptr; // never null while a hook runs
    std::string eventId;            // the name of its class
    int currentframe = 0;
    float TriggerTime = 0; // seconds
    float Duration = OPEN_ENDED;
    bool hasPlayedEvent = false;

    virtual ~FXEvent() = default;

    int Frame() const { return currentframe; }
    void SetFrame(int frame);

    virtual void Initialize() {} // called once after the event is read, but not for copies
    virtual void StartEvent() {}
    virtual void UpdateEvent(float /*time*/) {}
    virtual void EndEvent() {}
    virtual void ResetEvent() {} // called when the time goes back across the event's start

    template <class F> static void Fields(F& f)
    {
        f("eventId", &FXEvent::eventId);
        f("frame", &FXEvent::currentframe);
        f("trigger", &FXEvent::TriggerTime);
        f("duration", &FXEvent::Duration);
    }

private:
    friend struct FXEventClass;

    const FXEventClass* eventClass = nullptr;
};

using FXEventList = std::vector<std::unique_ptr<FXEvent>>;

struct FXEventClass
{
    std::string name;
    const Json::TypeInfo* type;
    std::unique_ptr<FXEvent> (*construct)();
    std::vector<std::type_index> FXTrackRequired; // the tracks that may hold the event; only tools check it

    static void Register(const std::type_info& id, FXEventClass description);
    static const FXEventClass* Find(std::string_view name); // null if no class has this name
    static const FXEventClass* Of(const FXEvent& event) { return event.eventClass; }

    std::unique_ptr<FXEvent> Create() const;
    static std::unique_ptr<FXEvent> Copy(const FXEvent& original); // copies the fields, but not the state

    // Reads the events of track data. Unknown classes and members are skipped, unless `strict` is set. Throws
    // Json::Error.
    static FXEventList ReadList(const Json::Value& data, bool strict = false);
    static Json::Value WriteList(const FXEventList& events);
};

// Registers an event class. The class must derive from FXEvent alone, so that its FXEvent part begins at its address.
template <class Event, class... Tracks> struct FXEventRegistration
{
    FXEventRegistration()
    {
        FXEventClass::Register(typeid(Event),
                               {.name = {},
                                .type = &Json::TypeOf<Event>(),
                                .construct = []() -> std::unique_ptr<FXEvent> { return std::make_unique<Event>(); },
                                .FXTrackRequired = {typeid(Tracks)...}});
    }
};

// The data of a track, as a text that all copies of the track share. A template may write the list of events itself in
// place of the text; the packer then reports every unknown name in it.
class FXTrackData
{
public:
    FXTrackData() = default;
    FXTrackData(std::string json) : text(std::make_shared<const std::string>(std::move(json))) {}

    std::string_view Text() const { return text ? std::string_view(*text) : std::string_view(); }
    bool operator==(const FXTrackData& other) const { return Text() == other.Text(); }

private:
    std::shared_ptr<const std::string> text;
};

template <> struct Json::Codec<FXTrackData>
{
    static void Read(const Value& json, FXTrackData& into, const ReadOptions& options);
    static Value Write(const FXTrackData& data, const WriteOptions& options);
};
