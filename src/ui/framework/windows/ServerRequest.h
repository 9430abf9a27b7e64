#pragma once
// Lets a screen wait for an answer from the server. The screen has one of these as a member for each kind of request,
// and passes the service what Expect returns:
//
//     ServerRequest search{this};
//
//     guilds.SearchGuild(query, search.Expect([this](const GuildSearchResponse& found) { Show(found); },
//                                             [this](const ResponseError&) { ShowRetry(); }));
//
// A loading view blocks input until the reply arrives. Then exactly one of the two functions is called. It may use
// `this`, since a reply is dropped if the screen has gone or has asked again meanwhile. The player has already been
// told of a failure, unless the error is a silent one. Main thread only.

#include "engine/scene/Handle.h"
#include "net/requests/Answer.h"
#include "ui/framework/windows/LoadingViewType.h"

namespace Krel::UI {

class ServerRequest
{
public:
    using OnFailure = std::function<void(const Tzor::Client::ResponseError&)>;

    // For a screen that shows the wait by itself, as a list with a spinner does.
    static constexpr std::optional<LoadingViewType> NO_VIEW = std::nullopt;

    explicit ServerRequest(Engine::Tracked* owner, std::optional<LoadingViewType> view = LoadingViewType::SERVER)
        : owner(owner), view(view)
    {
    }
    ServerRequest(const ServerRequest&) = delete;
    ServerRequest& operator=(const ServerRequest&) = delete;

    // Begins the wait. onSuccess takes the results that the service passes after the error: usually one, or none.
    template <class OnSuccess> auto Expect(OnSuccess onSuccess, OnFailure onFailure = {})
    {
        return [this, ticket = Begin(), onSuccess, onFailure](const Tzor::Client::Error& error, const auto&... result) {
            if (ticket.expired() || !Finish())
                return;
            if (!error)
                onSuccess(result...);
            else if (onFailure)
                onFailure(*error);
        };
    }

    bool IsWaiting() const { return waiting != nullptr; }
    void Cancel(); // the reply will be dropped

private:
    std::weak_ptr<void> Begin();
    bool Finish(); // false if the owner has gone

    Engine::Handle<Engine::Tracked> owner;
    std::optional<LoadingViewType> view;
    std::shared_ptr<void> waiting; // a new pointer for each request; it holds the loading view
};

} // namespace Krel::UI
