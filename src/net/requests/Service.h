#pragma once
// The base of the classes through which screens and managers ask the game server:
//
//     void GuildService::SearchGuild(const Model::SearchGuildQuery& query, Answer<Model::GuildSearchResponse> callback)
//     {
//         Send(Endpoints::SEARCH_GUILD, query, std::move(callback));
//     }
//
// Every login makes new services, together with their Client. Reach them through ClientManager::Get and keep neither
// pointer nor reference. A service whose requests still run lives until they are answered, so its handlers may use
// `this`. After the service's login has ended, the handlers get Aborted.
//
// Before a handler runs, the reply's envelope has been applied: user, statistics, inventory, cards and decks are up to
// date. Errors have been shown.

#include "net/requests/Answer.h"
#include "net/requests/Endpoint.h"
#include "net/transport/Client.h"

#include <memory>
#include <type_traits>
#include <utility>

namespace Tzor::Client {

class Service : public std::enable_shared_from_this<Service>
{
public:
    // Before the first login, services have no client and answer Aborted.
    explicit Service(std::weak_ptr<Client> client) : client(std::move(client)) {}
    virtual ~Service() = default;
    Service(const Service&) = delete;
    Service& operator=(const Service&) = delete;

    virtual void OnStart() {}     // called when all services exist; subscribe to pushes here
    virtual void OnConnected() {} // each time that the socket has connected; subscriptions go on by themselves

protected:
    template <class Result> using ReplyHandler = Answer<QuaxResponseWrapper<Result>>;
    using Adjust = std::function<void(RequestBuilder& request)>; // sets what the Endpoint leaves open

    // The callback gets the result alone, which is an empty one if the reply has none.
    template <class Request, class Result>
    void Send(const Endpoint<Request, Result>& endpoint, const std::type_identity_t<Request>& body,
              std::type_identity_t<Answer<Result>> callback, const Adjust& adjust = {})
    {
        SendForReply(
            endpoint, body,
            [callback = std::move(callback)](const Error& error, const QuaxResponseWrapper<Result>& reply) {
                static const Result none{};
                if (callback)
                    callback(error, reply.result ? *reply.result : none);
            },
            adjust);
    }

    // The callback, if there is one, hears only whether the request succeeded.
    template <class Request, class Result>
    void Send(const Endpoint<Request, Result>& endpoint, const std::type_identity_t<Request>& body, Done callback = {})
    {
        SendForReply(endpoint, body, [callback = std::move(callback)](const Error& error, const auto&) {
            if (callback)
                callback(error);
        });
    }

    // For a request whose errors mustn't have consequences, and that is of no use later: it isn't sent again, and
    // without an answer the callback gets Aborted.
    template <class Request, class Result>
    void SendOnce(const Endpoint<Request, Result>& endpoint, const std::type_identity_t<Request>& body,
                  Done callback = {})
    {
        std::shared_ptr<RequestBuilder> request;
        Send(
            endpoint, body,
            [callback = std::move(callback)](const Error& error, const auto&) {
                if (callback)
                    callback(error);
            },
            [&](RequestBuilder& sent) { request = sent.shared_from_this(); });
        request->SendNoMore();
    }

    // For a record of which the caller keeps a copy. The callback gets the new record, or none if the copy stays valid.
    template <class Request, class Result>
    void SendForUpdate(const Endpoint<Request, Result>& endpoint, const std::type_identity_t<Request>& body,
                       std::type_identity_t<Answer<std::optional<Result>>> callback)
    {
        SendForReply(endpoint, body,
                     [callback = std::move(callback)](const Error& error, const QuaxResponseWrapper<Result>& reply) {
                         callback(error, reply.result ? std::optional<Result>(*reply.result) : std::nullopt);
                     });
    }

    // The callback gets the whole reply, to read its envelope or to see whether there is a result at all.
    template <class Request, class Result>
    void SendForReply(const Endpoint<Request, Result>& endpoint, const std::type_identity_t<Request>& body,
                      std::type_identity_t<ReplyHandler<Result>> handler, const Adjust& adjust = {})
    {
        const std::shared_ptr<RequestBuilder> request = Prepare(endpoint.path, endpoint.options);
        if constexpr (std::is_same_v<Request, Members>)
            request->Body(Json::Value(body));
        else if constexpr (!std::is_same_v<Request, NoBody>)
            request->Body(body);
        if (adjust)
            adjust(*request);

        ReplyHandler<Result> answer = [self = shared_from_this(), handler = std::move(handler)](
                                          const Error& error, const QuaxResponseWrapper<Result>& reply) {
            if (handler)
                handler(error, reply);
        };
        if (endpoint.method == Method::GET)
            request->Get<QuaxResponseWrapper<Result>>(std::move(answer));
        else
            request->Post<QuaxResponseWrapper<Result>>(std::move(answer));
    }

    // Calls the handler for each push of this event, with an error or with the payload, which may be null.
    template <class T>
    void On(const std::string& event,
            std::function<void(const Error& error, const std::shared_ptr<T>& payload)> handler)
    {
        if (const auto living = client.lock())
            living->On<T>(event, [weak = weak_from_this(), handler = std::move(handler)](const Error& error,
                                                                                         std::shared_ptr<T> payload) {
                if (const auto self = weak.lock())
                    handler(error, payload);
            });
    }

    // Ends all subscriptions to the event, also those of other services.
    void Off(const std::string& event);

    // Replaces all subscriptions to the event with this one, which skips pushes with an error or without a payload.
    template <class T> void Listen(const std::string& event, std::function<void(const T& payload)> handler)
    {
        Off(event);
        On<T>(event, [handler = std::move(handler)](const Error& error, const std::shared_ptr<T>& payload) {
            if (!error && payload)
                handler(*payload);
        });
    }

    // Null once the next login has begun.
    std::shared_ptr<Client> CurrentClient() const { return client.lock(); }
    int Latency() const; // average of the latest requests, ms

private:
    std::shared_ptr<RequestBuilder> Prepare(const char* path, const EndpointOptions& options) const;

    const std::weak_ptr<Client> client;
};

} // namespace Tzor::Client
