#pragma once
// Carries out `use`, `params`, `repeat`, `if` and `unless`, in templates and in all other descriptions alike. All
// functions may throw Mistake.

#include "pack/language/Catalogue.h"
#include "pack/language/Variables.h"

#include <filesystem>

namespace Pack {

// A description with the values of its variables.
struct Described
{
    Node node;
    Variables variables;
};

// What one piece adds to an object, or what the object's own description adds. The entries don't include arguments for
// pieces, nor keywords like `use`.
struct Layer
{
    std::vector<const Node*> entries;
    Variables variables;
};

class Pieces
{
public:
    Pieces(std::filesystem::path contentFolder, const Catalogue& catalogue);

    // Adds a piece. Unless it is shared, only its own file can use it.
    void Add(const Node& piece, bool isShared);

    // Lets `use` name this asset too. The description must outlive the Pieces.
    void AddAsset(const std::string& id, const Described& description) { assets[id] = &description; }

    // The values of variables for each copy of the node: none if its condition fails, several if it is repeated.
    std::vector<Variables> Occurrences(const Node& node, const Variables& variables) const;

    // The layers of an object: first those of the pieces that it uses, from the innermost outwards, and last its own.
    // The layers point into the node.
    std::vector<Layer> Layers(const Node& node, const Variables& variables) const;

    // Merges all layers into one map. For everything but templates.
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
    std::map<std::pair<std::string, std::string>, Node> pieces; // by file (empty if shared) and name
    std::map<std::string, const Described*> assets;
};

} // namespace Pack
