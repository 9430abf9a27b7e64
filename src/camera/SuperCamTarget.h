#pragma once
// Marks a combatant at which camera sequences can aim, once it has been given to SuperCamManager.

#include "engine/scene/SceneObject.h"
#include "json/Fields.h"

namespace SuperCamCommon {

enum class PlayerTypes
{
    PLAYER,
    OPPONENT,
};
JSON_ENUM(PlayerTypes, PLAYER, OPPONENT)

} // namespace SuperCamCommon

class SuperCamTarget : public Engine::Component
{
public:
    SuperCamCommon::PlayerTypes targetType = SuperCamCommon::PlayerTypes::OPPONENT;

    void Init(SuperCamCommon::PlayerTypes side); // also searches for the bone again

    // The first active object called "target", on or below this one. Without any, this object itself, and an error in
    // the log.
    Engine::SceneObject& TargetBone();

    template <class F> static void Fields(F& f) { f("targetType", &SuperCamTarget::targetType); }

private:
    Engine::Handle<Engine::SceneObject> bone;
};
