#pragma once
// An object of a template after its pieces have been merged. The values are still as they were written.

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
    Node fields; // the object's own fields, and where the object was written
    Rectangle rectangle;
    std::vector<DraftComponent> components;

    Draft* parent = nullptr;
    std::vector<std::shared_ptr<Draft>> children;
    std::weak_ptr<Draft> slot; // inner object that gets the children added to this one; null: this one keeps them

    // The template or model that the object starts as a copy of. The packer doesn't know which objects are in it. A
    // child with `isOfInnerTemplate` isn't a new object, but changes the object of the same name in the copy.
    Node innerTemplate;
    bool isOfInnerTemplate = false;

    std::string Path() const; // the path from the root: "/Panel/Close"

    // The objects below this one whose path ends with `pathEnd`, in the order of the tree.
    std::vector<Draft*> Matching(std::string_view pathEnd) const;

    // The object below this one that a name refers to, or null. Of several, one that was written in the same file as
    // the name is preferred, then the highest in the tree. Throws Mistake if there is still a choice.
    Draft* Find(const Node& pathEnd) const;

    std::vector<std::string_view> NamesBelow() const;
    bool HoldsInnerTemplate() const; // whether this object or one below it has an inner template
};

} // namespace Pack
