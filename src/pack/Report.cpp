#include "pack/Report.h"

#include <fmt/format.h>

namespace Pack {

void Report::Add(const std::string& file, int line, const std::string& text)
{
    // A text begins with where the fault shows: "pf_chr_unit_wasp: KrelAnimator: unknown key ..."
    const size_t end = text.rfind(": ");
    const std::lock_guard lock(mutex);
    mistakes[{file, line, end == text.npos ? text : text.substr(end)}].insert(text);
}

std::vector<std::string> Report::Lines() const
{
    const std::lock_guard lock(mutex);
    std::vector<std::string> lines;
    for (const auto& [fault, texts] : mistakes) {
        const auto& [file, line, ignored] = fault;
        const std::string& text = *texts.begin();
        lines.push_back(line ? fmt::format("{}:{}: {}", file, line, text) : fmt::format("{}: {}", file, text));
        if (texts.size() > 1)
            lines.back() += fmt::format(" (and in {} more)", texts.size() - 1);
    }
    return lines;
}

} // namespace Pack
