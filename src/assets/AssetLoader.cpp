/*
 * Keeps one table of loaders, filled from the start with those for templates, scenes and plain
 * files, which Register changes and Of searches by the end of an id.
 */
#include "assets/AssetLoader.h"

#include "assets/AssetId.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"

namespace Engine {

namespace {

std::shared_ptr<Asset> LoadTemplate(const AssetFile& file)
{
    auto loaded = std::make_shared<Template>(Json::ParseText(file.bytes), TemplateOptions{.id = file.id});
    loaded->name = loaded->Root().name;
    return loaded;
}

std::shared_ptr<Asset> LoadText(const AssetFile& file)
{
    auto text = std::make_shared<TextAsset>();
    text->bytes = file.bytes;
    return text;
}

std::vector<AssetKind>& Kinds()
{
    // Made on first use, so static variables in other files can register their loaders before
    // main, in whatever order those files are initialized.
    static std::vector<AssetKind> kinds = {
        {".prefab", Template::KIND, typeid(Template), LoadTemplate},
        {".scene", Scenes::KIND, typeid(Scenes), LoadTemplate},
        {".txt", TextAsset::KIND, typeid(TextAsset), LoadText},
        {".json", TextAsset::KIND, typeid(TextAsset), LoadText},
        {".ttf", TextAsset::KIND, typeid(TextAsset), LoadText},
    };
    return kinds;
}

} // namespace

std::string AssetFile::Name() const
{
    return std::string(NameOfId(id));
}

void AssetKind::Register(AssetKind kind)
{
    std::erase_if(Kinds(), [&](const AssetKind& other) { return other.ending == kind.ending; });
    Kinds().push_back(std::move(kind));
}

const std::vector<AssetKind>& AssetKind::All()
{
    return Kinds();
}

// If both ".glb" and ".low.glb" are registered, "oak.low.glb" gets the latter. The pointer leads
// into the table, so a later Register can leave it dangling.
const AssetKind* AssetKind::Of(std::string_view id)
{
    const AssetKind* best = nullptr;
    for (const AssetKind& kind : Kinds())
        if (id.ends_with(kind.ending) && (!best || kind.ending.size() > best->ending.size()))
            best = &kind;
    return best;
}

} // namespace Engine
