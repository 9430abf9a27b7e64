/*
 * Keeps two separate tables from id to listeners, one for plain listeners and one for those that
 * take a payload. Registering creates the list for an id; unregistering and broadcasting only look
 * it up, so an unknown id is ignored and leaves no entry behind.
 */
#include "foundation/events/GameEventsManager.h"

namespace Tzor::Trevane {

namespace {

template <class Table, class Listener> void Remove(Table& table, std::string_view id, const Listener& listener)
{
    // The list stays even if it becomes empty: BroadcastMessage(id) must know that there was a plain listener once.
    if (const auto found = table.find(std::string(id)); found != table.end())
        found->second.Remove(listener);
}

} // namespace

GameEventsManager& GameEventsManager::Instance()
{
    static GameEventsManager instance;
    return instance;
}

void GameEventsManager::RegisterListener(std::string_view id, const PlainListener& listener)
{
    actions[std::string(id)].Add(listener);
}

void GameEventsManager::RegisterListener(std::string_view id, const PayloadListener& listener)
{
    configActions[std::string(id)].Add(listener);
}

void GameEventsManager::UnregisterListener(std::string_view id, const PlainListener& listener)
{
    Remove(actions, id, listener);
}

void GameEventsManager::UnregisterListener(std::string_view id, const PayloadListener& listener)
{
    Remove(configActions, id, listener);
}

void GameEventsManager::BroadcastMessage(std::string_view id)
{
    // The presence of the list decides, not whether it still has listeners. An id with both kinds
    // of listener therefore reaches only the plain ones here.
    if (const auto found = actions.find(std::string(id)); found != actions.end())
        found->second.Call();
    else
        BroadcastMessage(id, {});
}

void GameEventsManager::BroadcastMessage(std::string_view id, const std::any& payload)
{
    // Payload broadcasts never fall back to the plain listeners.
    if (const auto found = configActions.find(std::string(id)); found != configActions.end())
        found->second.Call(payload);
}

} // namespace Tzor::Trevane
