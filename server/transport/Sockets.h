#pragma once
// The open sockets, their players, and the messages that are pushed to them. One player may have several sockets for a
// while, until the server notices that an old one is dead. All of them get every push, and clients ignore a push whose
// id they have already seen.

#include "server/Schedule.h"
#include "server/transport/Listener.h"
#include "server/transport/SimulatedFaults.h"
#include "json/Json.h"

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Tzor::Server {

enum class Receipt
{
    NONE,
    WANTED, // the push is repeated for a while if the client doesn't acknowledge it
    LATEST, // the same, but the player's next push of this event takes its place
};

class Sockets
{
public:
    Sockets(Schedule& schedule, Misfortune& misfortune);

    // Called when a player has got their first socket, or lost their last.
    std::function<void(const std::string& account, bool online)> onPresence;

    void Add(const SocketPtr& socket);
    void Remove(const SocketPtr& socket);
    // Says whose socket this is. Only the first call for a socket counts.
    void Bind(const SocketPtr& socket, const std::string& account);
    size_t CountOf(const std::string& account) const;
    bool IsOnline(const std::string& account) const { return CountOf(account) > 0; }
    void CutAll();

    // Does nothing for the bot, whose account is empty.
    template <class T>
    void Push(const std::string& account, std::string_view event, const T& payload, Receipt receipt = Receipt::NONE)
    {
        const auto read = [value = Json::Write(payload)] { return value; };
        PushValue(account, event, read, receipt);
    }
    // For numbers that the player sees all the time. If the push has to be repeated, `read` is called again, so that it
    // never brings old numbers.
    template <class F> void PushLatest(const std::string& account, std::string_view event, const F& read)
    {
        const auto write = [read] { return Json::Write(read()); };
        PushValue(account, event, write, Receipt::LATEST);
    }
    void Acknowledge(const std::string& account, std::string_view messageId);
    // Stops repeating the player's pushes, but not those of PushLatest, which are never out of date.
    void ForgetUnacknowledged(const std::string& account);
    void ForgetUnacknowledged(const std::string& account, std::string_view event); // only the pushes of this event

    // Sends the frame after the delay that Hostility sets. A mishap can lose, repeat or garble the frame, or close the
    // socket instead.
    void Send(const SocketPtr& socket, std::string frame, Mishap mishap);

private:
    struct State
    {
        std::string account;  // empty: not known yet
        double busyUntil = 0; // the next message is sent after this time, so that it can't overtake the previous one
    };

    struct PushedEvent
    {
        std::string id;
        std::string event;
        std::function<Json::Value()> payload;
        Receipt receipt = Receipt::NONE;
        int repetitions = 0;

        std::string WriteFrame() const;
    };

    void PushValue(const std::string& account, std::string_view event, std::function<Json::Value()> payload,
                   Receipt receipt);
    void SendToPlayer(const std::string& account, const std::string& frame);
    void Repeat(const std::string& account, const std::string& id);

    Schedule& schedule;
    Misfortune& misfortune;
    std::map<SocketPtr, State> sockets;
    std::map<std::string, std::vector<SocketPtr>> online;          // by account; the same sockets, never an empty list
    std::map<std::string, std::deque<PushedEvent>> unacknowledged; // by account, the oldest first
    const std::string run; // all ids of pushes begin with it, so that none is used again after a restart
    int pushes = 0;
};

} // namespace Tzor::Server
