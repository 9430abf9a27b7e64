#pragma once
// Components that only the screens of our other games have.

#include "animation/Animator.h"
#include "canvas/pointer/PointerEvent.h"
#include "ui/framework/widgets/StarRating.h"

namespace UI {

// Each star has an animator with the triggers "StarRatingGroupOn" and "StarRatingGroupOff".
class StarRatingWidgetController : public StarRow
{
public:
    template <class F> static void Fields(F& f) { f("stars", &StarRatingWidgetController::stars); }

private:
    void OnEnable() override;
    void OnStart() override;
    int StarCount() const override { return static_cast<int>(stars.size()); }
    Engine::Component* Star(int index) const override { return stars[index].Get(); }
    void Light(int index) override;
    void Reveal(int index) override;

    std::vector<Engine::Handle<Engine::Animator>> stars;
};

class ICanvasDragInputListener
{
public:
    virtual ~ICanvasDragInputListener() = default;
    virtual void OnDrag(const glm::vec3& delta) = 0; // pixels, opposite to the pointer's movement
};

// Reports the movement of a pointer that was pressed on it, frame by frame.
class CanvasInputController : public Engine::Component,
                              public Engine::IPointerDownHandler,
                              public Engine::IPointerUpHandler
{
public:
    Engine::Handle<ICanvasDragInputListener> dragDelegate;

    void OnPointerDown(Engine::PointerEvent& event) override { heldAt = event.position; }
    void OnPointerUp(Engine::PointerEvent&) override { heldAt.reset(); }

private:
    void OnUpdate() override;
    void OnDisable() override { heldAt.reset(); }

    std::optional<glm::vec2> heldAt;
};

} // namespace UI

// Lets the clip player run only while its rectangle is on the screen, so that ornaments out of view cost nothing.
class UIAnimationController : public Engine::Component
{
public:
    void EnableAnimation(bool on);

private:
    void OnStart() override;
    void OnLateUpdate() override;

    bool wasVisible = false;
};
