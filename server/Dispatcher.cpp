#include "server/Dispatcher.h"

#include "data/store/Receipts.h"
#include "engine/Log.h"
#include "engine/time/Clock.h"
#include "server/Calendar.h"
#include "server/rules/Quests.h"

namespace Tzor::Server {

using Client::ClientErrorCodes::TOKEN_EXPIRE_STATUS_CODE;

namespace {

constexpr size_t MAX_OUTCOMES = 5000;

} // namespace

void Dispatcher::FailNext(const std::string& path, Client::ResponseError error, int times)
{
    failures[path] = {std::move(error), times};
}

Answer Dispatcher::Handle(const Request& request, const SocketPtr& socket)
{
    const double startTime = Engine::Clock::Instance().RealTime();
    const Call headers{world, request, nullptr};
    const auto owner = world.accounts.FindByToken(headers.Header("tzor-token"));

    std::string key;
    if (const std::string id = headers.Header("tzor-req-id"); owner.account && !id.empty())
        key = owner.account->id + " " + id + " " + request.path;
    if (const auto known = outcomes.find(key); known != outcomes.end())
        return Wrap(known->second, startTime);

    Outcome outcome = CarryOut(request, owner);
    if (socket && outcome.player)
        world.sockets.Bind(socket, outcome.player->id);
    Answer answer = Wrap(outcome, startTime);
    if (!key.empty() && !(answer.error && answer.error->retriable))
        Remember(key, std::move(outcome));
    return answer;
}

Dispatcher::Outcome Dispatcher::CarryOut(const Request& request, const Accounts::TokenOwner& owner)
{
    Call call{world, request, owner.expired ? nullptr : owner.account};
    Outcome outcome{.reply = CallHandler(call, owner.expired), .id = NewId(), .newToken = call.newToken};
    if (call.account) {
        Account& player = call.Player();
        outcome.player = &player;
        if (!outcome.reply.error && !FindEndpoint(request.path)->isSentOnce)
            outcome.parts = {player.user.TakeChange(), player.stat.TakeChange(), player.inventory.TakeChange(),
                             player.deck.TakeChange(), player.cards.TakeChange()};
    }
    return outcome;
}

Reply Dispatcher::CallHandler(Call& call, bool tokenExpired)
{
    const std::string& path = call.request.path;
    if (const auto failure = failures.find(path); failure != failures.end() && failure->second.times > 0) {
        --failure->second.times;
        return failure->second.error;
    }
    const Endpoint* endpoint = FindEndpoint(path);
    if (!endpoint)
        return Client::ResponseError{.message = "ID_ERROR_PROCESSING_REQUEST", .statusCode = 404, .silent = true};
    if (endpoint->access == Access::PLAYERS && !call.account) {
        const bool hadToken = tokenExpired || !call.Header("tzor-token").empty();
        return Refuse(hadToken ? TOKEN_EXPIRE_STATUS_CODE : 401, "ID_ERROR_INVALID_SESSION");
    }
    try {
        if (endpoint->access != Access::PLAYERS)
            return endpoint->handler(call);
        const auto reached = ListReached(world, call.Player());
        Reply reply = endpoint->handler(call);
        if (call.account)
            AnnounceReached(world, call.Player(), reached);
        return reply;
    } catch (const Json::Error& error) {
        Engine::LogWarning("{}: {}", path, error.what());
        return Refuse();
    }
}

Answer Dispatcher::Wrap(const Outcome& outcome, double startTime) const
{
    Client::BaseResponseWrapper envelope{
        .gamedata = world.content.Descriptor(),
        .ts = static_cast<double>(UtcMilliseconds()),
        .responseId = outcome.id,
        .processingTimeMs = float((Engine::Clock::Instance().RealTime() - startTime) * 1000),
    };
    if (const Account* player = outcome.player) {
        if (outcome.parts.user)
            envelope.user = *player->user;
        if (outcome.parts.stat)
            envelope.stat = *player->stat;
        if (outcome.parts.inventory)
            envelope.inventory = *player->inventory;
        if (outcome.parts.deck)
            envelope.deck = *player->deck;
        if (outcome.parts.cards)
            envelope.card = *player->cards;
    }
    if (!outcome.newToken.empty()) {
        envelope.headers["token"] = outcome.newToken;
        envelope.headers["android-key"] = Model::ScrambleBillingKey(outcome.player->store.billingKey);
    }

    Json::Value written = Json::Write(envelope);
    if (!outcome.reply.result.is_null())
        written.as_object()["result"] = outcome.reply.result;
    return {std::move(written), outcome.reply.error};
}

void Dispatcher::Remember(const std::string& key, Outcome outcome)
{
    outcomes[key] = std::move(outcome);
    order.push_back(key);
    if (order.size() > MAX_OUTCOMES) {
        outcomes.erase(order.front());
        order.pop_front();
    }
}

} // namespace Tzor::Server
