// Runs the benchmarks. Their options: vortiglade-bench --help

#include "foundation/CommandLine.h"
#include "net/client/BuildInfo.h"

#include <benchmark/benchmark.h>

int main(int count, char** words)
{
    benchmark::Initialize(&count, words); // prints its help if asked, and removes the options that it knows
    Tzor::Trevane::CommandLine line("vortiglade-bench", Tzor::Client::BuildInfo::APP_VERSION,
                                    "Measures what players would feel.");
    if (const std::optional<int> code = line.Read(count, words))
        return *code;
    const size_t benchmarks = benchmark::RunSpecifiedBenchmarks();
    benchmark::Shutdown();
    return benchmarks > 0 ? 0 : 1; // none has the name that was asked for
}
