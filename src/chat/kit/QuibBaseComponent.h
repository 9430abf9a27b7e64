#pragma once
// The base of every view of the chat. While it is enabled it follows the connection of the chat service, and shows its
// banner while the connection is down.

#include "canvas/RectTransform.h"

namespace Quib::UI {

class QuibBaseComponent : public Engine::Component
{
public:
    Engine::RectTransform& GetRect() const { return Engine::RectTransform::Of(Object()); }

    template <class F> static void Fields(F& f) { f("connectionNode", &QuibBaseComponent::connectionNode); }

protected:
    // A subclass that overrides one of these two must call the base class's version.
    void OnEnable() override;
    void OnDisable() override;

    virtual void OnConnectionStateChange(bool /*isConnected*/) {}

private:
    void OnConnectionChanged();
    void SetUpBanner() const;

    Engine::Handle<Engine::SceneObject> connectionNode; // the banner for a lost connection; may be null
};

} // namespace Quib::UI
