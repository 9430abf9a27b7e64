/*
 * Converts vectors, rotations and references to scene objects between JSON and memory. Reading a
 * reference searches down from the top of the template, and writing one climbs from the object
 * through its parents. Wrong input ends in a Json::Error.
 */
#include "engine/Codecs.h"

#include "engine/SceneObject.h"

namespace {

// The numbers of a vector or rotation, however it stores them.
template <std::size_t Count>
void ReadNumbers(const Json::Value& json, const std::array<float*, Count>& into, const Json::ReadOptions& options)
{
    // Read into a list first, so that a wrong count throws before any part of the target has
    // changed.
    std::vector<float> numbers;
    Json::Read(json, numbers, options);
    if (numbers.size() != Count)
        throw Json::Error(fmt::format("{} numbers in place of {}", numbers.size(), Count));
    for (std::size_t i = 0; i < Count; i++)
        *into[i] = numbers[i];
}

} // namespace

namespace Engine {

SceneObject& ResolveReference(const Json::Value& path, SceneObject& top)
{
    const auto text = Json::Read<std::string>(path);
    if (text.empty())
        return top;
    if (SceneObject* object = top.Find(text))
        return *object;
    throw Json::Error(fmt::format("there is no object \"{}\"", text));
}

Json::Value WriteReference(const SceneObject& object)
{
    std::string path;
    // Stops at the object without a parent, whose name stays out of the path. For Close in Panel
    // below the top, the path grows from "Close" to "Panel/Close"; for the top itself it stays
    // empty.
    for (const SceneObject* step = &object; step->Parent(); step = step->Parent())
        path = path.empty() ? step->name : fmt::format("{}/{}", step->name, path);
    return Json::Value(boost::json::string(path));
}

} // namespace Engine

void Json::Codec<glm::vec3>::Read(const Value& json, glm::vec3& into, const ReadOptions& options)
{
    ReadNumbers<3>(json, {&into.x, &into.y, &into.z}, options);
}

Json::Value Json::Codec<glm::vec3>::Write(const glm::vec3& vector, const WriteOptions&)
{
    return boost::json::array{vector.x, vector.y, vector.z};
}

void Json::Codec<glm::quat>::Read(const Value& json, glm::quat& into, const ReadOptions& options)
{
    // Names each part, because glm's constructor takes w first while the JSON has it last. Write
    // must keep the same order.
    ReadNumbers<4>(json, {&into.x, &into.y, &into.z, &into.w}, options);
}

Json::Value Json::Codec<glm::quat>::Write(const glm::quat& rotation, const WriteOptions&)
{
    return boost::json::array{rotation.x, rotation.y, rotation.z, rotation.w};
}
