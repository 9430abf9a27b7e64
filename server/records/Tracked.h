#pragma once
// A record that the client keeps a copy of. What was changed goes along, whole, with the next reply to the player.
//
//     account.stat.Change().softCurrency += 10;
//     if (account.stat->level > 3) ...

#include "json/Json.h"

#include <utility>

namespace Tzor::Server {

template <class T> class Tracked
{
public:
    Tracked() = default;
    explicit Tracked(T record) : record(std::move(record)) {}

    const T& operator*() const { return record; }
    const T* operator->() const { return &record; }

    T& Change()
    {
        changed = true;
        return record;
    }

    // For a change that the client makes in its own copy once it has the reply. The record goes along only with the
    // reply after that, or the client would make the change twice.
    T& ChangeSilently()
    {
        isChangedByClient = true;
        return record;
    }

    // Whether this reply carries the record.
    bool TakeChange() { return !std::exchange(isChangedByClient, false) && std::exchange(changed, false); }

    bool operator==(const Tracked& other) const { return Json::Equal(record, other.record); }

private:
    T record;
    bool changed = false;
    bool isChangedByClient = false;
};

} // namespace Tzor::Server

// Stored like the record itself.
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
