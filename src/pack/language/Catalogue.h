#pragma once
// The ids of all assets that are being packed, and the short names by which content refers to them.

#include "pack/language/Yaml.h"

#include <map>
#include <set>

namespace Pack {

class Catalogue
{
public:
    static constexpr std::string_view SYMBOL_PREFIX = "ph:";
    static constexpr std::string_view SYMBOL_FOLDER = "ui_bundle/symbols/";

    void Add(const std::string& id);
    bool Contains(const std::string& id) const { return ids.contains(id); }

    // The assets whose id ends with this name. The name may leave out the id's file ending, and a * in it stands for
    // any characters but a slash. `kind` is an asset's KIND, or empty for any.
    std::vector<std::string> Matching(std::string_view name, std::string_view kind) const;

    // The id of the only asset that matches. Throws Mistake if there is none, or more than one.
    std::string Resolve(const Node& name, std::string_view kind);

    // All symbols (names with SYMBOL_PREFIX) that Resolve was called with, each with the first place that names it. The
    // packer draws them afterwards.
    const std::map<std::string, Node>& Symbols() const { return symbols; }

private:
    std::set<std::string> ids;
    std::multimap<std::string, std::string, std::less<>> idsByName;
    std::map<std::string, Node> symbols;
};

} // namespace Pack
