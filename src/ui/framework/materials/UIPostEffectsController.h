#pragma once
// Shows what lies behind a popup as one blurred, tinted picture. It is on the UI camera's object, and is controlled by
// the UILayersController. It captures one frame of the scene with the lower layers, puts that on the dimmer, and then
// switches the scene's camera off and hides those layers until the last popup has gone.
//
// Layers must have no CanvasGroup of their own, since this class adds and removes one.

#include "engine/scene/Singleton.h"
#include "graphics/cameras/Camera.h"
#include "ui/framework/windows/UILayersController.h"

class PostEffectsController;

class UIPostEffectsController : public Engine::Singleton<UIPostEffectsController>,
                                public Engine::CameraHooks,
                                public Krel::UI::IBackgroundBlur
{
public:
    enum class MatchResult // with the numbers of KrelGame::GameResults
    {
        OPPONENT_WIN,
        PLAYER_WIN,
        DRAW,
    };

    struct Strength
    {
        float blurSize;
        int blurIterations; // the number of blur passes; one runs in each frame
        int rtDivisor;      // the screen's size is divided by this for the captured picture

        template <class F> static void Fields(F& f)
        {
            f("blurSize", &Strength::blurSize);
            f("blurIterations", &Strength::blurIterations);
            f("rtDivisor", &Strength::rtDivisor);
        }
    };

    // The tints of the picture. Their alpha says how much of the picture remains visible.
    struct Tints
    {
        Engine::Color win{1, 1, 1, 0.65f}, lose{1, 1, 1, 0.65f}, draw{1, 1, 1, 0.65f};

        template <class F> static void Fields(F& f)
        {
            f("win", &Tints::win);
            f("lose", &Tints::lose);
            f("draw", &Tints::draw);
        }
    };

    // The result of the last battle, which chooses the tint. The screen after a battle sets it; loading a battle resets
    // it.
    static inline MatchResult matchResult = MatchResult::DRAW;

    Strength ui{3, 4, 4};
    float uiBlurFade = 0.5f;
    Strength game{2, 2, 2};
    Tints dimmerColorsWithFX; // used if RenderProfileManager::dimWithFX is set, else dimmerColorsNoFX
    Tints dimmerColorsNoFX;

    bool BlurIsOn() const { return blurIsOn; }

    void PrepareToBlur(const Krel::UI::LayerObjects& allLayers, int currentLayer, Engine::Image* targetImage,
                       bool inGame) override;
    void BlurBackground() override; // if the picture is already shown, this only moves it to the new top layer
    void UnBlurBackground() override;
    void SetupUICam(bool clearsColor); // pass true if the UI has a texture of its own

    template <class F> static void Fields(F& f)
    {
        f("ui", &UIPostEffectsController::ui);
        f("uiBlurFade", &UIPostEffectsController::uiBlurFade);
        f("game", &UIPostEffectsController::game);
        f("dimmerColorsWithFX", &UIPostEffectsController::dimmerColorsWithFX);
        f("dimmerColorsNoFX", &UIPostEffectsController::dimmerColorsNoFX);
    }

private:
    using TexturePointer = std::shared_ptr<Engine::RenderTexture>;

    // A dimmer that shows the blurred picture, and what it showed before, to be restored.
    struct Dressed
    {
        Engine::Handle<Engine::Image> image;
        Engine::AssetRef<Engine::Sprite> sprite;
        Engine::Color color;
    };

    // The layers to show. All others are invisible and take no input.
    struct ShownLayers
    {
        bool behind = false; // below the window that wants the blur
        bool front = false;  // that window and whatever is above it
    };

    void OnCreate() override;
    void OnDestroy() override;
    void OnPreRender() override;
    void OnPostRender() override;

    Engine::Color PostMatchColor() const;
    Engine::RenderTextureFormat ReducedFormat() const;
    void FindDimmer();
    void BeginCapture();
    void EndCapture();
    void ShowLayers(ShownLayers shown);
    void ShowOnDimmer(const TexturePointer& texture);
    void UndressDimmer();
    Engine::Routine Blur();

    Strength strength = ui;
    Engine::Color blurColor;
    Krel::UI::LayerObjects layers;
    int currentLayerIndex = -1;
    Engine::Handle<Engine::Image> dimmer;
    Dressed dressed;

    Engine::Handle<PostEffectsController> postEffectsController; // of the scene's camera
    Engine::Handle<Engine::Camera> switchedOffCamera;
    bool disablePFXControllerAfterCopy = false;
    bool blurIsOn = false;
    bool captureFrame = false;

    std::shared_ptr<Engine::Material> pfxMaterial, dimmerMaterial;
    TexturePointer blurredBackground, secondTexture, shownTexture;
};
