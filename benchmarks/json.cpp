// Reads a document of the size of the game data into records. For comparison, the JSON library alone parses it.

#include "json/Json.h"

#include <benchmark/benchmark.h>
#include <boost/json/parse.hpp>
#include <fmt/format.h>

namespace {

// Rows casts i % 3 to this type and so relies on the values running from 0 to 2.
enum class Rarity
{
    COMMON,
    RARE,
    EPIC,
};
JSON_ENUM(Rarity, COMMON, RARE, EPIC)

struct Stat
{
    std::string name;
    int value = 0;

    // Names each key with the member that it belongs to. It's static and needs no object, so the
    // same description serves for writing the document and for reading it back.
    template <class F> static void Fields(F& f)
    {
        f("name", &Stat::name);
        f("value", &Stat::value);
    }
};

// Mixes strings, numbers, flags, an enum, lists, nested records and an optional one, so that
// reading it exercises many kinds of fields.
struct Row
{
    std::string id, title, description, icon, model;
    int level = 1, cost = 0, health = 0, damage = 0, speed = 0, range = 0, delay = 0, count = 1;
    float scale = 1;
    bool enabled = false, hidden = false;
    Rarity rarity = Rarity::COMMON;
    std::vector<int> upgrades;
    std::vector<Stat> stats;
    std::shared_ptr<Stat> bonus;

    // A member that isn't listed here still compiles, but it's missing from the document and keeps
    // its default when read.
    template <class F> static void Fields(F& f)
    {
        f("id", &Row::id);
        f("title", &Row::title);
        f("description", &Row::description);
        f("icon", &Row::icon);
        f("model", &Row::model);
        f("level", &Row::level);
        f("cost", &Row::cost);
        f("health", &Row::health);
        f("damage", &Row::damage);
        f("speed", &Row::speed);
        f("range", &Row::range);
        f("delay", &Row::delay);
        f("count", &Row::count);
        f("scale", &Row::scale);
        f("enabled", &Row::enabled);
        f("hidden", &Row::hidden);
        f("rarity", &Row::rarity);
        f("upgrades", &Row::upgrades);
        f("stats", &Row::stats);
        f("bonus", &Row::bonus);
    }
};

// Fills 40,000 rows from their index alone, so each run reads the same text. Being static, they
// are made once and kept until the program ends.
const std::vector<Row>& Rows()
{
    static const std::vector<Row> rows = [] {
        std::vector<Row> rows(40'000);
        for (int i = 0; i < static_cast<int>(rows.size()); ++i) {
            Row& row = rows[i];
            // Padding to five digits gives ids of equal length: 42 becomes "UNIT_00042".
            row.id = fmt::format("UNIT_{:05}", i);
            row.title = "ID_" + row.id + "_TITLE";
            row.description = "ID_" + row.id + "_DESCRIPTION_OF_WHAT_IT_DOES_IN_BATTLE";
            row.icon = "icons/units/" + row.id;
            row.model = "models/units/" + row.id;
            row.cost = i % 10;
            row.health = 100 + i;
            // The product is taken first: for i = 200, 600 % 500 gives 100.
            row.damage = i * 3 % 500;
            // Eighths have exact binary forms, so the scale survives the way through text. Row 13
            // gets 1 + 5 / 8 = 1.625.
            row.scale = 1 + static_cast<float>(i % 8) / 8;
            row.enabled = i % 2;
            row.rarity = static_cast<Rarity>(i % 3);
            row.upgrades = {i, i + 1, i + 2};
            row.stats = {{"strength", i}, {"defence", i + 1}};
            // Only every fourth row has a bonus; in the others the pointer stays null.
            if (i % 4 == 0)
                row.bonus = std::make_shared<Stat>(Stat{"luck", i});
        }
        return rows;
    }();
    return rows;
}

const std::string& Document()
{
    static const std::string text = Json::WriteText(Rows());
    return text;
}

// The finished rows are destroyed within each pass, so the time includes freeing them.
void MapDocument(benchmark::State& state)
{
    const std::string& text = Document();
    for (auto _ : state)
        benchmark::DoNotOptimize(Json::Parse<std::vector<Row>>(text));
    state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * text.size()));
}
BENCHMARK(MapDocument)->Name("json/map20MB")->Unit(benchmark::kMillisecond);

// Parses the same text into generic values without filling records. The difference from
// MapDocument shows what the mapping adds.
void ParseDocument(benchmark::State& state)
{
    const std::string& text = Document();
    for (auto _ : state)
        benchmark::DoNotOptimize(boost::json::parse(text));
    state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * text.size()));
}
BENCHMARK(ParseDocument)->Name("baseline/json_parse20MB")->Unit(benchmark::kMillisecond);

} // namespace
