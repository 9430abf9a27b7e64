#pragma once
// Reads, writes, compares and copies records by the list of their members
// (json/Fields.h). Everything here works for every type that a record's member
// may have, and may be called on any thread.
//
// Reading is tolerant in the ways in which the server is loose:
// - an int also reads a number with a fraction (rounded, ties to even) and a
//   text that holds a whole number; a std::string also reads a number;
// - null and a missing member leave the record's current value, so reading
//   into an existing record updates it; unknown members are skipped.
// Anything else that doesn't fit throws Json::Error for the whole document.

#include "json/Fields.h"
#include "json/TypeInfo.h"

#include <stdexcept>

namespace Json
{

// What failed and where: "items[3].price: \"abc\" is no whole number".
class Error : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

enum class EnumForm
{
    NUMBER,
    NAME, // request bodies; a value without a name is written as its number
};

struct WriteOptions
{
    EnumForm enums = EnumForm::NUMBER;
    bool pretty = false;
};

Value ParseText(std::string_view text);                // throws Error
std::string ToText(const Value& value);

void ReadInto(const Value& json, void* object, const TypeInfo& type);  // throws Error
Value WriteFrom(const void* object, const TypeInfo& type, const WriteOptions& options = {});

template <class T> void Read(const Value& json, T& into) { ReadInto(json, &into, TypeOf<T>()); }

template <class T> T Read(const Value& json)
{
    T result{};
    Read(json, result);
    return result;
}

template <class T> T Parse(std::string_view text) { return Read<T>(ParseText(text)); }

template <class T> Value Write(const T& object, const WriteOptions& options = {})
{
    return WriteFrom(&object, TypeOf<T>(), options);
}

template <class T> std::string WriteText(const T& object, const WriteOptions& options = {});

// "name=value&..." with percent-encoded values; lists repeat their name, flags
// are True and False.
template <class T> std::string WriteQuery(const T& record);

template <class T> bool Equal(const T& a, const T& b);
template <class T> uint64_t Hash(const T& object);

// The path and both values of the first member that differs; empty if none.
template <class T> std::string FirstDifference(const T& a, const T& b);

} // namespace Json
