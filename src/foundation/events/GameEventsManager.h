#pragma once
// Tells loosely coupled parts of the client that something happened, by a text id (GameEventsConstants.h has the shared
// ones). Lives for the whole run; main thread only. Two kinds of listener: plain ones, and ones that take a payload.
//
//     auto& events = GameEventsManager::Instance();
//     events.RegisterListener(GameEventsConstants::ON_CARD_DONATED, {this, &CardCell::OnCardDonated});
//     events.BroadcastMessage(GameEventsConstants::ON_CARD_DONATED, cardId);
//
//     void CardCell::OnCardDonated(const std::any& payload)
//     {
//         if (const auto* donated = std::any_cast<std::string>(&payload))
//
// A listener is an object and its method: registering it twice counts once, and it ends with its object.

#include "engine/events/Listeners.h"

#include <any>
#include <string>
#include <string_view>
#include <unordered_map>

namespace Tzor::Trevane {

class GameEventsManager
{
public:
    using PlainListener = Engine::Listener<>;
    using PayloadListener = Engine::Listener<const std::any&>;

    static GameEventsManager& Instance();

    void RegisterListener(std::string_view id, const PlainListener& listener);
    void RegisterListener(std::string_view id, const PayloadListener& listener);

    // For a component that only hears of the event while it is active. Called once, in its OnCreate:
    //
    //     events.RegisterWhileActive(GameEventsConstants::ON_MESSAGING_UPDATE, this, &Mailbox::Refresh);
    template <class T, class Owner, class... Args>
    void RegisterWhileActive(std::string_view id, T* component, void (Owner::*method)(Args...))
    {
        RegisterListener(id, Engine::Listener<Args...>(component, [component, method](Args... args) {
                             if (component->IsActive())
                                 (component->*method)(args...);
                         }));
    }

    void UnregisterListener(std::string_view id, const PlainListener& listener);
    void UnregisterListener(std::string_view id, const PayloadListener& listener);

    // Calls the plain listeners. If the id has never had any, calls the payload listeners instead, with an empty
    // payload.
    void BroadcastMessage(std::string_view id);

    // Calls only the payload listeners.
    void BroadcastMessage(std::string_view id, const std::any& payload);

private:
    std::unordered_map<std::string, Engine::Listeners<>> actions;
    std::unordered_map<std::string, Engine::Listeners<const std::any&>> configActions;
};

} // namespace Tzor::Trevane
