#pragma once

// Plays effects on a screen, and lifts some of the screen's objects over them. Tools that show the effect alone ask for
// it too (extras/fx/FXPreview.h).
class IFXOccluder
{
public:
    virtual ~IFXOccluder() = default;
    virtual void SetOccludingState(bool lifted) = 0;
};
