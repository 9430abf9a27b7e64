/*
 * Checks how Json turns text into C++ records and back, using small structures declared here for
 * the purpose. A record lists its members in a static Fields template, where a key is paired with
 * a pointer to a member, so one list drives both reading and writing. Product gathers many kinds
 * of member in one record. Table-driven tests push short documents through it and look either at
 * the members that changed or at the start of the error message. Further tests cover updating in
 * place, cycles, deep nesting, generic records, copying, comparing, hashing and query strings.
 */
#include "json/Json.h"

#include <gtest/gtest.h>

#include <limits>

namespace {

struct Price
{
    std::string currency;
    int amount = 0;

    // Needed by the EXPECT_EQ on a whole Price in the test that reads into an existing record.
    bool operator==(const Price&) const = default;
    template <class F> static void Fields(F& f)
    {
        f("currency", &Price::currency);
        f("amount", &Price::amount);
    }
};

struct Consumable
{
    // The values have a gap: POTION is 0, CHEST is 4 and SOFT_CURRENCY follows as 5. A mix-up
    // between position and value would therefore show, as "Soft_Currency" has to come out as 5 and
    // not 2.
    enum class Kind
    {
        POTION,
        CHEST = 4,
        SOFT_CURRENCY,
    };

    Kind kind = Kind::CHEST;
    int quantity = 1;

    template <class F> static void Fields(F& f)
    {
        f("kind", &Consumable::kind);
        f("quantity", &Consumable::quantity);
    }
};
// Supplies the names that the tests read without regard to case and write when EnumForm::NAME is
// asked for. Numbers outside this list, such as 17, are still accepted and kept.
JSON_ENUM(Consumable::Kind, POTION, CHEST, SOFT_CURRENCY)

struct Tower
{
    // The text that "type_name" must hold for an entry of commands to be read as this type. An
    // entry with another type name is read as empty and written as null.
    static constexpr std::string_view TypeName = "Game.Tower";
    int level = 0;

    template <class F> static void Fields(F& f) { f("level", &Tower::level); }
};

struct Play
{
    static constexpr std::string_view TypeName = "Game.Play";
    std::string card;

    template <class F> static void Fields(F& f) { f("card_id", &Play::card); }
};

// Has no Fields, so Product can only mention its list of these through Unserialised.
struct Cache
{
    int hits = 0;
};

// The first base of Product. It moves the second base, Consumable, away from the start of the object.
struct Priced
{
    virtual ~Priced() = default;
    int discount = 0;
};

// Members come from two bases as well as from the record itself, so pointers to members of
// Consumable have to be applied to an object in which Consumable does not come first.
struct Product : Priced, Consumable
{
    std::string id;
    std::int64_t created = 0;
    double weight = 0.5;
    float scale = 1;
    bool sold = false;
    std::uint8_t small = 0;
    std::uint64_t wide = 0;
    std::optional<int> limit;
    std::optional<std::string> email;
    std::vector<int> levels;
    std::vector<bool> flags;
    std::vector<Kind> kinds;
    std::map<int, std::string> names;
    // Keys are written by name where there is one, even when enumeration values are written as
    // numbers: 0, 4 and 9 become "POTION", "CHEST" and "9".
    std::map<Kind, int> counts;
    // Keeps the keys in the order they were read, so z, a, m stays as it is, whereas names is
    // sorted by its integer keys. A null value is kept as an entry too.
    Json::OrderedMap<std::string, std::optional<int>> order;
    std::shared_ptr<Price> price;
    std::vector<Product> parts;
    Json::Value raw;
    // In the document this is a text that itself contains JSON. A new product therefore writes it
    // as the text "[]", not as a list.
    Json::Embedded<std::vector<Price>> payload;
    std::vector<Json::OneOf<Tower, Play>> commands;
    std::shared_ptr<Product> parent;
    std::vector<std::shared_ptr<Price>> offers;
    std::vector<Cache> caches;

