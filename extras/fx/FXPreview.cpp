/*
 * Drives an effect or a move by hand. Play prepares the effect and sets it to PLAYING, Refresh
 * advances it, and Stop releases its assets and returns it to IDLE. Refresh depends on isReady and
 * not on isPlaying. The override mixers in RenderGlobals are shared, so both Stop and OnDestroy
 * reset them, or the look of the last preview could remain.
 */
#include "extras/fx/FXPreview.h"

#include "engine/scene/ComponentClass.h"
#include "render/RenderGlobals.h"

namespace {

const Engine::ComponentClasses<FXPreview, FXMovePreview> previewClasses;

void BeginPreview(FXBase* effect)
{
    if (!effect)
        return;
    effect->SetFXState(FXBase::FXState::IDLE); // computes its length
    effect->InitializeAssets();
    effect->SetFXState(FXBase::FXState::PLAYING);
}

void ResetOverrides()
{
    if (RenderGlobals* globals = RenderGlobals::Existing())
        globals->ResetAllOverrideMixers();
}

} // namespace

void FXPreview::Play()
{
    isPlaying = true;
    BeginPreview(fx.Get());
    if (UIFXController)
        UIFXController.Get()->SetOccludingState(true);
}

void FXPreview::Stop()
{
    isPlaying = false;
    if (FX* effect = fx.Get()) {
        effect->Reset();
        effect->DestroyAssets();
        effect->SetFXState(FXBase::FXState::IDLE);
    }
    ResetOverrides();
    if (UIFXController)
        UIFXController.Get()->SetOccludingState(false);
}

void FXPreview::Refresh(float dt)
{
    FX* effect = fx.Get();
    if (!isReady || !effect)
        return;
    // The target is posed at the effect's current time before UpdateState runs, so the update
    // works on a target that is already in its pose.
    if (animClip && effect->targetEntity)
        animClip.Get()->Sample(*effect->targetEntity.Get(), effect->currentTime);
    effect->UpdateState(dt);
}

void FXPreview::OnDestroy()
{
    ResetOverrides();
}

void FXMovePreview::Play()
{
    isPlaying = true;
    BeginPreview(move.Get());
}

void FXMovePreview::Stop()
{
    isPlaying = false;
    if (Move* effect = move.Get()) {
        effect->Stop();
        effect->DestroyAssets();
        effect->SetFXState(FXBase::FXState::IDLE);
    }
    ResetOverrides();
}

void FXMovePreview::Refresh(float dt)
{
    if (isReady && move)
        move.Get()->UpdateState(dt);
}

void FXMovePreview::OnDestroy()
{
    // FXPreview, in contrast, leaves its effect's object alone.
    if (move)
        move.Get()->Object().Destroy();
    ResetOverrides();
}
