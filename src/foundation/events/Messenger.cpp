/*
 * Holds the part of the messenger that does not depend on parameter types: one sorted table from
 * event hash and object id to a list of listeners. The templates in the header look lists up here,
 * cast them to their own signature and report a failed cast through FailSignature.
 */
#include "foundation/events/Messenger.h"

#include <boost/core/demangle.hpp>
#include <fmt/format.h>

#include <stdexcept>
#include <typeinfo>

namespace Tzor::Trevane {

namespace {

// Looking up a list removes it if all its listeners are gone. Whenever the table has doubled, all such lists are
// removed.
constexpr size_t FEW_LISTS = 64;
// The table size at which the next Insert clears out dead lists.
size_t clearAt = FEW_LISTS;

} // namespace

std::map<MessengerInternal::Key, std::unique_ptr<MessengerInternal::List>>& MessengerInternal::Registry()
{
    static std::map<Key, std::unique_ptr<List>> registry;
    return registry;
}

uint32_t MessengerInternal::Hash(std::string_view eventName)
{
    // FNV-1a with 32 bits; the product wraps. The cast to unsigned char keeps the result the same
    // whether or not char is signed.
    uint32_t hash = 2166136261;
    for (const char character : eventName)
        hash = (hash ^ static_cast<unsigned char>(character)) * 16777619;
    return hash;
}

MessengerInternal::List* MessengerInternal::Find(Key key)
{
    const auto found = Registry().find(key);
    if (found == Registry().end())
        return nullptr;
    if (found->second->HasLiving())
        return found->second.get();
    Registry().erase(found);
    return nullptr;
}

void MessengerInternal::Insert(Key key, std::unique_ptr<List> list)
{
    auto& registry = Registry();
    if (registry.size() >= clearAt) {
        std::erase_if(registry, [](const auto& entry) { return !entry.second->HasLiving(); });
        // If 50 lists survive, the next clearing comes at 100; if 20 do, at 64. Doubling keeps the
        // cost per insert low.
        clearAt = std::max(FEW_LISTS, registry.size() * 2);
    }
    registry[key] = std::move(list);
}

void MessengerInternal::Erase(Key key)
{
    Registry().erase(key);
}

std::vector<MessengerInternal::List*> MessengerInternal::FindAll(uint32_t event)
{
    std::vector<List*> lists;
    auto& registry = Registry();
    // Keys sort by event first, so the walk can stop at the first other event.
    for (auto entry = registry.lower_bound({event, 0}); entry != registry.end() && entry->first.event == event; ++entry)
        if (entry->second->HasLiving())
            lists.push_back(entry->second.get());
    return lists;
}

void MessengerInternal::FailUnknown(uint32_t event)
{
    throw std::logic_error(fmt::format("Attempting to remove listener for unknown event {}.", event));
}

void MessengerInternal::FailSignature(Misuse misuse, uint32_t event, const List& present, const List& wanted)
{
    if (misuse == Misuse::BROADCAST)
        throw std::logic_error(fmt::format(
            "Broadcasting message {} but listeners have a different signature than the broadcaster.", event));

    const bool adding = misuse == Misuse::ADD;
    // List is polymorphic, so typeid names the actual Typed of each side, with its parameters.
    throw std::logic_error(
        fmt::format("Attempting to {} listener with inconsistent signature for event {}.  Current listeners have type "
                    "{} and listener being {} has type {}.",
                    adding ? "add" : "remove", event, boost::core::demangle(typeid(present).name()),
                    adding ? "added" : "removed", boost::core::demangle(typeid(wanted).name())));
}

} // namespace Tzor::Trevane
