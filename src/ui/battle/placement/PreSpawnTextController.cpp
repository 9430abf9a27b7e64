#include "ui/battle/placement/PreSpawnTextController.h"

#include "arena/actors/ActorRegistry.h"
#include "battle/game/KrelGame.h"
#include "canvas/CanvasGroup.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "model/gamedata/Cards.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::Localize;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<PreSpawnTextController> preSpawnTextClass;

static bool HidesAFighter(Engine::SceneObject& words)
{
    const ActorRegistry* actors = ActorRegistry::Existing();
    if (!actors)
        return false;
    const auto corners = Engine::RectTransform::Of(words).WorldCorners();
    return std::ranges::any_of(actors->All(), [&](const auto& entry) {
        const KrelActor* actor = entry.second.Get();
        if (!actor || !actor->Data().IsTroop())
            return false;
        const glm::vec3 foot = WindowsManager::SuperCamToUICam(actor->Foot());
        const glm::vec3 head = WindowsManager::SuperCamToUICam(actor->Head());
        const float halfWidth = (head.y - foot.y) / 2; // units are about as wide as high
        return foot.x + halfWidth > corners[0].x && foot.x - halfWidth < corners[2].x && head.y > corners[0].y &&
               foot.y < corners[2].y;
    });
}

void PreSpawnTextController::Init(const Tzor::Client::Gamedata::CardData& card)
{
    cost = card.model->cost;
    RichTextExtension::Text(level, fmt::format("{} {}", Localize("ID_BATTLE_HUD_LEVEL"), card.level));
    RichTextExtension::Text(unitName, Localize(card.model->localizationName));
    CheckMana();
}

void PreSpawnTextController::OnEnable()
{
    GameEventsManager::Instance().RegisterListener(GameEventsConstants::ON_MANA_CHANGED,
                                                   {this, &PreSpawnTextController::CheckMana});
    CheckMana();
}

void PreSpawnTextController::OnUnitPlaced()
{
    GameEventsManager::Instance().UnregisterListener(GameEventsConstants::ON_MANA_CHANGED,
                                                     {this, &PreSpawnTextController::CheckMana});
}

void PreSpawnTextController::OnLateUpdate()
{
    Engine::CanvasGroup::Of(*words.Get()).SetAlpha(HidesAFighter(*words.Get()) ? 0 : 1);
}

void PreSpawnTextController::CheckMana()
{
    KrelGame* game = KrelGame::Existing();
    if (!game)
        return;
    const int mana = std::max(game->Simulation().GetEnergy(game->Player().slot), 0);
    SafeSetActive(manaGroup, mana < cost);
    RichTextExtension::Text(manaCost, fmt::format("{}/{}", mana, cost));
}

} // namespace Krel::UI
