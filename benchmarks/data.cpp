// Loading game data as large as clients download, and looking up constants and texts.

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "data/localisation/LocalizationManager.h"
#include "foundation/ConstantWrapper.h"
#include "json/Json.h"

#include <benchmark/benchmark.h>
#include <boost/json/monotonic_resource.hpp>
#include <boost/json/parse.hpp>
#include <fmt/format.h>

namespace {

using namespace Tzor::Client::Gamedata;

// Adds the results of make(0) to make(count - 1) in that order. With a count of 0 the table stays
// empty but still names its key field.
template <class T, class TKey, class Make> void Fill(BaseGameData<T, TKey>& table, int count, const Make& make)
{
    table.pk = "id";
    for (int i = 0; i < count; ++i)
        table.items.push_back(make(i));
}

// A document that mostly holds texts, units with their stats, and the tutorial.
const std::string& Document()
{
    // The text is built once, on the first call. Benchmarks fetch it before their loops, so
    // building it isn't timed.
    static const std::string document = [] {
        GamedataWrapper gamedata;
        std::string stats = "{";
        for (int i = 0; i < 60; ++i)
            stats += fmt::format("\"s{}\":{},", i, i * 37);
        // Each entry above ends in a comma, which JSON forbids before a closing brace, so a last
        // entry without one follows. The text runs from "s0":0 and "s1":37 to "s59":2183 and
        // "end":1.
        stats += "\"end\":1}";

        Fill(gamedata.localization, 125'000, [](int i) {
            return LocalizationData{.id = fmt::format("ID_SCREEN_{}_TITLE", i),
                                    .text = fmt::format("Number {} of the texts that players read", i)};
        });
        Fill(gamedata.constants, 1'000,
             [](int i) { return ConstantData{.id = fmt::format("constant_{}", i), .value = std::to_string(i)}; });
        Fill(gamedata.units, 5'000, [&](int i) {
            // The stats are JSON inside a string, so all their quotes are escaped in the document.
            return UnitModel{.id = fmt::format("unit_{}", i), .character = "chr_knight", .statsJSON = stats};
        });
        Fill(gamedata.cards, 5'000, [](int i) {
            return CardModel{.id = fmt::format("card_{}", i),
                             .icon = fmt::format("icon_{}", i),
                             .localizationName = fmt::format("ID_CARD_{}", i),
                             .localizationDescription = fmt::format("ID_CARD_{}_DESCRIPTION", i),
                             .rarity = i % 4,
                             .cost = i % 10,
                             .statsToShow = {"hp", "dmg", "spd"},
                             .unit = {fmt::format("unit_{}", i)},
                             .summonCount = {3}};
        });
        // Eight rows in a row form one tutorial: row 17 is step 1 of "fte_2". That makes 1,000
        // tutorials.
        Fill(gamedata.fte, 8'000, [](int i) {
            return FTEData{.id = fmt::format("fte_{}", i / 8),
                           .sequence = i % 8,
                           .eventId = "ON_WINDOW_OPENED",
                           .componentIds = {"deck_button", "battle_button"},
                           .dialogueId = fmt::format("ID_DIALOGUE_{}", i)};
        });
        return Json::WriteText(gamedata);
    }();
    return document;
}

// The result is a temporary, so letting go of it belongs to each timed pass. The byte count turns
// the time into a rate that can be compared with the plain parser's.
void LoadDocument(benchmark::State& state)
{
    const std::string& document = Document();
    for (auto _ : state)
        benchmark::DoNotOptimize(LoadGamedata(document));
    state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * document.size()));
}
BENCHMARK(LoadDocument)->Name("data/load")->Unit(benchmark::kMillisecond);

// For comparison: the JSON library alone parses the same text.
void ParseDocument(benchmark::State& state)
{
    const std::string& document = Document();
    for (auto _ : state) {
        // The parser takes its memory from one arena whose first block is sized after the text.
        // The value has to die before the arena does, and as a temporary it's gone at the end of
        // the statement.
        boost::json::monotonic_resource memory(document.size());
        benchmark::DoNotOptimize(boost::json::parse(document, &memory));
    }
    state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * document.size()));
}
BENCHMARK(ParseDocument)->Name("baseline/json_parse")->Unit(benchmark::kMillisecond);

void ReadConstant(benchmark::State& state)
{
    // The library may call this function several times to find the number of iterations. Being
    // static, the data is loaded only for the first call.
    static const auto gamedata = LoadGamedata(Document());
    std::string key = "constant_500";
    for (auto _ : state) {
        // This makes the compiler treat the key as changed, so it can't move the lookup out of the
        // loop. The wrapper is made anew in each pass and counts too.
        benchmark::DoNotOptimize(key);
        benchmark::DoNotOptimize(ConstantWrapper(*gamedata).GetIntConstant(key, 0));
    }
}
BENCHMARK(ReadConstant)->Name("data/constant");

// Looks up one text at a time in a large language file.
void Localize(benchmark::State& state)
{
    constexpr int COUNT = 10'000;
    LocalizationWrapper texts{.pk = "id"};
    std::vector<std::string> ids;
    for (int i = 0; i < COUNT; ++i) {
        // Twenty buttons share a screen: number 45 gets "ID_SCREEN_2_BUTTON_45".
        ids.push_back(fmt::format("ID_SCREEN_{}_BUTTON_{}", i / 20, i));
        texts.items.push_back({ids.back(), fmt::format("The text of button {}", i)});
    }
    // The index is made once all rows are in, and before the table is moved into the file.
    CreateIndex(texts);
    const Krel::LanguageFile file{.error = {}, .texts = std::make_shared<LocalizationWrapper>(std::move(texts))};
    // This loader calls back at once, so the benchmark needs no waiting. It refers to `file`,
    // which is declared earlier and so outlives the manager.
    Krel::LocalizationManager manager({}, {}, [&](const auto&, const auto& callback) { callback(file); });
    manager.SetLanguage("fr", [](const auto&) {});

    size_t next = 0;
    // 7919 shares no factor with 10,000, so the steps reach each id once before any repeats. The
    // order 7919, 5838, 3757 jumps about, which keeps neighbouring rows from being read one after
    // the other.
    for (auto _ : state)
        benchmark::DoNotOptimize(manager.Localize(ids[next = (next + 7919) % COUNT]));
}
BENCHMARK(Localize)->Name("data/localize");

} // namespace
