/*
 * Parses and tests the written conditions by which rules answer an agent's events, and answers
 * questions about the length and cause of a status. A condition is parsed when its JSON is read,
 * matched against events afterwards, and written back from the text it came from. Ticks left and
 * combos come from one table that ties a status to a counter of the agent and a field of the
 * attacker; the durations in a damage order have a shorter list of their own.
 */
#include "arena/animation/AnimatorRules.h"

#include "simulation/agents/AIDamageOrder.h"
#include "simulation/maths/AIMath.h"

#include <algorithm>
#include <sstream>

namespace Krel {

using namespace Tzor::Simulation;

namespace {

constexpr std::string_view COMPARISON_SIGNS[] = {"<", ">", "<=", ">=", "==", "!="}; // in the order of Comparison

struct Status
{
    LoopTypes type;
    int (AgentView::*ticksLeft)() const;
    int AgentData::*combo; // null: every hit causes it
};

constexpr Status STATUSES[] = {
    {LoopTypes::FREEZE_DURATION, &AgentView::FreezeCount, &AgentData::freezeDurationCombo},
    {LoopTypes::STUN_DURATION, &AgentView::StunCount, &AgentData::stunDurationCombo},
    {LoopTypes::SLOW_DURATION, &AgentView::SlowCount, &AgentData::slowDurationCombo},
    {LoopTypes::BOOST_DURATION, &AgentView::BoostCount, &AgentData::boostDurationCombo},
    {LoopTypes::KNOCKBACK_DURATION, &AgentView::KnockbackCount, nullptr},
    {LoopTypes::IMMUNE_DURATION, &AgentView::ImmuneCount, &AgentData::immuneDurationCombo},
    {LoopTypes::STONE_DURATION, &AgentView::StoneCount, &AgentData::stoneDurationCombo},
    {LoopTypes::TAILWIND_DURATION, &AgentView::TailwindCount, nullptr},
    {LoopTypes::WEB_DURATION, &AgentView::WebCount, &AgentData::webDurationCombo},
};

const Status* FindStatus(LoopTypes type)
{
    const auto found = std::ranges::find(STATUSES, type, &Status::type);
    return found == std::end(STATUSES) ? nullptr : found;
}

} // namespace

bool Compare(int actual, Comparison comparison, int value)
{
    // The results stand in the order of Comparison, like COMPARISON_SIGNS, so a new comparison
    // needs the same place in both.
    const bool results[] = {(actual < value), (actual > value), actual <= value,
                            actual >= value,  actual == value,  actual != value};
    return results[static_cast<int>(comparison)];
}

// Words are split at white space, so a sign must stand apart from its number. An event name adds a
// condition without a test, and a sign with its integer completes the latest condition. For two
// events A and B, "A >= 3 & B" gives A the test >= 3, leaves B without one and sets needsAll,
// which holds for the whole set. A sign with no event before it or no integer after it ends in the
// error.
AnimEventConditionSet AnimEventConditionSet::Parse(std::string text)
{
    AnimEventConditionSet set;
    std::istringstream words(text);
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
    set.text = std::move(text);
    return set;
}

bool AnimEventConditionSet::Matches(const AIEvent& event) const
{
    // An event type that isn't listed fails whatever its number, so an empty set matches nothing.
    if (std::ranges::find(conditions, event.eventType, &Condition::eventType) == conditions.end())
        return false;
    const int* number = std::get_if<int>(&event.arg);
    const auto passes = [&](const Condition& test) {
        return !number || !test.comparison || Compare(*number, *test.comparison, test.value);
    };
    return needsAll ? std::ranges::all_of(conditions, passes) : std::ranges::any_of(conditions, passes);
}

int TicksLeft(LoopTypes status, const AgentView& agent)
{
    const Status* found = FindStatus(status);
    return found ? (agent.*found->ticksLeft)() : 0;
}

// Gives 0 both for a status outside the table and for one that every hit causes, such as
// KNOCKBACK_DURATION.
int ComboNeeded(LoopTypes status, const AgentData& attacker)
{
    const Status* found = FindStatus(status);
    return found && found->combo ? attacker.*found->combo : 0;
}

// Statuses outside this list give 0 even if STATUSES has them, as with STONE_DURATION.
int GetLoopDurationFromDamageOrder(LoopTypes status, const AIDamageOrder& order)
{
    const auto& hit = order.damageConfig;
    const std::pair<LoopTypes, int> durations[] = {
        {LoopTypes::FREEZE_DURATION, hit.freezeDuration}, {LoopTypes::STUN_DURATION, hit.stunDuration},
        {LoopTypes::SLOW_DURATION, hit.slowDuration},     {LoopTypes::BOOST_DURATION, hit.boostDuration},
        {LoopTypes::IMMUNE_DURATION, hit.immuneDuration},
    };
    for (const auto& [type, milliseconds] : durations)
        if (type == status)
            return AIMath::MilisecondsToTicks(milliseconds);
    return 0;
}

std::string OpponentsEffect(std::string id)
{
    constexpr std::string_view OWN = "_default";
    // The loop ends because the replacement doesn't contain the text searched for.
    // "ec_hit_small_default" becomes "ec_hit_small_team1".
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
    // Writing the kept text preserves the spacing and order that the parsed conditions no longer
    // hold.
    return boost::json::string(set.text);
}