    template <class F> static void Fields(F& f)
    {
        // Comes first so that kind and quantity lead the written text; the order of these calls is
        // the order of the output, which one test compares in full.
        Consumable::Fields(f);
        f("discount", &Product::discount);
        f("id", &Product::id);
        f("created", &Product::created);
        f("weight", &Product::weight);
        f("scale", &Product::scale);
        f("sold", &Product::sold);
        f("small", &Product::small);
        f("wide", &Product::wide);
        f("limit", &Product::limit);
        f("email", &Product::email);
        f("levels", &Product::levels);
        f("flags", &Product::flags);
        f("kinds", &Product::kinds);
        f("names", &Product::names);
        f("counts", &Product::counts);
        f("order", &Product::order);
        f("price", &Product::price);
        f("parts", &Product::parts);
        f("raw", &Product::raw);
        f("payload", &Product::payload);
        f("commands", &Product::commands);
        f("parent", &Product::parent);
        f("offers", &Product::offers);
        // Names the member without giving it a key, and it does not appear in the written text.
        f.Unserialised(&Product::caches);
    }
};

template <class T> struct Wrapper
{
    T result{};
    int ts = 0;

    template <class F> static void Fields(F& f)
    {
        f("result", &Wrapper::result);
        f("ts", &Wrapper::ts);
    }
};

// Reads a product and writes it again. Returns the values that differ from those of a new product.
std::string Reread(const std::string& document, const Json::WriteOptions& options = {})
{
    // A new product serves as the baseline, written with default options. A case must therefore
    // use a value other than the default: reading a quantity of 1 would return an empty string.
    Json::Value before = Json::Write(Product());
    Json::Value after = Json::Write(Json::Parse<Product>(document), options);
    std::string changed;
    // Goes through the members in written order and joins their values without keys or separators,
    // so a case that changes both id and email expects two texts side by side. A member missing
    // from the baseline, such as an unset limit, counts as changed.
    for (const auto& member : after.get_object())
        if (const auto* old = before.get_object().if_contains(member.key()); !old || *old != member.value())
            changed += Json::ToText(member.value());
    return changed;
}

TEST(Record, ReadsEveryKindOfMemberAndWritesItInTheOrdinaryForm)
{
    // Each pair holds a document and the joined values Reread should return. Fractions read into
    // an int are rounded to the nearest whole number, with ties going to the even one: 2.5 gives 2
    // and 3.5 gives 4. Rounding comes before the range check, which is why -2147483648.4 still
    // fits.
    const std::vector<std::pair<const char*, const char*>> cases = {
        // An int also reads texts and fractions, a text also reads numbers, even in lists and maps.
        {R"({"quantity": "7"})", "7"},
        {R"({"quantity": " -12 "})", "-12"},
        {R"({"quantity": 7.0})", "7"},
        {R"({"quantity": 2.5})", "2"},
        {R"({"quantity": 3.5})", "4"},
        {R"({"quantity": -2147483648.4})", "-2147483648"},
        {R"({"levels": [1, "2", 2.5, null]})", "[1,2,2,0]"},
        {R"({"names": {"-3": 1.5, "10": 12345, "2": "b"}})", R"({"-3":"1.5","2":"b","10":"12345"})"},
        {R"({"id": 12345678901234})", R"("12345678901234")"},
        {R"({"id": 0.1234567890123456789})", R"("0.123456789012346")"},
        {R"({"email": 5})", R"("5")"},
        // Other types of numbers, and texts.
        {R"({"created": 9007199254740993})", "9007199254740993"},
        {R"({"wide": 18446744073709551615})", "18446744073709551615"},
        {R"({"small": 255})", "255"},
        {R"({"weight": 0.12345678901234568})", "0.12345678901234568"},
        {R"({"weight": 7})", "7.0"},
        {R"({"weight": 1700000000000})", "1700000000000.0"},
        {R"({"scale": 0.1})", "0.1"},
        {R"({"limit": 0})", "0"},
        {R"({"email": ""})", R"("")"},
        {R"({"id": "2020-01-01T00:00:00Z"})", R"("2020-01-01T00:00:00Z")"},
        {R"({"id": "a\u0001\"\\\n\u00e9"})", "\"a\\u0001\\\"\\\\\\né\""},
        // Enumerations by name or by number, even by a number that has no name.
        {R"({"kind": "POTION"})", "0"},
        {R"({"kind": "Soft_Currency"})", "5"},
        {R"({"kind": 17})", "17"},
        {R"({"kinds": [0, "4", "CHEST"]})", "[0,4,4]"},
        {R"({"counts": {"POTION": 1, "4": 2, "9": 3}})", R"({"POTION":1,"CHEST":2,"9":3})"},
        // Structures.
        {R"({"flags": [true, false]})", "[true,false]"},
        {R"({"order": {"z": 1, "a": null, "m": 3}})", R"({"z":1,"a":null,"m":3})"},
        {R"({"price": {"amount": 3, "unknown": [{}]}})", R"({"currency":"","amount":3})"},
        {R"({"raw": {"b": null, "a": [1.0, "2020-01-01"]}})", R"({"b":null,"a":[1.0,"2020-01-01"]})"},
        {R"({"payload": "[{\"amount\":\"2\"}]"})", R"("[{\"currency\":\"\",\"amount\":2}]")"},
        {R"({"payload": ""})", ""},
        {R"({"commands": [{"card_id": 3, "type_name": "Game.Play"}, {"type_name": "Game.Other"}, null]})",
         R"([{"type_name":"Game.Play","card_id":"3"},null,null])"},
        {R"({"offers": [null, {"amount": 1}, null, {}, null]})",
         R"([{"currency":"","amount":1},{"currency":"","amount":0}])"}, // null entries are left out
        // Half of a surrogate pair becomes a replacement character.
        {R"({"id": "a\ud83d", "email": "\uD83D\uDE00\\ud83d\ude00\ud83d\ud83d\ude00"})",
         "\"a\uFFFD\"\"\U0001F600\\\\ud83d\uFFFD\uFFFD\U0001F600\""},
        // Null and unknown members change nothing.
        {R"({"kind": null, "quantity": null, "weight": null, "levels": null, "price": null, "other": 1})", ""},
    };
    for (const auto& [document, expected] : cases)
        EXPECT_EQ(Reread(document), expected) << document;
}

