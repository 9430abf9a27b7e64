#pragma once
// The records of one kind that the server knows, by id, in memory and in the world's file.
//
// Find and All are for reading. What Change returns may be changed until the next WorldFile::Save, which compares only
// such records with what is stored.

#include "server/records/WorldFile.h"
#include "json/Find.h"
#include "json/Json.h"

#include <memory>

namespace Tzor::Server {

// Whether the file stores the record. A type of which only some records are stored has its own overload.
template <class T> bool IsKept(const T&)
{
    return true;
}

template <class T> class Records final : public WorldFile::Table
{
public:
    using Table::Table;
    using Table::Touch; // for a record that is changed without calling Change first

    const std::map<std::string, T>& All() const { return records; }

    // Null if there is none.
    const T* Find(const std::string& id) const { return Json::FindValue(records, id); }
    T* Change(const std::string& id)
    {
        T* found = Json::FindValue(records, id);
        if (found)
            Touch(id);
        return found;
    }

    // Makes the record if there is none.
    T& operator[](const std::string& id)
    {
        Touch(id);
        return records[id];
    }

    void Erase(const std::string& id)
    {
        Touch(id);
        records.erase(id);
    }

    // Erases the records for which the condition holds.
    template <class Condition> void EraseIf(const Condition& condition)
    {
        std::erase_if(records, [&](const auto& entry) {
            const bool goes = condition(entry.second);
            if (goes)
                Touch(entry.first);
            return goes;
        });
    }

private:
    static void Replace(T& record, std::string_view text) { record = Json::Parse<T>(text); }
    template <class R> static void Replace(std::shared_ptr<R>& record, std::string_view text)
    {
        R read = Json::Parse<R>(text);
        if (record) { // other code holds pointers to the record, so the object has to stay
            KeepUnstored(*record, read);
            *record = std::move(read);
        } else {
            record = std::make_shared<R>(std::move(read));
        }
    }

    std::optional<std::string> Write(const std::string& id) const override
    {
        const T* record = Find(id);
        return record && IsKept(*record) ? std::optional(Json::WriteText(*record)) : std::nullopt;
    }
    void Read(const std::string& id, std::string_view text) override { Replace(records[id], text); }
    void Remove(const std::string& id) override { records.erase(id); }
    void TouchAll() override
    {
        for (const auto& [id, record] : records)
            Touch(id);
    }

    std::map<std::string, T> records;
};

} // namespace Tzor::Server
