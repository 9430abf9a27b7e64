#pragma once
// Turns while something loads. Its object is active only then.

#include "canvas/RectTransform.h"

namespace Quib::UI {

class QuibSpinnerComponent : public Engine::Component
{
public:
    void ShowSpinner() { Object().SetActive(true); }
    void HideSpinner() { Object().SetActive(false); }

    template <class F> static void Fields(F& f)
    {
        f("target", &QuibSpinnerComponent::target);
        f("rotationSpeed", &QuibSpinnerComponent::rotationSpeed);
    }

private:
    void OnUpdate() override;

    Engine::Handle<Engine::RectTransform> target; // the rectangle that turns
    float rotationSpeed = 5;                      // in degrees a second
};

} // namespace Quib::UI
