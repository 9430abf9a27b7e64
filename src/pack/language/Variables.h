#pragma once
// Parameters of pieces and counters of repetitions, and their substitution in descriptions: $name, $(name) and
// $(i * 30 + 4). Both functions may throw Mistake.

#include "pack/language/Yaml.h"

#include <map>

namespace Pack {

using Variables = std::map<std::string, Node, std::less<>>;

// Puts the variables into the node and everything below it, but not into the node's own key. If a text consists of a
// single variable, it becomes that variable's value, even a list or a map.
Node Substitute(const Node& node, const Variables& variables);

std::string SubstituteKey(const Node& node, const Variables& variables);

} // namespace Pack
