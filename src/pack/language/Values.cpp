/*
 * Converts values by the type of the field that receives them. Record looks up the type of each
 * field and passes the value to Convert, which picks a conversion and calls itself for what lies
 * inside; where the type tells nothing more, Untyped replaces names of colours. Only Record
 * catches mistakes, so one deep inside a list or map takes out the whole field of the nearest
 * record.
 */
#include "pack/language/Values.h"

#include "assets/AssetId.h"
#include "assets/AssetLoader.h"
#include "json/Find.h"

namespace Pack {

namespace {

std::string LettersOf(std::string_view name)
{
    std::string letters = Engine::NormalId(name);
    std::erase_if(letters, [](char letter) { return letter == '_' || letter == '-' || letter == ' '; });
    return letters;
}

// Numbers pass as they are. Names are compared without separators, so "top-left" finds "top_left",
// and the engine's spelling is returned.
Node EnumValue(const Node& value, std::span<const Json::EnumName> names)
{
    if (value.AsNumber())
        return value;
    std::vector<std::string_view> known;
    for (const Json::EnumName& name : names) {
        if (LettersOf(name.name) == LettersOf(value.Text()))
            return value.Quoted(std::string(name.name));
        known.push_back(name.name);
    }
    value.FailUnknown("value", value.text, known);
}

// The path to the object of this name. Looks below the owner first, and then below each object above it.
Node ObjectPath(const Node& name, const Draft* owner)
{
    // Without an owner there is nothing to search, and a text that begins with a dot or slash is
    // taken as a finished path.
    if (!owner || name.Text() == "false" || name.text.starts_with('.') || name.text.starts_with('/'))
        return name;
    for (const Draft* scope = owner;; scope = scope->parent) {
        if (const Draft* found = scope->Find(name))
            return name.Quoted(found->Path());
        // Only the topmost draft gets past this line.
        if (scope->parent)
            continue;
        if (scope->name == name.text)
            return name.Quoted(scope->Path());
        // The object may belong to an inner template, so an unknown name is no mistake here and is
        // left as it is.
        if (scope->HoldsInnerTemplate())
            return name;
        name.FailUnknown("object", name.text, scope->NamesBelow());
    }
}

const Engine::AssetKind* KindOfType(std::type_index type)
{
    return Json::FindRow(Engine::AssetKind::All(), type, &Engine::AssetKind::type);
}

} // namespace

Values::Values(const Theme& theme, Catalogue& catalogue, Inliner inliner, Report& report)
    : theme(theme), catalogue(catalogue), inliner(std::move(inliner)), report(report)
{
}

Node Values::Record(const Node& fields, const Json::TypeInfo& type, const Draft* owner) const
{
    // Keys that aren't fields are kept: the engine reports them as errors, where the key stands.
    Node record = fields.Empty(Node::MAP);
    for (const Node& entry : fields.Entries())
        report.Try(entry, [&] {
            const Json::Field* field = type.Members().FindField(entry.key);
            record.Merge((field ? Convert(entry, *field->type, owner) : entry.AtKey()).WithKey(entry.key));
        });
    return record;
}

Node Values::Convert(const Node& value, const Json::TypeInfo& type, const Draft* owner) const
{
    if (value.kind == Node::NONE)
        return value;
    if (type.refers)
        return type.refers().kind == Json::Reference::ASSET ? Asset(value, type.refers().target)
                                                            : ObjectPath(value, owner);
    // Types are compared by the address of their TypeInfo. A colour that isn't a scalar goes on to
    // the tests below.
    if (&type == &Json::TypeOf<Engine::Color>() && value.kind == Node::SCALAR)
        return value.Quoted(theme.Color(value));
    if (&type == &Json::TypeOf<std::string>())
        return value.Quoted(value.Text());
    if (type.enumNames)
        return EnumValue(value, type.enumNames());
    if (type.list)
        return List(value, *type.element, owner);
    if (type.holder)
        return Convert(value, *type.element, owner);
    if (type.oneOf)
        return OneOf(value, type, owner);
    if (type.members)
        return Record(value, type, owner);
    if (!type.map)
        return Untyped(value);

    // Keys have a type too, so the name of an enumeration or asset is converted there just as in a
    // value.
    Node map = value.Empty(Node::MAP);
    for (const Node& entry : value.Entries())
        map.items.push_back(
            Convert(entry, *type.element, owner).WithKey(Convert(entry.Scalar(entry.key), *type.key, owner).text));
    return map;
}

Node Values::List(const Node& value, const Json::TypeInfo& element, const Draft* owner) const
{
    Node list = value.Empty(Node::LIST);
    for (const Node& item : value.AsList()) {
        // A pattern is replaced on the spot by all that it matches, so the items around it keep
        // their order.
        if (element.refers && item.text.find('*') != item.text.npos)
            std::ranges::move(AllMatching(item, element.refers(), owner), std::back_inserter(list.items));
        else
            list.items.push_back(Convert(item, element, owner));
    }
    return list;
}

std::vector<Node> Values::AllMatching(const Node& pattern, const Json::Reference& reference, const Draft* owner) const
{
    std::vector<Node> found;
    if (reference.kind == Json::Reference::ASSET) {
        const Engine::AssetKind* kind = KindOfType(reference.target);
        for (const std::string& id : catalogue.Matching(pattern.text, kind ? kind->name : ""))
            found.push_back(pattern.Quoted(id));
    } else {
        // The nearest scope with a match wins: if two objects below the owner fit, those further
        // up aren't added.
        for (const Draft* scope = owner; scope && found.empty(); scope = scope->parent)
            for (const Draft* object : scope->Matching(pattern.text))
                found.push_back(pattern.Quoted(object->Path()));
    }
    if (found.empty())
        pattern.Fail(fmt::format("nothing matches \"{}\"", pattern.text));
    return found;
}

Node Values::OneOf(const Node& value, const Json::TypeInfo& type, const Draft* owner) const
{
    // Without a known type_name, the value is returned unconverted.
    const Node* name = value.Find("type_name");
    for (const Json::TypeInfo* record : type.oneOf->records)
        if (name && record->Members().typeName == name->text)
            return Record(value, *record, owner);
    return value;
}

Node Values::Asset(const Node& value, std::type_index type) const
{
    const Engine::AssetKind* kind = KindOfType(type);
    // A map in place of a name describes the asset itself. Lists, and maps for a type that has no
    // kind, are only searched for colours.
    if (value.kind != Node::SCALAR)
        return kind && value.kind == Node::MAP ? inliner(value, *kind) : Untyped(value);
    return value.text.empty() ? value : value.Quoted(catalogue.Resolve(value, kind ? kind->name : ""));
}

Node Values::Untyped(const Node& value) const
{
    if (value.kind == Node::SCALAR) {
        // An unquoted # would begin a comment in YAML, so hex colours are written in quotes and
        // have to be recognised there. Other quoted texts stay as they are, even if they equal the
        // name of a colour.
        const auto color = value.isQuoted && !value.text.starts_with('#') ? std::nullopt : theme.FindColor(value.text);
        return color ? value.Quoted(*color).WithKey(value.key) : value;
    }
    Node result = value.Empty(value.kind).WithKey(value.key);
    for (const Node& item : value.items)
        result.items.push_back(Untyped(item));
    return result;
}

} // namespace Pack
