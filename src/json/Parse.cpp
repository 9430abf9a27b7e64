// Parses JSON text into values and records.

#include "json/Json.h"
#include "json/Scalars.h"

#include <boost/json/basic_parser_impl.hpp>
#include <boost/json/monotonic_resource.hpp>
#include <boost/json/value_stack.hpp>
#include <fmt/format.h>

#include <charconv>

namespace Json {

namespace {

using boost::system::error_code;

// Builds values as the library's own parser does, but reads fractions again: of those with many digits, that parser
// gets one in ten slightly wrong.
struct ValueBuilder
{
    static constexpr size_t max_object_size = boost::json::object::max_size();
    static constexpr size_t max_array_size = boost::json::array::max_size();
    static constexpr size_t max_key_size = boost::json::string::max_size();
    static constexpr size_t max_string_size = boost::json::string::max_size();

    boost::json::value_stack stack;

    bool on_document_begin(error_code&) { return true; }
    bool on_document_end(error_code&) { return true; }
    bool on_object_begin(error_code&) { return true; }
    bool on_array_begin(error_code&) { return true; }
    bool on_object_end(size_t size, error_code&) { return stack.push_object(size), true; }
    bool on_array_end(size_t size, error_code&) { return stack.push_array(size), true; }
    bool on_key_part(boost::json::string_view part, size_t, error_code&) { return stack.push_chars(part), true; }
    bool on_key(boost::json::string_view key, size_t, error_code&) { return stack.push_key(key), true; }
    bool on_string_part(boost::json::string_view part, size_t, error_code&) { return stack.push_chars(part), true; }
    bool on_string(boost::json::string_view text, size_t, error_code&) { return stack.push_string(text), true; }
    bool on_number_part(boost::json::string_view, error_code&) { return true; }
    bool on_int64(std::int64_t number, boost::json::string_view, error_code&) { return stack.push_int64(number), true; }
    bool on_uint64(std::uint64_t number, boost::json::string_view, error_code&)
    {
        return stack.push_uint64(number), true;
    }
    bool on_double(double number, boost::json::string_view text, error_code&)
    {
        std::from_chars(text.data(), text.data() + text.size(), number);
        return stack.push_double(number), true;
    }
    bool on_bool(bool flag, error_code&) { return stack.push_bool(flag), true; }
    bool on_null(error_code&) { return stack.push_null(), true; }
    bool on_comment_part(boost::json::string_view, error_code&) { return true; }
    bool on_comment(boost::json::string_view, error_code&) { return true; }
};

// Replaces each lone half of a surrogate pair, as of an emoji, by a replacement character. Servers send such halves
// when they cut a name or message in the middle of a pair, and the library's parser would refuse the whole document.
// The text keeps its length.
std::string ReplaceLoneSurrogates(std::string_view text)
{
    std::string result(text);
    // The UTF-16 unit of the escape "\uXXXX" at this offset, if there is one.
    const auto unitAt = [&](size_t at) {
        unsigned unit = 0;
        if (text.substr(std::min(at, text.size()), 2) == "\\u" && text.size() - at >= 6)
            std::from_chars(text.data() + at + 2, text.data() + at + 6, unit, 16);
        return unit;
    };
    for (size_t at = 0; (at = text.find('\\', at)) != text.npos;) {
        const unsigned unit = unitAt(at);
        const bool isLeading = unit >= 0xD800 && unit < 0xDC00, isTrailing = unit >= 0xDC00 && unit < 0xE000;
        const unsigned next = isLeading ? unitAt(at + 6) : 0;
        if (next >= 0xDC00 && next < 0xE000) {
            at += 12;
            continue;
        }
        if (isLeading || isTrailing)
            result.replace(at + 2, 4, "fffd");
        at += 2; // skips the escaped character too, which may be a backslash
    }
    return result;
}

// Reads a document value by value.
class DocumentReader
{
public:
    explicit DocumentReader(std::string_view text) : text(text), parser(Options())
    {
        if (text.starts_with("\xEF\xBB\xBF"))
            at = 3;
    }

