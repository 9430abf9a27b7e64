#pragma once
// The command line of a program.

#include <CLI/CLI.hpp>

#include <optional>

namespace Tzor::Trevane {

// Options are added as to any CLI::App. If an option is given more than once, the last value counts.
class CommandLine : public CLI::App
{
public:
    CommandLine(const std::string& program, const std::string& version, const std::string& purpose);

    // Returns the exit code if the program has nothing left to do: 0 after printing its options or its version, 2 after
    // a complaint that names the wrong word.
    std::optional<int> Read(int count, char** words);
};

} // namespace Tzor::Trevane
