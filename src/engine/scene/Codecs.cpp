/*
 * Turns the engine's value types, references and event bindings into JSON and back. Plain values
 * go through the overloads of ReadParts and WriteParts, to which ValueCodec forwards. References
 * and bindings are resolved by the ReadContext behind the read options, and OnlyFitting then
 * settles on the object or component that the caller can use. Input of the wrong shape ends in a
 * Json::Error. When a tree is copied, CopyOf looks up the counterpart of an original, so that
 * copied bindings point into the new tree.
 */
#include "engine/scene/Codecs.h"

#include "engine/scene/ComponentClass.h"
#include "json/Find.h"

#include <boost/core/demangle.hpp>
#include <fmt/ranges.h>

namespace Engine {

namespace {

// A lone number counts as a list of one.
std::vector<float> ReadNumbers(const Json::Value& json, std::initializer_list<size_t> counts)
{
    const auto numbers = json.is_array() ? Json::Read<std::vector<float>>(json) : std::vector{Json::Read<float>(json)};
    if (std::ranges::count(counts, numbers.size()) == 0)
        throw Json::Error(fmt::format("{} numbers in place of {}", numbers.size(), fmt::join(counts, " or ")));
    return numbers;
}

// Overwrites just the parts that were given: [5, 6] read into (1, 2, 3) gives (5, 6, 3). Only a
// vec3 may be given in part; the other lengths need one number or all of them. The copy through
// the address of x relies on glm keeping the parts next to each other.
template <int Length> void ReadParts(const Json::Value& json, glm::vec<Length, float>& into)
{
    const auto numbers = Length == 3 ? ReadNumbers(json, {1, 2, 3}) : ReadNumbers(json, {1, Length});
    if (numbers.size() == 1)
        into = glm::vec<Length, float>(numbers[0]);
    std::ranges::copy(numbers, &into.x);
}

// The count picks the form: four numbers are a quaternion, three are Euler angles, and a lone 90
// becomes the angles (0, 0, 90). The constructor takes w first, whereas the JSON has it last.
void ReadParts(const Json::Value& json, glm::quat& into)
{
    const auto n = ReadNumbers(json, {1, 3, 4});
    if (n.size() == 4)
        into = glm::quat(n[3], n[0], n[1], n[2]);
    else
        into = FromEuler(n.size() == 1 ? glm::vec3(0, 0, n[0]) : glm::vec3(n[0], n[1], n[2]));
}

void ReadParts(const Json::Value& json, Color& into)
{
    if (const auto* text = json.if_string()) {
        const std::optional<Color> color = Color::Parse(*text);
        if (!color)
            throw Json::Error(fmt::format("\"{}\" is no colour", std::string_view(*text)));
        into = *color;
        return;
    }
    const auto n = ReadNumbers(json, {3, 4});
    // Without a fourth number the colour is opaque.
    into = {n[0], n[1], n[2], n.size() == 4 ? n[3] : 1};
}

void ReadParts(const Json::Value& json, Rect& into)
{
    const auto n = ReadNumbers(json, {4});
    into = {n[0], n[1], n[2], n[3]};
}

template <int Length> Json::Value WriteParts(const glm::vec<Length, float>& vector)
{
    return boost::json::array(&vector.x, &vector.x + Length);
}

// Four numbers are read back as a quaternion, so the rotation makes no detour through Euler
// angles.
Json::Value WriteParts(const glm::quat& rotation)
{
    return boost::json::array{rotation.x, rotation.y, rotation.z, rotation.w};
}

Json::Value WriteParts(const Color& color)
{
    return WriteParts(color.Rgba());
}

Json::Value WriteParts(const Rect& rect)
{
    return boost::json::array{rect.x, rect.y, rect.width, rect.height};
}

// Without a context this falls back to a plain ReadContext, which lists no uses and whose Resolve
// throws, so callers need no null check. The pointer went through void*, so it must have been a
// ReadContext* before, not a pointer to a derived class.
const ReadContext& ContextOf(const Json::ReadOptions& options)
{
    static const ReadContext none;
    return options.context ? *static_cast<const ReadContext*>(options.context) : none;
}

// Returns the target if it fits. Otherwise tries its components if it is an object, or its object if it is a component.
// Null if none fits.
template <class Fits> Tracked* OnlyFitting(Tracked& target, const Fits& fits)
{
    if (fits(target))
        return &target;
    const auto* object = dynamic_cast<SceneObject*>(&target);
    if (!object) {
        // The cast relies on a tracked thing being either a SceneObject or a Component.
        SceneObject& owner = static_cast<Component&>(target).Object();
        return fits(owner) ? &owner : nullptr;
    }
    std::vector<Component*> fitting = object->GetAll<Component>();
    std::erase_if(fitting, [&](Component* component) { return !fits(*component); });
    // An ambiguous reference is an error, since picking the first component would make the result
    // depend on their order.
    if (fitting.size() > 1)
        throw Json::Error(fmt::format("several components of {} fit; give one a \"component_id\"", object->name));
    return fitting.empty() ? nullptr : fitting[0];
}

// A binding as it stands in JSON. The target is optional because leaving it out has a meaning of
// its own: ReadBinding then also searches the objects above.
struct WrittenBinding
{
    std::optional<std::string> target;
    std::string method;
    Json::Value argument;

