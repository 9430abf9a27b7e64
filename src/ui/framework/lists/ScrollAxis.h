#pragma once
// What lists and swiped pages have in common: one axis of a ScrollRect, along which their content runs from the top or
// the left, and the snap that moves it to a position. A "depth" is a distance from the content's start, and "progress"
// runs from 0 there to 1 at its end, on either axis.
//
// The scroll rect is disabled while the content snaps and while the owner has locked it. It is enabled again only after
// both have ended.

#include "canvas/controls/ScrollRect.h"

#include <span>

namespace Tzor::Trevane::UI {

class ScrollAxis
{
public:
    // Takes control of the object's ScrollRect, which then only scrolls along this axis.
    void Attach(Engine::SceneObject& object, Engine::Axis direction);

    Engine::ScrollRect* Scroll() const { return scroll.Get(); }
    Engine::RectTransform* Content() const; // null unless it is attached to a scroll rect that has one

    Engine::Axis Direction() const { return along; }
    Engine::Axis Crosswise() const { return along == Engine::HORIZONTAL ? Engine::VERTICAL : Engine::HORIZONTAL; }
    float Along(glm::vec2 vector) const { return vector[along]; }
    float Across(glm::vec2 vector) const { return vector[Crosswise()]; }
    glm::vec2 Size(float length, float breadth) const;
    glm::vec2 Position(float depth, float inset) const; // of a cell, from the content's top left corner

    // Pins the content to the top left corner, scrolls to its start, and makes it at least as large as the view.
    void ResetContent(float length, glm::vec2 viewSize) const;

    float Scrolled() const; // the depth at the view's leading edge; below 0 while it is pulled beyond the start
    void SetScrolled(float depth) const;
    float Progress() const;
    void SetProgress(float progress) const;

    // The index of the page that is nearest to the view. Pages are given by their progress.
    int ClosestPage(std::span<const float> pages) const;
    int FlickDirection(float cutoffSpeed) const; // 1 towards the end, -1 towards the start, 0 below cutoffSpeed
    bool IsBetweenEnds() const { return Progress() > 0 && Progress() < 1; }

    bool IsSnapping() const { return snapping; }
    void StartSnap(float progress);
    void StopSnap();
    bool StepSnap(float speed); // to be called once a frame; true when the snap arrives

    bool IsLocked() const { return locked; }
    void SetLocked(bool value);
    bool WantsDrag(glm::vec2 travel) const { return !locked && std::abs(Along(travel)) >= std::abs(Across(travel)); }

private:
    void SwitchScroll() const;

    Engine::Handle<Engine::ScrollRect> scroll;
    Engine::Axis along = Engine::HORIZONTAL;
    float snapTarget = 0;
    bool snapping = false;
    bool locked = false;
};

// The progress of each page, for this number of pages of equal size.
std::vector<float> EvenPages(int count);

} // namespace Tzor::Trevane::UI
