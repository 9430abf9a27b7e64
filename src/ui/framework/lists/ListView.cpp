/*
 * Keeps a map from item index to visible cell, and moves cells between it and the pool. A derived
 * list places its items through ShowCell, which asks the delegate for a template path, takes or
 * makes a cell, and has the delegate fill it. SetDirty empties the map into the pool, and
 * FinishLayout notes the view size by which a later resize is noticed.
 */
#include "ui/framework/lists/ListView.h"

#include "ui/framework/UIPrefabsManager.h"
#include "json/Find.h"

namespace Tzor::Trevane::UI {

void ListView::OnCreate()
{
    axis.Attach(Object(), direction);
}

void ListView::OnDestroy()
{
    cellPool.Destroy();
    delegate = nullptr;
}

void ListView::SetDirty()
{
    needsLayout = true;
    while (!visibleCells.empty())
        ReleaseCell(visibleCells.begin()->first);
}

ScrollViewCell* ListView::CellAt(int index) const
{
    const auto* found = Json::FindValue(visibleCells, index);
    return found ? found->Get() : nullptr;
}

Engine::Routine ListView::UntilLaidOut() const
{
    while (needsLayout)
        co_await Engine::NextFrame();
}

void ListView::FinishLayout(float length)
{
    laidOutFor = ViewSize();
    axis.ResetContent(length, laidOutFor);
    if (auto* occlusion = Object().Get<Engine::ScrollOcclusion>())
        occlusion->Init();
}

void ListView::ShowCell(int index, glm::vec2 position, glm::vec2 size, bool onTop)
{
    if (!delegate || !axis.Content())
        return;
    const std::string path = Delegate()->GetCellPath(index);
    ScrollViewCell* cell = cellPool.GetCell(path);
    if (!cell) {
        Engine::SceneObject* made = UIPrefabsManager::Load(path, &axis.Content()->Object());
        if (!made) {
            visibleCells[index] = nullptr; // so that the template isn't tried again in every frame
            return Engine::LogError("the list {} has no template {}", Object().Path(), path);
        }
        cell = &made->GetOrAdd<ScrollViewCell>();
        cell->reuseId = path;
    }

    Engine::SceneObject& object = cell->Object();
    Engine::RectTransform& rect = cell->RectTransform();
    rect.PinTo({0, 1});
    if (forceFitCells)
        rect.SetSizeDelta(size);
    object.SetPosition({0, 0, 0});
    rect.SetAnchoredPosition(position);
    object.SetSiblingIndex(onTop ? object.Parent()->ChildCount() : 0);
    object.SetActive(true);
    // The cell is entered before it is filled, so that a delegate that calls SetDirty from SetCell
    // releases this one too.
    visibleCells[index] = cell;
    if (delegate)
        Delegate()->SetCell(index, *cell);
}

void ListView::ReleaseCell(int index)
{
    // The entry of a missing template holds null: nothing goes to the pool, but the entry is
    // erased, so the template is tried again when the item is next shown.
    if (ScrollViewCell* cell = CellAt(index))
        cellPool.ReleaseCell(cell->reuseId, cell);
    visibleCells.erase(index);
}

} // namespace Tzor::Trevane::UI
