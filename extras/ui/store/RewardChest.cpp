/*
 * Takes a chest from its hidden model to the handover of its rewards. UpdateModel supplies the
 * animator and the mesh, Init the rewards and the stage, Intro shows the chest and announces that
 * it is ready, and Open starts the effect and the clip. The receiver given to Open waits in
 * onOpened until OnChestOpened is called.
 */
#include "extras/ui/store/RewardChest.h"

#include "animation/AnimatorExtension.h"
#include "audio/AudioManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "fx/FXManager.h"

static const Engine::ComponentClasses<ClickableRewardChest> rewardChestClasses;

// Both the clip and the effect may report the opening; the rewards are handed over once.
void RewardChestBase::OnChestOpened()
{
    // The receiver is taken out before it is called, so even a report that arrives while it runs
    // finds nothing to call.
    if (const Receiver receiver = std::exchange(onOpened, nullptr))
        receiver(chestData.rewards);
}

void ClickableRewardChest::UpdateModel(Engine::SceneObject* model)
{
    if (!model)
        return;
    chestModel = model;
    model->SetParent(&Object());
    model->SetWorldPosition(glm::vec3(0));
    model->SetScale(glm::vec3(1));
    chestAnimator = model->Get<Engine::Animator>();
    renderer = model->GetBelow<Engine::SkinnedMeshRenderer>();
    if (renderer)
        renderer.Get()->SetEnabled(false);
}

void ClickableRewardChest::Init(RewardChestData data)
{
    chestData = std::move(data);
    if (chestData.chestId.empty())
        chestData.chestId = "chest_bronze";
    // Without a stage the data is still kept, but the chest isn't moved and its effect isn't
    // preloaded; Open then plays the effect on the chest itself.
    if (!chestData.stage)
        return;
    Object().SetParent(chestData.stage.Get());
    Object().SetEulerAngles(glm::vec3(0));
    Preload();
}

void ClickableRewardChest::Preload()
{
    FXManager::Instance().PreloadFX(manualOpenChestFX);
}

void ClickableRewardChest::Intro(std::function<void()> onComplete)
{
    using namespace Tzor::Trevane;
    // onComplete isn't called in this case.
    if (opened)
        return;
    if (renderer)
        renderer.Get()->SetEnabled(true);
    for (Engine::SceneObject* object : {&Object(), chestModel.Get()})
        if (object) {
            object->SetActive(true);
            object->SetPosition(glm::vec3(0));
        }
    AudioManager::PlayIdFromAudioBank("battle_chestdrop");
    // The ready message goes out before onComplete. It is sent for OnChestFall too, which passes
    // no callback.
    StartRoutine(AnimatorExtension::TriggerWithCallback(chestAnimator, INTRO_ANIM_TRIGGER, [onComplete] {
        GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::CLICKABLE_CHEST_READY);
        if (onComplete)
            onComplete();
    }));
}

void ClickableRewardChest::Open(Receiver receiver)
{
    if (std::exchange(opened, true))
        return;
    // Stored before the effect and the clip start, since either may report the opening.
    onOpened = std::move(receiver);
    Engine::SceneObject& stage = chestData.stage ? *chestData.stage.Get() : Object();
    if (FX* effect = FXManager::Instance().LoadFX(manualOpenChestFX, stage, Tzor::AssetStorage::TEMPORARY, true)) {
        effect->loop = false;
        effect->RegisterListener(&Object());
        effect->Play();
    }
    if (chestAnimator)
        chestAnimator.Get()->SetTrigger(OPEN_ANIM_TRIGGER);
}