TEST(Record, FailsWithThePathOfWhatDoesNotFit)
{
    // The second text is only the beginning of the message. Where it stops after the path, as in
    // "quantity: ", the wording that follows is left open. Paths join members with dots and list
    // positions with brackets, counted from 0, and a null entry counts as well: the bad offer
    // after one null is offers[1].
    const std::vector<std::pair<const char*, const char*>> cases = {
        {R"({"quantity": "abc"})", "quantity: \"abc\" is no whole number of 32 bits"},
        {R"({"quantity": 2147483648})", "quantity: "},
        {R"({"quantity": "99999999999999999999"})", "quantity: "},
        {R"({"quantity": 1e300})", "quantity: "},
        {R"({"quantity": true})", "quantity: "},
        {R"({"quantity": ""})", "quantity: "},
        {R"({"id": true})", "id: true is no text"},
        {R"({"limit": "7"})", "limit: "},
        {R"({"created": "7"})", "created: "},
        {R"({"created": 1.5})", "created: "},
        {R"({"small": 256})", "small: "},
        {R"({"wide": -1})", "wide: "},
        {R"({"sold": 1})", "sold: "},
        {R"({"kind": "WOODEN"})", "kind: "},
        {R"({"price": []})", "price: "},
        {R"({"parts": [{}, {"names": {"x": ""}}]})", "parts[1].names.x: "},
        {R"({"parts": [{"levels": [1, "b"]}]})", "parts[0].levels[1]: "},
        {R"({"offers": [null, {"amount": "b"}]})", "offers[1].amount: "},
        {R"({"payload": "[{]"})", "payload: "},
        {R"({"id": "a"} x)", "extra data"},
        {R"({"id": )", "id: incomplete"},
        {R"({"id": "\ud83d)", "id: incomplete"},
        {R"({"parts": [{} {}]})", "parts: syntax error"},
        {R"({"parts": [{},]})", "parts: syntax error"},
        {R"({"id": "a",})", "syntax error"},
        {"[]", "no object"},
    };
    for (const auto& [document, expected] : cases)
        try {
            Json::Parse<Product>(document);
            // Reached only if parsing did not throw, as a document that is accepted is a failure
            // here.
            ADD_FAILURE() << document;
        } catch (const Json::Error& error) {
            EXPECT_EQ(std::string(error.what()).substr(0, std::strlen(expected)), expected) << document;
        }
}

TEST(Record, WritesInOrderWithoutNullsAndNamesEnumerationsOnRequest)
{
    Product product;
    // There is no name for 9, so it is written as a number although names are requested.
    product.kind = static_cast<Consumable::Kind>(9);
    product.kinds = {Consumable::Kind::POTION, Consumable::Kind::CHEST};
    std::string text = Json::WriteText(product, {.enums = Json::EnumForm::NAME});
    // The unset limit, email, price, raw and parent are absent, while empty lists and maps stay.
    EXPECT_EQ(text, R"({"kind":9,"quantity":1,"discount":0,"id":"","created":0,"weight":0.5,"scale":1.0,"sold":false,)"
                    R"("small":0,"wide":0,"levels":[],"flags":[],"kinds":["POTION","CHEST"],"names":{},"counts":{},)"
                    R"("order":{},"parts":[],"payload":"[]","commands":[],"offers":[]})");

    // Turning a finished value into text keeps its nulls, unlike writing a record. Empty objects
    // stay on one line in the indented layout.
    Json::Value body = boost::json::object{{"a", nullptr}, {"b", boost::json::array{1, boost::json::object()}}};
    EXPECT_EQ(Json::ToText(body, Json::Layout::INDENTED), "{\n  \"a\": null,\n  \"b\": [\n    1,\n    {}\n  ]\n}");
}

TEST(Record, LeavesOutWhatLeadsBackToItself)
{
    auto product = std::make_shared<Product>();
    product->parent = std::make_shared<Product>();
    // Closes a ring of two products. Writing follows the first parent, then meets the product it
    // started from and leaves that member out.
    product->parent->parent = product;
    Json::Value written = Json::Write(*product);
    EXPECT_TRUE(written.at("parent").is_object());
    EXPECT_FALSE(written.at("parent").as_object().contains("parent"));
    // Opens the ring again, as two shared pointers that hold each other would never free their
    // products.
    product->parent->parent.reset();
}

TEST(Record, ReadingIntoARecordUpdatesItInPlace)
{
    Product product;
    product.price = std::make_shared<Price>(Price{"GEM", 5});
    product.levels = {1, 2, 3};
    product.limit = 4;
    // A second owner of the same Price. It sees the new amount only if reading changes the
    // existing object instead of replacing it; "GEM" stays because the document does not mention
    // currency. Lists are replaced as a whole, and null leaves limit at 4.
    std::shared_ptr<Price> shown = product.price;
    Json::Read(Json::ParseText(R"({"price": {"amount": 6}, "levels": [9], "limit": null})"), product);
    EXPECT_EQ(*shown, (Price{"GEM", 6}));
    EXPECT_EQ(product.levels, std::vector{9});
    EXPECT_EQ(product.limit, 4);
}

TEST(Record, GenericRecordsAndValuesWithoutARecord)
{
    // The text opens with a UTF-8 byte order mark, which parsing has to skip.
    auto reply = Json::Parse<Wrapper<std::map<std::string, std::vector<Price>>>>(
        "\xEF\xBB\xBF"
        R"({"ts": 3, "result": {"a": [{"amount": 1}]}})");
    EXPECT_EQ(reply.result["a"].at(0).amount, 1);
    EXPECT_EQ(reply.ts, 3);
    EXPECT_EQ(Json::WriteText(std::vector<std::string>{"a"}), R"(["a"])");
    EXPECT_EQ(Json::Parse<std::shared_ptr<Price>>("null"), nullptr);
    EXPECT_EQ(Json::Parse<std::vector<std::shared_ptr<Price>>>("[null, null, {}]").size(), 1u);
}

TEST(Record, RefusesWhatIsNestedWithoutEnd)
{
    // Wraps an empty object in 1000 parents. Below, the same refusal is tested for raw, which
    // takes free-form JSON, with 100,000 brackets that are never closed.
    std::string nested = "{}";
    for (int i = 0; i < 1000; ++i)
        nested = R"({"parent":)" + nested + "}";
    EXPECT_THROW(Json::Parse<Product>(nested), Json::Error);
    EXPECT_THROW(Json::Parse<Product>(R"({"raw":)" + std::string(100'000, '[')), Json::Error);
}

TEST(Record, ComparesHashesAndCopies)
{
    const auto original = Json::Parse<Product>(R"({"id": "a", "parts": [{"limit": 3, "price": {"amount": 1}}],
        "order": {"x": null}, "raw": {"b": 1, "a": 2}, "payload": "[{}]", "flags": [true], "weight": -0.0,
        "commands": [{"type_name": "Game.Tower", "level": 2}]})");
    Product copy = Json::Copy(original);
    // Same members in another order. Together with 0 in place of -0.0, this must still compare
    // equal and so must give the same hash.
    copy.raw = Json::ParseText(R"({"a": 2, "b": 1})");
    copy.weight = 0;
    EXPECT_TRUE(Json::Equal(original, copy));
    EXPECT_EQ(Json::Hash(original), Json::Hash(copy));

    copy.parts[0].price->amount = 2; // shares nothing with the original
    EXPECT_EQ(original.parts[0].price->amount, 1);
    EXPECT_FALSE(Json::Equal(original, copy));
    EXPECT_NE(Json::Hash(original), Json::Hash(copy));
    EXPECT_EQ(Json::FirstDifference(original, copy), "parts[0].price.amount: 1 against 2");

    // Starts from a fresh copy, since the changed price already made the two unequal and would
    // hide whether commands are compared.
    copy = Json::Copy(original);
    // Index 0 is Tower, the first alternative of OneOf, and the entry was read as one because of
    // its type name.
    std::get<0>(copy.commands[0])->level = 3;
    EXPECT_FALSE(Json::Equal(original, copy));
}

// The defaults are the input of the query test, which writes an unmodified Join.
struct Join
{
    std::string tournament = "t 1/ä";
    bool freeToken = true;
    std::optional<int> seat;
    Consumable::Kind kind = Consumable::Kind::CHEST;
    double share = 7;

    template <class F> static void Fields(F& f)
    {
        f("tournament_id", &Join::tournament);
        f("free_token", &Join::freeToken);
        f("seat", &Join::seat);
        f("kind", &Join::kind);
        f("share", &Join::share);
    }
};

TEST(Record, BecomesAQuery)
{
    // The unset seat is left out and the enumeration goes by name. Reserved characters and the two
    // UTF-8 bytes of ä are percent-encoded, with a space as %20. The boolean is written as True,
    // and the double 7 loses the ".0" it has in JSON text.
    EXPECT_EQ(Json::ToQuery(Json::Write(Join(), {.enums = Json::EnumForm::NAME})),
              "tournament_id=t%201%2F%C3%A4&free_token=True&kind=CHEST&share=7");
}

} // namespace
