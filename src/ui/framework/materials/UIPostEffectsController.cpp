/*
 * Puts a blurred still of the scene and the lower UI layers behind a window. PrepareToBlur chooses
 * strength, colour, layers and image, and has to come before BlurBackground, which arranges the
 * capture of one frame. OnPreRender and OnPostRender redirect that frame into a texture, show it
 * on the dimmer and switch the scene's camera off; Blur then refines it pass by pass.
 * UnBlurBackground undoes all of this, at whatever stage it is. blurIsOn covers the whole span,
 * captureFrame only the wait for the frame.
 */
#include "ui/framework/materials/UIPostEffectsController.h"

#include "canvas/CanvasGroup.h"
#include "engine/device/Screen.h"
#include "engine/scene/ComponentClass.h"
#include "graphics/Graphics.h"
#include "render/RenderGlobals.h"
#include "render/post/PostEffectsController.h"
#include "render/profiles/RenderProfileManager.h"

using namespace Engine;

namespace {

const ComponentClasses<UIPostEffectsController> backgroundBlurClasses;

constexpr int BLUR_PASS = 1;

// Without a shader the result is null. For pfxMaterial this means that Blur makes no passes and
// the sharp capture stays on the dimmer.
std::shared_ptr<Material> BlurMaterialOf(std::string_view shaderName)
{
    const Shader* shader = Shader::Find(shaderName);
    if (!shader)
        LogError("Could not find shader");
    return shader ? std::make_shared<Material>(*shader) : nullptr;
}

// Skips the camera of the chests, which has post effects too.
PostEffectsController* FindSceneEffects()
{
    for (const Camera* camera : Camera::All()) {
        const SceneObject* parent = camera->Object().Parent();
        auto* effects = camera->Object().Get<PostEffectsController>();
        if (effects && !(parent && parent->name.starts_with("PVPChestCam")))
            return effects;
    }
    return nullptr;
}

} // namespace

void UIPostEffectsController::OnCreate()
{
    pfxMaterial = BlurMaterialOf("Tzor/Tzor_PostEffectsBg");
    dimmerMaterial = BlurMaterialOf("Tzor/UI/NoBlend");
    if (dimmerMaterial)
        dimmerMaterial->name = "Blurred BG Material";
}

void UIPostEffectsController::OnDestroy()
{
    // The camera belongs to another object, which may live on and would otherwise stay switched
    // off.
    if (Camera* camera = switchedOffCamera.Get())
        camera->SetEnabled(true);
}

Color UIPostEffectsController::PostMatchColor() const
{
    const Tints& tints = RenderProfileManager::dimWithFX ? dimmerColorsWithFX : dimmerColorsNoFX;
    return matchResult == MatchResult::PLAYER_WIN     ? tints.win
           : matchResult == MatchResult::OPPONENT_WIN ? tints.lose
                                                      : tints.draw;
}

RenderTextureFormat UIPostEffectsController::ReducedFormat() const
{
    // Both limits keep the division and the texture valid. A 1920 by 1080 screen with a divisor of
    // 4 gives 480 by 270.
    return {.size = glm::max(Screen::Size() / std::max(strength.rtDivisor, 1), 1), .hasDepth = true};
}

void UIPostEffectsController::FindDimmer()
{
    const SceneObject* root = Object().Parent();
    // Searches only if no dimmer is known, so an image given to PrepareToBlur takes precedence.
    if (const SceneObject* found = root && !dimmer ? root->Find("MainUICanvas/PopupLayer/Dimmer") : nullptr)
        dimmer = found->Get<Image>();
}

void UIPostEffectsController::PrepareToBlur(const Krel::UI::LayerObjects& allLayers, int currentLayer,
                                            Image* targetImage, bool inGame)
{
    strength = inGame ? game : ui;
    blurColor = inGame ? PostMatchColor() : Color::White().WithAlpha(uiBlurFade);
    // Spreads what the alpha lacks to 1 evenly over the passes, since the colour is applied in
    // each. An alpha of 0.4 with 3 passes becomes 1 - 0.6 / 3 = 0.8.
    blurColor.a = 1 - (1 - blurColor.a) / static_cast<float>(std::max(strength.blurIterations, 1));
    layers = allLayers;
    currentLayerIndex = currentLayer;
    // Without an image of its own, the caller gets the dimmer used before, or the one that
    // FindDimmer finds.
    if (!targetImage)
        return;
    // The blur moves to another image, so the old one must not stay on screen.
    if (dimmer && dimmer.Get() != targetImage)
        dimmer.Get()->Object().SetActive(false);
    dimmer = targetImage;
}

void UIPostEffectsController::BlurBackground()
{
    // The first call starts a capture. A call during the capture needs nothing, since OnPostRender
    // will show the result. A later one reuses the finished texture, for the layers and the image
    // that PrepareToBlur has set meanwhile.
    if (!std::exchange(blurIsOn, true)) {
        BeginCapture();
    } else if (!captureFrame) {
        ShowLayers({.front = true});
        ShowOnDimmer(shownTexture);
    }
}

void UIPostEffectsController::BeginCapture()
{
    FindDimmer();
    // The dimmer and the front layers are hidden so that they don't end up in their own
    // background.
    if (Image* image = dimmer.Get())
        image->Object().SetActive(false);
    ShowLayers({.behind = true});

    blurredBackground = std::make_shared<RenderTexture>(ReducedFormat());
    postEffectsController = FindSceneEffects();
    if (PostEffectsController* effects = postEffectsController.Get()) {
        effects->CopyToRenderTexture(blurredBackground);
        // Read before the effects are switched on for the capture, so that EndCapture can restore
        // their earlier state.
        disablePFXControllerAfterCopy = !effects->IsEnabled();
        effects->SetEnabled(true);
    }
    captureFrame = true;
    Graphics::KeepNextFrame();
    RenderGlobals::PauseHudOptimizations(true);
}

