/*
 * Starts, shares and ends effects, and keeps in `playing` which controller shows which. A direct
 * effect gets an FXConfig of its own. One shown through a texture joins the group with the same
 * key, or gets a new stage at a free height. Several controllers can thus point to one FXConfig,
 * and its effect and stage end when the last of them stops. A controller without an entry counts
 * as finished.
 */
#include "ui/framework/effects/UIFXManager.h"

#include "engine/scene/ComponentClass.h"
#include "fx/FXManager.h"
#include "ui/framework/UIPrefabsManager.h"
#include "json/Find.h"

namespace Krel::UI {

static const Engine::ComponentClasses<UIFXGroup, UIFXManager> uiFXManagerClasses;

FX* StartUIEffect(std::string_view id, Engine::SceneObject& target, bool useFXCache)
{
    FX* effect = FXManager::Instance().LoadFX(id, target, Tzor::AssetStorage::TEMPORARY, useFXCache);
    if (effect)
        effect->Play();
    return effect;
}

void EndUIEffect(FX* effect)
{
    if (effect)
        effect->StopForGood();
}

bool HasUIEffectEnded(FX* effect)
{
    return !effect || (effect->HasFinished() && effect->currentState != FXBase::FXState::PLAYING);
}

void UIFXGroup::SetUpRenderTexture(glm::ivec2 size)
{
    // The size matters only at the first call. Later controllers join by a key that contains the
    // resolution, so they ask for the same size. A side of 0 becomes 1.
    if (!renderTexture)
        renderTexture = std::make_shared<Engine::RenderTexture>(Engine::RenderTextureFormat{.size = glm::max(size, 1)});
    if (camera)
        camera.Get()->target = renderTexture;
}

void UIFXGroup::SetRawImageTexture(const UIFXController& controller)
{
    SetUpRenderTexture(controller.textureResolution);
    if (controller.rawImage)
        controller.rawImage.Get()->SetTexture(renderTexture);
}

UIFXManager* UIFXManager::Instance()
{
    if (Existing())
        return Existing();
    if (auto* made = UIPrefabsManager::Load<UIFXManager>("Krel/FX/UIFXManager")) {
        made->Object().name = "UIFXManager";
        made->Object().keptAcrossScenes = true;
    }
    return Existing();
}

void UIFXManager::PlayEC(UIFXController& controller)
{
    if (controller.ecString.empty())
        return;
    // Leaves the former effect first. If others still share it, this also removes the controller's
    // image, and JoinGroup makes a new one.
    StopEC(controller);
    if (!controller.isRenderTexture) {
        Engine::SceneObject& parent = controller.ecParent ? *controller.ecParent.Get() : controller.Object();
        const auto config = std::make_shared<FXConfig>();
        config->effect = StartUIEffect(controller.ecString, parent, false);
        // The entry is made even if the effect is null, and IsECFinished then returns true at
        // once.
        playing[&controller] = config;
    } else if (const auto config = JoinGroup(controller)) {
        playing[&controller] = config;
    }
}

std::shared_ptr<UIFXManager::FXConfig> UIFXManager::JoinGroup(UIFXController& controller)
{
    SetUpRenderTexture(controller);
    std::string key =
        fmt::format("{} {}x{}", controller.ecString, controller.textureResolution.x, controller.textureResolution.y);
    const auto shared = std::ranges::find_if(playing, [&key](const auto& entry) {
        // Direct effects have an empty key and so never match. The handles are tested because an
        // entry can outlast its effect or stage.
        return entry.second->key == key && entry.second->effect && entry.second->group;
    });
    const auto config = shared != playing.end() ? shared->second : MakeGroup(controller.ecString, std::move(key));
    if (config)
        config->group.Get()->SetRawImageTexture(controller);
    return config;
}

std::shared_ptr<UIFXManager::FXConfig> UIFXManager::MakeGroup(const std::string& effectId, std::string key)
{
    auto* group = UIPrefabsManager::Load<UIFXGroup>("Krel/FX/UIFXGroup", fxGroupContainer.Get());
    if (!group)
        return nullptr;
    // The height counts as taken only once PlayEC has put the config into `playing`, so it must be
    // chosen and stored before another group is made.
    const int height = GetAvailableYPosition();
    group->Object().SetPosition({0, height, 0});
    if (FX* effect = StartUIEffect(effectId, group->GetFXContainer(), true))
        return std::make_shared<FXConfig>(FXConfig{effect, group, std::move(key), height});
    // Without an effect no config refers to the stage, so nothing else here would remove it.
    group->Object().Destroy();
    return nullptr;
}

void UIFXManager::SetUpRenderTexture(UIFXController& controller)
{
    if (controller.rawImage)
        return;
    controller.rawImage = UIPrefabsManager::Load<Engine::RawImage>("Krel/FX/UIFXRawImage", &controller.Object());
    if (controller.rawImage)
        controller.rawImage.Get()->SetColor(controller.textureColor);
}

void UIFXManager::StopEC(UIFXController& controller)
{
    // Taken out first, so that the search below sees only the other controllers.
    const auto entry = playing.extract(&controller);
    if (!entry)
        return;
    const FXConfig& config = *entry.mapped();
    if (std::ranges::any_of(playing, [&config](const auto& other) { return other.second.get() == &config; })) {
        // The effect goes on for the others, so only this controller's image goes.
        if (Engine::RawImage* image = std::exchange(controller.rawImage, nullptr).Get())
            image->Object().Destroy();
        return;
    }
    EndUIEffect(config.effect.Get());
    if (config.group)
        config.group.Get()->Object().Destroy();
}

FX* UIFXManager::EffectOf(const UIFXController& controller) const
{
    const auto* found = Json::FindValue(playing, &controller);
    return found ? (*found)->effect.Get() : nullptr;
}

bool UIFXManager::IsECLooping(const UIFXController& controller) const
{
    const FX* effect = EffectOf(controller);
    return effect && effect->loop;
}

bool UIFXManager::IsECFinished(const UIFXController& controller) const
{
    return HasUIEffectEnded(EffectOf(controller));
}

void UIFXManager::HideEC(const UIFXController& controller) const
{
    if (FX* effect = EffectOf(controller))
        effect->ClearInstances();
}

int UIFXManager::GetAvailableYPosition() const
{
    int height = RENDER_CAMERA_OFFSET;
    // With groups at 100 and 300 the result is 200. Direct effects keep the position 0 and take up
    // no height.
    while (std::ranges::any_of(playing, [height](const auto& entry) { return entry.second->yPosition == height; }))
        height += RENDER_CAMERA_OFFSET;
    return height;
}

} // namespace Krel::UI
