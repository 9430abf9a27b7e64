#pragma once
// Parameters of pieces and counters of repetitions, and how they are put into what is written: $name, $(name) and $(i *
// 30 + 4). All of it throws Mistake.

#include "pack/language/Yaml.h"

#include <map>

namespace Pack {

using Variables = std::map<std::string, Node, std::less<>>;

// With the variables put into it and all below it, but not into its own key. A scalar that is nothing but one variable
// becomes its value, of whatever kind.
Node Substitute(const Node& node, const Variables& variables);

std::string SubstituteKey(const Node& node, const Variables& variables);

} // namespace Pack
