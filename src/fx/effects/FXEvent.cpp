/*
 * Keeps a registry of event classes by name and uses it to turn track data into events and back.
 * Register fills it, ReadList looks up each element's eventId, creates the event and applies the
 * element's members one by one. WriteList does the reverse from the same field descriptions. Each
 * event points to its class in the registry, which Copy and WriteList need to know its real type.
 */
#include "fx/effects/FXEvent.h"

#include "json/Find.h"

#include <boost/algorithm/string/predicate.hpp>
#include <boost/core/demangle.hpp>

#include <map>

namespace {

std::map<std::string, FXEventClass, std::less<>>& EventClasses()
{
    // Built on first use, so a class can register during static initialization in whatever order
    // the files run. Map entries don't move when others are added, so pointers to them stay valid.
    static std::map<std::string, FXEventClass, std::less<>> classes;
    return classes;
}

std::vector<std::string_view> EventClassNames()
{
    std::vector<std::string_view> names;
    // The names are views of the map's keys, not copies.
    for (const auto& [name, eventClass] : EventClasses())
        names.push_back(name);
    return names;
}

const Json::Field* FindEventField(const Json::MemberList& members, std::string_view name)
{
    // An exact match wins; only without one is a name accepted that differs in case.
    if (const Json::Field* exact = members.FindField(name))
        return exact;
    return Json::FindRowIf(members.fields, [&](const Json::Field& field) { return boost::iequals(field.name, name); });
}

// Track data writes a vector as {"x": 1, "y": 2, "z": 3}.
void ReadVectorByParts(const boost::json::object& parts, glm::vec3& into)
{
    // A part that is absent keeps its value: {"y": 2} read into (1, 1, 1) gives (1, 2, 1).
    for (int axis = 0; axis < 3; axis++)
        if (const Json::Value* part = parts.if_contains(std::string_view("xyz").substr(axis, 1)))
            Json::Read(*part, into[axis]);
}

void ApplyEventMember(FXEvent& event, std::string_view name, const Json::Value& value, bool strict)
{
    const Json::MemberList& members = FXEventClass::Of(event)->type->Members();
    const Json::Field* field = FindEventField(members, name);
    // Tested before the fields, because SetFrame also derives the trigger time from the frame.
    if (name == "Frame") {
        event.SetFrame(Json::Read<int>(value));
    } else if (field && field->type == &Json::TypeOf<glm::vec3>() && value.is_object()) {
        // Only objects are read by parts; a vector in another form goes to the general reader
        // below.
        ReadVectorByParts(value.get_object(), *static_cast<glm::vec3*>(field->In(&event)));
    } else if (field) {
        Json::ReadInto(value, field->In(&event), *field->type);
    } else if (strict) {
        std::vector<std::string_view> known;
        for (const Json::Field& other : members.fields)
            known.push_back(other.name);
        throw Json::UnknownName("key", name, known);
    }
}

} // namespace

void FXEvent::SetFrame(int frame)
{
    currentframe = frame;
    // The cast keeps the fraction of a second for frames that don't fall on a whole one.
    TriggerTime = static_cast<float>(frame) / FRAMES_PER_SECOND;
}

void FXEventClass::Register(const std::type_info& id, FXEventClass description)
{
    description.name = boost::core::demangle(id.name());
    // If the name is already registered, emplace keeps the earlier description.
    EventClasses().emplace(description.name, description);
}

const FXEventClass* FXEventClass::Find(std::string_view name)
{
    return Json::FindValue(EventClasses(), name);
}

std::unique_ptr<FXEvent> FXEventClass::Create() const
{
    auto event = construct();
    // The event keeps this pointer, so the description has to outlive it, as registered ones do.
    event->eventClass = this;
    event->eventId = name;
    return event;
}

std::unique_ptr<FXEvent> FXEventClass::Copy(const FXEvent& original)
{
    // Creating through the original's class gives the copy the same derived type, though only a
    // base reference is known here.
    auto copy = original.eventClass->Create();
    Json::CopyObject(&original, copy.get(), *original.eventClass->type);
    return copy;
}

FXEventList FXEventClass::ReadList(const Json::Value& data, bool strict)
{
    if (!data.is_array())
        throw Json::Error("track data is a list of events");
    FXEventList events;
    for (const Json::Value& element : data.get_array()) {
        const Json::Value* id = element.is_object() ? element.get_object().if_contains("eventId") : nullptr;
        const std::string_view className = id && id->is_string() ? std::string_view(id->get_string()) : "";
        const FXEventClass* eventClass = Find(className);
        if (!eventClass && strict)
            throw Json::UnknownName("event", className, EventClassNames());
        // Without `strict`, events of unknown classes are left out, so the list can be shorter
        // than the data.
        if (!eventClass)
            continue;
        events.push_back(eventClass->Create());
        for (const auto& member : element.get_object())
            ApplyEventMember(*events.back(), member.key(), member.value(), strict);
    }
    return events;
}

Json::Value FXEventClass::WriteList(const FXEventList& events)
{
    boost::json::array list;
    for (const auto& event : events) {
        const Json::TypeInfo& type = *event->eventClass->type;
        Json::Value& written = list.emplace_back(Json::WriteFrom(event.get(), type));
        // Vectors are written again as objects with x, y and z, the form that ReadVectorByParts
        // takes.
        for (const Json::Field& field : type.Members().fields)
            if (field.type == &Json::TypeOf<glm::vec3>()) {
                const auto& vector = *static_cast<const glm::vec3*>(field.In(event.get()));
                written.as_object()[field.name] = {{"x", vector.x}, {"y", vector.y}, {"z", vector.z}};
            }
    }
    return list;
}

void Json::Codec<FXTrackData>::Read(const Value& json, FXTrackData& into, const ReadOptions& options)
{
    // Text is stored as it is, without being parsed here.
    if (json.is_string()) {
        into = std::string(json.get_string());
        return;
    }
    // The events are dropped: this call only checks the list, and throws before `into` has
    // changed. What is kept is the JSON as text.
    FXEventClass::ReadList(json, options.strict);
    into = ToText(json);
}

Json::Value Json::Codec<FXTrackData>::Write(const FXTrackData& data, const WriteOptions&)
{
    // Data that was read as a list is also written as a string, which Read accepts.
    return boost::json::string(data.Text());
}
