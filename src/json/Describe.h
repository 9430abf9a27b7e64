/*
 * Turns each C++ type into a constant TypeInfo, so that code which holds only a void* can read,
 * write, compare, hash and copy the object. Described<T>::info calls Describe with an empty
 * Tag<T>, and overload resolution picks a container's own description or the general one. A
 * description joins a table of operations with the size and whatever that kind needs: the
 * element's TypeInfo, accessors for a list, map or holder, or a record's member list. TypeInfos
 * link to each other by address, so types may nest. Member lists are built at run time, when first
 * asked for.
 */
#pragma once
// Makes the TypeInfo of each type, by one function Describe for each kind of type. Only json/TypeInfo.h includes this
// file.

#include "json/TypeInfo.h"

#include <bit>

namespace Json {

extern const Operations BOOL_OPERATIONS, INTEGER_OPERATIONS, LENIENT_INT_OPERATIONS, FLOAT_OPERATIONS,
    DOUBLE_OPERATIONS, TEXT_OPERATIONS, ENUM_OPERATIONS, VALUE_OPERATIONS, RECORD_OPERATIONS, LIST_OPERATIONS,
    MAP_OPERATIONS, HOLDER_OPERATIONS, ONE_OF_OPERATIONS, EMBEDDED_OPERATIONS;

uint64_t HashOfWritten(const void* object, const TypeInfo& type);

// Elements of a vector<bool> have no address, so it needs a codec of its own.
template <> struct Codec<std::vector<bool>>
{
    static void Read(const Value& json, std::vector<bool>& into, const ReadOptions& options);
    static Value Write(const std::vector<bool>& flags, const WriteOptions& options);
};

// Carries a type into overload resolution without making an object of it. The more specialised
// overload wins: Tag<std::vector<int>> goes to the vector overload and not to the general one.
template <class T> struct Tag
{
};

// sizeof is an error for a type that is declared but not defined, so this holds only where
// Codec<T> has a definition. That definition must come before the first use of T here, because the
// answer mustn't change later.
template <class T>
concept HasCodec = requires
{
    sizeof(Codec<T>);
};

template <class T>
concept IsReference = HasCodec<T> && requires
{
    Codec<T>::Refers();
};

template <class T>
constexpr Operations CODEC_OPERATIONS = {
    .read = [](const Value& json, void* into, const TypeInfo&,
               const ReadOptions& options) { Codec<T>::Read(json, *static_cast<T*>(into), options); },
    .write = [](const void* object, Value& out, const TypeInfo&,
                const WriteOptions& options) { out = Codec<T>::Write(*static_cast<const T*>(object), options); },
    .equal = [](const void* a, const void* b,
                const TypeInfo&) { return *static_cast<const T*>(a) == *static_cast<const T*>(b); },
    .hash = [](const void* object, const TypeInfo& type) { return HashOfWritten(object, type); },
    .copy =
        [](const void* from, void* to, const TypeInfo&, void* context) {
            // Only a codec with its own Copy gets to see the context. For the others a copy is
            // plain assignment.
            if constexpr (requires { &Codec<T>::Copy; })
                Codec<T>::Copy(*static_cast<const T*>(from), *static_cast<T*>(to), context);
            else
                *static_cast<T*>(to) = *static_cast<const T*>(from);
        },
};

// Whether a type can be compared. Containers and pairs claim that they can even if their elements can't, so the
// elements decide.
template <class T> struct IsComparable : std::bool_constant<std::equality_comparable<T>>
{
};
// A container is judged by its elements, to any depth: a vector<vector<X>> asks vector<X>, which
// asks X. A shared_ptr has no value_type, so it is compared as a pointer.
template <class T>
requires requires
{
    typename T::value_type;
}
struct IsComparable<T> : IsComparable<typename T::value_type>
{
};
// Dropping const lets a map key that is itself a pair match this specialisation again. As a const
// pair it would fall to the general case, which believes the pair's own claim.
template <class A, class B>
struct IsComparable<std::pair<A, B>> : std::conjunction<IsComparable<std::remove_cv_t<A>>, IsComparable<B>>
{
};

// The null operations must not be called, so whoever walks the members has to keep these apart
// from the fields.
template <class T>
constexpr Operations UNSERIALISED_OPERATIONS = {
    .read = nullptr,
    .write = nullptr,
    .equal =
        [](const void* a, const void* b, const TypeInfo&) {
            // A member that can't be compared counts as equal, so it never makes two objects
            // differ.
            if constexpr (IsComparable<T>::value)
                return *static_cast<const T*>(a) == *static_cast<const T*>(b);
            else
                return true;
        },
    .hash = nullptr,
    .copy = [](const void* from, void* to, const TypeInfo&,
               void*) { *static_cast<T*>(to) = *static_cast<const T*>(from); },
};

template <class T> constexpr TypeInfo unserialisedInfo = {.operations = &UNSERIALISED_OPERATIONS<T>, .size = sizeof(T)};

template <class T>
concept IsScalar = std::is_arithmetic_v<T> || std::is_same_v<T, std::string> || requires(T value)
{
    EnumNames(value);
};

// The F of `template <class F> static void Fields(F& f)`.
template <class T> class MemberLister
{
public:
    explicit MemberLister(MemberList& list) : list(list) {}

    template <class Member, class Class> void operator()(std::string_view name, Member Class::*member)
    {
        // Naming Member leaves nothing to deduce, which lets a pointer to a base's member convert
        // to a pointer to a member of T. Deduction would reject it.
        list.fields.push_back({name, OffsetOf<Member>(member), &TypeOf<Member>()});
    }

    template <class Member, class Class> void Unserialised(Member Class::*member)
    {
        list.unserialised.push_back({{}, OffsetOf<Member>(member), &unserialisedInfo<Member>});
    }

    template <class Result, class Class, class... Parameters>
    void Method(std::string_view name, Result (Class::*method)(Parameters...))
    {
        AddMethod<Parameters...>(name, method, std::index_sequence_for<Parameters...>());
    }

    template <class Result, class Class, class... Parameters>
    void Method(std::string_view name, Result (Class::*method)(Parameters...) const)
    {
        AddMethod<Parameters...>(name, method, std::index_sequence_for<Parameters...>());
    }

private:
    MemberList& list;

    // A pointer to an inherited member converts to a pointer to a member of T. The result holds the offset from T's
    // start.
    template <class Member> static std::ptrdiff_t OffsetOf(Member T::*member)
    {
        // Relies on the Itanium C++ ABI, where a pointer to a data member is stored as its offset:
        // for b in struct { int a; int b; } the result is 4. bit_cast compiles only if both types
        // have the same size.
        return std::bit_cast<std::ptrdiff_t>(member);
    }

    template <class... Parameters, class Pointer, size_t... Index>
    void AddMethod(std::string_view name, Pointer method, std::index_sequence<Index...>)
    {
        // The casts check nothing. The object must be a T, and arguments[i] must point to an
        // object of the i-th type listed here: for Set(const std::string&, int), a std::string and
        // then an int. Arguments are passed as lvalues, so a parameter taken by value gets a copy.
        // The method's result is dropped.
        list.methods.push_back({name,
                                {typeid(std::decay_t<Parameters>)...},
                                [method](void* object, [[maybe_unused]] void* const* arguments) {
                                    (static_cast<T*>(object)->*method)(
                                        *static_cast<std::decay_t<Parameters>*>(arguments[Index])...);
                                }});
        // TypeOf is asked only for scalars, because any other parameter type might have no
        // description, and naming it would then fail to compile.
        if constexpr (sizeof...(Parameters) == 1 && (IsScalar<std::decay_t<Parameters>> && ...))
            list.methods.back().scalar = &TypeOf<std::decay_t<Parameters>...>();
    }
};

template <class T> const MemberList& MembersOf()
{
    // Built once, on the first call, and kept for the rest of the run, so references to it stay
    // valid. A TypeInfo holds this function's address and not the list, which allocates and so
    // couldn't be part of a constant.
    static const MemberList members = [] {
        MemberList list;
        // The comparison only makes sure that TypeName exists and is a compile-time constant. Its
        // result isn't used, so an empty name passes too.
        if constexpr (requires { typename std::bool_constant<(T::TypeName.size() > 0)>; })
            list.typeName = T::TypeName;
        MemberLister<T> lister(list);
        T::Fields(lister);
        return list;
    }();
    return members;
}

// For types without an overload below. A type that none of the branches names is a record, which needs Fields.
template <class T> constexpr TypeInfo Describe(Tag<T>)
{
    // The order matters. A reference codec is also a codec, and bool and int are also integral, so
    // each must be tested before the wider case. A codec goes before the built-in kinds and so
    // replaces them, but containers with an overload below never get here.
    if constexpr (IsReference<T>)
        return {.operations = &CODEC_OPERATIONS<T>, .size = sizeof(T), .refers = &Codec<T>::Refers};
    else if constexpr (HasCodec<T>)
        return {.operations = &CODEC_OPERATIONS<T>, .size = sizeof(T)};
    else if constexpr (std::is_same_v<T, bool>)
        return {.operations = &BOOL_OPERATIONS, .size = sizeof(T)};
    else if constexpr (std::is_same_v<T, int>)
        return {.operations = &LENIENT_INT_OPERATIONS, .size = sizeof(T), .isSigned = true};
    else if constexpr (std::is_integral_v<T>)
        return {.operations = &INTEGER_OPERATIONS, .size = sizeof(T), .isSigned = std::is_signed_v<T>};
    else if constexpr (std::is_same_v<T, float>)
        return {.operations = &FLOAT_OPERATIONS, .size = sizeof(T)};
    else if constexpr (std::is_same_v<T, double>)
        return {.operations = &DOUBLE_OPERATIONS, .size = sizeof(T)};
    else if constexpr (std::is_same_v<T, std::string>)
        return {.operations = &TEXT_OPERATIONS, .size = sizeof(T)};
    else if constexpr (std::is_same_v<T, Value>)
        return {.operations = &VALUE_OPERATIONS, .size = sizeof(T)};
    else if constexpr (std::is_enum_v<T>)
        return {.operations = &ENUM_OPERATIONS,
                .size = sizeof(T),
                .isSigned = std::is_signed_v<std::underlying_type_t<T>>,
                .enumNames = [] { return EnumNames(T{}); }};
    else
        return {.operations = &RECORD_OPERATIONS, .size = sizeof(T), .members = &MembersOf<T>};
}

// Element i lies at data + i * stride. A resize may move the elements, so data must be fetched
// again after it.
template <class List>
constexpr ListAccess LIST_ACCESS = {
    .stride = sizeof(typename List::value_type),
    .size = [](const void* list) { return static_cast<const List*>(list)->size(); },
    .data = [](void* list) -> void* { return static_cast<List*>(list)->data(); },
    .resize = [](void* list, size_t size) { static_cast<List*>(list)->resize(size); },
};

// vector<bool> has no data(), so LIST_ACCESS wouldn't compile for it. Shut out here, it falls to
// the general Describe, which finds its Codec.
template <class T>
requires(!std::is_same_v<T, bool>) constexpr TypeInfo Describe(Tag<std::vector<T>>)
{
    return {.operations = &LIST_OPERATIONS,
            .size = sizeof(std::vector<T>),
            .element = &TypeOf<T>(),
            .list = &LIST_ACCESS<std::vector<T>>};
}

void ReadMapKey(std::string_view text, void* key, const TypeInfo& type);

// A key that is already there gives its existing entry, with the old value still in it.
template <class Key, class T> T* AddEntry(std::map<Key, T>& map, Key key)
{
    return &map[std::move(key)];
}

// Doesn't look for the key: adding "a" twice leaves two entries, and Find returns the first. The
// pointer holds only until the next entry is added, since the vector may move.
template <class Key, class T> T* AddEntry(OrderedMap<Key, T>& map, Key key)
{
    return &map.emplace_back(std::move(key), T{}).second;
}

template <class Map, class Key>
constexpr MapAccess MAP_ACCESS = {
    .entries =
        [](const void* map) {
            // The entries point into the map, so they are valid only while it stays unchanged.
            std::vector<MapEntry> entries;
            entries.reserve(static_cast<const Map*>(map)->size());
            for (const auto& [key, value] : *static_cast<const Map*>(map))
                entries.push_back({&key, &value});
            return entries;
        },
    .clear = [](void* map) { static_cast<Map*>(map)->clear(); },
    .add = [](void* map, std::string_view text, const TypeInfo& keyType) -> void* {
        // The key is complete before the map is touched, so a key that throws while being read
        // adds no entry.
        Key key{};
        ReadMapKey(text, &key, keyType);
        return AddEntry(*static_cast<Map*>(map), std::move(key));
    },
    .addCopy = [](void* map, const void* key) -> void* {
        return AddEntry(*static_cast<Map*>(map), *static_cast<const Key*>(key));
    },
};

template <class Map, class Key, class T> constexpr TypeInfo DescribeMap()
{
    return {.operations = &MAP_OPERATIONS,
            .size = sizeof(Map),
            .element = &TypeOf<T>(),
            .key = &TypeOf<Key>(),
            .map = &MAP_ACCESS<Map, Key>};
}

template <class Key, class T> constexpr TypeInfo Describe(Tag<std::map<Key, T>>)
{
    return DescribeMap<std::map<Key, T>, Key, T>();
}

template <class Key, class T> constexpr TypeInfo Describe(Tag<OrderedMap<Key, T>>)
{
    return DescribeMap<OrderedMap<Key, T>, Key, T>();
}

template <class Holder>
constexpr HolderAccess HOLDER_ACCESS = {
    .get = [](void* holder) -> void* {
        auto& held = *static_cast<Holder*>(holder);
        return held ? &*held : nullptr;
    },
    .make = [](void* holder) -> void* {
        // Only shared_ptr has an element_type. It gets a new object, so other owners of the old
        // one keep theirs unchanged, while an optional destroys its old value and builds the new
        // one in place.
        if constexpr (requires { typename Holder::element_type; })
            *static_cast<Holder*>(holder) = std::make_shared<typename Holder::element_type>();
        else
            static_cast<Holder*>(holder)->emplace();
        return &**static_cast<Holder*>(holder);
    },
    .clear = [](void* holder) { static_cast<Holder*>(holder)->reset(); },
};

// An optional int is read strictly. Only a plain int also reads fractions, and texts that hold a number.
inline constexpr TypeInfo STRICT_INT = {.operations = &INTEGER_OPERATIONS, .size = sizeof(int), .isSigned = true};

// Only T itself is tested for int: the elements of an optional vector<int> are still read
// leniently.
template <class Holder, class T> constexpr TypeInfo DescribeHolder()
{
    return {.operations = &HOLDER_OPERATIONS,
            .size = sizeof(Holder),
            .element = std::is_same_v<T, int> ? &STRICT_INT : &TypeOf<T>(),
            .holder = &HOLDER_ACCESS<Holder>};
}

template <class T> constexpr TypeInfo Describe(Tag<std::optional<T>>)
{
    return DescribeHolder<std::optional<T>, T>();
}

template <class T> constexpr TypeInfo Describe(Tag<std::shared_ptr<T>>)
{
    return DescribeHolder<std::shared_ptr<T>, T>();
}

template <class T> constexpr TypeInfo Describe(Tag<Embedded<T>>)
{
    return {.operations = &EMBEDDED_OPERATIONS, .size = sizeof(Embedded<T>), .element = &TypeOf<T>()};
}

// In the variant's own order, so that records[i] describes the alternative with index i.
template <class... Records> constexpr const TypeInfo* recordTypes[] = {&TypeOf<Records>()...};

template <class... Records>
constexpr OneOfAccess ONE_OF_ACCESS = {
    .records = recordTypes<Records...>,
    .index = [](const void* oneOf) { return static_cast<const OneOf<Records...>*>(oneOf)->index(); },
    .get = [](void* oneOf) -> void* {
        // Null if the OneOf holds no record. An empty one still has index 0, as clear leaves it,
        // so the index alone doesn't tell whether there is a record.
        return std::visit([](const auto& record) -> void* { return record.get(); },
                          *static_cast<OneOf<Records...>*>(oneOf));
    },
    .make = [](void* oneOf, size_t index) -> void* {
        // One maker for each record turns a run-time index into a type: for OneOf<A, B>, index 1
        // makes a B. The index isn't checked and must be below the number of records.
        void* (*const makers[])(OneOf<Records...>&) = {[](OneOf<Records...>& into) -> void* {
            return into.template emplace<std::shared_ptr<Records>>(std::make_shared<Records>()).get();
        }...};
        return makers[index](*static_cast<OneOf<Records...>*>(oneOf));
    },
    .clear = [](void* oneOf) { *static_cast<OneOf<Records...>*>(oneOf) = {}; },
};

template <class... Records> constexpr TypeInfo Describe(Tag<std::variant<std::shared_ptr<Records>...>>)
{
    return {.operations = &ONE_OF_OPERATIONS, .size = sizeof(OneOf<Records...>), .oneOf = &ONE_OF_ACCESS<Records...>};
}

// constinit demands that this is computed at compile time, so a TypeInfo can be used even while
// other globals are being initialised. Every Describe must therefore stay constexpr.
template <class T> constinit const TypeInfo Described<T>::info = Describe(Tag<T>());

} // namespace Json
