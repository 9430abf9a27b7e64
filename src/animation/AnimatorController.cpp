/*
 * Reads animator controllers from JSON and evaluates the conditions of their transitions. The
 * codec hands each condition text to AnimatorConditions::Parse, which keeps the text beside the
 * parsed parts, so that writing gives back what was read. FromJson first reads the whole
 * controller and then checks the targets, since a transition may lead to a state that is written
 * further down.
 */
#include "animation/AnimatorController.h"

#include "assets/AssetLoader.h"

#include <sstream>

namespace Engine {

namespace {

const AssetLoader<AnimatorController> controllerLoader(".animator");

AnimatorCondition ParseCondition(const std::string& text)
{
    // Blanks must separate the words: "kind == 2" gives a name, a comparison and a value, while
    // "kind==2" is one word and throws.
    std::istringstream words(text);
    std::string name, comparison, rest;
    float value = 0;
    words >> name;
    const bool isPlain = name.find_first_of("=<>") == std::string::npos;
    // A single word is compared with 0: "moving" holds if the parameter differs from 0, "!moving"
    // if it equals 0.
    if (isPlain && !name.empty() && !(words >> comparison))
        return name[0] == '!' ? AnimatorCondition{NameHash(name.substr(1)), '='} : AnimatorCondition{NameHash(name)};
    const bool isKnown = comparison == "==" || comparison == "!=" || comparison == "<" || comparison == ">";
    if (!isKnown || !(words >> value) || words >> rest)
        throw Json::Error(fmt::format("\"{}\" is no condition like \"moving\", \"!moving\" or \"kind == 2\"", text));
    return {NameHash(name), comparison[0], value};
}

} // namespace

bool AnimatorCondition::Holds(float actual) const
{
    if (comparison == '<' || comparison == '>')
        return comparison == '<' ? actual < value : actual > value;
    // With '!' the result is turned round: 2 against 2 gives true == false, so the condition
    // doesn't hold.
    return (actual == value) == (comparison == '=');
}

AnimatorConditions AnimatorConditions::Parse(std::string text)
{
    AnimatorConditions conditions{std::move(text)};
    std::istringstream parts(conditions.text);
    // An empty text gives no conditions, but an empty part, as in "a,,b", throws.
    for (std::string part; std::getline(parts, part, ',');)
        conditions.all.push_back(ParseCondition(part));
    return conditions;
}

int AnimatorController::IndexOf(std::string_view state) const
{
    const auto found = std::ranges::find_if(states, [state](const auto& entry) { return entry.first == state; });
    return found == states.end() ? -1 : static_cast<int>(found - states.begin());
}

std::shared_ptr<AnimatorController> AnimatorController::FromJson(const Json::Value& json,
                                                                 const Json::ReadOptions& options)
{
    const auto controller = std::make_shared<AnimatorController>();
    Json::Read(json, *controller, options);
    std::vector<std::string_view> names;
    for (const auto& entry : controller->states)
        names.push_back(entry.first);
    for (const auto& [name, state] : controller->states) {
        const auto check = [&, &name = name](const std::string& target, const char* key) {
            if (controller->IndexOf(target) >= 0)
                return;
            Json::Error error = Json::UnknownName("state", target, names);
            // The steps are added from the innermost one outward.
            for (const std::string_view step : {key, name.c_str(), "states"})
                error.Within(step);
            throw error;
        };
        for (const AnimatorTransition& way : state.to)
            check(way.state, "to");
        // An empty "next" means that there is none, whereas each entry of "to" must name a state.
        if (!state.next.empty())
            check(state.next, "next");
    }
    return controller;
}

} // namespace Engine

void Json::Codec<Engine::AnimatorConditions>::Read(const Value& json, Engine::AnimatorConditions& into,
                                                   const ReadOptions&)
{
    into = Engine::AnimatorConditions::Parse(Json::Read<std::string>(json));
}

Json::Value Json::Codec<Engine::AnimatorConditions>::Write(const Engine::AnimatorConditions& conditions,
                                                           const WriteOptions&)
{
    return boost::json::string(conditions.text);
}
