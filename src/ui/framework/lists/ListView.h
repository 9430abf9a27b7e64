#pragma once
// The base of the two lists. ScrollView is for long lists and grids of equal cells, of which only those in view exist;
// SimpleScrollView for one row or column of some dozens, which may differ in size. Both are on the object of a
// ScrollRect, and ask their delegate for cells in their first frame and in the one after each SetDirty. Most screens
// use a ListAdapter as the delegate.

#include "ui/framework/lists/ScrollAxis.h"
#include "ui/framework/lists/ScrollViewCellPool.h"

namespace Tzor::Trevane::UI {

// Implemented by a component or another Tracked object; the list holds it weakly.
class IScrollViewDelegate
{
public:
    virtual ~IScrollViewDelegate() = default;

    virtual int CellCount() const = 0;
    virtual std::string GetCellPath(int index) const = 0; // the path of the item's template for UIPrefabsManager
    virtual void SetCell(int index, ScrollViewCell& cell) = 0;

    // Only SimpleScrollView calls this. If it returns 0, 0, the list measures the item's template.
    virtual glm::vec2 GetCellSize(int /*index*/) const { return {0, 0}; }
};

class ListView : public Engine::Component, public Engine::IDragHandler
{
public:
    glm::vec4 padding{0}; // left, top, right, bottom
    glm::vec2 cellMargins{0};
    bool forceFitCells = true; // cells get the size that the list has computed for them
    Engine::Axis direction = Engine::HORIZONTAL;
    float snapSpeed = 10; // a snap's speed is the remaining distance times this, per second

    Engine::Listeners<bool> isDragging; // true when a drag begins, false when it ends

    IScrollViewDelegate* Delegate() const { return delegate.Get(); }
    void SetDelegate(IScrollViewDelegate* value) { delegate = value; }

    // To be called when the data has changed. The next frame fills the cells again, from the start of the list.
    virtual void SetDirty();

    Engine::ScrollRect* ScrollRect() const { return Object().Get<Engine::ScrollRect>(); }
    void ToggleScrolling(bool on) { axis.SetLocked(!on); } // whether the player can scroll; code always can
    ScrollViewCell* CellAt(int index) const;               // the cell that shows this item; null if none does

    bool WantsDrag(glm::vec2 travel) const override { return axis.WantsDrag(travel); }
    void OnBeginDrag(Engine::PointerEvent&) override { isDragging.Call(true); }
    void OnDrag(Engine::PointerEvent&) override {}
    void OnEndDrag(Engine::PointerEvent&) override { isDragging.Call(false); }

    template <class F> static void Fields(F& f)
    {
        f("padding", &ListView::padding);
        f("cellMargins", &ListView::cellMargins);
        f("forceFitCells", &ListView::forceFitCells);
        f("direction", &ListView::direction);
        f("snapSpeed", &ListView::snapSpeed);
    }

protected:
    void OnCreate() override;
    void OnDestroy() override;

    int CellCount() const { return delegate ? Delegate()->CellCount() : 0; }
    glm::vec2 ViewSize() const { return Engine::RectTransform::Of(Object()).Size(); }
    glm::vec2 Leading() const { return {padding.x, padding.y}; }
    glm::vec2 Borders() const { return Leading() + glm::vec2(padding.z, padding.w); }
    Engine::Routine UntilLaidOut() const;

    void FinishLayout(float length); // the content's length
    bool WasResized() const { return !needsLayout && ViewSize() != laidOutFor; }

    // Takes a cell from the pool or makes one, and has the delegate fill it. A missing template is logged.
    void ShowCell(int index, glm::vec2 position, glm::vec2 size, bool onTop);
    void ReleaseCell(int index);

    ScrollAxis axis;
    bool needsLayout = true;
    std::map<int, Engine::Handle<ScrollViewCell>> visibleCells;

private:
    Engine::Handle<IScrollViewDelegate> delegate;
    ScrollViewCellPool cellPool;
    glm::vec2 laidOutFor{0};
};

} // namespace Tzor::Trevane::UI
