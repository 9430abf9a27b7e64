#pragma once

// A player of effects on a screen, which lifts some of the screen's objects over the effect. Tools that show the effect
// alone ask for it too (extras/fx/FXPreview.h).
class IFXOccluder
{
public:
    virtual ~IFXOccluder() = default;
    virtual void SetOccludingState(bool lifted) = 0;
};
