#pragma once
// A chest that stands in a scene instead of a window: it drops onto its stage, waits to be opened, and hands its
// rewards over. The events of its clips and effects call the methods in its Fields.
//
// For games that are played on a map. This game opens its chests in the reveal (ui/store/reveal/).

#include "animation/Animator.h"
#include "camera/SuperCamManager.h"
#include "data/gamedata/Consumables.h"
#include "graphics/cameras/MeshRenderer.h"

class RewardChestBase : public Engine::Component, public ISuperCamListener
{
public:
    using Rewards = std::vector<Tzor::Client::Gamedata::Consumable>;
    using Receiver = std::function<void(const Rewards&)>;

    struct RewardChestData
    {
        std::string chestId{};
        Rewards rewards{};
        Engine::Handle<Engine::SceneObject> stage{};
    };

    Engine::Handle<Engine::Animator> chestAnimator;
    std::string manualOpenChestFX = "ec_chest_reveal_game_default";

    const RewardChestData& ChestData() const { return chestData; }
    bool Opened() const { return opened; }

    void OnSuperCamEvent(const SuperCamEventArgs&) override {}
    virtual void Init(RewardChestData data) = 0;
    virtual void Preload() = 0;
    virtual void Open(Receiver receiver) = 0;
    virtual void Intro(std::function<void()> onComplete) = 0;

    void CleanUp() { Object().Destroy(); }
    void OnChestOpened();
    void OnChestFall() { Intro({}); }

    template <class F> static void Fields(F& f)
    {
        f("chestAnimator", &RewardChestBase::chestAnimator);
        f("manualOpenChestFX", &RewardChestBase::manualOpenChestFX);
        f.Method("CleanUp", &RewardChestBase::CleanUp);
        f.Method("OnChestOpened", &RewardChestBase::OnChestOpened);
        f.Method("OnChestFall", &RewardChestBase::OnChestFall);
    }

protected:
    RewardChestData chestData;
    Receiver onOpened;
    bool opened = false;
};

// Once the chest is open, Intro and Open do nothing.
class ClickableRewardChest : public RewardChestBase
{
public:
    static constexpr char OPEN_ANIM_TRIGGER[] = "chest_open";
    static constexpr char INTRO_ANIM_TRIGGER[] = "chest_intro";

    void UpdateModel(Engine::SceneObject* model); // the model stays hidden until the intro

    void Init(RewardChestData data) override;
    void Preload() override;
    void Open(Receiver receiver) override;
    void Intro(std::function<void()> onComplete) override;

private:
    Engine::Handle<Engine::SceneObject> chestModel;
    Engine::Handle<Engine::SkinnedMeshRenderer> renderer;
};
