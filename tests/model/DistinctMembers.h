#pragma once
// Finds mistakes in the Fields of records: two members with the same name or the same offset.

#include "json/Json.h"

#include <gtest/gtest.h>

#include <set>

// Collects the types of all records that a type holds, at any depth.
inline void CollectRecords(const Json::TypeInfo& type, std::set<const Json::TypeInfo*>& records)
{
    if (type.element)
        CollectRecords(*type.element, records);
    if (type.members && records.insert(&type).second)
        for (const Json::Field& field : type.Members().fields)
            CollectRecords(*field.type, records);
}

// Checks these records and all within them, and returns their types.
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
