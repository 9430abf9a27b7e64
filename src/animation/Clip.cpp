/*
 * Reads clips from JSON, poses objects with them and sends their events. FromJson takes each entry
 * without a reserved key for a track, whose name ReadTrack splits from its end into part, property
 * and path. Playing times may run on past the length: LocalTime folds them into the clip for the
 * pose, while SendEvents goes through the rounds that they span.
 */
#include "animation/Clip.h"

#include "animation/AnimatedProperty.h"
#include "animation/Poser.h"
#include "animation/WrittenKeys.h"
#include "assets/AssetLoader.h"

namespace Engine {

namespace {

const AssetLoader<Clip> clipLoader(".clip");

// Cuts off and returns the part of the text after the last dot, or the whole text if there is no dot.
std::string_view TakeLastWord(std::string_view& text)
{
    const size_t dot = text.rfind('.');
    const std::string_view word = text.substr(dot + 1);
    text = text.substr(0, dot == std::string_view::npos ? 0 : dot);
    return word;
}

int PartNamed(std::string_view word)
{
    // Both sets of letters share the places 0 to 3: "g" is found at 5, and 5 % 4 is 1, the same as
    // for "y".
    const size_t place = word.size() == 1 ? std::string_view("xyzwrgba").find(word[0]) : std::string_view::npos;
    return place == std::string_view::npos ? -1 : static_cast<int>(place % 4);
}

// Returns the key's value, and which of its parts were given.
std::pair<glm::vec4, glm::bvec4> ReadTrackValue(const WrittenKey& key, const AnimatedProperty& property, int part)
{
    using Sort = AnimatedProperty::Sort;
    if (property.sort == Sort::COLOR && part < 0 && key.values.size() == 1 && key.values[0].is_string())
        return {Json::Read<Color>(key.values[0]).Rgba(), glm::bvec4(true)};
    const std::vector<float> numbers = key.Numbers();
    const int count = static_cast<int>(numbers.size());
    if (count == 0 || count > (part < 0 ? property.size : 1))
        throw Json::Error(fmt::format("{} numbers don't fit", count));
    const glm::ivec4 indices(0, 1, 2, 3);
    if (part >= 0)
        return {glm::vec4(numbers[0]), glm::equal(indices, glm::ivec4(part))};
    // One number is the z of angles, with x and y set to 0, and fills all parts of anything else.
    if (count == 1)
        return {property.sort == Sort::ANGLES ? glm::vec4(0, 0, numbers[0], 0) : glm::vec4(numbers[0]),
                glm::bvec4(true)};
    glm::vec4 value(0);
    std::ranges::copy(numbers, &value.x);
    // For a property of size 3, two numbers mark only x and y as given, while three mark all four
    // places.
    return {value, glm::lessThan(indices, glm::ivec4(count == property.size ? 4 : count))};
}

ClipTrack ReadTrack(std::string_view name, const Json::Value& json, const Json::ReadOptions& options)
{
    std::string_view word = TakeLastWord(name);
    // A name of one word is always the property. "Shine.position.x" gives part 0, the property
    // "position" and the path "Shine".
    const int part = name.empty() ? -1 : PartNamed(word);
    if (part >= 0)
        word = TakeLastWord(name);
    const AnimatedProperty* property = AnimatedProperty::Named(word);
    if (!property)
        throw Json::UnknownName("property", word, AnimatedProperty::Names());
    if (part >= property->size)
        throw Json::Error(fmt::format("\"{}\" has no such part", word));

    ClipTrack track{.path = std::string(name), .property = std::string(word)};
    const auto addKey = [&](const WrittenKey& key) {
        track.times.push_back(key.time);
        track.eases.push_back(key.ease.value_or(Ease::LINEAR));
        if (property->sort == AnimatedProperty::Sort::ASSET) {
            track.assetIds.push_back(key.values.empty() ? "" : Json::Read<std::string>(key.values[0]));
            ReadContext::NoteUse(options, track.assetIds.back(), property->assetKind);
            return;
        }
        const auto [value, parts] = ReadTrackValue(key, *property, part);
        track.values.push_back(value);
        // A part is driven only if every key gives it: if one key has x and y and another has all,
        // the track drives x and y.
        track.parts = track.parts && parts;
    };
    // A list that doesn't begin with a list, such as [0, 40], is one constant value and becomes a
    // single key at time 0.
    const auto* list = json.if_array();
    if (json.is_object() || (list && !list->empty() && list->front().is_array()))
        ReadKeys(json, addKey);
    else
        addKey(ReadKey(0, json));
    // AddTrack reads the last time, so a track without keys, as from an empty object, must not get
    // there.
    if (track.times.empty())
        throw Json::Error("no keys");
    return track;
}

std::vector<ClipEvent> ReadClipEvents(const Json::Value& json)
{
    std::vector<ClipEvent> events;
    for (const auto& [time, calls] : Json::Read<Json::OrderedMap<std::string, Json::Value>>(json)) {
        const Json::Value list = calls.is_array() ? calls : boost::json::array(1, calls);
        for (const std::string& call : Json::Read<std::vector<std::string>>(list)) {
            // "PlayParticle 2" gives the method "PlayParticle" and the string "2" as its argument.
            // Without a blank the whole text is the method, and the argument stays null.
            const size_t blank = call.find(' ');
            events.push_back({ReadKeyTime(time), call.substr(0, blank)});
            if (blank != std::string::npos)
                events.back().argument = boost::json::string(call.substr(blank + 1));
        }
    }
    // Events at the same time keep the order in which they were written. FromJson relies on the
    // last event being the latest.
    std::ranges::stable_sort(events, {}, &ClipEvent::time);
    return events;
}

void SendClipEvent(SceneObject& root, const ClipEvent& event)
{
    for (Component* component : root.GetAll<Component>())
        Binding{component, event.method, event.argument}.Call();
}

} // namespace

std::shared_ptr<Clip> Clip::FromJson(const Json::Value& json, const Json::ReadOptions& options)
{
    if (!json.is_object())
        throw Json::Error("no object");
    const auto clip = std::make_shared<Clip>();
    std::optional<float> length;
    for (const auto& entry : json.get_object()) {
        try {
            if (entry.key() == "name") {
                Json::Read(entry.value(), clip->name);
            } else if (entry.key() == "length") {
                Json::Read(entry.value(), length);
            } else if (entry.key() == "wrap") {
                auto mode = Json::Read<std::string>(entry.value());
                std::ranges::transform(mode, mode.begin(), [](unsigned char c) { return c == '-' ? '_' : toupper(c); });
                Json::Read(boost::json::string(mode), clip->wrap);
            } else if (entry.key() == "events") {
                clip->events = ReadClipEvents(entry.value());
            } else {
                clip->AddTrack(ReadTrack(entry.key(), entry.value(), options));
            }
        } catch (Json::Error& error) {
            error.Within(entry.key());
            throw;
        }
    }
    // A written length wins, even over longer tracks. Without one, tracks up to 0.25 and an event
    // at 0.4 give 0.4.
    clip->length = length.value_or(std::max(clip->length, clip->events.empty() ? 0 : clip->events.back().time));
    return clip;
}

void Clip::AddTrack(ClipTrack track)
{
    length = std::max(length, track.times.back());
    tracks.push_back(std::move(track));
}

void Clip::Sample(SceneObject& root, float time) const
{
    // The poser doesn't outlive this call, so it doesn't need to own the clip.
    Poser(root).Apply(std::shared_ptr<const Clip>(std::shared_ptr<void>(), this), LocalTime(time, wrap));
}

float Clip::LocalTime(float time, WrapMode mode) const
{
    if (mode == WrapMode::LOOP)
        return Wrap(time, length);
    // The inner max keeps the upper limit from falling below the lower one, which std::clamp
    // doesn't allow.
    return mode == WrapMode::PING_PONG ? PingPong(time, length) : std::clamp(time, 0.f, std::max(length, 0.f));
}

void Clip::SendEvents(SceneObject& root, float from, float to, WrapMode mode, bool hasJustBegun) const
{
    if (events.empty())
        return;
    const bool repeats = length > 0 && (mode == WrapMode::LOOP || mode == WrapMode::PING_PONG);
    const int direction = to < from ? -1 : 1;
    const int firstRound = repeats ? static_cast<int>(std::floor(from / length)) : 0;
    const int lastRound = repeats ? static_cast<int>(std::floor(to / length)) : 0;
    for (int round = firstRound; round != lastRound + direction; round += direction) {
        const bool isMirrored = mode == WrapMode::PING_PONG && round % 2 != 0;
        for (size_t i = 0; i < events.size(); i++) {
            // Events go out in the order in which playing passes them: from last to first if the
            // round is mirrored or playing runs backward, but not if both are so.
            const ClipEvent& event = events[isMirrored == (direction < 0) ? i : events.size() - 1 - i];
            if (isMirrored && (event.time <= 0 || event.time >= length))
                continue; // events at the turning points are sent by the rounds that run forward
            // With a length of 2, an event at 0.5 falls at 2 + 1.5 = 3.5 in the mirrored round 1.
            const float time = float(round) * length + (isMirrored ? length - event.time : event.time);
            // `from` is left out and `to` is included, so an event that falls exactly on the end
            // of one step isn't sent again by the next.
            const bool isAhead = (time - from) * float(direction) > 0 || (hasJustBegun && time == from);
            if (isAhead && (to - time) * float(direction) >= 0)
                SendClipEvent(root, event);
        }
    }
}

} // namespace Engine
