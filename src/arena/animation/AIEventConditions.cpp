/*
 * Reads the short texts that say which events a rule reacts to, and tests events against them.
 * Parse turns a text into a list of conditions once, and Matches then goes through that list for
 * each event, with Compare judging the numbers. The codecs at the end connect these sets, and
 * status effects given by name, to JSON; bad input is reported as Json::Error.
 */
#include "arena/animation/AIEventConditions.h"

#include "simulation/agents/StatusEffects.h"

#include <algorithm>
#include <sstream>

namespace Krel {

using namespace Tzor::Simulation;

namespace {

constexpr std::string_view COMPARISON_SIGNS[] = {"<", ">", "<=", ">=", "==", "!="}; // in the order of Comparison

} // namespace

bool Compare(int actual, Comparison comparison, int value)
{
    switch (comparison) {
    case Comparison::LESS:
        return actual < value;
    case Comparison::GREATER:
        return actual > value;
    case Comparison::AT_MOST:
        return actual <= value;
    case Comparison::AT_LEAST:
        return actual >= value;
    case Comparison::EQUAL:
        return actual == value;
    case Comparison::NOT_EQUAL:
        return actual != value;
    }
    // Reached when the number matches no enumerator; such a test fails.
    return false;
}

AnimEventConditionSet AnimEventConditionSet::Parse(std::string text)
{
    AnimEventConditionSet set;
    std::istringstream words(text);
    // Words are split at white space alone, so "HEALTH_PERCENT<50" is a single unknown word and
    // throws.
    for (std::string word; words >> word;) {
        const auto event = std::ranges::find(EVENT_NAMES, word, &std::pair<std::string_view, AIEventTypes>::first);
        const auto sign = std::ranges::find(COMPARISON_SIGNS, word);
        if (event != std::end(EVENT_NAMES))
            set.conditions.push_back({event->second, {}, 0});
        else if (sign != std::end(COMPARISON_SIGNS) && !set.conditions.empty() && words >> set.conditions.back().value)
            set.conditions.back().comparison = static_cast<Comparison>(sign - COMPARISON_SIGNS);
        else if (word == "&")
            set.needsAll = true;
        else if (word != "|")
            throw Json::Error(fmt::format("\"{}\" in \"{}\" is neither an event nor a test of its number", word, text));
    }
    // Moved last, because the error message above still needs the text.
    set.text = std::move(text);
    return set;
}

bool AnimEventConditionSet::Matches(const AIEvent& event) const
{
    // An empty set stops here and matches nothing, though all_of would accept an empty list.
    if (std::ranges::find(conditions, event.eventType, &Condition::eventType) == conditions.end())
        return false;
    const int* number = std::get_if<int>(&event.arg);
    const auto passes = [&](const Condition& test) {
        return !number || !test.comparison || Compare(*number, *test.comparison, test.value);
    };
    // For "HEALTH_PERCENT < 50 & HEALTH_PERCENT > 0", 30 passes both tests, while 0 fails the
    // second and the set doesn't match.
    return needsAll ? std::ranges::all_of(conditions, passes) : std::ranges::any_of(conditions, passes);
}

std::string OpponentsEffect(std::string id)
{
    constexpr std::string_view OWN = "_default";
    // Replaces every occurrence and ends because "_team1" can't form a new "_default". An id
    // without it comes back unchanged.
    for (size_t at; (at = id.find(OWN)) != std::string::npos;)
        id.replace(at, OWN.size(), "_team1");
    return id;
}

} // namespace Krel

void Json::Codec<Krel::AnimEventConditionSet>::Read(const Value& json, Krel::AnimEventConditionSet& into,
                                                    const ReadOptions&)
{
    into = Krel::AnimEventConditionSet::Parse(Json::Read<std::string>(json));
}

Json::Value Json::Codec<Krel::AnimEventConditionSet>::Write(const Krel::AnimEventConditionSet& set, const WriteOptions&)
{
    // The original text is written, so a change to the conditions alone would not be saved.
    return boost::json::string(set.text);
}

void Json::Codec<const Tzor::Simulation::StatusEffect*>::Read(const Value& json, const Effect*& into,
                                                              const ReadOptions&)
{
    const auto name = json.is_null() ? "" : Json::Read<std::string>(json);
    into = Tzor::Simulation::StatusEffects::Find(name);
    // Null and an empty name may stand for no effect, but a misspelt name fails at loading.
    if (!into && !name.empty())
        throw Json::Error(fmt::format("there is no status effect \"{}\"", name));
}

Json::Value Json::Codec<const Tzor::Simulation::StatusEffect*>::Write(const Effect* effect, const WriteOptions&)
{
    return effect ? Value(boost::json::string(effect->name)) : Value();
}
