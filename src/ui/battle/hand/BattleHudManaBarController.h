#pragma once
// One side's mana: the number, and a row of pips in which the next one fills up gradually. A frame marks the pips that
// the selected card costs. Whole points come from the battle's updates. In every frame, the bar asks the simulation how
// full the next pip is.

#include "animation/ClipPlayer.h"
#include "battle/events/BattleEvents.h"
#include "canvas/Image.h"
#include "ui/battle/hand/ManaSmoother.h"
#include "ui/framework/text/PulseTextController.h"

namespace Krel::UI {

class BattleHudManaPip : public Engine::Component
{
public:
    void ToggleFilled(bool filled);
    void SetGrowth(float share);

    template <class F> static void Fields(F& f)
    {
        f("full", &BattleHudManaPip::fullManaPip);
        f("growing", &BattleHudManaPip::growing);
    }

private:
    Engine::Handle<Engine::SceneObject> fullManaPip;
    Engine::Handle<Engine::Image> growing;
};

class BattleHudManaBarController : public Engine::Component
{
public:
    using UpdateConfig = ManaUpdateConfig;
    static constexpr int MAX_MANA = 10;

    // The callback may be empty; it is called in every frame of the running match.
    void Init(PlayerTags side, int startMana, std::function<void()> onTimeTick);
    void UpdateManaBar(const UpdateConfig& config);
    void ShowManaPreview(int manaCost); // 0 or less hides the preview

    float CurrentMana() const; // includes the growing part of the next point; MAX_MANA + 1 while the bar is full
    int ManaCount() const { return std::clamp(currentMana, -1, MAX_MANA); }

    template <class F> static void Fields(F& f)
    {
        f("count", &BattleHudManaBarController::manaCountText);
        f("pips", &BattleHudManaBarController::manaContainer);
        f("costPreview", &BattleHudManaBarController::manaCostPreview);
    }

private:
    void OnUpdate() override;
    void ShowPoints(bool pulse);
    float ShareOfNextPoint() const;

    Engine::Handle<PulseTextController> manaCountText;
    Engine::Handle<Engine::SceneObject> manaContainer;
    Engine::Handle<Engine::RectTransform> manaCostPreview; // its parent is as wide as all pips

    std::vector<Engine::Handle<BattleHudManaPip>> manaPips;
    std::function<void()> timeTick;
    PlayerTags owner = PlayerTags::PLAYER;
    int currentMana = 0; // below 0 while a play waits for its mana
    float ticksPerMana = 60;
    bool hasUpdate = false;
    ManaSmoother growth;
};

} // namespace Krel::UI
