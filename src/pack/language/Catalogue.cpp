/*
 * Finds the id that a short name in the content means. Add indexes each id by its name, Matching
 * uses this index to narrow the search before it compares segments and kinds, and Resolve insists
 * on a single match. Symbols bypass the search: they are noted for drawing later.
 */
#include "pack/language/Catalogue.h"

#include "assets/AssetId.h"
#include "assets/AssetLoader.h"

#include <fmt/ranges.h>

namespace Pack {

namespace {

// An id of no known kind passes for every kind.
bool HasKind(std::string_view id, std::string_view kind)
{
    const Engine::AssetKind* found = Engine::AssetKind::Of(id);
    return kind.empty() || !found || found->name == kind;
}

} // namespace

void Catalogue::Add(const std::string& id)
{
    // A repeated id must not enter the index again, or Matching would list it twice and Resolve
    // would find it ambiguous.
    if (ids.insert(id).second)
        idsByName.emplace(Engine::NameOfId(id), id);
}

std::vector<std::string> Catalogue::Matching(std::string_view name, std::string_view kind) const
{
    const std::string end = Engine::NormalId(name);
    // A complete id wins at once, whatever its kind.
    if (ids.contains(end))
        return {end};

    // A name with a * can't be looked up in the index, so all ids are compared.
    const auto [first, last] = end.find('*') == end.npos ? idsByName.equal_range(Engine::NameOfId(end))
                                                         : std::pair(idsByName.begin(), idsByName.end());
    std::vector<std::string> found;
    for (auto entry = first; entry != last; ++entry) {
        // An id with two endings, such as "wasp.low.glb", is found by the name "wasp.low" but not by "wasp".
        const std::string_view id = entry->second;
        if ((Engine::EndsWithSegments(id.substr(0, id.rfind('.')), end) || Engine::EndsWithSegments(id, end)) &&
            HasKind(id, kind))
            found.emplace_back(id);
    }
    return found;
}

std::string Catalogue::Resolve(const Node& name, std::string_view kind)
{
    if (name.Text().starts_with(SYMBOL_PREFIX)) {
        const std::string symbol = name.text.substr(SYMBOL_PREFIX.size());
        // "ph:gear" is noted as "gear" and gives "ui_bundle/symbols/gear.sprite", before that
        // sprite is drawn. emplace keeps the first place that names the symbol.
        symbols.emplace(symbol, name);
        return fmt::format("{}{}.sprite", SYMBOL_FOLDER, symbol);
    }

    std::vector<std::string> found = Matching(name.text, kind);
    // A name without the symbols' prefix means a symbol only if nothing else has that name.
    if (found.size() > 1)
        std::erase_if(found, [](const std::string& id) { return id.starts_with(SYMBOL_FOLDER); });
    if (found.size() == 1)
        return found.front();
    if (!found.empty())
        name.Fail(fmt::format("\"{}\" could be {}; write more of its id", name.text, fmt::join(found, " or ")));

    std::vector<std::string_view> known;
    for (const auto& [other, id] : idsByName)
        if (HasKind(id, kind))
            known.push_back(other);
    // This has to throw, as nothing is returned after it.
    name.FailUnknown(kind.empty() ? "asset" : kind, name.text, known);
}

} // namespace Pack
