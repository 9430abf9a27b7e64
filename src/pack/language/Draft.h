#pragma once
// An object of a template once its pieces have been laid over each other. The values are still as they were written.

#include "engine/scene/ComponentClass.h"
#include "pack/language/Rectangle.h"

namespace Pack {

struct DraftComponent
{
    const Engine::ComponentClass* type;
    Node fields;
};

struct Draft : std::enable_shared_from_this<Draft>
{
    std::string name;
    Node fields; // the object's own; also where it was written
    Rectangle rectangle;
    std::vector<DraftComponent> components;

    Draft* parent = nullptr;
    std::vector<std::shared_ptr<Draft>> children;
    std::weak_ptr<Draft> slot; // where further children go, if not here

    // The template or model that it starts as, whose objects only the engine knows. A child may be one of those.
    Node innerTemplate;
    bool isOfInnerTemplate = false;

    std::string Path() const; // from the top: "/Panel/Close"

    // Those below it whose path ends like this, in the order of the tree.
    std::vector<Draft*> Matching(std::string_view pathEnd) const;

    // The one below it that a name means, or null. Of several it is the one written in the name's own file, and then
    // the highest in the tree. Throws Mistake if that doesn't settle it.
    Draft* Find(const Node& pathEnd) const;

    std::vector<std::string_view> NamesBelow() const;
    bool HoldsInnerTemplate() const; // itself or below
};

} // namespace Pack
