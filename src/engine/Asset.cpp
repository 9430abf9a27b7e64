/*
 * Holds the one resolver that asset references go through, and the number of the current attempt,
 * by which a reference knows whether it has already searched in vain.
 */
#include "engine/Asset.h"

#include "engine/Log.h"

namespace Engine {

namespace {

AssetResolver assetResolver;
// Starts above the 0 in a new reference's missedAt, so that its first search takes place.
unsigned assetAttempt = 1;

} // namespace

AssetResolver SetAssetResolver(AssetResolver resolver)
{
    RetryMissingAssets();
    return std::exchange(assetResolver, std::move(resolver));
}

std::shared_ptr<Asset> ResolveAsset(std::string_view id, std::string_view kind)
{
    if (assetResolver)
        return assetResolver(id, kind);
    LogError("the {} \"{}\" is wanted before any assets are there", kind, id);
    return nullptr;
}

void RetryMissingAssets()
{
    assetAttempt++;
}

void AnyAssetRef::Resolve(std::string_view kind, bool (*fits)(const Asset&)) const
{
    if (missedAt == assetAttempt)
        return;
    std::shared_ptr<Asset> found = ResolveAsset(id, kind);
    if (found && fits(*found))
        asset = std::move(found);
    else if (found)
        LogError("\"{}\" is no {}", id, kind);
    // Until the next attempt, a missing asset is neither searched nor logged again by this
    // reference.
    missedAt = assetAttempt;
}

} // namespace Engine
