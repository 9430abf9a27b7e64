#pragma once
// A record of which the client keeps a copy. After a change, the whole record is sent with the next reply to the
// player. If somebody else or a timer has changed it, the Announcer makes the player's client send a request.
//
//     account.stat.Change().softCurrency += 10;
//     if (account.stat->level > 3) ...

#include "json/Json.h"

#include <algorithm>
#include <utility>

namespace Tzor::Server {

// When the client is to hear of a change, by urgency.
enum class Due
{
    NO,
    WITH_NEXT_REPLY,
    AT_ONCE,
};

template <class T> class Tracked
{
public:
    Tracked() = default;
    explicit Tracked(T record) : record(std::move(record)) {}

    const T& operator*() const { return record; }
    const T* operator->() const { return &record; }

    T& Change()
    {
        ++changes;
        due = Due::AT_ONCE;
        return record;
    }

    // For a change that the client makes in its own copy when it gets the reply. That reply doesn't bring the record,
    // or the client would make the change twice. Other changes to the record wait for the reply after that.
    T& ChangeSilently()
    {
        ++changes;
        isChangedByClient = true;
        return record;
    }

    // To be called once for each reply: whether the record is sent with it.
    bool TakeChange()
    {
        if (std::exchange(isChangedByClient, false)) {
            due = std::min(due, Due::WITH_NEXT_REPLY);
            return false;
        }
        return std::exchange(due, Due::NO) != Due::NO;
    }

    Due WhenDue() const { return due; }
    int Changes() const { return changes; } // how many changes there have been

    bool operator==(const Tracked& other) const { return Json::Equal(record, other.record); }

private:
    T record;
    int changes = 0;
    Due due = Due::NO;
    bool isChangedByClient = false;
};

} // namespace Tzor::Server

// JSON holds only the record itself.
template <class T> struct Json::Codec<Tzor::Server::Tracked<T>>
{
    static void Read(const Value& json, Tzor::Server::Tracked<T>& into, const ReadOptions& options)
    {
        T record;
        Json::Read(json, record, options);
        into = Tzor::Server::Tracked<T>(std::move(record));
    }
    static Value Write(const Tzor::Server::Tracked<T>& object, const WriteOptions& options)
    {
        return Json::Write(*object, options);
    }
};
