#pragma once
// How a type says what its JSON form is. A record's header needs to include only this file; reading, writing and the
// rest are in json/Json.h.
//
// A record is a struct whose members are listed once, each by its JSON name, in the order in which they are written:
//
//     struct Product : Consumable
//     {
//         std::string id;
//         int price = 10;                     // kept when a document leaves it out
//         std::optional<std::string> email;   // absent isn't the same as empty
//         std::vector<Drop> drops;
//         std::shared_ptr<Guild> guild;       // null is left out on writing
//         ChestKind kind = ChestKind::WOODEN;
//         std::string cachedTitle;
//
//         template <class F> static void Fields(F& f)
//         {
//             Consumable::Fields(f);          // inherited members, first
//             f("id", &Product::id);
//             f("price", &Product::price);
//             f("email", &Product::email);
//             f("drops", &Product::drops);
//             f("guild", &Product::guild);
//             f("kind", &Product::kind);
//             f.Unserialised(&Product::cachedTitle);  // copied and compared, never written or read
//         }
//     };
//
// Members may be: bool, int and other integers, float, double, std::string, enumerations, records, Json::Value (kept as
// it came), Json::Embedded<T> (JSON inside a text), Json::OneOf<A, B> (told apart by their "type_name"), and
// std::optional, std::shared_ptr, std::vector, std::map and Json::OrderedMap of all of these. json/TypeInfo.h says how
// to add a kind of member, and what f.Method("OnClick", &Button::OnClick) is for.
//
// An enumeration names its values once, after its declaration and in its own namespace. They are read by name or by
// number:
//
//     enum class ChestKind { WOODEN, GOLDEN = 4 };
//     JSON_ENUM(ChestKind, WOODEN, GOLDEN)

#include <boost/json/value.hpp>

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace Json {

using Value = boost::json::value;

// Documents hold the value's JSON inside a string.
template <class T> struct Embedded
{
    T value{};
    bool operator==(const Embedded&) const = default;
};

// One of several records, or none. Each record has a member `static constexpr std::string_view TypeName`. A document's
// "type_name" chooses the record that has this name, or none. Such a record always writes its "type_name" first, also
// outside of a OneOf.
template <class... Records> using OneOf = std::variant<std::shared_ptr<Records>...>;

// A map that keeps its entries in the order in which they were added.
template <class Key, class T> struct OrderedMap : std::vector<std::pair<Key, T>>
{
    using std::vector<std::pair<Key, T>>::vector;

    const T* Find(const Key& key) const
    {
        for (const auto& entry : *this)
            if (entry.first == key)
                return &entry.second;
        return nullptr;
    }
};

struct EnumName
{
    std::string_view name;
    long long value;
};

// Pairs the values with their names, which JSON_ENUM passes as one text: "A, B, C".
std::vector<EnumName> MakeEnumNames(std::string_view names, const std::vector<long long>& values);

template <class E> std::vector<EnumName> MakeEnumNames(std::string_view names, std::initializer_list<E> values)
{
    std::vector<long long> numbers;
    for (E value : values)
        numbers.push_back(static_cast<long long>(value));
    return MakeEnumNames(names, numbers);
}

} // namespace Json

#define JSON_ENUM(Type, ...)                                                                                           \
    inline std::span<const ::Json::EnumName> EnumNames(Type)                                                           \
    {                                                                                                                  \
        using enum Type;                                                                                               \
        static const auto names = ::Json::MakeEnumNames(#__VA_ARGS__, std::initializer_list<Type>{__VA_ARGS__});       \
        return names;                                                                                                  \
    }
