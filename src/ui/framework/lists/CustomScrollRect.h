#pragma once
// A list of any length whose items differ in size, as the messages of a chat do. Only those in view exist. Each is laid
// out and measured when it comes into view, and all others are taken to have the average size, so no call costs more in
// a longer list. Templates use the piece `measured_list`.
//
// The template of an item stretches across the list, and has a height or `fit: height`. A "depth" is a distance from
// the content's start, in canvas units. Before Initialize, and for an index that doesn't exist, calls do nothing.

#include "canvas/controls/ScrollRect.h"

#include <deque>
#include <map>

namespace Tzor::Trevane::UI {

// Provides the items. It must be a component or another Tracked object, as the list holds it weakly.
class ICustomScrollRectDataSource
{
public:
    virtual ~ICustomScrollRectDataSource() = default;

    virtual int GetItemCount() const = 0;
    virtual int GetItemType(int index) const = 0; // an object is used again only for items of the same type

    // Sets all that `object` shows, and returns it. If `object` is null, first makes one, best as a child of
    // ItemParent. Returns null to leave the item out.
    virtual Engine::SceneObject* GetListItem(int index, int itemType, Engine::SceneObject* object) = 0;
};

enum class PullDirection
{
    UP,   // the player pulls at the start of the list to refresh it
    DOWN, // the player pulls at the end of the list
};
JSON_ENUM(PullDirection, UP, DOWN)

class CustomScrollRect : public Engine::ScrollRect, public Engine::IPointerDownHandler, public Engine::IPointerUpHandler
{
public:
    static constexpr float PULL_THRESHOLD = 150; // pixels

    float spacing = 0;
    glm::vec2 padding{0}; // before the first item, and after the last
    PullDirection pullDirection = PullDirection::UP;

    Engine::Listeners<> onPullToRefresh; // called when the player pulls beyond PULL_THRESHOLD and lifts the finger
    Engine::Listeners<> onPointerDown;   // called also for a drag that begins on a button
    Engine::Listeners<> onPointerUp;
    Engine::Listeners<> onWheel; // called when the mouse wheel has moved the list

    // Returns false while the list is inactive; it then builds itself when it is enabled. A later source is ignored.
    bool Initialize(ICustomScrollRectDataSource* source);

    // Call one of these whenever the items have changed.
    void RebuildContent();                                   // replaces all objects, and shows the start of the list
    void RefreshContent();                                   // keeps the first visible item in its place
    void RefreshContent(int itemIndex, float contentOffset); // scrolls to this item, and further by the offset
    void MarkForRefresh() { markForRefresh = true; }         // refreshes in the next frame

    // Scrolls until the item is at the start of the view, or to the list's end. All but GlideToScrollItem also read the
    // items again.
    void GoToScrollItem(int itemIndex);
    void GoToFirstScrollItem() { GoToScrollItem(0); }
    void GoToLastScrollItem(); // shows the end of the last item, even if that is larger than the view
    void GlideToScrollItem(int itemIndex, std::function<void()> onArrival = {}); // a drag ends it without the callback

    int ItemCount() const { return itemCount; } // the number of items at the last refresh
    float ContentSize() const;
    float ViewportSize() const;
    float ScrollOffset() const; // the depth at the view's leading edge
    bool IsAtEnd() const;

    // The first item that is at least partly in view, and how much of it lies before the view's edge; -1 and 0 if none
    // is.
    int FirstVisibleIndex() const { return visible.empty() ? -1 : visible.front().index; }
    float FirstVisibleOffset() const { return visible.empty() ? 0 : ScrollOffset() - visible.front().start; }
    int CompareToView(int index) const;           // 0: wholly in view; -1: nearer to the start; 1: nearer to the end
    Engine::SceneObject* ItemAt(int index) const; // the item's object; null unless the item is in view
    Engine::SceneObject* ItemParent() const;

    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;
    void OnWheel(Engine::PointerEvent& event) override;
    void OnPointerDown(Engine::PointerEvent&) override { SetPressed(true); }
    void OnPointerUp(Engine::PointerEvent&) override;

    template <class F> static void Fields(F& f)
    {
        ScrollRect::Fields(f);
        f("spacing", &CustomScrollRect::spacing);
        f("padding", &CustomScrollRect::padding);
        f("pullDirection", &CustomScrollRect::pullDirection);
    }

private:
    struct Item
    {
        int index = 0;
        int type = 0;
        Engine::Handle<Engine::SceneObject> object{};
        float start = 0;
        float size = 0;

        float End() const { return start + size; }
    };

    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;
    void OnScrolled(glm::vec2);

    Engine::Axis Along() const { return vertical ? Engine::VERTICAL : Engine::HORIZONTAL; }
    void Pin(Engine::RectTransform& rect) const;
    void MoveTo(Engine::RectTransform& rect, float depth) const;
    void SetPressed(bool value);

    Item Generate(int index);
    bool Fill();
    void Settle();
    float Estimate(int from, int to) const;
    void Follow();
    Engine::Routine RunGlide(int itemIndex, std::function<void()> onArrival);

    Engine::Handle<ICustomScrollRectDataSource> dataSource;
    bool initialized = false;
    bool markForRefresh = false;
    int itemCount = 0;

    std::deque<Item> visible;         // the items in view, in order and without gaps
    std::vector<Item> reusable;       // free objects, which are hidden once the list has settled
    std::map<int, float> cachedSizes; // sizes measured since the last refresh, by the item's index
    float averageSize = 0;            // of the cached sizes, as it was at the end of the last refresh
    glm::vec2 laidOutFor{0};          // the view's size at the last layout

    std::optional<Engine::PointerEvent> lastDrag;
    float dragStartY = 0;
    bool isPullValid = false;
    bool isPressed = false;
    Engine::RoutineHandle gliding;
};

} // namespace Tzor::Trevane::UI
