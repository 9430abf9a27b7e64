#pragma once
// The red shade on the ground where the player can't put a card. It has a left and a right half, each of which draws
// back when the opponent's tower on that side falls. Lives as long as the HUD.

#include "engine/scene/SceneObject.h"

#include <array>

namespace Krel::UI {

class DropZoneController : public Engine::Component
{
public:
    float fadeOutTime = 0.5f; // seconds
    float targetHeight = 9;   // how many tiles a half still covers when it has drawn back
    float animTime = 1.5f;    // seconds

    // If a half is drawing back, the call takes effect a second after that animation.
    void Toggle(bool enemyZone, bool grid);
    void Hide();                      // fades the shade out
    void IncreaseDropZone(bool left); // draws the left or right half back, if it hasn't drawn back yet

    // Sets both halves without an animation, after the battle has caught up or gone back.
    void SetOpenSides(bool left, bool right);

    template <class F> static void Fields(F& f)
    {
        f("fadeOutTime", &DropZoneController::fadeOutTime);
        f("targetHeight", &DropZoneController::targetHeight);
        f("animTime", &DropZoneController::animTime);
        f("overlay", &DropZoneController::overlay);
        f("leftZone", &DropZoneController::leftZone);
        f("rightZone", &DropZoneController::rightZone);
        f("centerBorder", &DropZoneController::centerBorder);
        f("gridPreview", &DropZoneController::gridPreview);
    }

private:
    struct Half
    {
        float height = 0; // how many tiles the half covers, counted from the far edge
        bool isOpen = false;
        Engine::RoutineHandle growth;
    };

    void OnCreate() override;
    Engine::Routine FadeOut();
    Engine::Routine Grow(Half& half);
    void ShowOverlay();
    void SetAlpha(float alpha);
    void Arrange();

    // The next three extend from their positions towards the player. Their scale along z is their length in tiles.
    Engine::Handle<Engine::SceneObject> leftZone;
    Engine::Handle<Engine::SceneObject> rightZone;
    Engine::Handle<Engine::SceneObject> centerBorder;
    Engine::Handle<Engine::SceneObject> overlay; // is at the far edge and holds the three above
    Engine::Handle<Engine::SceneObject> gridPreview;

    std::array<Half, 2> halves; // left, right
    float fullHeight = 0;
    Engine::RoutineHandle fade;
    bool wantsEnemyZone = false;
    bool wantsGrid = false;
};

} // namespace Krel::UI
