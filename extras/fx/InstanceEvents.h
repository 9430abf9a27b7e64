#pragma once
// Events that act on a track's instance, for several kinds of track. Track data may name them; no effect of this game
// does.

#include "fx/effects/FXEvent.h"

// Lets the track's instance follow its bone or, if `attach` is false, stay where it is.
class FXAttachEvent final : public FXEvent
{
public:
    bool attach = true;

    void StartEvent() override;

    template <class F> static void Fields(F& f)
    {
        FXEvent::Fields(f);
        f("attach", &FXAttachEvent::attach);
    }
};

class FXSetLayerEvent final : public FXEvent
{
public:
    int layer = 0;
    bool includeChildren = true;

    void StartEvent() override;

    template <class F> static void Fields(F& f)
    {
        FXEvent::Fields(f);
        f("layer", &FXSetLayerEvent::layer);
        f("includeChildren", &FXSetLayerEvent::includeChildren);
    }
};
