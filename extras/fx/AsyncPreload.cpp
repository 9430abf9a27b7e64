/*
 * Loads an effect's template while the game runs on, then has each of its tracks preload. If the
 * asset is no template, or its root has no FX, the routine ends without a message.
 */
#include "extras/fx/AsyncPreload.h"

#include "engine/time/Awaited.h"
#include "fx/FXManager.h"

using namespace Engine;

// The id is taken by value because it is used again after the wait, when a caller's string could
// be gone.
Routine PreloadFXAsync(std::string id)
{
    const Awaited<std::shared_ptr<Asset>> loaded;
    Tzor::AssetManager::Instance().LoadAsset(fmt::format("fx_bundle/EC/{}.prefab", id), loaded,
                                             Tzor::AssetStorage::TEMPORARY);
    const auto [asset] = co_await loaded;
    const auto source = std::dynamic_pointer_cast<Template>(asset);
    if (auto* effect = source ? source->Root().Get<FX>() : nullptr) {
        effect->SerializeIn(id);
        effect->ForEachTrack([](FXTrack& track) { track.Preload(); });
    }
}
