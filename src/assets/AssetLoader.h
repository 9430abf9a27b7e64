#pragma once
// The table of loaders, by the ending of an asset's id. Each folder adds the loaders of its own assets, next to their
// code, by a variable that is otherwise unused:
//
//     static const AssetLoader<AudioClip> loader(".ogg", [](const AssetFile& file) {
//         return AudioClip::FromBytes(file.bytes);
//     });
//
// An asset that is described in JSON needs no function if its class has Fields, or a FromJson (engine/Asset.h). It can
// then be written as NAME.mat.yaml:
//
//     static const AssetLoader<Material> loader(".mat");
//
// Templates (".prefab"), scenes (".scene") and plain files (TextAsset) have their loaders here.

#include "engine/Asset.h"
#include "engine/scene/Codecs.h"

#include <functional>
#include <optional>
#include <typeindex>

namespace Engine {

// The argument of a loader. The loader takes other assets, such as a sprite's atlas, from an AssetRef.
struct AssetFile
{
    std::string id; // in lower case, with its ending
    std::string bytes;

    // Reads the file that differs from this one only in its ending, such as ".low.glb"; nullopt if there is none. A
    // loader may keep this function. The bundle then stays open.
    std::function<std::optional<std::string>(std::string_view ending)> readBeside;

    std::string Name() const; // without folder and endings
};

// The bytes of a file as they are: ".txt", ".json" and ".ttf".
struct TextAsset : Asset
{
    static constexpr std::string_view KIND = "text";

    std::string bytes;
};

struct AssetKind
{
    std::string_view ending;
    std::string_view name; // the class's KIND
    std::type_index type;

    // Throws or returns null for a damaged file. The asset's id and name are set afterwards.
    std::function<std::shared_ptr<Asset>(const AssetFile&)> load;

    // For assets that are described in JSON. The packer checks them with these members. `fields` is null if the class
    // has no Fields.
    std::shared_ptr<Asset> (*fromJson)(const Json::Value&, const Json::ReadOptions&) = nullptr;
    const Json::TypeInfo* fields = nullptr;

    // Replaces any earlier loader for the same ending.
    static void Register(AssetKind kind);

    static const std::vector<AssetKind>& All();
    static const AssetKind* Of(std::string_view id); // by the longest ending that fits; null if none does
};

template <class T> struct AssetLoader
{
    AssetLoader(std::string_view ending, std::function<std::shared_ptr<T>(const AssetFile&)> load)
    {
        AssetKind::Register({ending, T::KIND, typeid(T), std::move(load)});
    }

    explicit AssetLoader(std::string_view ending)
    {
        const auto load = [](const AssetFile& file) {
            ReadContext context;
            return FromJson(Json::ParseText(file.bytes), context.Options());
        };
        const Json::TypeInfo* fields = nullptr;
        if constexpr (LISTS_FIELDS)
            fields = &Json::TypeOf<T>();
        AssetKind::Register({ending, T::KIND, typeid(T), load, &FromJson, fields});
    }

private:
    static constexpr bool LISTS_FIELDS = requires(Json::MemberLister<T> & lister) { T::Fields(lister); };

    static std::shared_ptr<Asset> FromJson(const Json::Value& json, const Json::ReadOptions& options)
    {
        if constexpr (requires { T::FromJson(json, options); }) {
            return T::FromJson(json, options);
        } else {
            const auto asset = std::make_shared<T>();
            Json::Read(json, *asset, options);
            return asset;
        }
    }
};

} // namespace Engine
