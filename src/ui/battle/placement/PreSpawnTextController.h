#pragma once
// The label over a card that is being placed: its name, its level and, while mana is missing, how much of its cost is
// there.

#include "canvas/text/Label.h"
#include "data/simulation/CardData.h"

namespace Krel::UI {

class PreSpawnTextController : public Engine::Component
{
public:
    void Init(const Tzor::Client::Gamedata::CardData& card);
    void OnUnitPlaced(); // from then on the label no longer follows the mana

    template <class F> static void Fields(F& f)
    {
        f("level", &PreSpawnTextController::level);
        f("unitName", &PreSpawnTextController::unitName);
        f("manaGroup", &PreSpawnTextController::manaGroup);
        f("manaCost", &PreSpawnTextController::manaCost);
    }

private:
    void OnEnable() override;
    void OnDisable() override { OnUnitPlaced(); }
    void CheckMana();

    Engine::Handle<Engine::Label> level;
    Engine::Handle<Engine::Label> unitName;
    Engine::Handle<Engine::SceneObject> manaGroup;
    Engine::Handle<Engine::Label> manaCost;
    int cost = 0;
};

} // namespace Krel::UI
