/*
 * Drives one bar through its life. Init resets it for an actor, lets the subclass set itself up
 * through InternalInit, and shows full values. After that, OnHpUpdate chooses between shield and
 * health and passes the value to Show, which detects the first hit, starts the flash and scales
 * the bar. Independently of this, OnLateUpdate moves the bar between foot and head and projects
 * that point onto the canvas. The subclasses decide which clips play and whether an undamaged bar
 * is visible.
 */
#include "arena/healthbars/HealthBarController.h"

#include "animation/AnimatorExtension.h"
#include "arena/actors/KrelActor.h"
#include "arena/healthbars/HealthBarAnchors.h"
#include "battle/game/KrelGame.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "foundation/FindObject.h"
#include "ui/framework/UIColors.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

using ::UI::UIColorsHelper;

static const Engine::ComponentClasses<HealthBarUnitController, HealthBarTowerController, HealthBarKingTowerController>
    healthBarClasses;

std::string_view HealthBarBaseController::GetHealthBarPrefabForObjective(int objective)
{
    if (objective == Tzor::Simulation::AISystem::KING_TOWER_OBJECTIVE)
        return "Krel/1.0_Battle/HealthBars/HealthBarKingTower";
    return objective > 0 ? "Krel/1.0_Battle/HealthBars/HealthBarTower" : "Krel/1.0_Battle/HealthBars/HealthBarUnit";
}

void HealthBarBaseController::Init(KrelActor& owner)
{
    isPlayers = owner.Team() == 0;
    isDamaged = wasEverHit = isHidden = false;
    currentHp = maxHp = owner.Data().health;
    currentShield = maxShield = owner.Data().shield;

    Engine::SceneObject* location = Tzor::Trevane::Utils::FindGameObject("HealthBarLocation", &owner.Object(), true);
    // This replaces the whole local position, so x and z of the location become 0 as well.
    if (const auto* heights = location ? location->Get<HealthBarOverridePosition>() : nullptr)
        location->SetPosition({0, isPlayers ? heights->playerOffset : heights->enemyOffset, 0});
    anchor = location ? location : &owner.Object();
    anchorOverride = anchor.Get()->Get<TargetOverride>();
    // Cleared before InternalInit, which may call HoldOnGround to set them again. Otherwise a
    // reused bar could stay tied to the foot of its former unit.
    foot = {};
    canRise = isRaised = false;

    if (levelText)
        levelText.Get()->SetText(std::to_string(std::max(owner.Data().level, 1)));
    for (const auto& frame : frameImages)
        if (frame)
            frame.Get()->SetColor(UIColorsHelper::SideColors(isPlayers).secondaryColor);
    // Puts the flash at its end, whatever point an earlier use of the bar had left it at.
    if (Engine::ClipPlayer* flash = barAnimation.Get(); flash && flash->State({}))
        Tzor::Trevane::AnimatorExtension::SampleAtTime(flash, {}, flash->State({})->Length());
    // Has to come before SetMode and Show: they ask ShowsLevel and ShowsUndamaged, and the unit's
    // answers depend on leavesLevelToLast, which is set in here.
    InternalInit(owner);
    SetMode(maxShield > 0);
    const int full = maxShield > 0 ? maxShield : maxHp;
    // Value and maximum are equal and nothing counts as changed, so this causes neither a first
    // hit nor a flash.
    Show(full, full, false);
}

void HealthBarBaseController::HoldOnGround(const KrelActor& owner, bool mayRise)
{
    constexpr float GAP = 0.35f;
    foot = &owner.Object();
    towardsCamera = owner.Radius() + GAP;
    canRise = mayRise;
    height = 0;
}

void HealthBarBaseController::SetMode(bool isShield)
{
    const auto colors = isShield ? UIColorsHelper::GetShieldColors() : UIColorsHelper::SideColors(isPlayers);
    if (bar)
        bar.Get()->SetColor(colors.imageColor);
    if (healthAmountText)
        healthAmountText.Get()->SetColor(colors.textColor);
    if (shieldGroup)
        shieldGroup.Get()->SetActive(isShield);
    if (levelGroup)
        levelGroup.Get()->SetActive(!isShield && ShowsLevel());
}

void HealthBarBaseController::OnHpUpdate(int newShield, int newHealth)
{
    newShield = std::max(newShield, 0);
    if (newShield == 0 && newHealth <= 0)
        return; // KrelActor removes the bar
    // The bar changes between shield and health, and the first hit is counted anew. If a shield
    // falls from 40 to 0 with health at 300 of 300, the bar returns to its undamaged look, and the
    // next loss of health calls OnFirstHit again. wasEverHit is kept, so a bar that a hit has
    // revealed stays visible.
    if ((newShield > 0) != (currentShield > 0)) {
        isDamaged = false;
        SetMode(newShield > 0);
        Reset();
    }
    // A shield can exceed the one in the unit's data. With 150 against a maximum of 100, the
    // maximum becomes 150 and the bar is full.
    if (newShield > 0)
        Show(newShield, std::max(maxShield, newShield), newShield != currentShield);
    else
        Show(newHealth, maxHp, newHealth != currentHp);
    currentShield = newShield;
    currentHp = newHealth;
}

void HealthBarBaseController::Show(int value, int maximum, bool hasChanged)
{
    // The exchange sets the flag and returns its former value, so OnFirstHit runs once until the
    // flag is cleared.
    if (value < maximum && !std::exchange(isDamaged, true)) {
        wasEverHit = true;
        OnFirstHit();
    }
    UpdateVisibility();
    if (hasChanged)
        FinishAnimation();
    if (healthAmountText)
        healthAmountText.Get()->SetText(std::to_string(value));
    if (bar)
        bar.Get()->Object().SetScale(
            {Engine::InverseLerp(0, static_cast<float>(maximum), static_cast<float>(value)), 1, 1});
}

