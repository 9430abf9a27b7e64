/*
 * Times single lookups of translated texts in a table of 10,000, handed to the manager by a loader
 * that answers at once.
 */
#include "data/gamedata/Tables.h"
#include "data/localisation/LocalizationManager.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

// One text, looked up among as many as the game has.
static void Localize(benchmark::State& state)
{
    constexpr int COUNT = 10'000;
    Tzor::Client::Gamedata::LocalizationWrapper texts{.pk = "id"};
    std::vector<std::string> ids;
    for (int i = 0; i < COUNT; ++i) {
        ids.push_back(fmt::format("ID_SCREEN_{}_BUTTON_{}", i / 20, i));
        texts.items.push_back({ids.back(), fmt::format("The text of button {}", i)});
    }
    // Indexing follows the last added row.
    CreateIndex(texts);
    const Krel::LanguageFile file{
        .error = {}, .texts = std::make_shared<Tzor::Client::Gamedata::LocalizationWrapper>(std::move(texts))};
    Krel::LocalizationManager manager({}, {}, [&](const auto&, const auto& callback) { callback(file); });
    manager.SetLanguage("fr", [](const auto&) {});

    // Steps of 7919 visit all ids in scattered order, as the number has no factor in common with
    // 10,000.
    size_t next = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(manager.Localize(ids[next = (next + 7919) % COUNT]));
}
BENCHMARK(Localize)->Name("data/localize");
