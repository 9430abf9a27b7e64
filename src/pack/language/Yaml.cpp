/*
 * Has libfyaml parse a text into its own document, then copies that into a tree of Nodes that own
 * their texts, so nothing points into the document once ParseYaml frees it. The parser's errors
 * and the accessors' complaints about a wrong kind all end in Fail, which throws a Mistake with
 * the node's file and line; that is why new nodes take their place from an existing one. FromJson
 * and ToJson convert between the same tree and JSON.
 */
#include "pack/language/Yaml.h"

#include "pack/Step.h"
#include "json/Find.h"
#include "json/Json.h"

#include <fmt/format.h>
#include <libfyaml.h>

#include <charconv>

namespace Pack {

namespace {

int LineOf(fy_node* scalar, int otherwise)
{
    // Lists, maps and absent nodes have no scalar token, so they get the line of whatever contains
    // them. libfyaml counts lines from 0.
    fy_token* token = scalar && fy_node_is_scalar(scalar) ? fy_node_get_scalar_token(scalar) : nullptr;
    const fy_mark* mark = token ? fy_token_start_mark(token) : nullptr;
    return mark ? mark->line + 1 : otherwise;
}

Node ReadNode(fy_node* source, const Node& place)
{
    // An absent source, such as the root of an empty document, stays NONE at the given place.
    Node node = place.Empty(Node::NONE);
    if (!source)
        return node;

    void* position = nullptr;
    if (fy_node_is_sequence(source)) {
        node.kind = Node::LIST;
        while (fy_node* item = fy_node_sequence_iterate(source, &position))
            node.items.push_back(ReadNode(item, node));
    } else if (fy_node_is_mapping(source)) {
        node.kind = Node::MAP;
        while (fy_node_pair* pair = fy_node_mapping_iterate(source, &position)) {
            // Keys are read as nodes too, so that Text() rejects a list, a map or ~ as a key, with
            // the right line. The key is then the place for its value, which gives an empty value
            // or a nested list a line.
            const Node key = ReadNode(fy_node_pair_key(pair), node);
            Node& value = node.items.emplace_back(ReadNode(fy_node_pair_value(pair), key));
            value.key = key.Text();
            value.line = key.line;
        }
    } else {
        node.line = LineOf(source, place.line);
        // Aliases aren't resolved while parsing, so *name arrives here as a node of its own. The
        // line is set before this check because Fail reports it.
        if (fy_node_is_alias(source))
            node.Fail("a value can't begin with *; put it in quotes");
        size_t size = 0;
        if (const char* text = fy_node_get_scalar(source, &size))
            node.text.assign(text, size);
        // Block texts after | or > count as quoted as well, so a 5 written that way remains a
        // text.
        node.isQuoted = fy_node_get_style(source) != FYNS_PLAIN && fy_node_get_style(source) != FYNS_ANY;
        // Just ~ and nothing at all are empty; an unquoted null is the text "null". A quoted "" or
        // "~" is a scalar.
        if (node.isQuoted || !(node.text == "~" || node.text.empty()))
            node.kind = Node::SCALAR;
    }
    return node;
}

} // namespace

// Null for another kind as well as for an absent name, so callers needn't check the kind first.
const Node* Node::Find(std::string_view name) const
{
    return kind == MAP ? Json::FindRow(items, name, &Node::key) : nullptr;
}

// The views point into the items' keys, so they are valid only while the items stay unchanged.
std::vector<std::string_view> Node::Keys() const
{
    std::vector<std::string_view> keys;
    for (const Node& item : items)
        keys.push_back(item.key);
    return keys;
}

void Node::Erase(std::string_view name)
{
    std::erase_if(items, [&](const Node& item) { return item.key == name; });
}

// The node should already be a map, since its kind isn't changed here. Merging a: {y: ~, z: 3}
// into {a: {x: 1, y: 2}} gives {a: {x: 1, z: 3}}. A replaced member keeps its position, and a map
// that is new here is copied whole, including its empty members.
void Node::Merge(const Node& value)
{
    const auto found = std::ranges::find(items, value.key, &Node::key);
    if (value.kind == NONE)
        Erase(value.key);
    else if (found == items.end())
        items.push_back(value);
    else if (found->kind != MAP || value.kind != MAP)
        *found = value;
    else
        for (const Node& item : value.items)
            found->Merge(item);
}

Node Node::Empty(Kind newKind) const
{
    return {.kind = newKind, .file = file, .line = line};
}

Node Node::Scalar(std::string value) const
{
    return {.kind = SCALAR, .text = std::move(value), .file = file, .line = line};
}

Node Node::Quoted(std::string value) const
{
    return {.kind = SCALAR, .text = std::move(value), .isQuoted = true, .file = file, .line = line};
}

Node Node::WithKey(std::string name) const
{
    Node copy = *this;
    copy.key = std::move(name);
    return copy;
}

Node Node::AtKey() const
{
    Node copy = *this;
    if (keyFile) {
        copy.file = keyFile;
        copy.line = keyLine;
    }
    return copy;
}

// An empty value gives an empty list, and a map counts as a single value.
std::vector<Node> Node::AsList() const
{
    return kind == LIST || kind == NONE ? items : std::vector{*this};
}

std::optional<double> Node::AsNumber() const
{
    double number = 0;
    const char* end = text.data() + text.size();
    const auto result = std::from_chars(text.data(), end, number);
    // The number must take up the whole text, so "12px" and " 12" are none. from_chars also
    // accepts "inf" and "nan", which the last test rejects. Quoting isn't considered here; ToJson
    // checks it separately.
    if (kind != SCALAR || result.ec != std::errc() || result.ptr != end || !std::isfinite(number))
        return std::nullopt;
    return number;
}

bool Node::IsTrue() const
{
    // Quoted "false" and "0" are texts and therefore true. The comparison is with the exact text,
    // so an unquoted 0.0 is true too.
    return kind == SCALAR ? !text.empty() && (isQuoted || (text != "false" && text != "0")) : !items.empty();
}

const std::string& Node::Text() const
{
    if (kind != SCALAR)
        Fail(fmt::format("{} must be a single value", key.empty() ? "this" : key));
    return text;
}

double Node::Number() const
{
    const std::optional<double> number = AsNumber();
    // For a list, a map or an empty value, Text() throws its own message before this one is put
    // together.
    if (!number)
        Fail(fmt::format("\"{}\" is no number", Text()));
    return *number;
}

const std::vector<Node>& Node::Entries() const
{
    // An empty value passes as a map without entries, so a key with nothing after it is allowed.
    if (kind != MAP && kind != NONE)
        Fail(fmt::format("{} must be a map, such as {{name: value}}", key.empty() ? "this" : key));
    return items;
}

void Node::Fail(const std::string& what) const
{
    throw Mistake(line, what, file ? *file : "");
}

void Node::FailUnknown(std::string_view what, std::string_view name, const std::vector<std::string_view>& known) const
{
    // The exception is made just for its message and never thrown itself, so that the error
    // carries this node's place.
    Fail(Json::UnknownName(what, name, known).what());
}

Node ParseYaml(std::string_view text, const std::string& file)
{
    Node place{.file = std::make_shared<const std::string>(file), .line = 1};

    fy_diag_cfg settings;
    fy_diag_cfg_default(&settings);
    settings.fp = nullptr;
    // Swallows the messages that libfyaml would print; they are collected instead, for the Mistake
    // below. The diagnosis is declared before the document and so is destroyed after it.
    settings.output_fn = [](fy_diag*, void*, const char*, size_t) {};
    const std::unique_ptr<fy_diag, decltype(&fy_diag_destroy)> diagnosis(fy_diag_create(&settings), fy_diag_destroy);
    fy_diag_set_collect_errors(diagnosis.get(), true);

    const fy_parse_cfg options{.search_path = "", .flags = FYPCF_QUIET, .diag = diagnosis.get()};
    const std::unique_ptr<fy_document, decltype(&fy_document_destroy)> document(
        fy_document_build_from_string(&options, text.data(), text.size()), fy_document_destroy);

    void* position = nullptr;
    // Errors count only if there is no document, and the first one is reported. No document and no
    // error gives an empty value.
    if (const fy_diag_error* error = fy_diag_errors_iterate(diagnosis.get(), &position); error && !document) {
        place.line = error->line;
        place.Fail(error->msg);
    }
    return ReadNode(document ? fy_document_root(document.get()) : nullptr, place);
}

// JSON values carry no positions, so the whole tree gets the file and line of `place`. A null
// stays NONE.
Node FromJson(const Json::Value& json, const Node& place)
{
    Node node = place.Empty(json.is_object() ? Node::MAP : json.is_array() ? Node::LIST : Node::NONE);
    if (const auto* members = json.if_object())
        for (const auto& member : *members)
            node.items.push_back(FromJson(member.value(), place).WithKey(member.key()));
    else if (const auto* elements = json.if_array())
        for (const Json::Value& element : *elements)
            node.items.push_back(FromJson(element, place));
    else if (!json.is_null())
        node = place.Scalar(json.is_string() ? std::string(json.get_string()) : Json::ToText(json));
    return node;
}

Json::Value ToJson(const Node& node)
{
    Json::Value json;
    if (node.kind == Node::MAP) {
        json.emplace_object();
        for (const Node& item : node.items)
            json.get_object()[item.key] = ToJson(item);
    } else if (node.kind == Node::LIST) {
        json.emplace_array();
        for (const Node& item : node.items)
            json.get_array().push_back(ToJson(item));
    } else if (const std::optional<double> number = node.AsNumber(); number && !node.isQuoted) {
        // Whole numbers become integers, so 5.0 gives 5. Below 1e15 a double holds them exactly
        // and the cast can't overflow. An unquoted 007 becomes 7; quotes keep it a text.
        const bool isWhole = *number == std::trunc(*number) && std::abs(*number) < 1e15;
        json = isWhole ? Json::Value(static_cast<int64_t>(*number)) : Json::Value(*number);
    } else if (!node.isQuoted && (node.text == "true" || node.text == "false")) {
        json = node.text == "true";
    } else if (node.kind == Node::SCALAR) {
        json = node.text;
    }
    return json;
}

} // namespace Pack
