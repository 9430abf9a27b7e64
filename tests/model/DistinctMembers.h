#pragma once
// Two members with one name or one place are a slip in a record's list.

#include "json/Json.h"

#include <gtest/gtest.h>

#include <set>

// What a record may hold, down to the last member.
inline void CollectRecords(const Json::TypeInfo& type, std::set<const Json::TypeInfo*>& records)
{
    if (type.element)
        CollectRecords(*type.element, records);
    if (type.members && records.insert(&type).second)
        for (const Json::Field& field : type.Members().fields)
            CollectRecords(*field.type, records);
}

// Looks at these records and all within them, and returns them.
template <class... Roots> std::set<const Json::TypeInfo*> ExpectDistinctMembers()
{
    std::set<const Json::TypeInfo*> records;
    (CollectRecords(Json::TypeOf<Roots>(), records), ...);
    for (const Json::TypeInfo* type : records) {
        std::set<std::string_view> names;
        std::set<std::ptrdiff_t> places;
        for (const Json::Field& field : type->Members().fields) {
            EXPECT_TRUE(names.insert(field.name).second) << field.name;
            EXPECT_TRUE(places.insert(field.offset).second) << field.name;
        }
    }
    return records;
}