    Value Next(boost::json::storage_ptr storage)
    {
        const size_t start = at;
        error_code error = Take(storage);
        if (error && repaired.empty()) {
            repaired = ReplaceLoneSurrogates(text);
            if (repaired != text) {
                text = repaired;
                at = start;
                error = Take(storage);
            }
        }
        if (error)
            Fail(error.message());
        return parser.handler().stack.release();
    }

    void ExpectEnd()
    {
        if (Peek() || at < text.size())
            Fail("extra data");
    }

    // Parses members and list elements one at a time, straight into the object. The values of a whole document would
    // take several times the memory of its text, and most of the time would go into allocating it.
    void ReadPieces(void* into, const TypeInfo& type, const ReadOptions& options)
    {
        char first = Peek();
        if (type.members && first == '{')
            ReadMembers(into, type, options);
        else if (type.list && first == '[')
            ReadElements(into, type, options);
        else
            ReadInto(NextPiece(), into, type, options);
    }

private:
    std::string_view text;
    std::string repaired; // only made if the original text can't be parsed
    size_t at = 0;
    boost::json::basic_parser<ValueBuilder> parser;
    unsigned char buffer[32 * 1024];
    boost::json::monotonic_resource memory{buffer};

    static boost::json::parse_options Options()
    {
        boost::json::parse_options options;
        options.max_depth = 200;
        return options;
    }

    error_code Take(const boost::json::storage_ptr& storage)
    {
        error_code error;
        parser.reset();
        parser.handler().stack.reset(storage);
        at += parser.write_some(false, text.data() + at, text.size() - at, error);
        return error;
    }

    [[noreturn]] void Fail(std::string_view reason) { throw Error(fmt::format("{} at byte {}", reason, at)); }

    // Returns the next character that isn't space; 0 at the end.
    char Peek()
    {
        at = std::min(text.find_first_not_of(" \t\r\n", at), text.size());
        return at < text.size() ? text[at] : '\0';
    }

    // Whether a list or object that ends with this character goes on with another item.
    bool Continues(char close, bool first)
    {
        char next = Peek();
        if (next != close && !(first || next == ','))
            Fail("syntax error");
        at += next == close || !first;
        return next != close;
    }

    // The result is valid until the next piece is taken.
    Value NextPiece()
    {
        memory.release();
        return Next(&memory);
    }

    void ReadMembers(void* into, const TypeInfo& type, const ReadOptions& options)
    {
        ++at;
        for (bool first = true; Continues('}', first); first = false) {
            if (Peek() != '"')
                Fail("syntax error");
            std::string name(NextPiece().get_string());
            if (Peek() != ':')
                Fail("syntax error");
            ++at;
            const Field* field = type.Members().FindField(name);
            if (!field) {
                NextPiece();
                continue;
            }
            try {
                ReadPieces(field->In(into), *field->type, options);
            } catch (Error& error) {
                error.Within(name);
                throw;
            }
        }
    }

    void ReadElements(void* into, const TypeInfo& type, const ReadOptions& options)
    {
        size_t start = ++at, size = 0, room = 0;
        type.list->resize(into, 0);
        for (size_t index = 0; Continues(']', index == 0); ++index) {
            Value element = NextPiece();
            if (element.is_null() && DropsNulls(*type.element))
                continue;
            if (size == room) {
                // The number of elements still to come, estimated from the length of those so far.
                size_t expected = (text.size() - at) * (size + 1) / (at - start);
                room = size + 1 + std::min(expected, 4 * (size + 1));
                type.list->resize(into, room);
            }
            try {
                ReadInto(element, static_cast<char*>(type.list->data(into)) + size * type.list->stride, *type.element,
                         options);
            } catch (Error& error) {
                error.Within(fmt::format("[{}]", index));
                throw;
            }
            ++size;
        }
        type.list->resize(into, size);
    }
};

} // namespace

Value ParseText(std::string_view text)
{
    DocumentReader reader(text);
    Value value = reader.Next({});
    reader.ExpectEnd();
    return value;
}

void ParseInto(std::string_view text, void* object, const TypeInfo& type, const ReadOptions& options)
{
    DocumentReader reader(text);
    reader.ReadPieces(object, type, options);
    reader.ExpectEnd();
}

} // namespace Json
