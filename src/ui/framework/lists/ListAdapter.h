#pragma once
// Shows a vector of items in a ScrollView or a SimpleScrollView. A screen has one as a member for each of its lists:
//
//     ListAdapter<Mail> mails;
//
//     mails.Attach<MailCell>(list, "Krel/Mailbox/MailCell", [this](MailCell& cell, const Mail& mail, int index) {
//         cell.Show(mail);
//     });
//     mails.SetItems(reply.mails);
//
// A list with several kinds of cells tells which items each kind takes:
//
//     rows.Attach<MemberCell>(list, MemberPath, ...);
//     rows.AddKind<HeaderCell>(HeaderPath, [](const Row& row) { return row.isHeader; }, ...);
//
// Cells are used again for other items, so the function must set all that they show.

#include "engine/device/Input.h"
#include "ui/framework/lists/ListView.h"

namespace Tzor::Trevane::UI {

template <class Item> class ListAdapter final : public Engine::Tracked, public IScrollViewDelegate
{
public:
    template <class Cell> using Fill = std::function<void(Cell& cell, const Item& item, int index)>;

    // The size of an item's cell if it differs from the template's; only for a SimpleScrollView. A breadth of 0 means
    // that the cell is as broad as the list.
    std::function<glm::vec2(const Item&)> sizeOf;

    // Cell is a component on the root of the template.
    template <class Cell> void Attach(const Engine::Handle<ListView>& list, std::string path, Fill<Cell> fill)
    {
        view = list;
        kinds.clear();
        AddKind<Cell>(
            std::move(path), [](const Item&) { return true; }, std::move(fill));
        if (view)
            view.Get()->SetDelegate(this);
    }

    // Of the kinds that take an item, the one that was added last shows it.
    template <class Cell> void AddKind(std::string path, std::function<bool(const Item&)> takes, Fill<Cell> fill)
    {
        const auto show = [fill = std::move(fill)](ScrollViewCell& cell, const Item& item, int index) {
            if (Cell* typed = cell.Object().Get<Cell>())
                fill(*typed, item, index);
            else
                Engine::LogError("the template {} lacks the component of its list", cell.reuseId);
        };
        kinds.insert(kinds.begin(), {std::move(path), std::move(takes), show});
    }

    const std::vector<Item>& Items() const { return items; }

    // The list shows the new items in the next frame, from the first one.
    void SetItems(std::vector<Item> newItems)
    {
        update.reset();
        items = std::move(newItems);
        if (view)
            view.Get()->SetDirty();
    }

    // For a list that the player may be using. If it keeps its length, it also keeps its place, and changes only while
    // no finger is down, so that a tap meets the item that it was meant for. Kinds and sizes must stay the same.
    void UpdateItems(std::vector<Item> newItems)
    {
        if (newItems.size() != items.size() || !view)
            return SetItems(std::move(newItems));
        const bool isWaiting = update.has_value();
        update = std::move(newItems);
        if (!isWaiting)
            FinishUpdate();
    }

    // Replaces an item without a new layout, so the new one must have the same kind and size.
    void Replace(int index, Item item)
    {
        items.at(index) = std::move(item);
        if (ScrollViewCell* cell = view ? view.Get()->CellAt(index) : nullptr)
            SetCell(index, *cell);
    }

    int CellCount() const override { return static_cast<int>(items.size()); }
    std::string GetCellPath(int index) const override { return KindOf(index).path; }
    glm::vec2 GetCellSize(int index) const override { return sizeOf ? sizeOf(items.at(index)) : glm::vec2(0); }
    void SetCell(int index, ScrollViewCell& cell) override { KindOf(index).show(cell, items.at(index), index); }

private:
    struct Kind
    {
        std::string path;
        std::function<bool(const Item&)> takes;
        Fill<ScrollViewCell> show;
    };

    void FinishUpdate()
    {
        if (!update)
            return;
        if (Engine::Input::IsPointerDown())
            return view.Get()->CallAfter(0, [self = Engine::Handle(this)] {
                if (self)
                    self.Get()->FinishUpdate();
            });
        items = *std::exchange(update, std::nullopt);
        for (int index = 0; index < CellCount(); ++index)
            if (ScrollViewCell* cell = view.Get()->CellAt(index))
                SetCell(index, *cell);
    }

    const Kind& KindOf(int index) const
    {
        return *std::ranges::find_if(kinds, [&](const Kind& kind) { return kind.takes(items.at(index)); });
    }

    Engine::Handle<ListView> view;
    std::vector<Kind> kinds;
    std::vector<Item> items;
    std::optional<std::vector<Item>> update; // waits until no finger is down
};

} // namespace Tzor::Trevane::UI
