/*
 * Turns a JSON description into a tree of scene objects that can be copied into the world.
 * ReadObject walks the description recursively: it creates an object or copies another template's
 * tree, lets Change apply the keys, components and children, and then applies overrides. On the
 * way it fills the template's Scope with ids and names and queues each component's fields in
 * `pending`. Only when the whole tree stands does ReadFields decode them, with Find resolving
 * references through that Scope. `location`, `subject` and `here` follow the value being read, so
 * that an error can say where it happened.
 */
#include "engine/scene/Template.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"

#include <fmt/ranges.h>

namespace Engine {

// Builds the tree first and reads the components' fields afterwards, since references may lead anywhere in it.
class TemplateReader final : public ReadContext
{
public:
    TemplateReader(Template& into, const TemplateOptions& options) : result(into), options(options)
    {
        // `uses` is inherited, so assets met while fields are decoded land in the same list as the
        // inner templates that CopyTemplate adds.
        uses = options.uses;
    }

    void Read(const Json::Value& description)
    {
        try {
            result.root = ReadObject(description, nullptr);
            for (const Pending& entry : pending)
                ReadFields(entry);
        } catch (const Json::Error& error) {
            // At has not popped its steps when work throws, so `location` still leads to the
            // failing value. The error's own steps continue from there.
            location.insert(location.end(), error.Steps().begin(), error.Steps().end());
            throw TemplateError(options.id, subject + error.what(), location);
        }
    }

    Tracked& Resolve(std::string_view reference) const override { return Find(reference, result.scope); }

private:
    using Scope = Template::Scope;

    // Holds what ReadFields needs once the tree is complete. `fields` points into the description,
    // which must therefore outlive the whole of Read.
    struct Pending
    {
        Handle<Component> component; // an override may remove it again
        const boost::json::object* fields;
        std::vector<std::string> location;
    };

    static const boost::json::object& AsObject(const Json::Value& json)
    {
        if (!json.is_object())
            throw Json::Error("no object");
        return json.get_object();
    }

    // If the work throws, the location stays where the error happened.
    template <class Work> void At(std::string step, const Work& work)
    {
        location.push_back(std::move(step));
        work();
        location.pop_back();
    }

    // A key whose value is null counts as absent: the work doesn't run, and ValueOf keeps its
    // default.
    template <class Work> void WithKey(const boost::json::object& description, const char* key, const Work& work)
    {
        if (const Json::Value* value = description.if_contains(key); value && !value->is_null())
            At(key, [&] { work(*value); });
    }

    // Adds two steps to the location for each element, such as "children" and "[0]".
    template <class Work> void ForEachOf(const boost::json::object& description, const char* key, const Work& work)
    {
        WithKey(description, key, [&](const Json::Value& list) {
            if (!list.is_array())
                throw Json::Error(fmt::format("{}: no list", key));
            for (size_t i = 0; i < list.get_array().size(); i++)
                At(fmt::format("[{}]", i), [&] { work(list.get_array()[i]); });
        });
    }

    template <class T> T ValueOf(const boost::json::object& description, const char* key, T value = {})
    {
        WithKey(description, key, [&](const Json::Value& json) { Json::Read(json, value); });
        return value;
    }

    // Returns the object unattached; the caller owns it and attaches it. The top is the one object
    // without a parent.
    std::unique_ptr<SceneObject> ReadObject(const Json::Value& json, SceneObject* parent)
    {
        const boost::json::object& description = AsObject(json);
        Scope inner;
        std::unique_ptr<SceneObject> object;
        WithKey(description, "template", [&](const Json::Value& id) { object = CopyTemplate(id, inner); });
        if (!object)
            object = std::make_unique<SceneObject>();
        object->parent = parent; // so that errors can name its path
        // Runs before Change, so that a "layer" in the object's own description replaces the one
        // from its parent.
        if (parent && parent->layer != 0)
            object->SetLayerBelow(parent->layer);

        // If the top is a copy, its template's ids and names become this file's own. Any other
        // copy keeps its scope apart in `inner`, so the same id may occur in two copies without a
        // clash.
        Scope& own = result.scope;
        if (!parent)
            own = inner;
        else if (inner.top)
            own.inner.push_back(inner);
        if (parent)
            own.objects.push_back(object.get());
        else
            own.top = object.get();

        Change(*object, description, inner);
        WithKey(description, "overrides", [&](const Json::Value& overrides) {
            if (!inner.top)
                throw Json::Error("overrides without a \"template\"");
            for (const auto& entry : AsObject(overrides))
                At(entry.key(), [&] { Override(entry.key(), AsObject(entry.value()), inner); });
        });
        return object;
    }

