#pragma once
// Texts for developers who compare or list the data of a match.

#include "simulation/maths/IntVector2.h"
#include "simulation/programs/AIProgram.h"

#include <fmt/format.h>

#include <string>
#include <string_view>
#include <vector>

namespace Tzor::Simulation {

// The text's hash as 32 upper-case hexadecimal digits. Before hashing, "?" replaces each UTF-16 unit that isn't ASCII.
std::string GetMD5Hash(std::string_view text);

std::vector<std::string> LayoutToKeyList(const std::vector<IntVector2>& layout); // "[x, y]" for each point

// Each element on a line of its own, after its index; "null" without a list.
template <class T> std::string PrintList(const std::vector<T>* list)
{
    std::string text = list ? "" : "null";
    for (size_t i = 0; list && i < list->size(); ++i)
        text += fmt::format("{}:   {}\n", i, (*list)[i].ToString());
    return text;
}

bool Compare(const Instruction& a, const Instruction& b); // whether their texts are the same
bool Compare(const std::vector<std::string>& a, const std::vector<std::string>& b);

} // namespace Tzor::Simulation
