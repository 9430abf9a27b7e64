/*
 * Builds a tree of drafts by laying the layers of a description over an object one after another,
 * pieces first and the object's own entries last. Describe fetches the layers and hands each to
 * Apply, which sorts settings from child objects. ApplySettings handles the former, AddChildren
 * the latter by calling Describe again for the child. A Slot is passed down by reference and comes
 * back naming the object that takes in the children of later layers. Entries run through
 * report.Try one by one, so a mistake costs that entry and not the whole tree.
 */
#include "pack/language/Drafter.h"

#include "json/Find.h"

namespace Pack {

namespace {

constexpr int DEEPEST_TREE = 64;

// Sorts keys by their first character: "Title", ".Title", "$name" and the empty key name objects,
// while "color" and "+Image" are settings. The cast is needed because islower is undefined for
// negative characters.
bool NamesObject(std::string_view key)
{
    return !key.starts_with('+') && (key.empty() || !std::islower(static_cast<unsigned char>(key[0])));
}

// The name must match exactly one class. Neither failing call returns, so the function needs no
// result after them.
const Engine::ComponentClass& ClassNamed(const Node& place, std::string_view name)
{
    const auto classes = Engine::ComponentClass::Matching(name);
    if (classes.size() > 1)
        place.Fail(fmt::format("{} could be {} or {}", name, classes[0]->name, classes[1]->name));
    if (!classes.empty())
        return *classes.front();

    // Suggestions leave out the namespace: "A::B" is offered as "B". Without a colon, rfind gives
    // npos, and npos + 1 is 0, which keeps the whole name.
    std::vector<std::string_view> known;
    for (const Engine::ComponentClass* type : Engine::ComponentClass::All())
        known.push_back(std::string_view(type->name).substr(type->name.rfind(':') + 1));
    place.FailUnknown("component", name, known);
}

// Null if the object has no such component. The pointer goes into draft.components, so look it up
// again after adding or removing one.
DraftComponent* ComponentOf(Draft& draft, const Engine::ComponentClass* type)
{
    return Json::FindRow(draft.components, type, &DraftComponent::type);
}

// Asks whether the class has the field, not whether the description has set it.
bool Lists(const DraftComponent& component, std::string_view field)
{
    return component.type->type->Members().FindField(field);
}

// Turns a word's value into a map of fields. The value may be such a map, one of the word's named `values`, or the
// value of its `main` field.
Node FieldsOfWord(const Node& word, const Node& value)
{
    const Node* main = word.Find("main");
    const Node* choices = word.Find("values");
    if (value.kind == Node::MAP)
        return value;
    // A named value wins over the `main` field, so a text that is both is read as the named one.
    if (const Node* chosen = choices ? choices->Find(value.text) : nullptr)
        return *chosen;

    Node fields = value.Empty(Node::MAP);
    if (main)
        fields.items.push_back(value.WithKey(main->Text()));
    else if (choices)
        value.FailUnknown("value", value.text, choices->Keys());
    else if (value.text != "true")
        value.Fail(fmt::format("{} takes true, or a map of fields", value.key));
    return fields;
}

// Moves the draft within its parent's list and keeps the order of all others. In A B C D, moving D
// before B rotates B C D into D B C; moving A before D gives B C A D. Only siblings that have been
// added by now can be named.
void MoveBefore(Draft& draft, const Node& name)
{
    if (!draft.parent)
        name.Fail("the root has no siblings");
    auto& siblings = draft.parent->children;
    const auto own = std::ranges::find(siblings, &draft, &std::shared_ptr<Draft>::get);
    const auto other = std::ranges::find(siblings, name.Text(), &Draft::name);
    if (other == siblings.end())
        name.Fail(fmt::format("there is no sibling \"{}\"", name.text));
    if (other < own)
        std::rotate(other, own, own + 1);
    else if (own < other)
        std::rotate(own, own + 1, other);
}

// The returned reference stays valid when the parent gets more children, since each child is held
// by its own shared_ptr.
Draft& AddChild(Draft& parent, std::string name, const Node& place)
{
    if (std::ranges::count(parent.children, name, &Draft::name) > 0)
        place.Fail(fmt::format("there is a {0} here already; to change it, write .{0}", name));
    // Pieces limits how deeply `use` is nested for one object, but a piece whose child uses that
    // same piece starts anew with each child. Only the depth of the tree ends that recursion.
    if (std::ranges::count(parent.Path(), '/') > DEEPEST_TREE)
        place.Fail("this piece contains itself");
    Draft& child = *parent.children.emplace_back(std::make_shared<Draft>());
    child.name = std::move(name);
    child.fields = place.Empty(Node::MAP);
    child.parent = &parent;
    return child;
}

} // namespace

// All four arguments are kept as references and must outlive the Drafter.
Drafter::Drafter(const Pieces& pieces, const Theme& theme, const Node& words, Report& report)
    : pieces(pieces), theme(theme), words(words), report(report)
{
}

std::shared_ptr<Draft> Drafter::Make(const std::string& name, const Node& description, const Variables& variables) const
{
    // Drafts must be owned by a shared_ptr, because Apply calls weak_from_this on them. The slot
    // that the root's own layer may offer is dropped, as nobody adds children from outside.
    const auto root = std::make_shared<Draft>();
    root->name = name;
    root->fields = description.Empty(Node::MAP);
    Slot slot;
    Describe(*root, description, variables, slot);
    return root;
}

// There is at least one layer, the object's own, so taking the last one is valid. Its slot goes to
// the caller, whereas the slots of the pieces stay with this draft.
void Drafter::Describe(Draft& draft, const Node& description, const Variables& variables, Slot& slot) const
{
    const std::vector<Layer> layers = pieces.Layers(description, variables);
    for (const Layer& layer : std::span(layers).first(layers.size() - 1)) {
        Slot offered;
        Apply(draft, layer, offered);
        // Say a piece marks its child Body with `slot: true`. From here on, draft.slot is Body,
        // and a Title in the next layer becomes a child of Body. A layer without a mark leaves the
        // earlier slot in place.
        if (!offered.expired())
            draft.slot = offered;
    }
    Apply(draft, layers.back(), slot);
}

// Settings come before children, wherever they are written: Change must already know whether the
// object has an inner template when it meets a name that it can't find.
void Drafter::Apply(Draft& draft, const Layer& layer, Slot& slot) const
{
    std::vector<Node> settings;
    for (const Node* entry : layer.entries) {
        if (NamesObject(entry->key))
            continue;
        report.Try(*entry, [&] {
            const Node setting = Substitute(*entry, layer.variables).WithKey(SubstituteKey(*entry, layer.variables));
            // "image: $icon" has no effect if $icon is ~, whereas "image: ~" removes the image that a piece has set.
            if (setting.kind == Node::NONE && entry->kind != Node::NONE)
                return;
            if (setting.key != "slot")
                settings.push_back(setting);
            else if (setting.IsTrue())
                slot = draft.slot.expired() ? draft.weak_from_this() : draft.slot;
        });
    }
    ApplySettings(draft, settings);

    for (const Node* entry : layer.entries)
        if (NamesObject(entry->key))
            report.Try(*entry, [&] { AddChildren(draft, *entry, layer.variables, slot); });
}

// The steps run from weak to strong: components, styles, the fields in component maps, then fields
// written directly at the object. With a style that sets a color and `color: red` beside it, red
// remains.
void Drafter::ApplySettings(Draft& draft, const std::vector<Node>& settings) const
{
    // Components are made first, since other keys may be written before the component that they belong to.
    std::vector<DraftComponent> components;
    std::vector<Node> placement;
    std::vector<Node> styles;
    std::vector<const Node*> fields;
    for (const Node& entry : settings)
        report.Try(entry, [&] {
            if (entry.key.starts_with('+') || words.Find(entry.key)) {
                if (auto component = ReadComponent(draft, entry))
                    components.push_back(std::move(*component));
            } else if (entry.key == "style") {
                styles.push_back(entry);
            } else if (std::ranges::count(Rectangle::Words(), entry.key) == 0) {
                // The pointer goes into `settings`, which doesn't change during this call.
                fields.push_back(&entry);
            } else if (entry.kind != Node::NONE) {
                placement.push_back(entry);
            }
        });

    // A style may also be written inside a component's map. If the class has no field of that
    // name, it is taken as a style for the object. It is copied before Erase, which would leave
    // the pointer dangling.
    for (DraftComponent& said : components)
        if (const Node* style = said.fields.Find("style"); style && !Lists(said, "style")) {
            styles.push_back(*style);
            said.fields.Erase("style");
        }
    for (const Node& style : styles)
        report.Try(style, [&] { SetStyle(draft, style); });

    // The component is looked up again, since a later entry may have removed it; its fields are
    // then dropped.
    for (const DraftComponent& said : components)
        if (DraftComponent* component = ComponentOf(draft, said.type))
            for (const Node& field : said.fields.items)
                component->fields.Merge(field);
    for (const Node* entry : fields)
        report.Try(*entry, [&] { SetField(draft, *entry); });
    // The rectangle needs all words of the layer at once, because `fill` and `size` give way to
    // more specific ones. Say reads the first word, so the list must not be empty.
    if (!placement.empty())
        report.Try(placement.front(), [&] { draft.rectangle.Say(placement); });
}

// Adds or removes the component, and returns the fields that the entry gives it.
std::optional<DraftComponent> Drafter::ReadComponent(Draft& draft, const Node& entry) const
{
    const Node* word = words.Find(entry.key);
    const Node* className = word ? word->Find("component") : nullptr;
    if (word && !className)
        word->Fail("a word needs a component");
    const auto* type =
        word ? &ClassNamed(*className, className->Text()) : &ClassNamed(entry.AtKey(), entry.key.substr(1));

    // An empty value removes the component that an earlier layer or entry has added.
    if (entry.kind == Node::NONE) {
        if (std::erase_if(draft.components, [&](const DraftComponent& other) { return other.type == type; }) == 0)
            entry.Fail(fmt::format("there is no such component to remove; to add one, write {}: {{}}", entry.key));
        return std::nullopt;
    }

    const Node fields = word ? FieldsOfWord(*word, entry) : entry;
    fields.Entries();
    // The word's style is applied only when the component is new. Using the word again on the same
    // object therefore doesn't undo changes to the style.
    if (!ComponentOf(draft, type)) {
        draft.components.push_back({type, entry.Empty(Node::MAP)});
        if (const Node* style = word ? word->Find("style") : nullptr)
            SetStyle(draft, *style);
    }
    // Presets fill gaps only, so they yield to the style and to what earlier layers have set.
    if (const Node* preset = word ? word->Find("fields") : nullptr)
        for (const Node& field : preset->Entries())
            if (Node& present = ComponentOf(draft, type)->fields; !present.Find(field.key))
                present.Merge(field);
    // These fields aren't merged yet: ApplySettings does so after the styles, which they must
    // override.
    return DraftComponent{type, fields};
}

void Drafter::SetStyle(Draft& draft, const Node& name) const
{
    const auto hasStyleField = [](const DraftComponent& component) { return Lists(component, "style"); };
    if (name.kind == Node::NONE)
        return;
    // A component with a field called `style` takes the name itself as its value, and the theme
    // isn't asked.
    if (std::ranges::any_of(draft.components, hasStyleField))
        return SetField(draft, name.WithKey("style"));

    const Node style = theme.Style(name);
    // The style goes to the first component that has every one of its fields. One that sets a font
    // size and a color skips a component with only a color.
    const auto owner = std::ranges::find_if(draft.components, [&](const DraftComponent& component) {
        return std::ranges::all_of(style.items, [&](const Node& field) { return Lists(component, field.key); });
    });
    if (owner == draft.components.end())
        name.Fail(fmt::format("no component here has all fields of the style \"{}\"", name.text));
    for (const Node& field : style.items) {
        // The old value is erased first, so that nothing of it is left to merge with.
        owner->fields.Erase(field.key);
        owner->fields.Merge(field);
    }
}

// Keys of the object itself are tried before those of components. A component's field called
// `name` or `tag` can thus be set only in that component's map.
void Drafter::SetField(Draft& draft, const Node& entry) const
{
    static const std::vector<std::string_view> ownKeys = {"active", "layer", "tag", "position", "rotation", "scale"};
    if (entry.key == "name") {
        draft.name = entry.Text();
    } else if (entry.key == "template") {
        draft.innerTemplate = entry;
    } else if (entry.key == "before") {
        MoveBefore(draft, entry);
    } else if (std::ranges::count(ownKeys, entry.key) > 0) {
        draft.fields.Merge(entry);
    } else {
        std::vector<DraftComponent*> owners;
        for (DraftComponent& component : draft.components)
            if (Lists(component, entry.key) || entry.key == "enabled")
                owners.push_back(&component);
        if (owners.size() == 1)
            return owners.front()->fields.Merge(entry);
        if (owners.size() > 1)
            entry.AtKey().Fail(fmt::format("both {} and {} have \"{}\"; write it into the map of one",
                                           owners[0]->type->name, owners[1]->type->name, entry.key));

        std::vector<std::string_view> known = words.Keys();
        known.insert(known.end(), ownKeys.begin(), ownKeys.end());
        known.insert(known.end(), Rectangle::Words().begin(), Rectangle::Words().end());
        for (const DraftComponent& component : draft.components)
            for (const Json::Field& field : component.type->type->Members().fields)
                known.push_back(field.name);
        entry.AtKey().FailUnknown("word, parameter or field", entry.key, known);
    }
}

void Drafter::AddChildren(Draft& draft, const Node& entry, const Variables& variables, Slot& slot) const
{
    // The whole description may come from a parameter.
    const Node given = entry.kind == Node::SCALAR ? Substitute(entry, variables) : Node();
    const Node& description = entry.kind == Node::SCALAR ? given : entry;

    // Makes one child for each occurrence. With `repeat: 3`, the key "Row$i" gives Row0, Row1 and
    // Row2. A key without a variable fails at the second copy, as the name is then taken.
    for (const Variables& own : pieces.Occurrences(description, variables)) {
        const std::string key = SubstituteKey(entry, own);
        if (key.starts_with('.')) {
            Change(draft, entry.Scalar(key.substr(1)), description, own, slot);
        } else {
            // New children go into the slot while it exists, and otherwise into the object itself.
            // Changes with a dot start from the object and search below it.
            const std::shared_ptr<Draft> parent = draft.slot.lock();
            Describe(AddChild(parent ? *parent : draft, key, entry), description, own, slot);
        }
    }
}

void Drafter::Change(Draft& draft, const Node& name, const Node& change, const Variables& variables, Slot& slot) const
{
    // The key "." alone means this object. Its slot is set aside meanwhile, so children in this
    // map are added to the object directly.
    if (name.text.empty()) {
        const Slot bypassed = std::exchange(draft.slot, {});
        Describe(draft, change, variables, slot);
        draft.slot = bypassed;
        return;
    }

    Draft* target = draft.Find(name);
    if (!target && draft.innerTemplate.kind == Node::NONE)
        name.FailUnknown("object", name.text, draft.NamesBelow());
    if (!target) {
        target = &AddChild(draft, name.text, name);
        target->isOfInnerTemplate = true;
    }

    // An object of the inner template has no draft to delete, so its removal is noted as a field.
    // Others are erased from their own parent, which need not be `draft`, as Find also looks
    // further down.
    if (change.text != "remove")
        Describe(*target, change, variables, slot);
    else if (target->isOfInnerTemplate)
        target->fields.Merge(change.Scalar("true").WithKey("remove"));
    else
        std::erase_if(target->parent->children, [&](const auto& child) { return child.get() == target; });
}

} // namespace Pack
