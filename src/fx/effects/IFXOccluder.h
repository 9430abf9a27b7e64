#pragma once

// A component that plays effects on a screen, and can lift some of the screen's objects over them. Tools that preview
// an effect use it too (extras/fx/FXPreview.h).
class IFXOccluder
{
public:
    virtual ~IFXOccluder() = default;
    virtual void SetOccludingState(bool lifted) = 0;
};
