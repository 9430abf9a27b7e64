#pragma once
// Turns values as they were written into what the engine reads, by the type of their field: names of colours,
// enumerations, objects and assets. A field that is wrong is reported and left out.

#include "pack/Report.h"
#include "pack/language/Catalogue.h"
#include "pack/language/Draft.h"
#include "pack/language/Theme.h"

#include <functional>

namespace Engine {
struct AssetKind;
}

namespace Pack {

class Values
{
public:
    // Makes an asset from a description that is written in place of an asset's name, and returns the reference to it.
    using Inliner = std::function<Node(const Node& description, const Engine::AssetKind& kind)>;

    Values(const Theme& theme, Catalogue& catalogue, Inliner inliner, Report& report);

    // Converts the fields of a component or another record. Paths to objects start at the owner, if there is one.
    Node Record(const Node& fields, const Json::TypeInfo& type, const Draft* owner) const;

    // Converts a value whose type has a codec of its own: every text that is the name of a colour becomes that colour.
    Node Untyped(const Node& value) const;

    Node Asset(const Node& value, std::type_index type) const; // throws Mistake

private:
    Node Convert(const Node& value, const Json::TypeInfo& type, const Draft* owner) const;
    Node List(const Node& value, const Json::TypeInfo& element, const Draft* owner) const;
    Node OneOf(const Node& value, const Json::TypeInfo& type, const Draft* owner) const;
    std::vector<Node> AllMatching(const Node& pattern, const Json::Reference& reference, const Draft* owner) const;

    const Theme& theme;
    Catalogue& catalogue;
    Inliner inliner;
    Report& report;
};

} // namespace Pack
