#pragma once
// The bar that shows the health of a unit or a tower or, while it has one, its shield. The bar follows the actor's
// "HealthBarLocation", but the player's units have the bar at their feet, where it hides no face. If another unit
// stands there, the bar moves above the head, so that it doesn't seem to belong to the other unit. HealthBars takes
// bars from a pool, so Init sets all that an earlier use may have changed. Every part of the template may be missing.

#include "animation/ClipPlayer.h"
#include "canvas/Image.h"
#include "canvas/text/Label.h"

namespace Krel {
class KrelActor;
class TargetOverride;
} // namespace Krel

namespace Krel::UI {

class HealthBarBaseController : public Engine::Component
{
public:
    static std::string_view GetHealthBarPrefabForObjective(int objective);

    void Init(KrelActor& owner); // starts with the full health and shield of the unit's data
    void OnHpUpdate(int newShield, int newHealth);
    void RefreshPosition(bool hide);
    void FinishAnimation(); // starts the flash of a hit, despite the name

    int CurrentHP() const { return currentHp; }
    int CurrentShield() const { return currentShield; }
    bool IsShown() const { return container && container.Get()->IsActive(); }

    // For ActorOcclusion, which checks whether there is room for the bar at the unit's feet.
    bool CanRise() const { return canRise; }
    bool IsRaised() const { return isRaised; }
    void Raise(bool value) { isRaised = value; }
    glm::vec3 PlaceAtFoot() const;

    template <class F> static void Fields(F& f)
    {
        using B = HealthBarBaseController;
        f("container", &B::container);
        f("stateAnimation", &B::stateAnimation);
        f("bar", &B::bar);
        f("barAnimation", &B::barAnimation);
        f("levelText", &B::levelText);
        f("healthAmountText", &B::healthAmountText);
        f("shieldGroup", &B::shieldGroup);
        f("levelGroup", &B::levelGroup);
        f("frameImages", &B::frameImages);
        f("playerOffset", &B::playerOffset);
        f("enemyOffset", &B::enemyOffset);
    }

protected:
    virtual void InternalInit(const KrelActor& owner) = 0;
    virtual void OnFirstHit() = 0; // called once for the shield, and once for the health
    virtual void Reset() {}        // restores the undamaged look
    virtual bool ShowsUndamaged() const { return !isPlayers; }
    virtual bool ShowsLevel() const { return true; }

    void HoldOnGround(const KrelActor& owner, bool mayRise); // puts the bar on the ground in front of the unit
    void Play(std::string_view clip, std::string_view next = {});

    Engine::Handle<Engine::SceneObject> container;
    Engine::Handle<Engine::ClipPlayer> stateAnimation;
    Engine::Handle<Engine::Label> healthAmountText;
    bool isPlayers = false;

private:
    void OnLateUpdate() override;
    void SetMode(bool isShield);
    void Show(int value, int maximum, bool hasChanged);
    void UpdateVisibility();
    void FollowAnchor();
    glm::vec3 PlaceAboveHead() const;

    Engine::Handle<Engine::Image> bar; // the bar's scale shows the health or the shield
    Engine::Handle<Engine::ClipPlayer> barAnimation;
    Engine::Handle<Engine::Label> levelText;
    Engine::Handle<Engine::SceneObject> shieldGroup;
    Engine::Handle<Engine::SceneObject> levelGroup;
    std::vector<Engine::Handle<Engine::Image>> frameImages; // take the secondary colour of the unit's side
    float playerOffset = 0;                                 // tiles from the anchor upwards
    float enemyOffset = 0;

    Engine::Handle<Engine::SceneObject> anchor;
    Engine::Handle<TargetOverride> anchorOverride;
    Engine::Handle<Engine::SceneObject> foot; // none: the bar is always above the head
    float towardsCamera = 0;                  // tiles from the foot towards the camera
    float height = 0;                         // 0: at the foot; 1: above the head
    bool canRise = false;
    bool isRaised = false;
    int currentHp = 0;
    int maxHp = 0;
    int currentShield = 0;
    int maxShield = 0;
    bool isDamaged = false; // whether the health, or the shield while that is shown, has been hit
    bool wasEverHit = false;
    bool isHidden = false;
};

class HealthBarUnitController : public HealthBarBaseController
{
public:
    static constexpr float NOMINAL_BAR_SIZE = 34.16f;

    enum class SizeType // from the unit's row in the game data; MEDIUM without a row
    {
        SMALL = 1,
        MEDIUM,
        LARGE,
    };

    float GetBarWidthMultiplyer(SizeType size) const;

    template <class F> static void Fields(F& f)
    {
        HealthBarBaseController::Fields(f);
        f("smallWidth", &HealthBarUnitController::smallWidth);
        f("mediumWidth", &HealthBarUnitController::mediumWidth);
        f("swarmScale", &HealthBarUnitController::swarmScale);
        f("largeWidth", &HealthBarUnitController::largeWidth);
    }

private:
    void InternalInit(const KrelActor& owner) override;
    void OnFirstHit() override { Play("HealthBarUnit_Transition", "HealthBarUnit_Damaged"); }
    void Reset() override;
    bool ShowsUndamaged() const override { return !isPlayers && !leavesLevelToLast; }
    bool ShowsLevel() const override { return !leavesLevelToLast; }

    float smallWidth = 0.7f;
    float mediumWidth = 0.85f;
    float largeWidth = 1;
    float swarmScale = 0.65f; // the bar's scale if leavesLevelToLast: a larger one would hide the swarm
    // True in a swarm for all but the last unit. That one stands at the back, so its level doesn't lie over a unit that
    // fights the swarm. The bars of the others show only when they are hurt.
    bool leavesLevelToLast = false;
};

class HealthBarTowerController : public HealthBarBaseController
{
public:
    template <class F> static void Fields(F& f)
    {
        HealthBarBaseController::Fields(f);
        f("playerHealthTextContainer", &HealthBarTowerController::playerHealthTextContainer);
        f("enemyHealthTextContainer", &HealthBarTowerController::enemyHealthTextContainer);
    }

private:
    void InternalInit(const KrelActor& owner) override;
    void OnFirstHit() override;

    Engine::Handle<Engine::SceneObject> playerHealthTextContainer;
    Engine::Handle<Engine::SceneObject> enemyHealthTextContainer;
};

class HealthBarKingTowerController : public HealthBarBaseController
{
private:
    void InternalInit(const KrelActor&) override { Play("TowerKingIntro"); }
    void OnFirstHit() override; // waits until the intro has played
    bool ShowsUndamaged() const override { return true; }
};

} // namespace Krel::UI