    template <class F> static void Fields(F& f)
    {
        f("target", &WrittenBinding::target);
        f("method", &WrittenBinding::method);
        f("argument", &WrittenBinding::argument);
    }
};

// Accepts an object with the fields of WrittenBinding, or a short text without an argument. The
// text is split at its last dot, so the path may contain dots itself: "Box.2/Lid.OnTap" gives the
// target "Box.2/Lid" and the method "OnTap". "OnTap" alone has no target.
WrittenBinding ReadWrittenBinding(const Json::Value& json, const Json::ReadOptions& options)
{
    WrittenBinding written;
    if (!json.is_string()) {
        Json::Read(json, written, options);
        return written;
    }
    const std::string text(json.get_string());
    const size_t dot = text.rfind('.');
    if (dot == std::string::npos)
        return {.method = text};
    return {.target = text.substr(0, dot), .method = text.substr(dot + 1)};
}

Binding ReadBinding(const Json::Value& json, const Json::ReadOptions& options, std::span<const std::type_index> types)
{
    const WrittenBinding written = ReadWrittenBinding(json, options);
    // The method and argument must be filled in before the search, because `fits` asks this
    // binding whether a candidate can take the call.
    Binding binding{.method = written.method, .argument = written.argument};
    const auto fits = [&](Tracked& candidate) {
        const auto* component = dynamic_cast<Component*>(&candidate);
        return component && binding.Fits(*component, types);
    };
    Tracked& start = ContextOf(options).Resolve(written.target.value_or("."));
    Tracked* found = OnlyFitting(start, fits);
    // With no target written, the nearest object wins: the search begins at the current one and
    // climbs until a component fits. A written target is tried alone. The cast expects "." to
    // resolve to an object, not a component.
    if (!written.target)
        for (auto* above = static_cast<SceneObject&>(start).Parent(); above && !found; above = above->Parent())
            found = OnlyFitting(*above, fits);
    if (!found)
        throw Json::Error(fmt::format("no component {} lists a method \"{}\" that can be called so",
                                      written.target ? "of \"" + *written.target + "\"" : "here or above",
                                      written.method));
    // `fits` accepts nothing but components, so the cast holds even though the search deals in
    // Tracked.
    binding.target = static_cast<Component*>(found);
    return binding;
}

} // namespace

void ReadContext::NoteUse(const Json::ReadOptions& options, std::string_view id, std::string_view kind)
{
    if (auto* uses = ContextOf(options).uses; uses && !id.empty())
        uses->push_back({std::string(id), std::string(kind)});
}

Tracked& ReadContext::Resolve(std::string_view reference) const
{
    throw Json::Error(fmt::format("\"{}\" can be referred to only within a template", reference));
}

// `fits` tests for the wanted type and `wanted` merely names it in the error. The reference may
// name an object while a component is wanted, or the reverse; OnlyFitting bridges the two.
Tracked* ReadReference(const Json::Value& json, const Json::ReadOptions& options, bool (*fits)(Tracked&),
                       const std::type_info& wanted)
{
    if (json == false)
        return nullptr;
    const auto reference = Json::Read<std::string>(json);
    if (Tracked* found = OnlyFitting(ContextOf(options).Resolve(reference), fits))
        return found;
    throw Json::Error(fmt::format("\"{}\" has no {}", reference, boost::core::demangle(wanted.name())));
}

// Gives the path of names below the root, whose own name is left out: for Lid in Chest in the root
// Room it is "Chest/Lid". A component is written as the path of its object. No target gives a JSON
// null.
Json::Value WriteReference(const Tracked* target)
{
    const auto* component = dynamic_cast<const Component*>(target);
    const auto* object = component ? &component->Object() : dynamic_cast<const SceneObject*>(target);
    if (!object)
        return nullptr;
    std::string path;
    for (const SceneObject* step = object; step->Parent(); step = step->Parent())
        path = path.empty() ? step->name : fmt::format("{}/{}", step->name, path);
    return Json::Value(boost::json::string(path));
}

Tracked* CopyOf(const Tracked* original, void* copies)
{
    if (!original || !copies)
        return nullptr;
    // The pointer must come from a Copies map, as void* carries no type to check.
    const auto& map = *static_cast<const Copies*>(copies);
    return Json::ValueOr(map, original);
}

std::vector<Binding> ReadBindings(const Json::Value& json, const Json::ReadOptions& options,
                                  std::span<const std::type_index> valueTypes)
{
    if (!json.is_array())
        return {ReadBinding(json, options, valueTypes)};
    std::vector<Binding> bindings;
    for (const Json::Value& element : json.get_array())
        bindings.push_back(ReadBinding(element, options, valueTypes));
    return bindings;
}

Json::Value WriteBindings(const std::vector<Binding>& bindings)
{
    boost::json::array list;
    // A binding whose target no longer exists yields null instead of a string, and is left out of
    // the list.
    for (const Binding& binding : bindings)
        if (const Json::Value target = WriteReference(binding.target.Get()); target.is_string())
            list.push_back(Json::Write(WrittenBinding{target.get_string().c_str(), binding.method, binding.argument}));
    return list;
}

// Everything is copied first, then the targets that have a counterpart in the new tree are
// redirected. Targets outside the copied tree stay as they are, so original and copy call the same
// component there.
void CopyBindings(const std::vector<Binding>& from, std::vector<Binding>& to, void* copies)
{
    to = from;
    for (Binding& binding : to)
        if (Tracked* copy = CopyOf(binding.target.Get(), copies))
            binding.target = static_cast<Component*>(copy);
}

template <class T> void ValueCodec<T>::Read(const Json::Value& json, T& into, const Json::ReadOptions&)
{
    ReadParts(json, into);
}

template <class T> Json::Value ValueCodec<T>::Write(const T& value, const Json::WriteOptions&)
{
    return WriteParts(value);
}

// The bodies of ValueCodec are visible only in this source file, so each type needs its
// instantiation here or linking fails. A further type also needs ReadParts, WriteParts and a Codec
// in the header.
template struct ValueCodec<glm::vec2>;
template struct ValueCodec<glm::vec3>;
template struct ValueCodec<glm::vec4>;
template struct ValueCodec<glm::quat>;
template struct ValueCodec<Color>;
template struct ValueCodec<Rect>;

} // namespace Engine
