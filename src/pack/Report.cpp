#include "pack/Report.h"

namespace Pack {

void Report::Add(const std::string& file, int line, const std::string& text)
{
    const std::lock_guard lock(mutex);
    mistakes.emplace(file, line, text);
}

std::vector<std::string> Report::Lines() const
{
    const std::lock_guard lock(mutex);
    std::vector<std::string> lines;
    for (const auto& [file, line, text] : mistakes)
        lines.push_back(line ? fmt::format("{}:{}: {}", file, line, text) : fmt::format("{}: {}", file, text));
    return lines;
}

} // namespace Pack
