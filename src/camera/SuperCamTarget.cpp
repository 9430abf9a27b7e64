/*
 * Resolves the object at which a camera aims once and keeps it, searching again whenever the
 * handle is empty.
 */
#include "camera/SuperCamTarget.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/FindObject.h"

static const Engine::ComponentClasses<SuperCamTarget> targetClass;

void SuperCamTarget::Init(SuperCamCommon::PlayerTypes side)
{
    targetType = side;
    bone = Tzor::Trevane::Utils::FindGameObject("target", &Object());
}

Engine::SceneObject& SuperCamTarget::TargetBone()
{
    if (!bone)
        Init(targetType);
    if (!bone) {
        Engine::LogError("Could not find target bone reference for: {}. Using default gameObject!", Object().name);
        // Stored as well, so later calls neither search nor log again.
        bone = &Object();
    }
    return bone ? *bone.Get() : Object();
}
