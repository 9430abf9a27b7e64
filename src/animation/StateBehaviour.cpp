/*
 * Creates behaviours from JSON by the name of their class. Registration fills a table of
 * factories, normally from static objects, and Create looks the name up there and hands the
 * remaining fields to the factory. Reading a description makes a trial behaviour but keeps only
 * the JSON.
 */
#include "animation/StateBehaviour.h"

#include <boost/core/demangle.hpp>

namespace Engine {

namespace {

std::map<std::string, StateBehaviourDescription::Factory>& BehaviourFactories()
{
    // Made at the first call, so it exists even when static objects of other source files register
    // before this one is initialized.
    static std::map<std::string, StateBehaviourDescription::Factory> factories;
    return factories;
}

} // namespace

void StateBehaviourDescription::Register(const std::type_info& type, Factory factory)
{
    // Cuts off the namespaces: "Game::Footsteps" becomes "Footsteps". Without a colon, npos + 1 is
    // 0 and the whole name stays. Of two classes with the same short name, the one registered
    // later wins.
    const std::string name = boost::core::demangle(type.name());
    BehaviourFactories()[name.substr(name.rfind(':') + 1)] = factory;
}

std::unique_ptr<StateBehaviour> StateBehaviourDescription::Create(const Json::ReadOptions& options) const
{
    if (!json.is_object())
        throw Json::Error("no object");
    // A copy, because the class name is taken out and the description must keep it for Write and
    // further calls.
    boost::json::object fields = json.get_object();
    const auto name = Json::Read<std::string>(fields["type_name"]);
    fields.erase("type_name");
    if (const auto found = BehaviourFactories().find(name); found != BehaviourFactories().end())
        return found->second(fields, options);
    std::vector<std::string_view> known;
    for (const auto& entry : BehaviourFactories())
        known.push_back(entry.first);
    throw Json::UnknownName("state behaviour", name, known);
}

} // namespace Engine

void Json::Codec<Engine::StateBehaviourDescription>::Read(const Value& json, Engine::StateBehaviourDescription& into,
                                                          const ReadOptions& options)
{
    into.json = json;
    into.Create(options); // only so that a mistake in the fields is found now
}

Json::Value Json::Codec<Engine::StateBehaviourDescription>::Write(const Engine::StateBehaviourDescription& description,
                                                                  const WriteOptions&)
{
    return description.json;
}
