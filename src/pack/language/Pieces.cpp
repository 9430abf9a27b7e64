/*
 * Resolves which pieces a description uses, what values their parameters get and how often a node
 * occurs. Layers starts the recursion in AddLayers, which finds each piece, binds its parameters
 * and adds its layers before those of its user. Occurrences works separately on single nodes,
 * copying the variables for each repetition and testing the conditions on that copy. Flatten joins
 * both for descriptions that need just one map. Layers hold pointers to nodes, so the pieces and
 * assets must stay in place while layers are in use.
 */
#include "pack/language/Pieces.h"

#include "assets/AssetId.h"
#include "engine/File.h"
#include "json/Json.h"

#include <fmt/ranges.h>

namespace Pack {

namespace {

constexpr int DEEPEST_USE = 32;
// Applies to `repeat` with a number; lists, tables and sprites aren't limited by it.
constexpr int MOST_REPETITIONS = 10000;

bool IsDirection(std::string_view key)
{
    return key == "use" || key == "params" || key == "repeat" || key == "if" || key == "unless" || key == "pieces";
}

// Names of objects and keys like "+Image" start with something other than a small letter, so they
// are never passed to a piece.
bool CanBeArgument(const Node& entry)
{
    return !entry.key.empty() && std::islower(static_cast<unsigned char>(entry.key[0])) && !IsDirection(entry.key);
}

// A missing condition doesn't restrict anything. If both are written, both must be met.
bool Holds(const Node& node, const Variables& variables)
{
    const Node* condition = node.Find("if");
    const Node* exception = node.Find("unless");
    return (!condition || Substitute(*condition, variables).IsTrue()) &&
           (!exception || !Substitute(*exception, variables).IsTrue());
}

// Moves the arguments that the piece asks for into its variables.
void BindParameters(const Node& piece, const Node& user, Variables& arguments, Variables& variables)
{
    const Node* parameters = piece.Find("params");
    if (!parameters)
        return;
    for (const Node& parameter : parameters->Entries()) {
        // Extracting an argument also removes it from `arguments`. What is left afterwards wasn't
        // meant for this piece and is passed on to the pieces that it uses.
        if (const auto given = arguments.extract(parameter.key))
            variables[parameter.key] = given.mapped();
        else if (parameter.text == "required" && !parameter.isQuoted)
            user.Fail(fmt::format("this piece needs its parameter \"{}\"", parameter.key));
        else
            variables[parameter.key] = Substitute(parameter, variables);
    }
}

} // namespace

Pieces::Pieces(std::filesystem::path contentFolder, const Catalogue& catalogue)
    : contentFolder(std::move(contentFolder)), catalogue(catalogue)
{
}

// The key is a pair of file and name, so a file may have a piece with the name of a shared one.
// Map entries don't move, which keeps pointers to them valid when more pieces are added.
void Pieces::Add(const Node& piece, bool isShared)
{
    const auto [entry, isNew] = pieces.emplace(std::pair(isShared ? "" : *piece.file, piece.key), piece);
    if (!isNew)
        piece.Fail(fmt::format("{} has a piece \"{}\" too", *entry->second.file, piece.key));
}

Pieces::Found Pieces::Find(const Node& name) const
{
    // The file that contains the name comes first, then the shared pieces, so a file's own piece
    // hides a shared one. Assets are tried last.
    for (const std::string& file : {*name.file, std::string()})
        if (const auto found = pieces.find({file, name.Text()}); found != pieces.end())
            return {&found->second, {}};

    std::vector<std::string> ids = catalogue.Matching(name.text, {});
    // The catalogue may know assets that have no description here; only those passed to AddAsset
    // can be used.
    std::erase_if(ids, [&](const std::string& id) { return !assets.contains(id); });
    if (ids.size() == 1)
        return {&assets.at(ids[0])->node, assets.at(ids[0])->variables};
    if (!ids.empty())
        name.Fail(fmt::format("\"{}\" could be {}; write more of its id", name.text, fmt::join(ids, " or ")));

    std::vector<std::string_view> known;
    for (const auto& [key, piece] : pieces)
        if (key.first.empty() || key.first == *name.file)
            known.push_back(key.second);
    name.FailUnknown("piece", name.text, known);
}

std::vector<Node> Pieces::RepeatedItems(const Node& repeat) const
{
    std::vector<Node> items;
    if (const Node* table = repeat.Find("rows")) {
        const auto text = Engine::ReadFile(contentFolder / "gamedata" / (table->Text() + ".json"));
        if (!text)
            table->Fail(fmt::format("there is no table \"{}\"", table->text));
        return FromJson(Json::ParseText(*text).at("items"), repeat).items;
    }
    if (const Node* pattern = repeat.Find("sprites")) {
        for (const std::string& id : catalogue.Matching(pattern->Text(), "sprite"))
            items.push_back(repeat.Scalar(std::string(Engine::NameOfId(id))));
        return items;
    }
    // Maps with `rows` or `sprites` have returned by now, so this one has neither.
    if (repeat.kind == Node::MAP)
        repeat.Fail("repeat takes a number, a list, {rows: TABLE} or {sprites: PATTERN}");
    if (repeat.kind != Node::SCALAR)
        return repeat.items;

    // Checked before the loop, so that a huge number doesn't fill the memory first. `repeat: 3`
    // gives the items 0, 1 and 2; zero or less gives none.
    if (repeat.Number() > MOST_REPETITIONS)
        repeat.Fail("this is repeated too often");
    for (int i = 0; i < repeat.Number(); ++i)
        items.push_back(repeat.Scalar(std::to_string(i)));
    return items;
}

std::vector<Variables> Pieces::Occurrences(const Node& node, const Variables& variables) const
{
    const Node* repeat = node.Find("repeat");
    if (!repeat)
        return Holds(node, variables) ? std::vector{variables} : std::vector<Variables>();

    std::vector<Variables> occurrences;
    int count = 0;
    for (const Node& item : RepeatedItems(Substitute(*repeat, variables))) {
        Variables own = variables;
        // `i` counts from 0 and `n` from 1. Items that fail the condition are counted too: if the
        // second of three is left out, the others have n = 1 and n = 3.
        own["i"] = repeat->Scalar(std::to_string(count));
        own["n"] = repeat->Scalar(std::to_string(++count));
        own["item"] = item;
        // The members of a row become variables of their own. They are set last, so a column
        // called `n` replaces the counter.
        if (item.kind == Node::MAP)
            for (const Node& member : item.items)
                own[member.key] = member;
        if (Holds(node, own))
            occurrences.push_back(std::move(own));
    }
    return occurrences;
}

// Adds the layers of the pieces that the node uses, then the node's own. `arguments` were given to the node, but aren't
// among its parameters, so they are passed on to the pieces. Returns the names of all parameters of these pieces.
Pieces::Names Pieces::AddLayers(const Node& node, Variables variables, Variables arguments, std::vector<Layer>& layers,
                                int depth) const
{
    Names taken;
    if (const Node* use = node.Find("use")) {
        if (depth == DEEPEST_USE)
            use->Fail("this piece uses itself");
        for (const Node& entry : node.Entries())
            if (CanBeArgument(entry))
                arguments.emplace(entry.key, Substitute(entry, variables));

        for (const Node& name : Substitute(*use, variables).AsList()) {
            Found found = Find(name);
            // Each piece gets a fresh copy, so two pieces in one `use` list can both take the same
            // argument.
            Variables rest = arguments;
            BindParameters(*found.piece, name, rest, found.variables);
            if (const Node* parameters = found.piece->Find("params"))
                for (const std::string_view parameter : parameters->Keys())
                    taken.emplace(parameter);
            // The recursion adds the inner layers first, which gives the order from the innermost
            // outwards.
            taken.merge(AddLayers(*found.piece, std::move(found.variables), std::move(rest), layers, depth + 1));
        }
    }

    Layer& own = layers.emplace_back(Layer{{}, std::move(variables)});
    // Drops the entries that served as arguments. In {use: Button, label: Play, width: 80}, with
    // `label` as Button's only parameter, just `width` remains as a setting.
    for (const Node& entry : node.Entries())
        if (!IsDirection(entry.key) && !taken.contains(entry.key))
            own.entries.push_back(&entry);
    return taken;
}

std::vector<Layer> Pieces::Layers(const Node& node, const Variables& variables) const
{
    // A template that others use as a piece has parameters. Used by itself, it gets their defaults.
    Variables own = variables;
    Variables none;
    BindParameters(node, node, none, own);

    std::vector<Layer> layers;
    AddLayers(node, std::move(own), {}, layers, 0);
    return layers;
}

Node Pieces::Flatten(const Node& node, const Variables& variables) const
{
    Node flat = node.Empty(Node::MAP);
    // Outer layers are merged later and so override the pieces.
    for (const Layer& layer : Layers(node, variables))
        for (const Node* entry : layer.entries)
            for (const Variables& own : Occurrences(*entry, layer.variables)) {
                Node plain = *entry;
                // Occurrences has already carried out the entry's conditions and repetition, so
                // these keys must not end up in the result.
                std::erase_if(plain.items, [](const Node& item) { return IsDirection(item.key); });
                flat.Merge(Substitute(plain, own).WithKey(SubstituteKey(*entry, own)));
            }
    return flat;
}

} // namespace Pack
