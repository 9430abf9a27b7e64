#pragma once

#include "engine/scene/Component.h"

namespace Krel::UI {

// Beside an image, in which it shows the badge of the player's guild and follows its changes. Any other guild's badge
// comes from LoadGuildBadge (ui/framework/widgets/InfoWidgets.h).
class PlayerGuildIconController : public Engine::Component
{
public:
    void SetIcon();

private:
    void OnCreate() override;
    void OnEnable() override;
};

} // namespace Krel::UI
