#pragma once
// One thing out of an offer or a reward: its picture, amount and name.
//
//     StoreItemCell::Create(drop, row);
//
// Cells of drops, and those with a "_bundle" layout, are 56 by 64 canvas units and can be stretched. All others are 84
// by 112 and also show a name.

#include "ui/store/cells/StoreDecorator.h"

namespace Krel::UI {

class StoreItemCell : public Engine::Component
{
public:
    // These two make a cell below the parent. Null if its template is missing. StoreUtilities::GetStoreItemLayout
    // returns the layout for a view.
    static StoreItemCell* Create(const ProductDrop& drop, Engine::SceneObject* parent);
    static StoreItemCell* Create(const StoreProductView& view, std::string_view layout, Engine::SceneObject* parent);

    // These two replace everything below the slot or row.
    static void ShowInSlot(const StoreProductView* view, Engine::SceneObject* slot); // fills the slot; null empties it
    static void ShowGuildGifts(const StoreProduct& offer, Engine::SceneObject* row);

    void Init(const StoreProductView& view);
    void Init(const ProductDrop& drop);

    template <class F> static void Fields(F& f) { f("decorators", &StoreItemCell::decorators); }

private:
    StoreDecorators decorators;
};

} // namespace Krel::UI
