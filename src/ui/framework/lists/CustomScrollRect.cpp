/*
 * Shows a long list with objects for little more than the items in view. A refresh places one item
 * at a provisional depth of 0 and builds its neighbours, Fill trims or extends both ends, and
 * Settle moves everything to its estimated depth and sets the content's length. Scrolling and
 * gliding reach the same steps through Follow, which refreshes instead if the item count has
 * changed or the jump is long. Objects wander between `visible` and `reusable`, and measured sizes
 * gather in cachedSizes until the next refresh. Nothing is built until Initialize has succeeded.
 */
#include "ui/framework/lists/CustomScrollRect.h"

#include "canvas/layout/Layout.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "json/Find.h"

namespace Tzor::Trevane::UI {

using Engine::RectTransform;

static const Engine::ComponentClasses<CustomScrollRect> customScrollRectClasses;

namespace {

constexpr float DEPTH_SLACK = 0.5f;        // canvas units; too small a difference to be seen
constexpr float GLIDE_RATE = 14;           // a glide's speed is the remaining distance times this, per second
constexpr float SLOWEST_GLIDE = 200;       // canvas units in a second
constexpr float FAR_BEYOND_ANY_ITEM = 1e5; // an offset that a refresh limits to the list's end

} // namespace

bool CustomScrollRect::Initialize(ICustomScrollRectDataSource* source)
{
    if (initialized || !source)
        return initialized;
    // Kept even if the list can't be built yet, so that OnUpdate can try again with it.
    dataSource = source;
    if (!IsActive() || !content)
        return false;
    // Must be set before RebuildContent, which returns at once without it.
    initialized = true;
    onValueChanged.Add({this, &CustomScrollRect::OnScrolled});
    RebuildContent();
    return true;
}

void CustomScrollRect::OnEnable()
{
    ScrollRect::OnEnable();
    markForRefresh |= dataSource && !initialized;
}

void CustomScrollRect::OnDisable()
{
    ScrollRect::OnDisable();
    // Otherwise Settle would resume this drag after the list is enabled again. The press is
    // cleared without calling onPointerUp.
    lastDrag.reset();
    isPressed = false;
}

// When the view's size has changed, lays out the items again. A list that showed its end still shows it.
void CustomScrollRect::OnUpdate()
{
    if (!initialized)
        Initialize(dataSource.Get());
    if (!initialized || (!markForRefresh && Viewport().Size() == laidOutFor))
        return;
    if (Viewport().Size() != laidOutFor)
        StopMovement(); // stops the list from springing back after the view grew beyond its end
    // Compares with the old view size, as the content is still laid out for it. With a content of
    // 1000, an offset of 600 and an old view of 400, the end was showing; if the view shrinks to
    // 300, the list moves on to 700. A list at offset 0 counts as showing its start.
    const bool showedEnd = ScrollOffset() > 0 && ScrollOffset() + laidOutFor[Along()] >= ContentSize() - DEPTH_SLACK;
    if (showedEnd && Viewport().Size() != laidOutFor)
        GoToLastScrollItem();
    else
        RefreshContent();
}

void CustomScrollRect::RebuildContent()
{
    if (!initialized)
        return;
    reusable.insert(reusable.end(), visible.begin(), visible.end());
    visible.clear();
    // The pool is emptied before the loop, so that the refresh below can't offer a destroyed
    // object to the data source.
    for (const Item& item : std::exchange(reusable, {}))
        if (item.object)
            item.object.Get()->Destroy();
    // A list with neither direction set becomes horizontal.
    horizontal |= !vertical;
    Pin(*content.Get());
    // The negative offset puts the view's edge padding.x before the first item.
    RefreshContent(0, -padding.x);
}

void CustomScrollRect::RefreshContent()
{
    // Both values come from the old `visible`, before the refresh clears it. An empty list starts
    // again at item 0.
    RefreshContent(std::max(FirstVisibleIndex(), 0), visible.empty() ? -padding.x : FirstVisibleOffset());
}

void CustomScrollRect::RefreshContent(int itemIndex, float contentOffset)
{
    if (!initialized || !dataSource || !content)
        return;
    // The same objects get the same items again, so that a button stays under the finger that presses it.
    reusable.insert(reusable.begin(), visible.begin(), visible.end());
    visible.clear();
    cachedSizes.clear();
    averageSize = 0;
    markForRefresh = false;
    laidOutFor = Viewport().Size();
    itemCount = dataSource.Get()->GetItemCount();

    float offset = 0;
    if (itemCount > 0) {
        // This item's start stays 0 for now, and the depths of its neighbours follow from it, even
        // negative ones. Settle corrects them all together.
        visible.push_back(Generate(std::clamp(itemIndex, 0, itemCount - 1)));
        // Limits the offset to where the next item would start, as the item may have shrunk since
        // the offset was taken.
        offset = std::min(contentOffset, visible.front().size + spacing);
        while (visible.back().End() < offset + ViewportSize() && visible.back().index + 1 < itemCount) {
            const float start = visible.back().End() + spacing;
            visible.emplace_back(Generate(visible.back().index + 1)).start = start;
        }
        // Keeps the view from passing the list's end. If the last item is 100 long, the view 400
        // and padding.y 0, the offset becomes -300, and Fill puts earlier items into the gap.
        if (visible.back().index + 1 == itemCount)
            offset = std::min(offset, visible.back().End() + padding.y - ViewportSize());
    }
    MoveTo(*content.Get(), -offset);
    Fill();
    // More than the padding is free before item 0, as when the list is shorter than the view. The
    // list goes back to its start, and the second Fill covers what this brings into view at the
    // other end.
    if (FirstVisibleIndex() == 0 && FirstVisibleOffset() < -padding.x) {
        MoveTo(*content.Get(), padding.x - visible.front().start);
        Fill();
    }
    // Has to come before Settle, whose estimates use the average. If nothing was measured, it
    // stays 0.
    for (const auto& [index, size] : cachedSizes)
        averageSize += size / static_cast<float>(cachedSizes.size());
    Settle();
}

void CustomScrollRect::GoToScrollItem(int itemIndex)
{
    // Asks the source for the count, since itemCount may date from before the latest items were
    // added.
    if (dataSource && itemIndex >= 0 && itemIndex < dataSource.Get()->GetItemCount())
        RefreshContent(itemIndex, -padding.x);
}

void CustomScrollRect::GoToLastScrollItem()
{
    // RefreshContent clamps the index to the last item and the offset to the list's end.
    RefreshContent(std::numeric_limits<int>::max(), FAR_BEYOND_ANY_ITEM);
}

void CustomScrollRect::GlideToScrollItem(int itemIndex, std::function<void()> onArrival)
{
    // A glide under way is dropped without its onArrival.
    gliding.Stop();
    StopMovement();
    gliding = StartRoutine(RunGlide(itemIndex, std::move(onArrival)));
}

// The distance is estimated again in each frame, since items are measured as they pass.
Engine::Routine CustomScrollRect::RunGlide(int itemIndex, std::function<void()> onArrival)
{
    // An index outside the list, at the start or after a refresh with fewer items, ends the glide
    // without the callback.
    for (; itemIndex >= 0 && itemIndex < itemCount; co_await Engine::NextFrame()) {
        const float end = std::max(ContentSize() - ViewportSize(), 0.f);
        // Estimate leaves out padding.x, so the item comes to rest with the padding before it, as
        // in GoToScrollItem. The last item aims for the end of the content.
        const float way = (itemIndex + 1 == itemCount ? end : std::min(Estimate(0, itemIndex), end)) - ScrollOffset();
        if (std::abs(way) < DEPTH_SLACK) {
            if (onArrival)
                onArrival();
            co_return;
        }
        const auto seconds = static_cast<float>(Engine::Clock::Instance().RealFrameTime());
        // With 1000 to go, a frame of 0.02 s and a view of 800, the step is 280. With 10 to go,
        // the lowest speed applies and gives 4. Half a view is the limit, which keeps the step too
        // short for Follow to treat it as a jump.
        const float step = std::min(std::max(std::abs(way) * GLIDE_RATE, SLOWEST_GLIDE) * seconds, ViewportSize() / 2);
        MoveTo(*content.Get(), -ScrollOffset() - std::clamp(way, -step, step));
        Follow();
    }
}

CustomScrollRect::Item CustomScrollRect::Generate(int index)
{
    Item item{.index = index, .type = dataSource.Get()->GetItemType(index)};
    // Takes the first free object of this type. A refresh puts the formerly visible ones in front,
    // in order.
    if (const auto free = std::ranges::find(reusable, item.type, &Item::type); free != reusable.end()) {
        item.object = free->object;
        reusable.erase(free);
    }
    Engine::SceneObject* offered = item.object.Get();
    if (offered)
        offered->SetActive(true);
    Engine::SceneObject* object = dataSource.Get()->GetListItem(index, item.type, offered);
    // The source returned another object or none, so the offered one goes back to the pool. This
    // must happen while `item` still refers to it.
    if (offered && offered != object)
        reusable.push_back(item);
    item.object = object;
    if (!object) {
        // Cancels the spacing, so that an item left out takes no room: the next one starts exactly
        // where this one does.
        item.size = -spacing;
        return item;
    }
    if (object->Parent() != ItemParent())
        object->SetParent(ItemParent(), Engine::Placement::LOCAL);
    object->SetActive(true);
    RectTransform& rect = RectTransform::Of(*object);
    Pin(rect);
    // The size depends on what the source has just filled in, so the layout has to run before it
    // is measured.
    Engine::Layout::Force(rect);
    cachedSizes[index] = item.size = rect.Size()[Along()];
    return item;
}

// Adds and removes items at both ends until they just cover the view. At least one stays. Returns whether anything
// changed.
bool CustomScrollRect::Fill()
{
    if (visible.empty())
        return false;
    const std::pair before(visible.front().index, visible.back().index);
    const float top = ScrollOffset(), bottom = top + ViewportSize();
    // Released objects stay active, since Generate may use them again at the other end within the
    // same pass. Items left out have no object to release.
    const auto release = [this](const Item& item) {
        if (item.object)
            reusable.push_back(item);
    };
    // Makes one change per round, because an item's size is known only after Generate has measured
    // it.
    for (;;) {
        if (visible.size() > 1 && visible.front().End() <= top) {
            release(visible.front());
            visible.pop_front();
        } else if (visible.size() > 1 && visible.back().start >= bottom) {
            release(visible.back());
            // The slack makes sure that an item added here ends clearly after `top`. Without it,
            // rounding could let the first test release it again, round after round.
            visible.pop_back();
        } else if (const float end = visible.front().start - spacing;
                   visible.front().index > 0 && top < end - DEPTH_SLACK) {
            Item& item = visible.emplace_front(Generate(visible.front().index - 1));
            item.start = end - item.size;
        } else if (const float start = visible.back().End() + spacing;
                   visible.back().index + 1 < itemCount && bottom > start) {
            visible.emplace_back(Generate(visible.back().index + 1)).start = start;
        } else {
            return before != std::pair(visible.front().index, visible.back().index);
        }
    }
}

// Gives the content the length that is now known, without moving anything on the screen.
void CustomScrollRect::Settle()
{
    // Suppose the average is 100, there is no spacing or padding, and item 5 starts at 500. If
    // item 4 turns out to be 130 long, Fill starts it at 370, but its estimated depth is 400, so
    // everything shifts by 30.
    const float shift = visible.empty() ? 0 : padding.x + Estimate(0, visible.front().index) - visible.front().start;
    for (Item& item : visible) {
        item.start += shift;
        if (item.object)
            MoveTo(RectTransform::Of(*item.object.Get()), item.start);
    }
    // Comes after Fill, so that just the objects that found no new item are hidden.
    for (const Item& item : reusable)
        if (item.object)
            item.object.Get()->SetActive(false);

    RectTransform& moving = *content.Get();
    glm::vec2 size = moving.SizeDelta();
    size[Along()] =
        visible.empty() ? 0 : visible.back().End() + Estimate(visible.back().index + 1, itemCount) + padding.y;
    moving.SetSizeDelta(size);
    // The content moves back by as much as the items moved forward, so they stay in place on the
    // screen.
    MoveTo(moving, -ScrollOffset() - shift);
    if (lastDrag)
        ScrollRect::OnBeginDrag(*lastDrag); // the drag goes on from the new position
}

// The length of the items from index `from` to just before `to`, each with its spacing.
float CustomScrollRect::Estimate(int from, int to) const
{
    // Takes every item as average, then corrects those that were measured. Three items with an
    // average of 100 and a spacing of 10 give 330; if one of them measured 150, the result is 380.
    // Items left out count as average, as they have no cached size.
    float length = static_cast<float>(to - from) * (averageSize + spacing);
    for (auto known = cachedSizes.lower_bound(from); known != cachedSizes.end() && known->first < to; ++known)
        length += known->second - averageSize;
    return length;
}

void CustomScrollRect::OnScrolled(glm::vec2)
{
    Follow();
}

// After a jump far beyond the items in view, the average size tells which item to show, so those in between aren't
// made.
void CustomScrollRect::Follow()
{
    if (visible.empty() || !dataSource)
        return;
    // The indices in `visible` may no longer match the source, so all items are read again.
    if (dataSource.Get()->GetItemCount() != itemCount)
        return RefreshContent();
    // The minimum of 1 avoids a division by zero when no size is known.
    const float top = ScrollOffset(), view = ViewportSize(), step = std::max(averageSize + spacing, 1.f);
    const Item &first = visible.front(), &last = visible.back();
    // Jumps if more than a whole view lies between the view and the nearest built item. With a
    // step of 100, a view of 400, and item 50 starting at 5000, scrolling to 2000 leads to item 50
    // - 30 = 20.
    if (first.index > 0 && top + 2 * view < first.start)
        GoToScrollItem(std::max(0, first.index - static_cast<int>(std::ceil((first.start - top) / step))));
    else if (last.index + 1 < itemCount && top - view > last.End())
        GoToScrollItem(std::min(itemCount - 1, last.index + static_cast<int>(std::ceil((top - last.End()) / step))));
    else if (Fill())
        Settle();
}

void CustomScrollRect::Pin(RectTransform& rect) const
{
    // Fixes anchors and pivot to the leading edge, top or left, so that a position is a distance
    // from there and a change of length grows towards the end. The other axis keeps its anchors,
    // and so its stretching.
    glm::vec2 min = rect.AnchorMin(), max = rect.AnchorMax(), pivot = rect.Pivot();
    min[Along()] = max[Along()] = pivot[Along()] = vertical ? 1 : 0;
    rect.SetAnchors(min, max);
    rect.SetPivot(pivot);
}

void CustomScrollRect::MoveTo(RectTransform& rect, float depth) const
{
    glm::vec2 position = rect.AnchoredPosition();
    // Vertical positions count upwards, so a depth of 120 is a y of -120.
    position[Along()] = vertical ? -depth : depth;
    rect.SetAnchoredPosition(position);
}

float CustomScrollRect::ContentSize() const
{
    return content ? content.Get()->Size()[Along()] : 0;
}

float CustomScrollRect::ViewportSize() const
{
    return Viewport().Size()[Along()];
}

float CustomScrollRect::ScrollOffset() const
{
    // Scrolling moves the content against the direction of depth: an offset of 300 is a y of 300
    // or an x of -300.
    return content ? content.Get()->AnchoredPosition()[Along()] * (vertical ? 1.f : -1.f) : 0;
}

bool CustomScrollRect::IsAtEnd() const
{
    // Also true if the whole content is shorter than the view.
    return ScrollOffset() + ViewportSize() >= ContentSize() - DEPTH_SLACK;
}

int CustomScrollRect::CompareToView(int index) const
{
    if (visible.empty() || index < visible.front().index)
        return -1;
    if (index > visible.back().index)
        return 1;
    // Works as an array index because `visible` has no gaps.
    const Item& item = visible[index - visible.front().index];
    // The start is tested first, so an item that sticks out at both ends gives -1.
    if (item.start < ScrollOffset() - DEPTH_SLACK)
        return -1;
    return item.End() > ScrollOffset() + ViewportSize() + DEPTH_SLACK ? 1 : 0;
}

Engine::SceneObject* CustomScrollRect::ItemAt(int index) const
{
    const auto* found = Json::FindRow(visible, index, &Item::index);
    return found ? found->object.Get() : nullptr;
}

Engine::SceneObject* CustomScrollRect::ItemParent() const
{
    return content ? &content.Get()->Object() : nullptr;
}

void CustomScrollRect::SetPressed(bool value)
{
    // Only a change is reported, so a press that turns into a drag calls onPointerDown once.
    if (std::exchange(isPressed, value) != value)
        (value ? onPointerDown : onPointerUp).Call();
}

void CustomScrollRect::OnPointerUp(Engine::PointerEvent&)
{
    // During a drag, OnEndDrag reports the release instead.
    if (!IsDragging())
        SetPressed(false);
}

void CustomScrollRect::OnWheel(Engine::PointerEvent& event)
{
    ScrollRect::OnWheel(event);
    onWheel.Call();
}

void CustomScrollRect::OnBeginDrag(Engine::PointerEvent& event)
{
    ScrollRect::OnBeginDrag(event);
    gliding.Stop();
    lastDrag = event;
    isPullValid = false;
    dragStartY = event.position.y;
    SetPressed(true);
}

void CustomScrollRect::OnDrag(Engine::PointerEvent& event)
{
    ScrollRect::OnDrag(event);
    lastDrag = event;
    // For a drag that began at y 800, pulling UP counts below 650. Each event beyond the threshold
    // checks again whether the list is at its start.
    if (pullDirection == PullDirection::UP && event.position.y < dragStartY - PULL_THRESHOLD)
        isPullValid = ScrollOffset() < DEPTH_SLACK;
    else if (pullDirection == PullDirection::DOWN && event.position.y > dragStartY + PULL_THRESHOLD)
        isPullValid = IsAtEnd();
}

void CustomScrollRect::OnEndDrag(Engine::PointerEvent& event)
{
    ScrollRect::OnEndDrag(event);
    // Must be cleared before the listeners run, because a refresh by one of them would make Settle
    // begin the finished drag anew.
    lastDrag.reset();
    SetPressed(false);
    if (std::exchange(isPullValid, false))
        onPullToRefresh.Call();
}

} // namespace Tzor::Trevane::UI
