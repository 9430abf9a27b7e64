#pragma once
// Eases a rising amount of mana, so that a jump looks smooth. Small steps and every fall are shown at once.

namespace Krel::UI {

class ManaSmoother
{
public:
    static constexpr float MAX_DELTA = 0.1f;

    // To be called once a frame with the current mana. Returns the amount to show.
    float Follow(float mana) { return shown = mana - shown > MAX_DELTA ? shown + (mana - shown) * 0.25f : mana; }

private:
    float shown = 0;
};

} // namespace Krel::UI
