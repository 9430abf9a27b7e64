#pragma once
// Describes each type while the program runs, by one constant table. Ordinary functions work on these tables, so a
// further record costs a few bytes of table and no code of its own.
//
// Code that only reads and writes records needs nothing from here. Other folders use it for two things.
//
// To add a new kind of member, such as a reference to an object of a scene:
//
//     template <class T> struct Json::Codec<Engine::Handle<T>>
//     {
//         static void Read(const Value& json, Engine::Handle<T>& into, const ReadOptions& options);
//         static Value Write(const Engine::Handle<T>& object, const WriteOptions& options); // null: left out
//         // optional, in place of an assignment; the context is the one given to Json::Copy
//         static void Copy(const Engine::Handle<T>& from, Engine::Handle<T>& to, void* context);
//         // optional, for references: tools then look the target up by its short name
//         static Reference Refers() { return {Reference::OBJECT, typeid(T)}; }
//     };
//
// The type needs operator==. Its Codec must be declared before the type is first listed; Read never gets null, and
// throws Json::Error for what it can't read.
//
// To get the members and methods of a type by name:
//
//     for (const Field& field : TypeOf<Button>().Members().fields)
//         fmt::print("{}: {}\n", field.name, field.type == &TypeOf<int>());
//     TypeOf<Button>().Members().FindMethod("OnClick")->Call(&button);

#include "json/Fields.h"

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <type_traits>
#include <typeindex>

namespace Json {

struct ReadOptions;
struct WriteOptions;
struct TypeInfo;
struct MemberList;

template <class T> struct Codec;

// What can be done with every type. Objects are given by their address.
struct Operations
{
    void (*read)(const Value& json, void* into, const TypeInfo& type, const ReadOptions& options); // json is never null
    void (*write)(const void* object, Value& out, const TypeInfo& type, const WriteOptions& options);
    bool (*equal)(const void* a, const void* b, const TypeInfo& type);
    uint64_t (*hash)(const void* object, const TypeInfo& type);
    void (*copy)(const void* from, void* to, const TypeInfo& type, void* context);
};

// How to reach the elements of a list, which lie side by side in memory.
struct ListAccess
{
    size_t stride;
    size_t (*size)(const void* list);
    void* (*data)(void* list);
    void (*resize)(void* list, size_t size);
};

struct MapEntry
{
    const void* key;
    const void* value;
};

struct MapAccess
{
    std::vector<MapEntry> (*entries)(const void* map);
    void (*clear)(void* map);
    void* (*add)(void* map, std::string_view key, const TypeInfo& keyType); // returns the new value's address
    void* (*addCopy)(void* map, const void* key);                           // also returns the new value's address
};

// How to reach what a std::shared_ptr or std::optional holds.
struct HolderAccess
{
    void* (*get)(void* holder); // null if it holds nothing
    void* (*make)(void* holder);
    void (*clear)(void* holder);
};

struct OneOfAccess
{
    std::span<const TypeInfo* const> records;
    size_t (*index)(const void* oneOf);
    void* (*get)(void* oneOf); // null if it holds nothing
    void* (*make)(void* oneOf, size_t index);
    void (*clear)(void* oneOf);
};

// What a member with a Codec refers to.
struct Reference
{
    enum Kind
    {
        OBJECT, // an object of the same template, or one of its components
        ASSET,
    };

    Kind kind;
    std::type_index target;
};

struct TypeInfo
{
    const Operations* operations;
    size_t size = 0;
    bool isSigned = false;             // of numbers and enumerations
    const TypeInfo* element = nullptr; // of lists, maps, holders and embedded values
    const TypeInfo* key = nullptr;     // of maps
    const ListAccess* list = nullptr;
    const MapAccess* map = nullptr;
    const HolderAccess* holder = nullptr;
    const OneOfAccess* oneOf = nullptr;
    std::span<const EnumName> (*enumNames)() = nullptr;
    const MemberList& (*members)() = nullptr; // of records and components
    Reference (*refers)() = nullptr;          // of types whose Codec has Refers

    const MemberList& Members() const { return members(); }
};

struct Field
{
    std::string_view name;
    std::ptrdiff_t offset;
    const TypeInfo* type;

    void* In(void* object) const { return static_cast<char*>(object) + offset; }
    const void* In(const void* object) const { return static_cast<const char*>(object) + offset; }
};

// A method that can be called by its name. Its return value is dropped.
struct Method
{
    std::string_view name;
    std::vector<std::type_index> parameters;
    std::function<void(void* object, void* const* arguments)> call;
    // Type of the only parameter, if that is a number, flag, text or named enumeration.
    const TypeInfo* scalar = nullptr;

    // Returns false, and calls nothing, unless the arguments' types are exactly those of the parameters.
    template <class... Arguments> bool Call(void* object, Arguments... arguments) const
    {
        if (parameters != std::vector<std::type_index>{typeid(Arguments)...})
            return false;
        void* addresses[] = {&arguments..., nullptr};
        call(object, addresses);
        return true;
    }
};

struct MemberList
{
    std::string_view typeName; // written first, as "type_name"; empty if the record has none
    std::vector<Field> fields;
    std::vector<Field> unserialised; // without names; only compared and copied
    std::vector<Method> methods;

    const Field* FindField(std::string_view name) const;
    const Method* FindMethod(std::string_view name) const;
};

template <class T> struct Described
{
    static const TypeInfo info;
};

// Returns the same object at every call.
template <class T> constexpr const TypeInfo& TypeOf()
{
    return Described<std::remove_cv_t<T>>::info;
}

} // namespace Json

#include "json/Describe.h"
