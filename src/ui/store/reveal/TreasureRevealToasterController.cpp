#include "ui/store/reveal/TreasureRevealToasterController.h"

#include "animation/AnimatorExtension.h"
#include "audio/AudioManager.h"
#include "canvas/Canvas.h"
#include "engine/scene/ComponentClass.h"
#include "fx/FXManager.h"
#include "graphics/cameras/Camera.h"
#include "graphics/cameras/MeshRenderer.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/store/chests/ChestArt.h"

namespace Krel::UI {

static const Engine::ComponentClasses<TreasureRevealToasterController> toasterClasses;

TreasureRevealToasterController* TreasureRevealToasterController::Create(std::string_view chestId,
                                                                         Engine::SceneObject* parent)
{
    auto* chest = UIPrefabsManager::Load<TreasureRevealToasterController>(
        fmt::format("Krel/2.0_MainHub/ChestPrefabs/pf_reveal_toaster_{}", GetToasterNumber(chestId)), parent);
    if (chest)
        chest->Init(chestId);
    return chest;
}

void TreasureRevealToasterController::Init(std::string_view chestId)
{
    number = GetToasterNumber(chestId);
    for (const char* moment : {"idle", "intro", "pop"})
        FXManager::Instance().PreloadFX(fmt::format("ec_ui_chest_{}_toaster_{}", moment, number));
    Tzor::Trevane::AnimatorExtension::SampleAtTime(animation.Get(), OpeningClip(), 0);

    stage = UIPrefabsManager::Load(fmt::format("Krel/2.0_MainHub/ChestPrefabs/stage_{}", GetChestArt(chestId)));
    const Engine::Canvas* canvas = Engine::Canvas::RootOf(Object());
    if (!stage || !canvas)
        return;
    // Two chests that open at once must not appear in each other's picture.
    stage.Get()->SetPosition(stage.Get()->Position() + glm::vec3(0, Object().Id() % 97 * 10, 0));
    model = stage.Get()->GetBelow<Engine::ClipPlayer>();
    if (auto* renderer = stage.Get()->GetBelow<Engine::MeshRenderer>())
        renderer->lowDetailMesh = {}; // the camera is close to the chest

    // The picture is finer than the screen, so that it stays sharp while it moves and grows.
    const glm::vec2 pixels = Engine::RectTransform::Of(picture.Get()->Object()).Size() * canvas->ScaleFactor() * 1.25f;
    const auto target = std::make_shared<Engine::RenderTexture>(
        Engine::RenderTextureFormat{.size = glm::clamp(glm::ivec2(pixels), 64, 1280), .hasDepth = true});
    stage.Get()->GetBelow<Engine::Camera>()->target = target;
    picture.Get()->SetTexture(target);
}

void TreasureRevealToasterController::OnDestroy()
{
    if (stage)
        stage.Get()->Destroy();
}

std::string TreasureRevealToasterController::OpeningClip() const
{
    return fmt::format("Toaster{:02}_Opening", number);
}

Engine::Routine TreasureRevealToasterController::PlayIntroAnimation()
{
    return Tzor::Trevane::AnimatorExtension::PlayWithCallback(animation, OpeningClip());
}

void TreasureRevealToasterController::PlayRevealAnimation()
{
    PlaySound("ui_toaster_reveal");
    Move("give");
    animation.Get()->Replay(fmt::format("Toaster{:02}_Reveal", number));
}

void TreasureRevealToasterController::PlayOutroAnimation()
{
    animation.Get()->Replay("ToasterOutro");
}

void TreasureRevealToasterController::SetDropAmount(int count, bool pulse)
{
    dropAmount.Get()->SetText(std::to_string(count), pulse);
}

void TreasureRevealToasterController::Move(const std::string& modelClip)
{
    if (Engine::ClipPlayer* clips = model.Get()) {
        clips->Replay(modelClip);
        clips->Queue("opened");
    }
}

void TreasureRevealToasterController::PlaySound(const std::string& sound)
{
    AudioManager::PlayIdFromAudioBank(sound);
}

} // namespace Krel::UI
