#pragma once
// How every screen shows a chest: its picture, its league and its contents. A chest's id is its kind, an underscore and
// its league: "pvp_chest_amber_3".

#include "canvas/Image.h"
#include "canvas/text/Label.h"
#include "model/store/ChestData.h"

namespace Krel::UI {

using Tzor::Client::Model::ChestData;

bool NamesChest(std::string_view id); // whether the id of a product or a reward is that of a chest

std::string GetChestKind(std::string_view chestId);       // the id without its league: "pvp_chest_amber"
std::string GetChestLeagueText(std::string_view chestId); // "League 3", or the word for the tutorial's chest

// The picture for a chest's id or its kind. `large` is for pictures of more than 80 canvas units. Never empty while the
// art is loaded.
Engine::AssetRef<Engine::Sprite> GetChestPicture(std::string_view chestId, bool large = false);

// Replaces the container's children with one widget, 32 canvas units high, for each rarity of which the chest
// guarantees cards. The container lays them out. False if there is none.
bool ShowGuaranteedRarities(Engine::SceneObject* container, const ChestData& contents);

// The gold, the number of cards and the guaranteed rarities of a chest. Templates use the piece `chest_contents`.
class ChestContentsView : public Engine::Component
{
public:
    void Show(const ChestData& contents);

    template <class F> static void Fields(F& f)
    {
        f("currencyText", &ChestContentsView::currencyText);
        f("cardsText", &ChestContentsView::cardsText);
        f("rarities", &ChestContentsView::rarities);
        f("raritiesGroup", &ChestContentsView::raritiesGroup);
    }

private:
    Engine::Handle<Engine::Label> currencyText;
    Engine::Handle<Engine::Label> cardsText;
    Engine::Handle<Engine::SceneObject> rarities;
    Engine::Handle<Engine::SceneObject> raritiesGroup; // hidden if the chest guarantees no rarities
};

} // namespace Krel::UI
