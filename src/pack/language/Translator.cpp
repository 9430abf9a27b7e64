/*
 * Collects YAML descriptions and makes the engine's JSON from them in passes whose order matters.
 * AddFile sorts the documents and gathers pieces; Translate then declares all ids, describes each
 * source and has the engine read the results. Ids come before descriptions so that assets can name
 * each other whatever the order of the files. All results exist before the first check because
 * reading one may load others. Faults are cut from the stored documents, and each is written out
 * after its own check.
 */
#include "pack/language/Translator.h"

#include "animation/Clip.h"
#include "assets/AssetId.h"
#include "assets/AssetLoader.h"
#include "engine/File.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "pack/language/Clips.h"
#include "pack/language/TemplateWriter.h"

namespace Pack {

namespace {

using Engine::AssetKind;

bool IsTree(const AssetKind& kind)
{
    return kind.name == Engine::Template::KIND || kind.name == Engine::Scenes::KIND;
}

// For "ui/menu.scene.yaml" the ending is ".scene"; "ui/menu.yaml" has none and counts as a prefab.
// Kinds that can't be read from JSON are refused, apart from prefabs and scenes.
const AssetKind& KindOfFile(const Node& document)
{
    std::string_view path = *document.file;
    path.remove_suffix(std::string_view(".yaml").size());
    const std::string_view ending = path.substr(Engine::WithoutEndings(path).size());
    const AssetKind* kind = AssetKind::Of(ending.empty() ? ".prefab" : ending);
    if (kind && (kind->fromJson || kind->ending == ".prefab" || kind->ending == ".scene"))
        return *kind;

    std::vector<std::string_view> known = {".scene"};
    for (const AssetKind& other : AssetKind::All())
        if (other.fromJson)
            known.push_back(other.ending);
    document.FailUnknown("kind of description", ending, known);
}

// Where a path leads in a document: `value` is the value at its end or, if there is none, the last that exists on the
// way. `map` is the last map on the path, and `key` the entry that the path takes there.
struct Found
{
    Node* value;
    Node* map = nullptr;
    std::string key;
};

// Steps are keys or list positions such as "[2]", where atoi stops at the bracket. A list step
// moves only `value`: after "colors", "[2]" the map and key still stand for "colors", so that the
// caller can take out the whole entry.
Found Follow(Node& document, const std::vector<std::string>& way)
{
    Found found{&document};
    for (const std::string& step : way) {
        Node& here = *found.value;
        if (here.Find(step)) {
            found = {&*std::ranges::find(here.items, step, &Node::key), &here, step};
        } else if (here.kind == Node::LIST && step.starts_with('[')) {
            const size_t index = std::atoi(step.c_str() + 1);
            if (index < here.items.size())
                found.value = &here.items[index];
        }
    }
    return found;
}

void VisitScalars(Node& node, const std::function<void(Node&)>& visit)
{
    if (node.kind == Node::SCALAR)
        visit(node);
    for (Node& item : node.items)
        VisitScalars(item, visit);
}

} // namespace

Translator::Translator(const std::filesystem::path& contentFolder, const std::vector<Baked>& baked, Report& report)
    : contentFolder(contentFolder), report(report), pieces(contentFolder, catalogue),
      values(theme, catalogue, std::bind_front(&Translator::Inline, this), report)
{
    // Only pointers to the baked assets are kept, so `baked` must live as long as this object.
    for (const Baked& asset : baked) {
        catalogue.Add(asset.id);
        bakedById[asset.id] = &asset;
    }
}

void Translator::AddFile(const std::string& file, const std::string& id)
{
    report.Try(file, 0, [&] {
        Node document = ParseYaml(Engine::ReadFile(contentFolder / file).value_or(""), file);
        const bool isShared = file.starts_with("pieces/");
        // Pieces are taken before the kind of file is looked at, so even the theme can define
        // some. One that fails doesn't keep the others from being added.
        if (const Node* own = document.Find("pieces"))
            for (const Node& piece : own->Entries())
                report.Try(piece, [&] { pieces.Add(piece, isShared); });

        if (file == Theme::FILE_NAME) {
            // Values holds a reference to this member, so the assignment reaches it too.
            theme = Theme(document);
        } else if (file == "words.yaml") {
            words = std::move(document);
        } else if (isShared) {
            if (document.items.size() != 1 || !document.Find("pieces"))
                document.Fail("a file in pieces/ holds nothing but pieces:");
        } else if (id.empty()) {
            document.Fail("this file lies neither in a bundle's folder nor in resources/");
        } else {
            // Kept for Translate, since a document may use pieces from files that are added later.
            documents.emplace_back(std::move(document), id);
        }
    });
}

void Translator::Declare(const Node& document, const std::string& id)
{
    const AssetKind& kind = KindOfFile(document);
    const Node* several = document.Find("assets");
    if (!several)
        return AddSource({id, std::string(Engine::NameOfId(*document.file)), &kind, {document}});

    // Checked before an asset is declared, so that a stray key keeps out all assets of the file.
    for (const Node& entry : document.Entries())
        if (entry.key != "assets" && entry.key != "pieces")
            entry.Fail("beside assets: there can only be pieces:");
    // Without a slash, rfind gives npos, and adding 1 wraps to 0: the folder is empty. With the id
    // "ui/icons", the entry "Big/Star" gets the path "ui/Big/Star" and the name "Star".
    const std::string folder = id.substr(0, id.rfind('/') + 1);
    for (const Node& entry : several->Entries())
        report.Try(entry, [&] {
            for (Variables& variables : pieces.Occurrences(entry, {})) {
                const std::string path = SubstituteKey(entry, variables);
                AddSource({Engine::NormalId(folder + path),
                           path.substr(path.rfind('/') + 1),
                           &kind,
                           {entry, std::move(variables)}});
            }
        });
}

void Translator::AddSource(Source source)
{
    // With the ending, a prefab and a scene of the same name get different ids. Baked ids are in
    // the catalogue too, so a description can't take one of them.
    source.id += source.kind->ending;
    if (catalogue.Contains(source.id))
        source.description.node.Fail(fmt::format("another file makes {} too", source.id));
    catalogue.Add(source.id);
    // A deque doesn't move its elements when it grows at the end, so this reference stays valid.
    const Source& added = sources.emplace_back(std::move(source));
    pieces.AddAsset(added.id, added.description);
}

Node Translator::Describe(const Source& source)
{
    const auto& [node, variables] = source.description;
    if (IsTree(*source.kind))
        return WriteTemplate(*drafter.Make(source.name, node, variables), values, report);

    const Node fields = pieces.Flatten(node, variables);
    if (source.kind->name == Engine::Clip::KIND)
        return CompleteClip(fields, source.name, theme);
    return source.kind->fields ? values.Record(fields, *source.kind->fields, nullptr) : values.Untyped(fields);
}

// Values calls this while a description is being converted, and Describe can lead back here for
// descriptions inside this one. The counter is raised before that, which keeps their numbers
// apart: the first template within "ui/shop.scene" becomes "ui/shop~1.prefab".
Node Translator::Inline(const Node& description, const AssetKind& kind)
{
    if (!IsTree(kind) && !kind.fromJson)
        description.Fail(fmt::format("a {} can't be described here; give its name", kind.name));

    const AssetKind* described = kind.name == Engine::Template::KIND ? AssetKind::Of(".prefab") : &kind;
    const std::string owner = current ? std::string(Engine::WithoutEndings(current->id)) : "theme";
    const Source source{fmt::format("{}~{}{}", owner, ++inlineCount, described->ending),
                        description.key.empty() ? "inline" : description.key,
                        described,
                        {description}};
    // If Describe throws, neither the results nor the catalogue get an entry.
    results[source.id] = {described, Describe(source)};
    catalogue.Add(source.id);
    return description.Quoted(source.id);
}

// Runs before there is a current source, so assets that are described inside a style are named
// after "theme".
Baked Translator::ThemeResource()
{
    Json::Value json = {{"colors", boost::json::object()}, {"styles", boost::json::object()}};
    for (const Node& color : theme.Colors().items)
        report.Try(color, [&] { json.at("colors").get_object()[color.key] = theme.Color(color); });

    const Engine::ComponentClass* label = Engine::ComponentClass::Find("Engine::Label");
    for (const Node& style : theme.Styles().items)
        report.Try(style, [&] {
            const Node fields = theme.Style(style.Scalar(style.key));
            json.at("styles").get_object()[style.key] =
                ToJson(label ? values.Record(fields, *label->type, nullptr) : values.Untyped(fields));
        });
    return {"theme.json", Json::ToText(json)};
}

std::vector<Baked> Translator::Translate()
{
    for (const auto& document : documents)
        report.Try(document.first, [&] { Declare(document.first, document.second); });

    std::vector<Baked> assets = {ThemeResource()};
    for (const Source& source : sources) {
        current = &source;
        // Starts again for each source, so that a change in one doesn't renumber the inline assets
        // of another.
        inlineCount = 0;
        report.Try(source.description.node, [&] { results[source.id] = {source.kind, Describe(source)}; });
    }

    // While it reads a template, the engine asks the resolver for those inside it. Load serves
    // only during the checks; then the previous resolver is put back.
    Engine::AssetResolver previous = Engine::SetAssetResolver(std::bind_front(&Translator::Load, this));
    for (auto& [id, result] : results) {
        Check(id, result);
        if (result.document.kind != Node::NONE)
            assets.push_back({id, Json::ToText(ToJson(result.document))});
    }
    Engine::SetAssetResolver(std::move(previous));
    return assets;
}

// Only the uses and the exceptions matter here; what was read is thrown away. A kind that isn't a
// tree has fromJson, since KindOfFile and Inline refuse it otherwise.
void Translator::Read(const std::string& id, const Result& result, std::vector<Engine::AssetUse>& uses)
{
    if (IsTree(*result.kind)) {
        const Engine::Template read(ToJson(result.document), {.id = id, .uses = &uses});
    } else {
        Engine::ReadContext context;
        context.uses = &uses;
        result.kind->fromJson(ToJson(result.document), context.Options());
    }
}

void Translator::Check(const std::string& id, Result& result)
{
    // Marked before the work starts: reading may come back to this asset through Load, which then
    // takes the document as it stands.
    if (std::exchange(result.isChecked, true))
        return;

    // Each fault is reported and taken out, until the engine has read all that is left.
    const auto takeOut = [&](const std::vector<std::string>& way, const std::string& problem) {
        const Found found = Follow(result.document, way);
        if (found.value->line != GUESSED_LINE)
            report.Add(*found.value->file, found.value->line, problem);
        // A fault at "components", "[0]", "color" erases that colour alone. One at "components",
        // "[0]" leaves the key at "components", and the whole document goes. Something is removed
        // either way, so the loop below comes to an end.
        if (found.map && found.key != "children" && found.key != "components")
            found.map->Erase(found.key);
        else
            result.document = {};
    };
    std::vector<Engine::AssetUse> uses;
    for (bool isRead = false; !isRead && result.document.kind != Node::NONE;) {
        try {
            // A failed attempt leaves uses behind whose places may be gone by now.
            uses.clear();
            Read(id, result, uses);
            isRead = true;
        } catch (const Engine::TemplateError& error) {
            takeOut(error.location, error.problem);
        } catch (const Json::Error& error) {
            takeOut(error.Steps(), error.what());
        } catch (const std::exception& error) {
            takeOut({}, error.what());
        }
    }

    // Replaces the short names of assets by their ids. `uses` comes from the codecs, since only they can tell such
    // names from other texts.
    for (const Engine::AssetUse& use : uses)
        if (!use.id.empty() && !catalogue.Contains(use.id) && !use.id.starts_with(Catalogue::SYMBOL_FOLDER))
            VisitScalars(*Follow(result.document, use.location).value, [&](Node& name) {
                // The place may be a map or list that holds more than the name. Only texts equal
                // to it are replaced, and the value of a "name" key is spared even if it is the
                // same.
                if (name.text == use.id && name.key != "name")
                    report.Try(name, [&] { name.text = catalogue.Resolve(name, use.kind); });
            });
}

// Loads an asset that is needed to read another one, as a template needs the templates inside it.
std::shared_ptr<Engine::Asset> Translator::Load(std::string_view name, std::string_view kind)
{
    const std::vector<std::string> ids = catalogue.Matching(name, kind);
    const AssetKind* loader = ids.size() == 1 ? AssetKind::Of(ids[0]) : nullptr;
    if (!loader)
        return nullptr;
    const std::string& id = ids[0];
    // Entered as missing first, so that templates that contain each other don't load each other forever.
    if (const auto [entry, isNew] = loaded.emplace(id, nullptr); !isNew)
        return entry->second;

    std::string bytes;
    if (const auto result = results.find(id); result != results.end()) {
        // Faults are cut out first, so that they don't spoil the templates that contain this one.
        Check(id, result->second);
        bytes = Json::ToText(ToJson(result->second.document));
    } else if (const auto baked = bakedById.find(id); baked != bakedById.end() && !baked->second->isSprite) {
        bytes = baked->second->bytes;
    } else {
        return nullptr;
    }
    return loaded[id] = loader->load({id, std::move(bytes), [](std::string_view) { return std::nullopt; }});
}

} // namespace Pack
