#pragma once
// What `use`, `params`, `repeat`, `if` and `unless` mean, for templates and for all other descriptions alike. All of it
// throws Mistake.

#include "pack/language/Catalogue.h"
#include "pack/language/Variables.h"

#include <filesystem>

namespace Pack {

// A description, and the variables that hold in it.
struct Described
{
    Node node;
    Variables variables;
};

// What one piece, or its user, says about an object: the entries that are neither arguments nor directions.
struct Layer
{
    std::vector<const Node*> entries;
    Variables variables;
};

class Pieces
{
public:
    Pieces(std::filesystem::path contentFolder, const Catalogue& catalogue);

    // A piece that isn't shared is known only in its own file.
    void Add(const Node& piece, bool isShared);

    // Lets `use` name an asset too. The description must outlive this.
    void AddAsset(const std::string& id, const Described& description) { assets[id] = &description; }

    // The variables for each time that the node is there: none if its condition fails, several if it is repeated.
    std::vector<Variables> Occurrences(const Node& node, const Variables& variables) const;

    // Those of the pieces that it uses, from the innermost, and last its own. They point into the node.
    std::vector<Layer> Layers(const Node& node, const Variables& variables) const;

    // All layers as one map, for what isn't a template.
    Node Flatten(const Node& node, const Variables& variables) const;

private:
    using Names = std::set<std::string, std::less<>>;

    struct Found
    {
        const Node* piece;
        Variables variables;
    };

    Found Find(const Node& name) const;
    std::vector<Node> RepeatedItems(const Node& repeat) const;
    Names AddLayers(const Node& node, Variables variables, Variables arguments, std::vector<Layer>& layers,
                    int depth) const;

    std::filesystem::path contentFolder;
    const Catalogue& catalogue;
    std::map<std::pair<std::string, std::string>, Node> pieces; // by file, which is empty for shared ones, and name
    std::map<std::string, const Described*> assets;
};

} // namespace Pack
