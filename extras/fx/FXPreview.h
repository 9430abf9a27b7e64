#pragma once
// For a tool that shows one effect outside of the game (Setup::fromMenu is false), where nothing else advances it. The
// tool sets `isReady`, calls Play, and then Refresh with its own steps of time. Effects don't end by themselves in such
// a tool.

#include "fx/effects/AttackEffect.h"
#include "fx/effects/FX.h"
#include "fx/effects/IFXOccluder.h"

class FXPreview final : public Engine::Component
{
public:
    Engine::Handle<FX> fx;
    Engine::AssetRef<Engine::Clip> animClip; // poses the effect's target
    Engine::Handle<IFXOccluder> UIFXController;
    bool isReady = false;
    bool isPlaying = false;

    void Play();
    void Stop();
    void Refresh(float dt);

    template <class F> static void Fields(F& f)
    {
        f("fx", &FXPreview::fx);
        f("animClip", &FXPreview::animClip);
        f("UIFXController", &FXPreview::UIFXController);
    }

private:
    void OnDestroy() override;
};

// Like FXPreview, but for a move. Destroys the move's object when it is destroyed itself.
class FXMovePreview final : public Engine::Component
{
public:
    Engine::Handle<Move> move;
    bool isReady = false;
    bool isPlaying = false;

    void Play();
    void Stop();
    void Refresh(float dt);

    template <class F> static void Fields(F& f) { f("move", &FXMovePreview::move); }

private:
    void OnDestroy() override;
};
