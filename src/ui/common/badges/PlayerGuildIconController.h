#pragma once

#include "engine/scene/Component.h"

namespace Krel::UI {

// Shows the badge of the player's guild in the image on its object, and follows its changes. The badge of any other
// guild comes from LoadGuildBadge (ui/framework/images/GuildBadge.h).
class PlayerGuildIconController : public Engine::Component
{
public:
    void SetIcon();

private:
    void OnCreate() override;
    void OnEnable() override;
};

} // namespace Krel::UI