void HealthBarBaseController::FinishAnimation()
{
    if (barAnimation && barAnimation.Get()->IsActive())
        barAnimation.Get()->Replay();
}

void HealthBarBaseController::RefreshPosition(bool hide)
{
    isHidden = hide;
    UpdateVisibility();
    FollowAnchor();
}

void HealthBarBaseController::UpdateVisibility()
{
    if (container)
        container.Get()->SetActive(!isHidden && (wasEverHit || ShowsUndamaged()));
}

void HealthBarBaseController::OnLateUpdate()
{
    constexpr float RISE_SECONDS = 0.15f;
    const float step = static_cast<float>(Engine::Clock::Instance().FrameTime()) / RISE_SECONDS;
    // The height moves on even while the bar is hidden. At 30 frames per second a step is about
    // 0.22, so the full way takes five frames; the clamp cuts off the excess.
    height = std::clamp(height + (isRaised ? step : -step), 0.f, 1.f);
    if (IsShown())
        FollowAnchor();
}

void HealthBarBaseController::FollowAnchor()
{
    if (!anchor)
        return;
    // Exactly 0 is reached thanks to the clamp in OnLateUpdate, so a bar at rest skips the blend.
    const glm::vec3 point = !foot         ? PlaceAboveHead()
                            : height == 0 ? PlaceAtFoot()
                                          : Engine::Lerp(PlaceAtFoot(), PlaceAboveHead(), height);
    Engine::RectTransform::Of(Object()).SetAnchoredPosition(WindowsManager::SuperCamToUIRect(point));
}

glm::vec3 HealthBarBaseController::PlaceAtFoot() const
{
    return foot.Get()->WorldPosition() - glm::vec3(0, 0, towardsCamera);
}

glm::vec3 HealthBarBaseController::PlaceAboveHead() const
{
    return anchorOverride ? anchorOverride.Get()->LastPosition()
                          : anchor.Get()->WorldPosition() + glm::vec3(0, isPlayers ? playerOffset : enemyOffset, 0);
}

// During a catch-up the clip jumps to its end, since a rollback creates all bars again, and they mustn't pop in a
// second time.
void HealthBarBaseController::Play(std::string_view clip, std::string_view next)
{
    Engine::ClipPlayer* player = stateAnimation.Get();
    if (!player || !player->Replay(clip))
        return;
    // Set before the next clip is queued, so that one follows without the wait for this one.
    if (ActorManager::IsCatchingUp())
        player->State(clip)->time = player->State(clip)->Length();
    if (!next.empty())
        player->Queue(next);
}

void HealthBarUnitController::InternalInit(const KrelActor& owner)
{
    const auto& gamedata = KrelGame::Instance().Simulation().GameDataProvider();
    const auto unit = gamedata.GetUnitModel(owner.Data().dataID);
    const auto card = gamedata.GetCardModel(owner.Data().cardID);
    // A unit shown by keyframes also gets its bar at the foot, but it may not rise.
    if (isPlayers)
        HoldOnGround(owner, !owner.KeyframeAnimator());
    // Horde indices are compared as counted from 0: if the card summons 15 units, the last has
    // index 14. Without a card, or without a count, it is index 0.
    const int last = card && !card->summonCount.empty() ? card->summonCount.front() - 1 : 0;
    leavesLevelToLast = owner.KeyframeAnimator() && owner.Agent().HordeIndex() != last;
    const auto size = unit ? static_cast<SizeType>(unit->healthBarSize) : SizeType::MEDIUM;
    if (container) {
        auto& rect = Engine::RectTransform::Of(*container.Get());
        // A medium bar is 34.16 * 0.85, about 29 wide. The scale below is set to 1 outside a swarm
        // too, because a pooled bar may still have the swarm's scale.
        rect.SetSizeDelta({NOMINAL_BAR_SIZE * GetBarWidthMultiplyer(size), rect.SizeDelta().y});
        container.Get()->SetScale(glm::vec3(leavesLevelToLast ? swarmScale : 1));
    }
    Play("HealthBarUnit_Intro", "HealthBarUnit_Undamaged");
}

float HealthBarUnitController::GetBarWidthMultiplyer(SizeType size) const
{
    // Values other than SMALL and LARGE, even ones outside the enumeration, get the medium width.
    return size == SizeType::SMALL ? smallWidth : size == SizeType::LARGE ? largeWidth : mediumWidth;
}

void HealthBarUnitController::Reset()
{
    if (stateAnimation)
        stateAnimation.Get()->Queue("HealthBarUnit_Undamaged");
}

void HealthBarTowerController::InternalInit(const KrelActor&)
{
    const auto& place = isPlayers ? playerHealthTextContainer : enemyHealthTextContainer;
    if (healthAmountText && place)
        healthAmountText.Get()->Object().SetParent(place.Get(), Engine::Placement::LOCAL);
    // The player's bar is hidden until it is hit, so its intro waits for OnFirstHit, where it can
    // be seen.
    if (!isPlayers)
        Play("HealthBarTower_Intro");
}

void HealthBarTowerController::OnFirstHit()
{
    if (isPlayers)
        Play("HealthBarTower_Intro");
}

void HealthBarKingTowerController::OnFirstHit()
{
    if (stateAnimation)
        stateAnimation.Get()->Queue("TowerKingDamaged");
}

} // namespace Krel::UI
