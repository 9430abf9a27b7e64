#pragma once
// Warns of a slow connection on screens that lead to a battle. It appears and disappears by itself. Templates use the
// piece `low_connectivity`.

#include "canvas/Image.h"
#include "net/telemetry/ConnectionSpeed.h"

namespace Krel::UI {

class LowConnectivityIndicator : public Engine::Component
{
public:
    template <class F> static void Fields(F& f)
    {
        f("lowConnectivityIndicator", &LowConnectivityIndicator::indicator);
        f("lowConnectivityImage", &LowConnectivityIndicator::image);
    }

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnConnectionSpeedChange(Tzor::Client::SpeedConnectionStatus status);

    Engine::Handle<Engine::SceneObject> indicator;
    Engine::Handle<Engine::Image> image;
};

} // namespace Krel::UI
