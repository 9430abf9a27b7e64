#pragma once
// Components that only the effects of our other games have.

#include "fx/components/FXVisibilityTracker.h"
#include "fx/messages/FXMessageListener.h"
#include "fx/tracks/FXSceneLookTracks.h"

// On the message "TriggerAnimation" the object's clip player plays the named clip, or its default one for an empty
// name.
class FXAnimationListener final : public FXMessageListener
{
public:
    void TriggerAnimation(const std::string& clipName);

    template <class F> static void Fields(F& f)
    {
        f.Method("TriggerAnimation", &FXAnimationListener::TriggerAnimation);
    }
};

// Accepts "OnMoveFXEvent", and does nothing with it.
class FXEvoListener final : public FXMessageListener
{
public:
    void OnMoveFXEvent() {}

    template <class F> static void Fields(F& f) { f.Method("OnMoveFXEvent", &FXEvoListener::OnMoveFXEvent); }
};

// A visibility tracker whose renderers are named in the template.
class FXCustomVisibilityTracker final : public FXVisibilityTracker
{
};

// On a prop's template: plays the prop's default clip, and then destroys the prop if it has an id.
class FXPropAnimation final : public Engine::Component
{
private:
    void OnStart() override;
    void OnUpdate() override;
};

// This track has no visible effect, since the post effects of this game leave distortion out.
class FXDistortionTrack final : public FXLayeredTrack<FXValueLayer, 2>
{
    void OnCreate() override;
    void Write(RenderGlobals& globals, int channel, const FXValueLayer& layer, float n) const override;
};
