#pragma once
// The calls from the battle to its HUD, besides the events on the battle's bus. The HUD's manager registers itself with
// the service registry: Neighbour<IBattleHud>().Refresh().

#include <glm/vec3.hpp>

#include <string>

namespace Krel {

class IBattleHud
{
public:
    virtual ~IBattleHud() = default;

    virtual void Refresh() {}                       // a hand has changed
    virtual void IncreaseDropZone(bool /*left*/) {} // the opponent's tower on that side has fallen
    virtual void UpdateSpectators(int /*count*/) {}
    virtual void ShowManaGenerated(const glm::vec3& /*actorPosition*/, int /*amount*/) {}
    virtual void ShowCallout(const std::string& /*text*/) {}
    virtual void CloseEmoteLayer() {}
    virtual void CloseBattleHud() {} // the match is over
};

} // namespace Krel
