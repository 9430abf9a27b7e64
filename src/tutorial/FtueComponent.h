#pragma once
// Marks an object as something that the tutorial can point at: `+FtueComponent: {id: BATTLE_BUTTON}`. It registers at
// the end of the frame in which its object appears, so code that makes several such objects can still extend their ids.

#include "engine/scene/SceneObject.h"

namespace Tzor::Client::Gamedata {
struct FTEData;
}

namespace Tzor::FTE {

class FtueComponent : public Engine::Component
{
public:
    const std::string& Id() const { return id; }
    void SetId(std::string newId); // may be called at any time

    // For a target in a list, which may be out of view: it gets its arrow, but the screen is never blocked, so that the
    // player can scroll to it.
    void NeverLift() { isLiftable = false; }

    // Puts the step's arrow on the object. If the step forces the player, also lifts the object above a blocker that
    // covers everything else.
    void ShowTrigger(const Client::Gamedata::FTEData& step);
    void RemoveTrigger();

    template <class F> static void Fields(F& f) { f("id", &FtueComponent::id); }

private:
    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDestroy() override;

    // A lifted target blocks the screen only while it can be tapped itself. Otherwise a card menu that closes, as in a
    // window of a new shape, would leave nothing to tap, and so would a chest that comes while the player is on another
    // page.
    void OnDisable() override { Block(false); }
    bool IsInView() const;
    void Block(bool blocks);

    std::string id;
    Engine::Handle<Engine::SceneObject> arrow;
    Engine::Handle<Engine::Component> addedCanvas;
    Engine::Handle<Engine::Component> addedRaycaster;
    Engine::Handle<Engine::Component> addedAnchor;
    bool isLiftable = true;
    bool isBlocking = false;
    bool shouldRegister = false;
};

} // namespace Tzor::FTE
