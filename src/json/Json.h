#pragma once
// Reads, writes, compares and copies records by the list of their members (json/Fields.h). Everything here works for
// every type that a record's member may have, and may be called on any thread.
//
// Reading accepts the server's irregularities:
// - an int also reads a number with a fraction (rounded, ties to even) and a text that holds a whole number; a
//   std::string also reads a number;
// - members that are null or missing keep their current value, so reading into an existing record updates it. Records
//   that it holds by std::shared_ptr are updated in the same way; lists and maps are replaced;
// - unknown members are skipped;
// - null entries of a list of std::shared_ptr to records are left out.
// Anything else that doesn't fit throws Json::Error for the whole document; an existing record may then have been
// changed in part.
//
// Writing leaves out null members, and any std::shared_ptr that leads back to an object that is being written. It keeps
// null entries of lists and maps. Comparing, hashing and copying need records without such loops.

#include "json/Fields.h"
#include "json/TypeInfo.h"

#include <exception>

namespace Json {

// Says where something failed and why: `items[3].price: "abc" is no whole number`.
class Error : public std::exception
{
public:
    explicit Error(std::string reason) : text(std::move(reason)) {}

    const char* what() const noexcept override { return text.c_str(); }

    // Adds a step to the path to what failed. Callers add them from the inside out: "price", "[3]", "items".
    void Within(std::string_view step);

    const std::vector<std::string>& Steps() const { return steps; } // the path to what failed, from the outside in

private:
    std::string text;
    std::vector<std::string> steps;
};

enum class EnumForm
{
    NUMBER,
    NAME, // used in request bodies; a value without a name is written as its number
};

struct ReadOptions
{
    void* context = nullptr; // passed on to a Codec that needs one

    // For documents that our own people write by hand: an unknown member or "type_name" is then an error. Works in
    // Read, not in Parse. A Codec must pass the options on.
    bool strict = false;
};

struct WriteOptions
{
    EnumForm enums = EnumForm::NUMBER;          // keys of maps are always names
    const struct Ancestor* ancestors = nullptr; // the objects that are being written; not for callers
};

enum class Layout
{
    COMPACT,
    INDENTED,
};

Value ParseText(std::string_view text); // throws Error
std::string ToText(const Value& value, Layout layout = Layout::COMPACT);

// The error for a name that isn't among the known ones; it suggests the nearest.
Error UnknownName(std::string_view what, std::string_view name, const std::vector<std::string_view>& known);

// Writes an object's members as "name=value&...", percent-encoded. Flags become True and False.
std::string ToQuery(const Value& object);

// ReadInto and ParseInto throw Error.
void ReadInto(const Value& json, void* object, const TypeInfo& type, const ReadOptions& options = {});
void ParseInto(std::string_view text, void* object, const TypeInfo& type, const ReadOptions& options = {});
Value WriteFrom(const void* object, const TypeInfo& type, const WriteOptions& options = {});
std::string WriteTextFrom(const void* object, const TypeInfo& type, const WriteOptions& options, Layout layout);
bool EqualObjects(const void* a, const void* b, const TypeInfo& type);
uint64_t HashObject(const void* object, const TypeInfo& type);
void CopyObject(const void* from, void* to, const TypeInfo& type, void* context = nullptr);
std::string Difference(const Value& a, const Value& b);

template <class T> void Read(const Value& json, T& into, const ReadOptions& options = {})
{
    ReadInto(json, &into, TypeOf<T>(), options);
}

template <class T> T Read(const Value& json)
{
    T result{};
    Read(json, result);
    return result;
}

// For long documents this is quicker than Read(ParseText(text)).
template <class T> T Parse(std::string_view text)
{
    T result{};
    ParseInto(text, &result, TypeOf<T>());
    return result;
}

template <class T> Value Write(const T& object, const WriteOptions& options = {})
{
    return WriteFrom(&object, TypeOf<T>(), options);
}

template <class T>
std::string WriteText(const T& object, const WriteOptions& options = {}, Layout layout = Layout::COMPACT)
{
    return WriteTextFrom(&object, TypeOf<T>(), options, layout);
}

template <class T> bool Equal(const T& a, const T& b)
{
    return EqualObjects(&a, &b, TypeOf<T>());
}

// A hash that is the same on every machine. Unserialised members don't count.
template <class T> uint64_t Hash(const T& object)
{
    return HashObject(&object, TypeOf<T>());
}

// Makes a deep copy. Only unserialised members are simply assigned, so their pointers lead to the same objects.
template <class T> void Copy(const T& from, T& to, void* context = nullptr)
{
    CopyObject(&from, &to, TypeOf<T>(), context);
}

template <class T> T Copy(const T& from)
{
    T result{};
    Copy(from, result);
    return result;
}

// The path to the first member that is written differently, with both values; empty if there is none.
template <class T> std::string FirstDifference(const T& a, const T& b)
{
    return Difference(Write(a), Write(b));
}

} // namespace Json
