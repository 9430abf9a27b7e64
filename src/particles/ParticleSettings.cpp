/*
 * Picks random values from ranges and converts ranges from and to JSON, where equal ends are
 * written as one number.
 */
#include "particles/ParticleSettings.h"

#include "engine/Random.h"

float Engine::FloatRange::Pick() const
{
    // Equal ends draw no random number, so fixed settings leave the random sequence as it is.
    return from == to ? from : Random::Range(from, to);
}

void Json::Codec<Engine::FloatRange>::Read(const Value& json, Engine::FloatRange& into, const ReadOptions&)
{
    if (!json.is_array())
        into = Json::Read<float>(json);
    else if (const auto& ends = json.get_array(); ends.size() == 2)
        into = {Json::Read<float>(ends[0]), Json::Read<float>(ends[1])};
    else
        throw Error("a range is one number or two");
}

Json::Value Json::Codec<Engine::FloatRange>::Write(const Engine::FloatRange& range, const WriteOptions&)
{
    return range.from == range.to ? Json::Write(range.from) : Json::Write(std::vector{range.from, range.to});
}
