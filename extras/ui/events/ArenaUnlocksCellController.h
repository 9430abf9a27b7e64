#pragma once
// Shows a card that a league unlocks, in a cell from the PoolManager. This game's ladder doesn't pool its cells, and
// fills their UICharacterCardController directly.

#include "extras/ui/framework/PoolManager.h"

namespace Krel::UI {

class ArenaUnlocksCellController : public Engine::Component, public IPoolObject
{
public:
    static constexpr char POOL[] = "ui_bundle/Krel/2.0_MainHub/ArenaUnlocksCell";

    // Shows the card in colour once the player has reached its league.
    void Init(const std::string& cardId, int playerLeague);
    void OnClick();

    std::string GetPrefabPath() const override { return POOL; }
    Engine::SceneObject& GetTransform() const override { return Object(); }
    void OnReuse() override {}
    void OnRelease() override {}
};

} // namespace Krel::UI