    // Returns a copy of the named template's tree and sets `scope` to that template's ids and
    // names, pointing into the copy.
    std::unique_ptr<SceneObject> CopyTemplate(const Json::Value& json, Scope& scope)
    {
        const auto id = Json::Read<std::string>(json);
        // Recorded before the search, so that a template that can't be found is listed too.
        if (uses)
            uses->push_back({id, std::string(Template::KIND), location});
        const std::shared_ptr<Template> found = FindTemplate(id);
        if (!found)
            throw Json::Error(fmt::format("there is no template \"{}\"", id));
        // Clone notes in `copies` which copy belongs to which original; CopyScope needs this to
        // redirect its handles, so it must come second.
        Copies copies;
        auto tree = found->root->Clone(copies);
        scope = CopyScope(found->scope, copies);
        return tree;
    }

    std::shared_ptr<Template> FindTemplate(const std::string& id) const
    {
        // Each nested template has a reader of its own, so the list is shared by all readers on a
        // thread. If a contains b and b contains a, reading a pushes b, reading b pushes a, and
        // the next search for b throws.
        static thread_local std::vector<std::string> underWay;
        if (std::ranges::count(underWay, id) > 0)
            throw Json::Error(fmt::format("\"{}\" contains itself", id));
        underWay.push_back(id);
        // The deleter runs even for a null pointer, so the id is popped on return and also when
        // the search throws.
        const std::shared_ptr<void> atReturn(nullptr, [](void*) { underWay.pop_back(); });
        return options.findTemplate ? options.findTemplate(id) : AssetRef<Template>(id).Shared();
    }

    static Scope CopyScope(const Scope& scope, Copies& copies)
    {
        const auto copyOf = [&](const Handle<SceneObject>& object) {
            return static_cast<SceneObject*>(CopyOf(object.Get(), &copies));
        };
        Scope copy{.top = copyOf(scope.top)};
        for (const auto& [id, target] : scope.ids)
            copy.ids[id] = CopyOf(target.Get(), &copies);
        for (const auto& object : scope.objects)
            copy.objects.push_back(copyOf(object));
        for (const Scope& inner : scope.inner)
            copy.inner.push_back(CopyScope(inner, copies));
        return copy;
    }

    // Applies one entry of "overrides". The reference is looked up in the inner template's scope,
    // with "." standing for the top of the copy.
    void Override(std::string_view reference, const boost::json::object& description, const Scope& inner)
    {
        here = inner.top.Get();
        subject = here->Path() + ": ";
        auto* object = dynamic_cast<SceneObject*>(&Find(reference, inner));
        // Find throws if nothing fits, so a null here means that the reference led to a component.
        // The top is refused because the outer description's own keys already change it.
        if (!object || object == inner.top.Get())
            throw Json::Error(fmt::format("\"{}\" is no object inside the template", reference));
        if (description.contains("template") || description.contains("overrides"))
            throw Json::Error("an override can't have a \"template\" or \"overrides\"");
        // The detached tree is dropped at once. Handles to its components become null, and
        // ReadFields skips their pending entries.
        if (ValueOf<bool>(description, "remove"))
            object->Detach();
        else
            Change(*object, description, inner);
    }

    // Applies a description to a new object, a copy or an overridden object inside a copy. `inner`
    // is the scope in which inherited components have their ids.
    void Change(SceneObject& object, const boost::json::object& description, const Scope& inner)
    {
        // The name comes first because the path in `subject` contains it.
        object.name = ValueOf(description, "name", object.name);
        subject = object.Path() + ": ";
        // The object is read from a filtered copy, since reading is strict and would reject the
        // keys that are handled separately.
        boost::json::object plain;
        for (const auto& entry : description)
            if (std::ranges::count(STRUCTURAL_KEYS, std::string_view(entry.key())) == 0)
                plain[entry.key()] = entry.value();
        Json::Read(plain, object, Options());
        if (plain.contains("layer"))
            object.SetLayerBelow(object.layer);
        WithKey(description, "id", [&](const Json::Value& id) { Name(Json::Read<std::string>(id), object); });

        // Lists the components before any are added. If a new object names two Image components,
        // the second entry doesn't find the first and is added as well. Handles are used because
        // an entry may remove a component that a later one looks at.
        const int inherited = object.ComponentCount();
        std::vector<Handle<Component>> there;
        for (int i = 0; i < inherited; i++)
            there.push_back(&object.ComponentAt(i));
        ForEachOf(description, "components",
                  [&](const Json::Value& json) { ReadComponent(object, AsObject(json), there, inner); });
        ForEachOf(description, "children", [&](const Json::Value& json) { object.Attach(ReadObject(json, &object)); });
    }

    // Giving the same target its id again is allowed. An id whose holder has been removed is free,
    // since its handle is null.
    void Name(const std::string& id, Tracked& target)
    {
        Handle<Tracked>& named = result.scope.ids[id];
        if (named && named.Get() != &target)
            throw Json::Error(fmt::format("the id \"{}\" is given twice", id));
        named = &target;
    }

