/*
 * Sets up a CLI11 parser with common flags and turns the exceptions with which it ends into exit
 * codes.
 */
#include "foundation/CommandLine.h"

namespace Tzor::Trevane {

CommandLine::CommandLine(const std::string& program, const std::string& version, const std::string& purpose)
    : App(purpose, program)
{
    // Options copy these defaults when they are added, so this must come before any of them.
    option_defaults()->multi_option_policy(CLI::MultiOptionPolicy::TakeLast);
    set_help_flag("-h,--help", "Tells this");
    set_version_flag("--version", program + ' ' + version, "Tells which version this is");
    get_formatter()->column_width(26);
}

std::optional<int> CommandLine::Read(int count, char** words)
{
    const auto complain = [this](const CLI::Error& error) {
        std::cerr << get_name() << ": " << error.what() << "\nRun it with --help for its options.\n";
        return 2;
    };
    try {
        parse(count, words);
        return std::nullopt;
    } catch (const CLI::RequiredError& error) {
        // If an option is missing, it may be there but misspelt. Naming the misspelt word then helps more.
        const std::vector<std::string> unknown = remaining(true);
        // With "--prot" typed for a required --port, the complaint is about "--prot".
        return complain(unknown.empty() ? static_cast<const CLI::Error&>(error) : CLI::ExtrasError(unknown));
    } catch (const CLI::Success& wish) {
        // Help and version requests arrive as exceptions too; they must be caught before their
        // base class CLI::Error, which would make them complaints.
        return exit(wish);
    } catch (const CLI::Error& error) {
        return complain(error);
    }
}

} // namespace Tzor::Trevane
