#include "extras/fx/AsyncPreload.h"

#include "engine/time/Awaited.h"
#include "fx/FXManager.h"

using namespace Engine;

Routine PreloadFXAsync(std::string id)
{
    const Engine::Awaited<> loading;
    const auto arrived = std::make_shared<std::shared_ptr<Asset>>();
    Tzor::AssetManager::Instance().LoadAsset(
        fmt::format("fx_bundle/EC/{}.prefab", id),
        [loading, arrived](std::shared_ptr<Asset> asset) {
            *arrived = std::move(asset);
            loading();
        },
        Tzor::AssetStorage::TEMPORARY);
    co_await loading;
    const auto source = std::dynamic_pointer_cast<Template>(*arrived);
    if (auto* effect = source ? source->Root().Get<FX>() : nullptr) {
        effect->SerializeIn(id);
        effect->ForEachTrack([](FXTrack& track) { track.Preload(); });
    }
}
