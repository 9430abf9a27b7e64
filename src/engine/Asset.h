#pragma once
// An asset, such as a template, sprite, clip or material, is shared by many objects and owned by none of them.
// Each class of assets names its kind, by which ids are resolved and checked:
//
//     class Sprite : public Asset
//     {
//     public:
//         static constexpr std::string_view KIND = "sprite";
//     };
//
// A component refers to an asset with a field, which JSON fills with the id:
//
//     AssetRef<Sprite> icon;
//     if (const Sprite* sprite = icon.Get())
//
// If the class has `static std::shared_ptr<T> FromJson(const Json::Value&, const Json::ReadOptions&)`, JSON can also
// contain the asset itself in place of its id.
//
// An asset lives as long as a reference or the registry holds it. Resolving belongs to the main thread.

#include <concepts>
#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace Engine {

class Asset
{
public:
    std::string id;   // empty for an asset that was made while the program runs
    std::string name; // for people and for look-ups by name; mostly the file's name, without folder and extension

    virtual ~Asset() = default;
};

// Finds an asset by its id, spelled as in the document that refers to it. On failure, logs the reason and returns null.
using AssetResolver = std::function<std::shared_ptr<Asset>(std::string_view id, std::string_view kind)>;

// Installs a resolver and returns the previous one, so that it can be restored. Without a resolver, no id is found.
AssetResolver SetAssetResolver(AssetResolver resolver);
std::shared_ptr<Asset> ResolveAsset(std::string_view id, std::string_view kind);

// Lets references that have found nothing search again, which they don't do by themselves. Called when a bundle has
// been loaded.
void RetryMissingAssets();

// The common part of all AssetRefs.
class AnyAssetRef
{
public:
    const std::string& Id() const { return id; }        // empty if the reference was given the asset itself
    bool IsSet() const { return asset || !id.empty(); } // doesn't load the asset

    // Two references are equal if they have the same id or the same asset. Comparing them loads nothing.
    friend bool operator==(const AnyAssetRef& a, const AnyAssetRef& b)
    {
        return (a.asset && a.asset == b.asset) || (a.id == b.id && (!a.id.empty() || a.asset == b.asset));
    }

protected:
    void Resolve(std::string_view kind, bool (*fits)(const Asset&)) const;

    std::string id;
    mutable std::shared_ptr<Asset> asset;
    mutable unsigned missedAt = 0;
};

// A reference to an asset: its id, which is resolved at the first use, or the asset itself. Copies share the asset.
template <class T> class AssetRef : public AnyAssetRef
{
public:
    AssetRef() = default;
    AssetRef(std::nullptr_t) {}
    explicit AssetRef(std::string assetId) { id = std::move(assetId); }
    template <std::convertible_to<std::shared_ptr<T>> Pointer> AssetRef(Pointer made)
    {
        asset = std::shared_ptr<T>(std::move(made));
    }

    // Null if no asset is set, or if the asset is missing.
    T* Get() const
    {
        if (!asset && !id.empty())
            Resolve(T::KIND, [](const Asset& found) { return dynamic_cast<const T*>(&found) != nullptr; });
        return static_cast<T*>(asset.get());
    }
    std::shared_ptr<T> Shared() const { return Get() ? std::static_pointer_cast<T>(asset) : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
};

} // namespace Engine
