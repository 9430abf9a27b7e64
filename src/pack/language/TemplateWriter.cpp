/*
 * Turns a finished tree of drafts into the node of a template, from the root downwards.
 * WriteObject first decides whether the object has a rectangle, then writes its components, and
 * calls itself for the children with that decision. ComponentsOf adds what follows from the
 * rectangle's words, and GuessReferences fills references that the description left open by
 * comparing names. The drafts are only read, so additions go into copies.
 */
#include "pack/language/TemplateWriter.h"

#include "assets/AssetId.h"
#include "canvas/Canvas.h"
#include "canvas/Graphic.h"
#include "canvas/layout/LayoutElement.h"
#include "canvas/layout/LayoutGroup.h"
#include "engine/scene/Template.h"

namespace Pack {

namespace {

// The class is known only at run time, so one component is created and its type tested; derived
// classes count too. The answer is kept for each pair of T and class, which makes later calls a
// mere lookup.
template <class T> bool IsA(const Engine::ComponentClass* type)
{
    static std::map<const Engine::ComponentClass*, bool> answers;
    const auto [answer, isNew] = answers.emplace(type, false);
    if (isNew)
        answer->second = dynamic_cast<T*>(type->create().get()) != nullptr;
    return answer->second;
}

template <class... Classes> bool HasAny(const Draft& draft)
{
    return std::ranges::any_of(draft.components,
                               [](const auto& component) { return (IsA<Classes>(component.type) || ...); });
}

// Whether the object needs a rectangle, by its description, its components or its children. Children with a canvas
// don't count.
bool NeedsRectangle(const Draft& draft)
{
    // An explicit word settles the matter, even against the components. Otherwise one graphic deep
    // in the tree is enough to give all objects above it a rectangle, up to a canvas or an
    // explicit word.
    if (const std::optional<bool> isWanted = draft.rectangle.IsWanted())
        return *isWanted;
    return HasAny<Engine::RectTransform, Engine::Graphic, Engine::LayoutComponent, Engine::Canvas>(draft) ||
           std::ranges::any_of(draft.children, [](const auto& child) {
               return !HasAny<Engine::Canvas>(*child) && NeedsRectangle(*child);
           });
}

// Gives the component these fields, but keeps those that the description has set.
void Underlay(std::vector<DraftComponent>& components, std::string_view className, Node fields)
{
    const Engine::ComponentClass* type = Engine::ComponentClass::Find(className);
    // The written fields are merged over the given ones, and the old entry is erased, so the
    // component isn't listed twice. It then moves to the front.
    if (const auto written = std::ranges::find(components, type, &DraftComponent::type); written != components.end()) {
        for (const Node& field : written->fields.items)
            fields.Merge(field);
        components.erase(written);
    }
    components.insert(components.begin(), {type, std::move(fields)});
}

std::vector<DraftComponent> ComponentsOf(const Draft& draft, bool hasRectangle)
{
    std::vector<DraftComponent> components = draft.components;
    const Node& place = draft.fields;
    if (const std::optional<double> grow = draft.rectangle.Grow()) {
        // The parent's layout decides the direction: `grow: 2` gives (-1, 2) in a column and (2,
        // -1) anywhere else.
        const bool isInColumn = draft.parent && HasAny<Engine::ColumnLayout>(*draft.parent);
        const glm::vec2 flexible = isInColumn ? glm::vec2(-1, *grow) : glm::vec2(*grow, -1);
        Underlay(components, "Engine::LayoutElement", FromJson({{"flexible", {flexible.x, flexible.y}}}, place));
    }
    // An object of an inner template keeps its own rectangle unless the description says something about it.
    const bool bringsOwn = draft.isOfInnerTemplate || draft.innerTemplate.kind != Node::NONE;
    if (bringsOwn ? draft.rectangle.IsWanted().value_or(false) : hasRectangle)
        Underlay(components, "Engine::RectTransform", draft.rectangle.Fields(place));
    return components;
}

// Fills a field that refers to an object if the description doesn't set it and an object below the
// owner has the same name once both are normalised.
void GuessReferences(const Draft& owner, const DraftComponent& component, Node& written)
{
    for (const Json::Field& field : component.type->type->Members().fields) {
        if (!field.type->refers || field.type->refers().kind != Json::Reference::OBJECT ||
            component.fields.Find(field.name))
            continue;
        const std::string wanted = Engine::NormalId(field.name);
        // Lengths are compared before normalising, so a name of another length never matches.
        for (const std::string_view name : owner.NamesBelow())
            if (name.size() == wanted.size() && Engine::NormalId(name) == wanted) {
                try {
                    Node guess =
                        component.fields.Quoted(owner.Find(component.fields.Scalar(std::string(name)))->Path());
                    guess.line = GUESSED_LINE;
                    written.Merge(guess.WithKey(std::string(field.name)));
                } catch (const Mistake&) {
                    // Several objects have this name, and Find prefers none of them.
                }
                // Only the first matching name is tried, even if the lookup fails.
                break;
            }
    }
}

Node WriteObject(const Draft& draft, bool isOnCanvas, const Values& values, Report& report)
{
    // `isOnCanvas` tells whether the parent has a rectangle. Children inherit it, until `rect:
    // false` stops it for an object and thereby for those below, unless they need one themselves.
    const bool hasRectangle = draft.rectangle.IsWanted().value_or(isOnCanvas || NeedsRectangle(draft));
    Node object = draft.fields;
    // An object of an inner template has its name there already. Here the name serves only as the
    // key of its override.
    if (!draft.isOfInnerTemplate)
        object.Merge(object.Quoted(draft.name).WithKey("name"));
    // If the template can't be resolved, this is reported and the rest of the object is still
    // written.
    if (const Node& inner = draft.innerTemplate; inner.kind != Node::NONE)
        report.Try(inner, [&] { object.Merge(values.Asset(inner, typeid(Engine::Template)).WithKey("template")); });

    Node components = object.Empty(Node::LIST).WithKey("components");
    for (const DraftComponent& component : ComponentsOf(draft, hasRectangle)) {
        Node& written = components.items.emplace_back(values.Record(component.fields, *component.type->type, &draft));
        written.items.insert(written.items.begin(), written.Quoted(component.type->name).WithKey("type_name"));
        // Runs after Record, so the guesses are added to the finished component.
        GuessReferences(draft, component, written);
    }

    Node children = object.Empty(Node::LIST).WithKey("children");
    Node overrides = object.Empty(Node::MAP).WithKey("overrides");
    for (const auto& child : draft.children) {
        Node& written = (child->isOfInnerTemplate ? overrides : children).items.emplace_back();
        written = WriteObject(*child, hasRectangle, values, report);
        // The key is set after the assignment, which would otherwise overwrite it.
        written.key = child->name;
    }

    // Empty lists and maps are left out of the result.
    for (Node* part : {&components, &children, &overrides})
        if (!part->items.empty())
            object.items.push_back(std::move(*part));
    return object;
}

} // namespace

Node WriteTemplate(const Draft& root, const Values& values, Report& report)
{
    // The root has no parent with a rectangle, so it gets one only through its own words,
    // components or children.
    return WriteObject(root, false, values, report);
}

} // namespace Pack
