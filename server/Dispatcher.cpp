/*
 * Answers requests so that a repeated one gets its first outcome again instead of being carried
 * out twice. Handle looks for a kept outcome; if there is none, CallHandler checks the session and
 * runs the handler, and Conclude turns the reply into an outcome and keeps it. Wrap then builds
 * the envelope. A handler may pass work to the worker, after which Handle runs again with a
 * continuation. Endpoints marked STORED_FIRST are saved before the answer, and taken back if that
 * fails.
 */
#include "server/Dispatcher.h"

#include "data/store/ReceiptFormats.h"
#include "engine/Log.h"
#include "engine/time/Clock.h"
#include "server/Calendar.h"

namespace Tzor::Server {

using Client::ClientErrorCodes::TOKEN_EXPIRE_STATUS_CODE;

namespace {

// Bytes of all kept outcomes. Clients repeat a request only within a minute. With a few players on the server, an
// outcome is kept for many minutes.
constexpr size_t MAX_REMEMBERED = 16 << 20;
// Bytes. Larger results aren't kept: their requests change nothing, so they can simply be carried out again.
constexpr size_t MAX_RESULT = 64 << 10;

// The answer to a change that can't be written to the disk. After a purchase, clients keep the receipt and send it
// again.
Client::ResponseError CantStore()
{
    return {.message = "ID_ERROR_SERVER_UNAVAIL", .statusCode = 503};
}

// Turns unreadable JSON met during the work into a continuation that refuses, so that the request
// still gets its answer through Handle.
Reply::Continuation Try(const std::function<Reply::Continuation()>& work)
{
    try {
        return work();
    } catch (const Json::Error& error) {
        Engine::LogWarning("{}", error.what());
        return [](Call&) { return Refuse(); };
    }
}

} // namespace

// Replaces an earlier failure of the same path; 0 times switches it off.
void Dispatcher::FailNext(const std::string& path, Client::ResponseError error, int times)
{
    failures[path] = {std::move(error), times};
}

// The object must be JSON text that ends in its brace, and the value must be JSON already. With
// the name result and the value 2, {"a":1} becomes {"a":1,"result":2}, while {} gets no comma. The
// 5 extra bytes are the comma, two quotes, the colon and the brace.
void AddMember(std::string& object, std::string_view name, std::string_view value)
{
    object.pop_back();
    object.reserve(object.size() + name.size() + value.size() + 5); // the value may have megabytes
    object.append(object.size() > 1 ? ",\"" : "\"").append(name).append("\":").append(value) += '}';
}

void Dispatcher::Resume()
{
    // Sorted by number, since Remember has to receive the oldest outcome first. It may erase
    // outcomes, but only those it has already been given, so the lookup below finds every key.
    std::map<int64_t, std::string> keys;
    for (const auto& [key, outcome] : outcomes.All())
        keys[outcome.number] = key;
    for (const auto& [number, key] : keys)
        Remember(key, outcomes.All().at(key));
}

void Dispatcher::Handle(const Request& request, const SocketPtr& socket, const Respond& respond,
                        const Reply::Continuation& continuation)
{
    const double startTime = Engine::Clock::Instance().RealTime();
    const Endpoint* endpoint = FindEndpoint(request.path);
    const bool isStoredFirst = endpoint && endpoint->Is(STORED_FIRST);
    // Stores earlier changes, so that undoing this request doesn't undo them too.
    const bool canStore = !isStoredFirst || world.file.Save();
    const Call headers{world, request, nullptr};
    const auto owner = world.accounts.FindByToken(headers.Header("tzor-token"));

    std::string key;
    // The account's id comes first because Remember cuts the key at the first space to find the
    // player. Without an account or a request id the key stays empty, and Conclude then keeps
    // nothing.
    if (const std::string id = headers.Header("tzor-req-id"); owner.account && !id.empty())
        key = owner.account->id + " " + id + " " + request.path;
    const Outcome* known = outcomes.Find(key);

    // This error stands if neither branch below replaces it, that is, if the earlier changes
    // couldn't be saved.
    Outcome outcome{.error = CantStore(), .id = NewId()};
    // A kept login without its token can't be answered from memory, so it is carried out again.
    if (known && !(known->isLogin && known->newToken.empty())) {
        outcome = *known;
    } else if (canStore) {
        Call call{world, request, owner.expired ? nullptr : owner.account};
        // Must precede the handler, as it notes the state with which Announce compares.
        if (call.account)
            world.announcer.OnRequest(call.Player(), headers.Header("tzor-device-id"));
        Reply reply = CallHandler(call, owner.expired, continuation);
        // No answer is sent yet. The references end with this call, so the lambdas hold copies,
        // and the second run looks up the account again because it may have changed meanwhile.
        if (reply.work)
            return world.worker.Do([this, request, socket, respond, work = std::move(reply.work)] {
                return [this, request, socket, respond, next = Try(work)] { Handle(request, socket, respond, next); };
            });
        outcome = Conclude(call, std::move(reply), key);
    }
    // Saved before respond, so that the client isn't told of a change that didn't reach the disk.
    if (canStore && isStoredFirst && !world.file.Save()) {
        world.file.TakeBack();
        for (const std::string& id : world.accounts.TakeChanged())
            if (Account* account = world.accounts.Change(id))
                account->TellAll(); // TakeBack has forgotten which changes the player still lacks, so send all
        outcome = {.error = CantStore(), .id = NewId()};
    }
    if (socket && !outcome.player.empty())
        world.sockets.Bind(socket, outcome.player);
    respond(Wrap(outcome, startTime));
    world.announcer.Announce();
}

Dispatcher::Outcome Dispatcher::Conclude(const Call& call, Reply reply, const std::string& key)
{
    Outcome outcome{.error = std::move(reply.error),
                    .result = reply.result.is_null() ? std::move(reply.text) : Json::ToText(reply.result),
                    .id = NewId(),
                    .isLogin = !call.newToken.empty(),
                    .newToken = call.newToken};
    if (call.account) {
        Account& player = call.Player();
        outcome.player = player.id;
        // TakeChange uses up the mark of a change, so it is called only when this reply brings the
        // records; otherwise they stay due. The endpoint can't be null without an error, as
        // CallHandler answers unknown paths with one.
        if (!outcome.error && !FindEndpoint(call.request.path)->Is(BRINGS_NO_RECORDS)) {
            outcome.user = player.user.TakeChange();
            outcome.stat = player.stat.TakeChange();
            outcome.inventory = player.inventory.TakeChange();
            outcome.deck = player.deck.TakeChange();
            outcome.cards = player.cards.TakeChange();
        }
    }
    // A retriable error isn't kept, or a repeated request would meet the same error again.
    if (!key.empty() && !(outcome.error && outcome.error->retriable) && outcome.result.size() <= MAX_RESULT) {
        outcome.number = ++lastNumber;
        // Stored before Remember, which may erase this very outcome to save memory.
        outcomes[key] = outcome;
        Remember(key, outcome);
    }
    return outcome;
}

Reply Dispatcher::CallHandler(Call& call, bool tokenExpired, const Reply::Continuation& continuation)
{
    const std::string& path = call.request.path;
    const auto failure = failures.find(path);
    // A continuation skips this, so that one request uses up one failure at most. With 2 times,
    // two requests fail and the third is carried out.
    if (!continuation && failure != failures.end() && failure->second.times > 0) {
        --failure->second.times;
        return failure->second.error;
    }
    const Endpoint* endpoint = FindEndpoint(path);
    if (!endpoint)
        return Client::ResponseError{.message = "ID_ERROR_PROCESSING_REQUEST", .statusCode = 404, .silent = true};
    if (!endpoint->Is(EVERYBODY) && !call.account) {
        // An unknown token is treated like an expired one; 401 is for requests without any.
        const bool hadToken = tokenExpired || !call.Header("tzor-token").empty();
        return Refuse(hadToken ? TOKEN_EXPIRE_STATUS_CODE : 401, "ID_ERROR_INVALID_SESSION");
    }
    try {
        return continuation ? continuation(call) : endpoint->handler(call);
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
    // The outcome holds only which records to send, so a repeated request gets them as they are
    // now.
    if (const Account* player = world.accounts.Find(outcome.player)) {
        if (outcome.user)
            envelope.user = *player->user;
        if (outcome.stat)
            envelope.stat = *player->stat;
        if (outcome.inventory)
            envelope.inventory = *player->inventory;
        if (outcome.deck)
            envelope.deck = *player->deck;
        if (outcome.cards)
            envelope.card = *player->cards;
        if (outcome.isLogin) {
            envelope.headers["token"] = outcome.newToken;
            envelope.headers["android-key"] = Model::ScrambleBillingKey(player->store.billingKey);
        }
    }
    Answer answer{Json::WriteText(envelope), outcome.error};
    // Joined as text, which spares parsing a large result again.
    if (!outcome.result.empty())
        AddMember(answer.envelope, "result", outcome.result);
    return answer;
}

// When the kept outcomes take too much memory, the player who uses most of it loses the oldest one. Otherwise one
// player's many requests could push out another's outcome, and a repeated purchase would be paid twice.
void Dispatcher::Remember(const std::string& key, const Outcome& outcome)
{
    // After Resume, new numbers continue from the highest stored one.
    lastNumber = std::max(lastNumber, outcome.number);
    // The key counts twice, as it is held both in the outcomes and in the player's order.
    const size_t size = sizeof outcome + 2 * key.size() + outcome.result.size();
    Remembered& own = remembered[key.substr(0, key.find(' '))];
    own.order.emplace_back(key, size);
    own.bytes += size;
    rememberedBytes += size;
    // The total is the sum over all players, so while it is too high the largest one has an
    // outcome to give up. If one player holds 10 MB and another's new outcome brings his share to
    // 7, the first loses his oldest.
    while (rememberedBytes > MAX_REMEMBERED) {
        const auto most =
            std::ranges::max_element(remembered, {}, [](const auto& entry) { return entry.second.bytes; });
        // Copied, because pop_front destroys the entry before its key and size are used.
        const auto [oldest, freed] = most->second.order.front();
        most->second.order.pop_front();
        most->second.bytes -= freed;
        rememberedBytes -= freed;
        outcomes.Erase(oldest);
    }
}

} // namespace Tzor::Server