    // Accepts a name only if exactly one class matches. The error for an unknown name suggests
    // short names, or full names if the text has a colon in it; an ambiguous name lists the full
    // names that fit.
    static const ComponentClass& ClassNamed(const std::string& name)
    {
        const auto matching = ComponentClass::Matching(name);
        if (matching.size() == 1)
            return *matching[0];
        std::vector<std::string_view> names;
        for (const ComponentClass* type : matching.empty() ? ComponentClass::All() : matching)
            names.push_back(matching.empty() && name.find(':') == std::string::npos ? type->ShortName() : type->name);
        if (matching.empty())
            throw Json::UnknownName("component", name, names);
        throw Json::Error(fmt::format("\"{}\" may be {}", name, fmt::join(names, " or ")));
    }

    // Finds the component of the inner template that the description changes. Null if the description adds a new one.
    static Component* Inherited(const ComponentClass& type, const std::string& id,
                                const std::vector<Handle<Component>>& there, const Scope& inner)
    {
        const auto named = inner.ids.find(id);
        Component* found = nullptr;
        for (const auto& handle : there) {
            Component* component = handle.Get();
            if (!component || ComponentClass::Of(*component) != &type)
                continue;
            // With an id, only the component that has this id in the inner template counts. If
            // none does, the result is null and ReadComponent adds a new one under that id.
            if (!id.empty() && (named == inner.ids.end() || named->second.Get() != component))
                continue;
            // std::exchange returns the earlier match, so a second one throws instead of silently
            // replacing the first.
            if (std::exchange(found, component))
                throw Json::Error(fmt::format("there are several {}; name a \"component_id\"", type.name));
        }
        return found;
    }

    void ReadComponent(SceneObject& object, const boost::json::object& description,
                       const std::vector<Handle<Component>>& there, const Scope& inner)
    {
        const ComponentClass& type = ClassNamed(ValueOf<std::string>(description, "type_name"));
        const auto id = ValueOf<std::string>(description, "component_id");
        Component* component = Inherited(type, id, there, inner);
        if (ValueOf<bool>(description, "remove")) {
            if (!component)
                throw Json::Error(fmt::format("there is no {} to remove", type.name));
            object.Release(*component);
            return;
        }
        if (!component) {
            object.Adopt(type.create());
            component = object.components.back().get();
            if (!id.empty())
                Name(id, *component);
        }
        // Without "enabled", an inherited component keeps the state it had in its template.
        component->SetEnabled(ValueOf(description, "enabled", component->IsEnabled()));
        // The location is copied because At shortens it again long before ReadFields runs.
        pending.push_back({component, &description, location});
    }

    // Restores `here`, `location` and `subject` for the component, then writes just the fields
    // that the entry names; values copied from an inner template otherwise stay.
    void ReadFields(const Pending& entry)
    {
        Component* component = entry.component.Get();
        if (!component)
            return;
        const ComponentClass& type = *ComponentClass::Of(*component);
        here = &component->Object();
        location = entry.location;
        subject = fmt::format("{}: {}: ", here->Path(), type.ShortName());
        for (const auto& field : *entry.fields) {
            if (std::ranges::count(COMPONENT_KEYS, std::string_view(field.key())) > 0)
                continue;
            // Fields are read one by one so that new assets can be traced to their key. If the
            // list had 3 entries and "sprite" adds one, entry 3 gets the component's location plus
            // "sprite".
            const size_t known = uses ? uses->size() : 0;
            boost::json::object one;
            one[field.key()] = field.value();
            Json::ReadInto(one, type.address(*component), *type.type, Options());
            for (size_t i = known; uses && i < uses->size(); i++) {
                (*uses)[i].location = location;
                (*uses)[i].location.emplace_back(field.key());
            }
        }
    }

    // Follows a reference step by step and throws if it leads nowhere. For "Buy/Label", the first
    // step uses the file's scope and finds Buy; the second uses the scope of Buy's template, so
    // Label may lie at any depth in it. "" and "/" skip the loop and give the top.
    Tracked& Find(std::string_view reference, const Scope& scope) const
    {
        std::string_view rest = reference;
        Tracked* found = scope.top.Get();
        if (rest.starts_with('/'))
            rest.remove_prefix(1);
        else if (rest == "." || rest == ".." || rest.starts_with("./") || rest.starts_with("../"))
            found = here;
        while (found && !rest.empty()) {
            // A component can only be the last step. One in the middle gives null here and thus
            // the error below.
            auto* from = dynamic_cast<SceneObject*>(found);
            // Equal lengths mean that nothing has been removed yet. A leading slash has been, so
            // "/Head" doesn't search the file's ids and names but starts at the top's children.
            const bool isFirst = rest.size() == reference.size();
            found = from ? Step(*from, rest, isFirst ? &scope : InnerScopeOf(*from, scope)) : nullptr;
        }
        if (!found)
            throw Json::Error(fmt::format("there is no object \"{}\"", reference));
        return *found;
    }

