/*
 * Delivers events to players over however many sockets each has open, and repeats those that need
 * a receipt. A socket is added without an account and bound to one later; from then on it gets the
 * player's pushes, beginning with those that still wait for a receipt. First deliveries, repeats
 * and the catch-up on binding all end in Send, which applies the simulated faults and delays.
 */
#include "server/transport/Sockets.h"

#include "engine/time/Clock.h"
#include "net/transport/SocketIoPacket.h"
#include "server/NewId.h"
#include "json/Find.h"

#include <fmt/format.h>

namespace Tzor::Server {

namespace SocketIo = Client::SocketIo;

namespace {

constexpr double REPEAT_SECONDS = 3;
// The repeats come 3, 6 and so on up to 30 seconds after the push. After the last one the push
// still waits in the list, so that a socket bound later gets it.
constexpr int MAX_REPETITIONS = 10;
constexpr size_t MAX_UNACKNOWLEDGED = 200; // pushes kept for one player, whose client may never acknowledge any

} // namespace

// The prefix `run` keeps apart the ids of different Sockets objects, whose counters can reach the
// same numbers.
Sockets::Sockets(Schedule& schedule, Misfortune& misfortune)
    : schedule(schedule), misfortune(misfortune), run(NewId().substr(0, 8))
{
}

void Sockets::Add(const SocketPtr& socket)
{
    sockets[socket];
}

void Sockets::Remove(const SocketPtr& socket)
{
    const auto removed = sockets.extract(socket);
    auto* own = removed ? Json::FindValue(online, removed.mapped().account) : nullptr;
    if (!own)
        return;
    std::erase(*own, socket);
    if (own->empty()) {
        online.erase(removed.mapped().account);
        onPresence(removed.mapped().account, false);
    }
}

void Sockets::Bind(const SocketPtr& socket, const std::string& account)
{
    const auto found = sockets.find(socket);
    if (found == sockets.end() || !found->second.account.empty())
        return;
    // Asked before the socket joins the list, since afterwards the player would count as online in
    // any case.
    const bool wasOnline = IsOnline(account);
    found->second.account = account;
    online[account].push_back(socket);
    if (const auto* waiting = Json::FindValue(unacknowledged, account))
        for (const PushedEvent& push : *waiting)
            Send(socket, push.WriteFrame(), misfortune.DrawForPush());
    if (!wasOnline)
        onPresence(account, true);
}

size_t Sockets::CountOf(const std::string& account) const
{
    const auto* own = Json::FindValue(online, account);
    return own ? own->size() : 0;
}

void Sockets::CutAll()
{
    // Close must not lead to Remove within this loop, which would erase the entry being visited.
    // The listener reports the end of a connection later, from its read handler.
    for (const auto& [socket, state] : sockets)
        socket->Close();
}

std::string Sockets::PushedEvent::WriteFrame() const
{
    // The payload is computed anew for each frame, so a repeat can carry newer values under the
    // same id.
    boost::json::object envelope{{"payload", payload()}, {"_msg_id_", id}};
    if (receipt != Receipt::NONE)
        envelope["_must_ack_"] = true;
    return SocketIo::WriteEvent(event, {nullptr, envelope});
}

void Sockets::PushValue(const std::string& account, std::string_view event, std::function<Json::Value()> payload,
                        Receipt receipt)
{
    if (account.empty())
        return;
    PushedEvent push{fmt::format("{}-{}", run, ++pushes), std::string(event), std::move(payload), receipt};
    SendToPlayer(account, push.WriteFrame());
    if (receipt == Receipt::NONE)
        return;
    auto& waiting = unacknowledged[account];
    if (receipt == Receipt::LATEST)
        std::erase_if(waiting, [&](const PushedEvent& earlier) { return earlier.event == event; });
    // The oldest push gives way. Its timer then finds no such id in Repeat and ends.
    if (waiting.size() == MAX_UNACKNOWLEDGED)
        waiting.pop_front();
    // This has to precede the move into the list, which may leave `push.id` empty.
    schedule.After(REPEAT_SECONDS, [this, account, id = push.id] { Repeat(account, id); });
    waiting.push_back(std::move(push));
}

void Sockets::Repeat(const std::string& account, const std::string& id)
{
    auto* waiting = Json::FindValue(unacknowledged, account);
    auto* push = waiting ? Json::FindRow(*waiting, id, &PushedEvent::id) : nullptr;
    if (!push || ++push->repetitions > MAX_REPETITIONS)
        return;
    SendToPlayer(account, push->WriteFrame());
    schedule.After(REPEAT_SECONDS, [this, account, id] { Repeat(account, id); });
}

void Sockets::SendToPlayer(const std::string& account, const std::string& frame)
{
    if (const auto* own = Json::FindValue(online, account))
        for (const SocketPtr& socket : *own)
            Send(socket, frame, misfortune.DrawForPush());
}

void Sockets::Acknowledge(const std::string& account, std::string_view messageId)
{
    const auto waiting = unacknowledged.find(account);
    if (waiting == unacknowledged.end())
        return;
    std::erase_if(waiting->second, [&](const auto& push) { return push.id == messageId; });
    if (waiting->second.empty())
        unacknowledged.erase(waiting);
}

void Sockets::ForgetUnacknowledged(const std::string& account)
{
    if (auto* waiting = Json::FindValue(unacknowledged, account))
        std::erase_if(*waiting, [](const PushedEvent& push) { return push.receipt != Receipt::LATEST; });
}

void Sockets::ForgetUnacknowledged(const std::string& account, std::string_view event)
{
    if (auto* waiting = Json::FindValue(unacknowledged, account))
        std::erase_if(*waiting, [&](const PushedEvent& push) { return push.event == event; });
}

// REFUSED has no branch here, so a push that draws it is sent normally.
void Sockets::Send(const SocketPtr& socket, std::string frame, Mishap mishap)
{
    const auto found = sockets.find(socket);
    if (found == sockets.end() || mishap == Mishap::LOST)
        return;
    if (mishap == Mishap::CUT)
        return socket->Close();
    if (mishap == Mishap::GARBAGE)
        frame = "42[\"";
    if (mishap == Mishap::REPEATED)
        Send(socket, frame, Mishap::NONE);

    double& busyUntil = found->second.busyUntil;
    const double now = Engine::Clock::Instance().RealTime();
    // No message is due before an earlier one on the same socket. If one is due at 10.5, another
    // sent at 10.1 with a delay of 0.1 is also due at 10.5, not at 10.2.
    busyUntil = std::max(busyUntil, now + misfortune.DrawDelay());
    if (busyUntil <= now)
        return socket->Send(std::move(frame));
    // The timer shares ownership of the socket, which may be removed in the meantime; sending does
    // nothing once the connection has ended.
    schedule.After(busyUntil - now, [socket, frame = std::move(frame)] { socket->Send(frame); });
}

} // namespace Tzor::Server