void UIPostEffectsController::EndCapture()
{
    captureFrame = false;
    if (PostEffectsController* effects = postEffectsController.Get()) {
        effects->CopyToRenderTexture(nullptr);
        if (disablePFXControllerAfterCopy)
            effects->SetEnabled(false);
    }
    // UnBlurBackground calls this again after a finished capture. With the flag cleared, that
    // second call leaves the effects as they are.
    disablePFXControllerAfterCopy = false;
}

void UIPostEffectsController::OnPreRender()
{
    if (captureFrame)
        Object().Get<Camera>()->target = blurredBackground;
}

void UIPostEffectsController::OnPostRender()
{
    if (!captureFrame)
        return;
    Object().Get<Camera>()->target = nullptr;
    // The frame went into the texture, so it is copied to the screen, which would otherwise miss
    // it.
    Graphics::Blit(*blurredBackground, Graphics::ScreenTarget());
    EndCapture();

    ShowOnDimmer(blurredBackground);
    // The layers behind are hidden now because the still already contains them.
    ShowLayers({.front = true});
    const PostEffectsController* effects = postEffectsController.Get();
    // Only a camera that was on is switched off and remembered, so that ending the blur doesn't
    // turn on one that was off before.
    if (Camera* camera = effects ? effects->Object().Get<Camera>() : nullptr; camera && camera->IsEnabled()) {
        camera->SetEnabled(false);
        switchedOffCamera = camera;
    }
    StartRoutine(Blur());
}

Routine UIPostEffectsController::Blur()
{
    co_await EndOfFrame();
    // Scales the blur with the divisor. A blurSize of 2 and a divisor of 4 give 0.6, and each pass
    // adds 1: 0.6, 1.6, 2.6.
    const float size = strength.blurSize * 0.6f * static_cast<float>(strength.rtDivisor) * 0.125f;
    secondTexture = std::make_shared<RenderTexture>(RenderTextureFormat{.size = blurredBackground->Size()});
    for (int pass = 0; pfxMaterial && pass < strength.blurIterations; ++pass) {
        pfxMaterial->SetFloat("_BlurSize", size + static_cast<float>(pass));
        pfxMaterial->SetVector("_BlurDirection", {1, 1, 0, 0});
        pfxMaterial->SetColor("_BlurColor", blurColor);
        // The two textures take turns, since a pass can't read from the texture it writes to. Pass
        // 0 reads the capture and writes secondTexture, pass 1 goes the other way. ShowOnDimmer
        // makes each result the source of the next pass.
        const TexturePointer target = pass % 2 == 0 ? secondTexture : blurredBackground;
        Graphics::Blit(*shownTexture, *target, *pfxMaterial, BLUR_PASS);
        ShowOnDimmer(target);
        co_await EndOfFrame();
    }
}

void UIPostEffectsController::UnBlurBackground()
{
    if (!std::exchange(blurIsOn, false))
        return;
    // Blur has to stop before the textures below are released, as it would go on using them.
    StopRoutines();
    EndCapture();
    if (Camera* camera = std::exchange(switchedOffCamera, nullptr).Get())
        camera->SetEnabled(true);
    ShowLayers({.behind = true, .front = true});
    // The image gets its own sprite back before the texture behind the blurred one is released.
    UndressDimmer();
    if (Image* image = dimmer.Get())
        image->Object().SetActive(false);

    for (TexturePointer* texture : {&blurredBackground, &secondTexture, &shownTexture})
        if (*texture)
            std::exchange(*texture, nullptr)->Release();
    RenderGlobals::PauseHudOptimizations(false);
}

void UIPostEffectsController::ShowLayers(ShownLayers shown)
{
    for (int index = 0; index < static_cast<int>(layers.size()); ++index) {
        SceneObject* layer = layers[index].Get();
        // The current layer counts as front: with currentLayerIndex 2, layers 0 and 1 are behind.
        // Hiding uses a CanvasGroup, so the layer's objects stay active. Showing destroys that
        // group, so a layer can't keep one of its own here.
        if (layer && !(index < currentLayerIndex ? shown.behind : shown.front)) {
            CanvasGroup& group = CanvasGroup::Of(*layer);
            group.SetAlpha(0);
            group.blocksHits = false;
        } else if (CanvasGroup* group = layer ? layer->Get<CanvasGroup>() : nullptr) {
            group->Destroy();
        }
    }
}

void UIPostEffectsController::ShowOnDimmer(const TexturePointer& texture)
{
    // Recorded even if there is no image, because Blur reads its source from here.
    shownTexture = texture;
    Image* image = dimmer.Get();
    if (!image)
        return;
    // The original look is saved once per image. On later passes the image already carries the
    // blur, and saving again would lose the original.
    if (dressed.image.Get() != image) {
        UndressDimmer();
        dressed = {image, image->GetSprite(), image->GetColor()};
    }
    image->SetSprite(Sprite::Whole(texture));
    image->SetMaterial(dimmerMaterial);
    image->SetColor(Color::White());
    image->Object().SetActive(true);
}

void UIPostEffectsController::UndressDimmer()
{
    if (Image* image = dressed.image.Get()) {
        image->SetSprite(dressed.sprite);
        image->SetMaterial(nullptr);
        image->SetColor(dressed.color);
    }
    // Forgets the image, so that the next blur saves its look afresh.
    dressed = {};
}

void UIPostEffectsController::SetupUICam(bool clearsColor)
{
    if (Camera* camera = Object().Get<Camera>()) {
        camera->clear = clearsColor ? CameraClear::COLOR : CameraClear::DEPTH;
        camera->backgroundColor = Color::Clear();
    }
}
