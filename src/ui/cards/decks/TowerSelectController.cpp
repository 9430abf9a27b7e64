/*
 * Runs the choice of a deck's tower or ability, from the list to the swap. Init fixes the type,
 * and BuildCells turns the cards into row descriptions, which the scroll view reads through the
 * delegate methods. A tap on a slot toggles its menu, and a choice made there or in the info popup
 * ends in OnEquipCard. That starts the flight and tells the caller at once; FinishSwap updates the
 * slot and closes the window when the card lands.
 */
#include "ui/cards/decks/TowerSelectController.h"

#include "animation/Tween.h"
#include "audio/AudioManager.h"
#include "data/player/CardManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/cards/CardTexts.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/windows/LoadingLayerController.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<TowerSelectController> towerSelectClasses;

// Cards of one arena keep their order, and cards unknown to the game data sort as arena 0. The
// list must hold no null entries.
static void SortByArena(UserCards& cards)
{
    std::ranges::stable_sort(cards, {}, [](const UserCardPtr& card) {
        const CardModelPtr model = CardRules::Find(card->id);
        return model ? model->arenaUnlock : 0;
    });
}

void TowerSelectController::Init(UserCardPtr current, int slotIndex, CardPopups::CardAction onEquip)
{
    const CardModelPtr model = current ? CardRules::Find(current->id) : nullptr;
    // Without a known card to go by, the window lists abilities.
    cardType = model && model->cardType == CardTypes::TOWER ? CardTypes::TOWER : CardTypes::SPECIAL;
    deckSlot = slotIndex;
    equipCallback = std::move(onEquip);
    headerText.Get()->SetText(Tzor::Trevane::Localize("ID_GLOBAL_SELECT_" + UICardUtility::CardTypeName(cardType)));
    towerSlot.Get()->Init(deckSlot, std::move(current), {}, cardType);

    // The rows must exist before the check for an empty list and before SetDirty.
    BuildCells();
    SafeSetActive(whenEmpty, cellConfigs.empty());
    menu.Attach(scrollView.Get(), this);
    scrollView.Get()->SetDelegate(this);
    scrollView.Get()->SetDirty();
}

void TowerSelectController::BuildCells()
{
    const CardManager& cards = CardManager::Instance();
    const bool ofTowers = cardType == CardTypes::TOWER;

    UserCards owned = ofTowers ? cards.GetTowerCollection() : cards.GetAbilityCollection();
    // `owned` is a copy, so the collection itself keeps the equipped cards.
    std::erase_if(owned, [&](const UserCardPtr& card) { return cards.IsCardEquipped(card->id); });
    UserCards notFound;
    for (const std::string& id : ofTowers ? cards.GetAllTowersAvailable() : cards.GetAllAbilitiesAvailable())
        if (!cards.IsCardUnlocked(id))
            notFound.push_back(CardRules::DisplayCard(id, LocalPlayer::Stat().level));
    SortByArena(owned);
    SortByArena(notFound);

    cellConfigs.clear();
    const auto addSection = [this](const char* title, const UserCards& section) {
        // A header is added only above cards, so an empty list of rows means that there is nothing
        // at all to show.
        if (title && !section.empty())
            cellConfigs.push_back({CellConfig::HEADER, title});
        CellConfig::AddRows(cellConfigs, section, LoadoutSlotController::TOWER_SLOT);
    };
    addSection(nullptr, owned);
    addSection(CellConfig::NOT_FOUND_TITLE, notFound);
    addSection(CellConfig::COMING_SOON_TITLE, ofTowers ? cards.GetUnreleasedTowers() : cards.GetUnreleasedAbilities());
}

void TowerSelectController::OnClickSlot(LoadoutSlotController* slot)
{
    // A null slot leaves the last one remembered, so that the card can still fly from it.
    if (slot)
        lastSelectedSlot = slot;
    menu.Toggle(slot);
}

void TowerSelectController::OnClickInfo(UserCardPtr card)
{
    menu.Release();
    CardPopups::ShowInfo(card, {}, [self = Engine::Handle(this)](const UserCardPtr& chosen) {
        if (self)
            self.Get()->OnEquipCard(chosen);
    });
}

void TowerSelectController::OnEquipCard(UserCardPtr card)
{
    menu.Release();
    // The held block doubles as the sign that a swap is under way, so a second choice during the
    // flight is ignored.
    if (inputBlock || IsClosing())
        return;
    inputBlock = WindowsManager::Instance()->LoadingLayer()->Hold(LoadingViewType::INVISIBLE);

    Engine::SceneObject& flying = swapCard.Get()->Object();
    swapCard.Get()->Init(card->id, card->level, UICharacterCardController::AlwaysActive, true, true, true);
    flying.SetActive(true);
    flying.SetScale({1.2f, 1.2f, 1});
    if (lastSelectedSlot)
        flying.SetWorldPosition(lastSelectedSlot.Get()->SwapTransform().WorldPosition());
    Engine::CanvasGroup::Of(flying).SetAlpha(0);
    Engine::Tween::To(flying, "alpha", 1.f, 0.05f);
    Engine::Tween::Scale(flying, glm::vec3(1), 0.5f).With(Engine::Ease::IN_OUT_BACK);
    SwapUtility::SwapAnimation(
        flying, towerSlot.Get()->SwapTarget(), swapTime, [this, card] { FinishSwap(card); }, Engine::Ease::IN_BACK);
    AudioManager::PlayIdFromAudioBank("ui_cardfly");

    if (equipCallback)
        equipCallback(card);
}

void TowerSelectController::FinishSwap(const UserCardPtr& card)
{
    towerSlot.Get()->Init(deckSlot, card, {}, cardType);
    SafeSetActive(swapCard, false);
    // Once the block is gone, OnEquipCard relies on IsClosing to turn choices away, so Close
    // follows at once.
    inputBlock = nullptr;
    Close();
}

} // namespace Krel::UI