    // Follows the next step of the path, and removes it. `scope`, if any, has the ids and names that the step may use.
    static Tracked* Step(SceneObject& from, std::string_view& path, const Scope* scope)
    {
        const std::string_view whole = path;
        const std::string_view step = path.substr(0, path.find('/'));
        // "Head/Title" leaves "Title". The last step has no slash after it, so min keeps the cut
        // within the text.
        path.remove_prefix(std::min(path.size(), step.size() + 1));
        if (step == "." || step == "..")
            return step == "." ? &from : from.Parent();
        // An id goes before names. If its target has been removed, the result is null and no name
        // is tried.
        if (scope)
            if (const auto named = scope->ids.find(step); named != scope->ids.end())
                return named->second.Get();

        const std::vector<SceneObject*> children = from.Children();
        if (SceneObject* child = OnlyNamed({children.begin(), children.end()}, step))
            return child;
        if (SceneObject* object = scope ? OnlyNamed(scope->objects, step) : nullptr)
            return object;
        // Emptying the path ends the loop in Find, as the whole rest is used up here. A child
        // called "On/Off" is found this way when no step "On" fits.
        path = {};
        return from.Find(whole); // names may have slashes in them
    }

    // Returns null if no object fits and throws at the second that does. Removed objects have null
    // handles and are passed over.
    static SceneObject* OnlyNamed(const std::vector<Handle<SceneObject>>& objects, std::string_view name)
    {
        SceneObject* found = nullptr;
        for (const auto& object : objects)
            if (object && object.Get()->name == name && std::exchange(found, object.Get()))
                throw Json::Error(fmt::format("several objects are called \"{}\"; give one an \"id\"", name));
        return found;
    }

    // Searches nested scopes too, so that a path can enter a template within a template. Null if
    // the object isn't the top of a copy.
    static const Scope* InnerScopeOf(const SceneObject& object, const Scope& scope)
    {
        for (const Scope& inner : scope.inner) {
            if (inner.top.Get() == &object)
                return &inner;
            if (const Scope* found = InnerScopeOf(object, inner))
                return found;
        }
        return nullptr;
    }

    // ReadObject and Change handle these themselves; a new key of that kind must be added here, or
    // it reaches the strict reader of plain keys.
    static constexpr std::string_view STRUCTURAL_KEYS[] = {"id", "template", "components", "children", "overrides"};
    // ReadComponent has dealt with these, so ReadFields must not take them for fields.
    static constexpr std::string_view COMPONENT_KEYS[] = {"type_name", "component_id", "enabled", "remove"};

    Template& result;
    const TemplateOptions& options;
    std::vector<Pending> pending;
    SceneObject* here = nullptr;       // what "." stands for
    std::vector<std::string> location; // the path to the value that is being read
    std::string subject;               // the same path for error texts: "Shop/Title: Label: "
};

// The base class is initialised before the members, so it builds its text before `problem` is
// moved away.
TemplateError::TemplateError(const std::string& file, std::string problem, std::vector<std::string> location)
    : Json::Error(file.empty() ? problem : file + ": " + problem), problem(std::move(problem)),
      location(std::move(location))
{
}

// `root` and `scope` already exist, empty, when the reader fills them. The name is taken last,
// when the root has its final one.
Template::Template(const Json::Value& description, const TemplateOptions& options)
{
    TemplateReader(*this, options).Read(description);
    id = options.id;
    name = root->name;
}

// `tree` must not be null. `root` is declared before `scope` and so is set first, which makes
// root.get() valid here.
Template::Template(std::unique_ptr<SceneObject> tree) : root(std::move(tree)), scope{.top = root.get()}
{
    name = root->name;
    // Listing the children of each visited object leaves out the root, which `scope.top` holds.
    root->Visit(Search::ALL, [this](const SceneObject& object) {
        for (SceneObject* child : object.Children())
            scope.objects.push_back(child);
        return true;
    });
}

// The parent owns the child. No Scope is updated, so objects added after the template was made
// from the tree can't be found through its list of names.
SceneObject& Template::AddChild(SceneObject& parent, std::string name)
{
    parent.Attach(std::make_unique<SceneObject>(std::move(name)));
    return *parent.children.back();
}

// Needs an existing World. If the parent has already been destroyed, the copy is buried at once,
// and the returned object lasts only until the world frees its buried objects.
SceneObject& Template::Instantiate(SceneObject* parent) const
{
    return World::Instance().Copy(*root, parent);
}

} // namespace Engine
