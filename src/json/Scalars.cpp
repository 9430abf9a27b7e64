// Reads, writes, compares and copies numbers, texts, enumerations and members of the type Json::Value.

#include "json/Scalars.h"
#include "json/Json.h"

#include <fmt/format.h>

#include <bit>
#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>

namespace Json {

namespace {

// Enough of a value to recognise it in a log, since it may be a whole document.
std::string Excerpt(const Value& json)
{
    if (json.is_object())
        return "an object";
    if (json.is_array())
        return "a list";
    // ToText yields JSON, so a text appears with its quotes: "abc" is no flag.
    std::string text = ToText(json);
    return text.size() > 60 ? text.substr(0, 60) + "..." : text;
}

// Copies the bytes instead of dereferencing the pointer, so that one function serves every integer
// or enumeration of T's size, whatever its declared type is.
template <class T> T Load(const void* object)
{
    T value;
    std::memcpy(&value, object, sizeof(T));
    return value;
}

// Refuses a number that T can't hold and then leaves the target untouched. With std::uint8_t, 255
// is stored, while 256 and -1 return false.
template <class T> bool StoreAs(std::int64_t number, void* into)
{
    if (!std::in_range<T>(number))
        return false;
    T value = static_cast<T>(number);
    std::memcpy(into, &value, sizeof(T));
    return true;
}

// Loads and stores one width and signedness, with std::int64_t as the common form in between.
struct WholeAccess
{
    std::int64_t (*load)(const void* object);
    bool (*store)(std::int64_t number, void* into);
};

// Loading a std::uint64_t above the range of std::int64_t gives a negative number. WriteInteger
// therefore takes another way for that type, and HashInteger casts back to unsigned.
template <class T>
constexpr WholeAccess WHOLE_ACCESS = {[](const void* object) { return static_cast<std::int64_t>(Load<T>(object)); },
                                      StoreAs<T>};

// Integers and enumerations of all widths share their operations.
const WholeAccess& AccessOf(const TypeInfo& type)
{
    // The rows are unsigned and signed; the columns are sizes of 1, 2, 4 and 8 bytes.
    static constexpr WholeAccess TABLE[2][4] = {{WHOLE_ACCESS<std::uint8_t>, WHOLE_ACCESS<std::uint16_t>,
                                                 WHOLE_ACCESS<std::uint32_t>, WHOLE_ACCESS<std::uint64_t>},
                                                {WHOLE_ACCESS<std::int8_t>, WHOLE_ACCESS<std::int16_t>,
                                                 WHOLE_ACCESS<std::int32_t>, WHOLE_ACCESS<std::int64_t>}};
    // The size must be one of these powers of two, since its trailing zero bits are the column: a
    // signed type of 4 bytes has two and gets TABLE[1][2].
    return TABLE[type.isSigned][std::countr_zero(type.size)];
}

std::int64_t LoadWhole(const void* object, const TypeInfo& type)
{
    return AccessOf(type).load(object);
}

bool StoreWhole(std::int64_t number, void* into, const TypeInfo& type)
{
    return AccessOf(type).store(number, into);
}

// Only this type has values that don't fit into std::int64_t, so reading and writing treat it
// separately.
bool IsWideUnsigned(const TypeInfo& type)
{
    return type.size == 8 && !type.isSigned;
}

// Cuts off a fraction, so callers round or check beforehand. The condition is written as a
// negation so that NaN, for which both comparisons are false, is turned away as well.
std::optional<std::int64_t> WholeOf(double number)
{
    // 0x1p63 is the first double that no longer fits.
    if (!(number >= -0x1p63 && number < 0x1p63))
        return {};
    return static_cast<std::int64_t>(number);
}

// The entire text apart from surrounding space must be one decimal number: " 12 " gives 12, while
// "12a", "1.5" and an empty text give nothing.
std::optional<std::int64_t> ParseWhole(std::string_view text)
{
    constexpr std::string_view SPACE = " \t\n\v\f\r";
    // A text of nothing but space yields npos here, and the minimum turns that into its size. On
    // the next line npos + 1 is 0, which keeps the text empty.
    text.remove_prefix(std::min(text.find_first_not_of(SPACE), text.size()));
    text = text.substr(0, text.find_last_not_of(SPACE) + 1);
    // std::from_chars takes a minus but no plus. Looking at the second character keeps "+-5" from
    // being read as -5.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-')
        text.remove_prefix(1);
    std::int64_t number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The error covers overflow and texts without digits; the comparison of the ends covers
    // whatever follows the number.
    if (error != std::errc() || end != text.data() + text.size())
        return {};
    return number;
}

[[noreturn]] void Refuse(const Value& json, std::string_view expected)
{
    throw Error(fmt::format("{} is no {}", Excerpt(json), expected));
}

void ReadBool(const Value& json, void* into, const TypeInfo&, const ReadOptions&)
{
    // Neither 0 and 1 nor the texts "true" and "false" are accepted.
    if (!json.is_bool())
        Refuse(json, "flag");
    *static_cast<bool*>(into) = json.get_bool();
}

void WriteBool(const void* object, Value& out, const TypeInfo&, const WriteOptions&)
{
    out = *static_cast<const bool*>(object);
}

// Takes whole numbers, also when they are written as 3.0 or 1e3, but neither fractions nor texts.
void ReadInteger(const Value& json, void* into, const TypeInfo& type, const ReadOptions&)
{
    // Stays empty for everything that can't be accepted, such as a number above the std::int64_t
    // range for a narrower type. The single check at the end then refuses it.
    std::optional<std::int64_t> number;
    if (json.is_int64())
        number = json.get_int64();
    else if (json.is_uint64() && IsWideUnsigned(type)) {
        *static_cast<std::uint64_t*>(into) = json.get_uint64();
        // The value is already stored and mustn't pass through StoreWhole, which takes only
        // std::int64_t.
        return;
    } else if (json.is_double() && std::trunc(json.get_double()) == json.get_double())
        number = WholeOf(json.get_double());
    if (!number || !StoreWhole(*number, into, type))
        Refuse(json, "whole number that fits");
}

// Rounds fractions, so 2.5 becomes 2 and 3.5 becomes 4. A text goes through ParseWhole, which
// takes no fraction: "2.5" is refused although the number 2.5 is not.
void ReadLenientInt(const Value& json, void* into, const TypeInfo& type, const ReadOptions&)
{
    std::optional<std::int64_t> number;
    if (json.is_int64())
        number = json.get_int64();
    else if (json.is_double())
        number = WholeOf(std::nearbyint(json.get_double())); // ties to even
    else if (json.is_string())
        number = ParseWhole(json.get_string());
    if (!number || !StoreWhole(*number, into, type))
        Refuse(json, "whole number of 32 bits");
}

void WriteInteger(const void* object, Value& out, const TypeInfo& type, const WriteOptions&)
{
    // LoadWhole would turn values from 2^63 up into negative numbers.
    if (IsWideUnsigned(type))
        out = Load<std::uint64_t>(object);
    else
        out = LoadWhole(object, type);
}

// JSON numbers without a fraction arrive as integers, so a member that usually holds 1.5 must also
// accept 2. Large integers are rounded to the nearest value that T has.
template <class T> void ReadFloating(const Value& json, void* into, const TypeInfo&, const ReadOptions&)
{
    if (json.is_double())
        *static_cast<T*>(into) = static_cast<T>(json.get_double());
    else if (json.is_int64())
        *static_cast<T*>(into) = static_cast<T>(json.get_int64());
    else if (json.is_uint64())
        *static_cast<T*>(into) = static_cast<T>(json.get_uint64());
    else
        Refuse(json, "number");
}

void WriteDouble(const void* object, Value& out, const TypeInfo&, const WriteOptions&)
{
    out = *static_cast<const double*>(object);
}

// A float is written with as many digits as it has: 0.1, not 0.10000000149.
void WriteFloat(const void* object, Value& out, const TypeInfo&, const WriteOptions&)
{
    float number = *static_cast<const float*>(object);
    double shortest = number;
    // Whole numbers convert to double without visible extra digits, and infinities and NaN have no
    // digits to shorten, so they skip the detour through text.
    if (std::isfinite(number) && std::trunc(number) != number) {
        char text[32];
        // Without a precision, std::to_chars gives the shortest text that reads back as the same
        // float. Reading that text as a double gives the double nearest to 0.1, which is then
        // written as such.
        char* end = std::to_chars(text, std::end(text), number).ptr;
        std::from_chars(text, end, shortest);
    }
    out = shortest;
}

void ReadText(const Value& json, void* into, const TypeInfo&, const ReadOptions&)
{
    auto& text = *static_cast<std::string*>(into);
    // Fractions are written with up to 15 significant digits, which hides the noise of binary
    // fractions: 0.30000000000000004 becomes "0.3". Flags, lists, objects and null are refused.
    if (json.is_string())
        text.assign(json.get_string().data(), json.get_string().size());
    else if (json.is_int64())
        text = fmt::format("{}", json.get_int64());
    else if (json.is_uint64())
        text = fmt::format("{}", json.get_uint64());
    else if (json.is_double())
        text = fmt::format("{:.15G}", json.get_double());
    else
        Refuse(json, "text");
}

void WriteString(const void* object, Value& out, const TypeInfo&, const WriteOptions&)
{
    out = std::string_view(*static_cast<const std::string*>(object));
}

bool EqualIgnoringCase(std::string_view a, std::string_view b)
{
    // Only the letters A to Z are folded, whatever the locale is; other bytes must match exactly.
    auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
    return std::ranges::equal(a, b, {}, lower, lower);
}

std::optional<std::int64_t> FindEnumValue(std::string_view name, std::span<const EnumName> names)
{
    // An exact match goes first, so that two names that differ only in case stay distinct.
    for (const EnumName& entry : names)
        if (entry.name == name)
            return entry.value;
    for (const EnumName& entry : names)
        if (EqualIgnoringCase(entry.name, name))
            return entry.value;
    // Values without a name are written as numbers, and as a map's key such a number is a text.
    // This reads "7" back as 7.
    return ParseWhole(name);
}

void ReadEnum(const Value& json, void* into, const TypeInfo& type, const ReadOptions& options)
{
    // Any number that fits the type is accepted, whether or not a name belongs to it.
    if (!json.is_string())
        return ReadInteger(json, into, type, options);
    std::optional<std::int64_t> number = FindEnumValue(json.get_string(), type.enumNames());
    if (!number || !StoreWhole(*number, into, type))
        Refuse(json, "known name");
}

void WriteEnum(const void* object, Value& out, const TypeInfo& type, const WriteOptions& options)
{
    std::int64_t number = LoadWhole(object, type);
    // Remains in place if numbers are wanted or no name belongs to the value.
    out = number;
    if (options.enums == EnumForm::NAME)
        for (const EnumName& entry : type.enumNames())
            if (entry.value == number) {
                // If several names share a value, the first in the list is written.
                out = entry.name;
                return;
            }
}

// For floating types this is the language's comparison: NaN differs from itself, and -0 equals 0.
template <class T> bool EqualValues(const void* a, const void* b, const TypeInfo&)
{
    return *static_cast<const T*>(a) == *static_cast<const T*>(b);
}

bool EqualIntegers(const void* a, const void* b, const TypeInfo& type)
{
    return std::memcmp(a, b, type.size) == 0;
}

uint64_t HashBool(const void* object, const TypeInfo&)
{
    return *static_cast<const bool*>(object);
}

// The detour through std::int64_t makes the hash depend on the value, not on the width: 5 hashes
// alike in one byte and in eight.
uint64_t HashInteger(const void* object, const TypeInfo& type)
{
    return MixHash(1, static_cast<uint64_t>(LoadWhole(object, type)));
}

template <class T> uint64_t HashFloating(const void* object, const TypeInfo&)
{
    double number = *static_cast<const T*>(object) + 0.0; // -0 becomes 0, since they are equal
    // Floats are widened to double first, so 0.5 has the same hash in both types.
    return MixHash(2, Load<uint64_t>(&number));
}

uint64_t HashString(const void* object, const TypeInfo&)
{
    return HashText(*static_cast<const std::string*>(object));
}

template <class T> void CopyValue(const void* from, void* to, const TypeInfo&, void*)
{
    *static_cast<T*>(to) = *static_cast<const T*>(from);
}

void CopyInteger(const void* from, void* to, const TypeInfo& type, void*)
{
    // Unlike memcpy, memmove allows both pointers to be the same, as when a record is copied onto
    // itself.
    std::memmove(to, from, type.size);
}

// Copies the value into the target's own storage. The source may lie in the document reader's
// buffer, which is reused for the next piece.
void ReadValue(const Value& json, void* into, const TypeInfo&, const ReadOptions&)
{
    *static_cast<Value*>(into) = json;
}

void WriteValue(const void* object, Value& out, const TypeInfo&, const WriteOptions&)
{
    out = *static_cast<const Value*>(object);
}

// Objects that differ only in the order of their members are equal, so they must have the same hash.
uint64_t HashJson(const Value& json)
{
    // An object adds up the hashes of its members, and a sum doesn't depend on their order. A list
    // feeds each result into the next step, so there the order counts.
    uint64_t hash = 0;
    if (const auto* object = json.if_object())
        for (const auto& member : *object)
            hash += MixHash(HashText(member.key()), HashJson(member.value()));
    else if (const auto* list = json.if_array())
        for (const Value& element : *list)
            hash = MixHash(hash, HashJson(element));
    else
        hash = HashText(ToText(json));
    return hash;
}

uint64_t HashValue(const void* object, const TypeInfo&)
{
    return HashJson(*static_cast<const Value*>(object));
}

} // namespace

// Multiplying carries low bits upwards, and the shift brings high bits back down. Overflow simply
// wraps, since the type is unsigned. Every hash here builds on this or on HashText, so a change to
// either changes the results of Json::Hash.
uint64_t MixHash(uint64_t hash, uint64_t value)
{
    hash = (hash ^ value) * 0x9E3779B97F4A7C15;
    return hash ^ (hash >> 32);
}

uint64_t HashText(std::string_view text)
{
    uint64_t hash = 0xCBF29CE484222325;
    // Going through unsigned char gives bytes from 0x80 up the same value on platforms with signed
    // and unsigned char.
    for (unsigned char c : text)
        hash = (hash ^ c) * 0x100000001B3;
    return hash;
}

// Builds the complete JSON value of the object first, so it costs more than hashing members
// directly.
uint64_t HashOfWritten(const void* object, const TypeInfo& type)
{
    return HashJson(WriteFrom(object, type));
}

void ReadMapKey(std::string_view text, void* key, const TypeInfo& type)
{
    std::optional<std::int64_t> number;
    // Keys are always texts in JSON, and ReadInteger refuses texts, so plain integers are parsed
    // here. Other types get the text through their own read function, which must accept one.
    if (type.operations != &INTEGER_OPERATIONS)
        type.operations->read(Value(text), key, type, {});
    else if (number = ParseWhole(text); !number || !StoreWhole(*number, key, type))
        Refuse(Value(text), "whole number that fits");
}

std::string WriteMapKey(const void* key, const TypeInfo& type)
{
    if (type.operations == &TEXT_OPERATIONS)
        return *static_cast<const std::string*>(key);
    // Enumerations give their name here. A number, also that of a nameless enumeration value,
    // becomes a text through ToText.
    Value text;
    type.operations->write(key, text, type, {.enums = EnumForm::NAME});
    return text.is_string() ? std::string(text.get_string()) : ToText(text);
}

// Each table lists read, write, equal, hash and copy. The addresses matter too: ReadMapKey and
// WriteMapKey recognise integers and texts by comparing them.
const Operations BOOL_OPERATIONS = {ReadBool, WriteBool, EqualValues<bool>, HashBool, CopyValue<bool>};
const Operations INTEGER_OPERATIONS = {ReadInteger, WriteInteger, EqualIntegers, HashInteger, CopyInteger};
// Differs from INTEGER_OPERATIONS only in reading, and accepts texts, so ReadMapKey needs no
// special case for it.
const Operations LENIENT_INT_OPERATIONS = {ReadLenientInt, WriteInteger, EqualIntegers, HashInteger, CopyInteger};
const Operations ENUM_OPERATIONS = {ReadEnum, WriteEnum, EqualIntegers, HashInteger, CopyInteger};
const Operations FLOAT_OPERATIONS = {ReadFloating<float>, WriteFloat, EqualValues<float>, HashFloating<float>,
                                     CopyValue<float>};
const Operations DOUBLE_OPERATIONS = {ReadFloating<double>, WriteDouble, EqualValues<double>, HashFloating<double>,
                                      CopyValue<double>};
const Operations TEXT_OPERATIONS = {ReadText, WriteString, EqualValues<std::string>, HashString,
                                    CopyValue<std::string>};
const Operations VALUE_OPERATIONS = {ReadValue, WriteValue, EqualValues<Value>, HashValue, CopyValue<Value>};

} // namespace Json
