/*
 * Gives names numbers and stores values and keyword bits under them. Properties and keywords are
 * counted separately, and a number keeps its name for the whole run, so comparing numbers is
 * enough. The entries of ShaderValues stay sorted by property number, because Set and Find both
 * search them by halves. The typed getters build on Find.
 */
#include "graphics/materials/ShaderValues.h"

#include "engine/Log.h"

#include <deque>
#include <mutex>

namespace Engine {
namespace {

// Numbers names in the order of their first use. Any thread may call it, since materials are read on several.
class NameNumbers
{
public:
    // The first name gets 0, the next new one 1. Asking for an unknown name registers it.
    int NumberOf(std::string_view name)
    {
        const std::lock_guard lock(mutex);
        if (const auto found = numbers.find(name); found != numbers.end())
            return found->second;
        const int number = static_cast<int>(names.size());
        // The key views the string in the deque, not the caller's text, which may be gone later. A
        // deque doesn't move its elements when it grows at the end, so these views hold.
        numbers[names.emplace_back(name)] = number;
        return number;
    }

    // The reference is used after the lock is released, which works because stored names are
    // neither changed nor removed.
    const std::string& NameOf(int number)
    {
        const std::lock_guard lock(mutex);
        return names[number];
    }

private:
    std::mutex mutex;
    std::deque<std::string> names;
    std::unordered_map<std::string_view, int> numbers;
};

NameNumbers& PropertyNumbers()
{
    static NameNumbers numbers;
    return numbers;
}

NameNumbers& KeywordNumbers()
{
    static NameNumbers numbers;
    return numbers;
}

// get_if returns null for a null pointer as well as for another kind, so both cases end in the
// fallback.
template <class T> T ValueOr(const ShaderValue* value, T fallback)
{
    const T* found = std::get_if<T>(value);
    return found ? *found : fallback;
}

// Finds the first entry whose number isn't lower, which may belong to another property or be the
// end. Callers must check both.
auto PlaceOfProperty(auto& entries, ShaderProperty property)
{
    return std::ranges::lower_bound(entries, property.Id(), {}, [](const auto& entry) { return entry.first.Id(); });
}

} // namespace

ShaderProperty::ShaderProperty(std::string_view name) : id(PropertyNumbers().NumberOf(name)) {}

const std::string& ShaderProperty::Name() const
{
    return PropertyNumbers().NameOf(id);
}

Keywords::Keywords(std::initializer_list<std::string_view> keywords)
{
    for (const std::string_view keyword : keywords)
        Set(keyword, true);
}

void Keywords::Set(std::string_view keyword, bool on)
{
    const size_t number = KeywordNumbers().NumberOf(keyword);
    if (number < bits.size())
        bits[number] = on;
    else
        LogError("there are too many shader keywords for {}", keyword);
}

bool Keywords::Has(std::string_view keyword) const
{
    const size_t number = KeywordNumbers().NumberOf(keyword);
    return number < bits.size() && bits[number];
}

// Sorted by name, since the numbers depend on which keyword was used first.
std::vector<std::string> Keywords::Names() const
{
    std::vector<std::string> names;
    for (size_t number = 0; number < bits.size(); ++number)
        if (bits[number])
            names.push_back(KeywordNumbers().NameOf(static_cast<int>(number)));
    std::ranges::sort(names);
    return names;
}

// Inserts at the place found, which keeps the order: with entries 2 and 5, property 3 goes between
// them.
void ShaderValues::Set(ShaderProperty property, const ShaderValue& value)
{
    const auto place = PlaceOfProperty(entries, property);
    if (place != entries.end() && place->first == property)
        place->second = value;
    else
        entries.emplace(place, property, value);
}

const ShaderValue* ShaderValues::Find(ShaderProperty property) const
{
    const auto place = PlaceOfProperty(entries, property);
    return place != entries.end() && place->first == property ? &place->second : nullptr;
}

glm::vec4 ShaderValues::GetVector(ShaderProperty property) const
{
    return ValueOr(Find(property), glm::vec4(0));
}

glm::mat4 ShaderValues::GetMatrix(ShaderProperty property) const
{
    return ValueOr(Find(property), glm::mat4(0));
}

std::shared_ptr<const Texture> ShaderValues::GetTexture(ShaderProperty property) const
{
    return ValueOr(Find(property), AssetRef<Texture>()).Shared();
}

// AssetRef holds a texture that isn't const, so const is cast away for storage; GetTexture returns
// it as const again.
void ShaderValues::SetTexture(ShaderProperty property, const std::shared_ptr<const Texture>& value)
{
    Set(property, AssetRef<Texture>(std::const_pointer_cast<Texture>(value)));
}

ShaderGlobals& ShaderGlobals::Instance()
{
    static ShaderGlobals globals;
    return globals;
}

} // namespace Engine
