#pragma once
// A tree of objects with their components, read from JSON, of which the scene gets any number of copies. Reading is
// strict: every unknown key is an error.
//
// An object (every key may be left out):
//
//     {"name": "Panel", "id": "panel", "tag": "", "layer": 5, "active": true,
//      "position": [0, 0, 0], "rotation": [0, 90, 0], "scale": 1,
//      "components": [{"type_name": "Shop", "component_id": "shop", "enabled": true, "price": 7, "title": "Title"}],
//      "children": [{"name": "Title"}]}
//
// A layer also applies to all objects below that name none. A component's other keys are its Fields;
// engine/scene/Codecs.h has the forms of values, engine/events/Event.h those of bindings.
//
// A reference (a Handle field, a binding's target) is a text. Its first step is
//     an id:      "panel"        of an object or a component of this file;
//     a name:     "Title"        a child of the top, else the only object of this file that is called so;
//     "." or "..":               the component's own object, or its parent;   "" or "/": the top.
// Further steps lead to children: "panel/Head/Title". It is an error if a step fits two objects or components: give one
// of them an id.
//
// One template inside another: the object starts as a copy of that template.
//
//     {"template": "ui_bundle/pieces/button.prefab", "name": "Buy",
//      "components": [{"type_name": "Image", "color": "#ff0000"}],
//      "children": [{"name": "Badge"}],
//      "overrides": {"Label": {"active": false, "components": [...], "children": [...]}, "Shine": {"remove": true}}}
//
// - An entry of "components" changes the inner template's component of that class (or
//   with that "component_id"): only the fields that it names. If there is none, a new
//   component is added. "remove": true removes the component.
// - "children" are added after the inner template's own.
// - "overrides" do all this to objects inside; each key is a reference as the inner
//   template would write it. From outside they are reached as "Buy/Label", where the
//   step after "Buy" may be any id or name that the inner template could use.
//
// References within all these values are those of the outer file. The top itself may name a "template"; it then also
// has that template's ids and names.
//
// Templates may be read on several threads at once if each is given its `findTemplate`.

#include "engine/Asset.h"
#include "engine/scene/Codecs.h"
#include "engine/scene/SceneObject.h"
#include "json/Json.h"

#include <map>
#include <memory>

namespace Engine {

class Template;

// For example: shop.prefab: Shop/Head/Title: Label: txet: unknown key "txet"; did you mean "text"?
class TemplateError : public Json::Error
{
public:
    TemplateError(const std::string& file, std::string problem, std::vector<std::string> location);

    std::string problem; // the text without the file

    // The path through the description to what is wrong: "children", "[0]", "components", "[1]", "txet". Its last steps
    // may not exist in the description, as when a list of one element was written without brackets.
    std::vector<std::string> location;
};

struct TemplateOptions
{
    std::string id; // becomes the template's id, and names the file in errors

    // Finds a template that this one contains, or returns null. By default the asset resolver finds them.
    std::function<std::shared_ptr<Template>(const std::string& id)> findTemplate;

    // If set, the reader adds to it every asset that this file names, inner templates included.
    std::vector<AssetUse>* uses = nullptr;
};

class Template : public Asset
{
public:
    static constexpr std::string_view KIND = "template";

    // Throws TemplateError.
    explicit Template(const Json::Value& description, const TemplateOptions& options = {});

    // Makes a template of a tree that code has built outside of the scene, with AddChild and SceneObject::Add.
    explicit Template(std::unique_ptr<SceneObject> tree);
    static SceneObject& AddChild(SceneObject& parent, std::string name);

    // The original, which is in no scene. Its components can be read, written and called. They only hear of
    // changes of the transform or the tree; their other hooks aren't called.
    SceneObject& Root() const { return *root; }

    // Adds a copy to the scene, at the template's local position. Its creation hooks have run when this returns.
    SceneObject& Instantiate(SceneObject* parent = nullptr) const;

private:
    friend class TemplateReader;

    // The ids and names that references can use in one file.
    struct Scope
    {
        Handle<SceneObject> top;
        std::map<std::string, Handle<Tracked>, std::less<>> ids;
        std::vector<Handle<SceneObject>> objects;
        std::vector<Scope> inner;
    };

    std::unique_ptr<SceneObject> root;
    Scope scope;
};

} // namespace Engine
