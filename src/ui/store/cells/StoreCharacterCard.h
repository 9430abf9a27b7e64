#pragma once
// The decorator that shows a card, and how many copies of it the player has. It follows the collection by itself, and
// announces PRODUCT_REACHED_MAX_STACK when the player has as many copies as they can keep.

#include "ui/cards/views/LoadoutSlotProgressBarController.h"
#include "ui/cards/views/UICharacterCardView.h"
#include "ui/store/cells/StoreDecorator.h"

namespace Krel::UI {

class StoreCharacterCard : public StoreDecorator
{
public:
    void ConfigView(const DecoratorConfig& config) override;
    void ConfigView(const DecoratorConfig& config, const ProductDrop& drop) override;

    void Setup(const std::string& id, StoreProductAvailability availability, int quantity); // ignores unknown cards
    void Refresh();
    void RefreshBar(); // counts up to the copies that the player has now

    template <class F> static void Fields(F& f)
    {
        f("cardContainer", &StoreCharacterCard::cardContainer);
        f("progressBar", &StoreCharacterCard::progressBar);
        f.Method("RefreshBar", &StoreCharacterCard::RefreshBar);
    }

private:
    CardProgress Progress() const;
    void UpdateBar(bool animate);

    Engine::Handle<Engine::SceneObject> cardContainer;
    Engine::Handle<LoadoutSlotProgressBarController> progressBar; // may be missing
    Engine::Handle<UICharacterCardView> characterCard;
    std::string cardId;
    int lastAccumulated = -1;
    int countedUpTo = 0;
};

} // namespace Krel::UI
