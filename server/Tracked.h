#pragma once
// A record that the client keeps a copy of. What was changed goes along, whole,
// with the next reply to the player.
//
//     account.stat.Change().softCurrency += 10;
//     if (account.stat->level > 3) ...

#include "json/Json.h"

#include <utility>

namespace Tzor::Server {

template <class T> class Tracked
{
public:
    const T& operator*() const { return record; }
    const T* operator->() const { return &record; }

    T& Change()
    {
        changed = true;
        return record;
    }

    // For what the client adds to its copy itself.
    T& ChangeSilently() { return record; }

    bool TakeChange() { return std::exchange(changed, false); }

    bool operator==(const Tracked& other) const { return Json::Equal(record, other.record); }

private:
    T record;
    bool changed = false;
};

} // namespace Tzor::Server

// Stored like the record itself.
template <class T> struct Json::Codec<Tzor::Server::Tracked<T>>
{
    static void Read(const Value& json, Tzor::Server::Tracked<T>& into, const ReadOptions& options)
    {
        Json::Read(json, into.ChangeSilently(), options);
    }
    static Value Write(const Tzor::Server::Tracked<T>& object, const WriteOptions& options)
    {
        return Json::Write(*object, options);
    }
};
