#include "pack/Report.h"

#include "engine/File.h"

#include <fmt/format.h>

#include <sstream>

namespace Pack {

void Report::Add(const std::string& file, int line, const std::string& text)
{
    const std::string fault = Fault(file, line, text);
    const std::lock_guard lock(mutex);
    mistakes[{file, line, fault}].insert(text);
}

// The part of a mistake's text that is the same in all templates.
std::string Report::Fault(const std::string& file, int line, const std::string& text) const
{
    // A text begins with the names of the template and the component: "pf_chr_unit_wasp: KrelAnimator: unknown key ..."
    const size_t end = text.rfind(": ");
    const std::string fault = end == text.npos ? text : text.substr(end);

    // If the name in quotes isn't in the file's line, parameters have completed it, as in "icn_$ch". Such a name
    // differs from template to template, as does the proposal after the semicolon, so both are left out.
    const size_t name = fault.find('"') + 1;
    if (name == 0)
        return fault;
    std::istringstream lines(Engine::ReadFile(contentFolder / file).value_or(""));
    std::string written;
    for (int i = 0; i < line; ++i)
        std::getline(lines, written);
    const size_t nameEnd = fault.find('"', name);
    if (written.find(fault.substr(name, nameEnd - name)) != written.npos)
        return fault;
    return fault.substr(0, name) + fault.substr(nameEnd, fault.find(';', nameEnd) - nameEnd);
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
