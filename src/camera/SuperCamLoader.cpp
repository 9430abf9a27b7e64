/*
 * Looks up the camera rig and its sequences in the scene, loads them as templates where the scene
 * has none, and works out the poses and sequences between which the camera blends. Sequence paths
 * are built from the directory in the SuperCamConfig template, so each load of a sequence reads
 * that config first. The LoadAndCreate functions search before they instantiate, and name the new
 * object so that the next search finds it.
 */
#include "camera/SuperCamLoader.h"

#include "assets/AssetLibrary.h"
#include "camera/SuperCamManager.h"
#include "engine/scene/World.h"
#include "foundation/Setup.h"

namespace SuperCamUtility {

using Engine::Resources;
using Engine::SceneObject;
using Engine::Template;
using Engine::World;

namespace {

template <class T> T* ComponentOf(const std::shared_ptr<Template>& source)
{
    return source ? source->Root().Get<T>() : nullptr;
}

template <class T> T* InScene(std::string_view name)
{
    const SceneObject* object = World::Instance().Find(name);
    return object ? object->Get<T>() : nullptr;
}

// Evaluates all four curves at the same moment. Roll and field of view are single numbers, carried
// in x.
CameraPose PoseOf(const SuperCamSequence& sequence, float normal, float duration)
{
    const auto at = [&](CameraCurve curve) { return sequence.Evaluate(curve, normal, duration); };
    return {at(CameraCurve::MOVE), at(CameraCurve::INTEREST), at(CameraCurve::ROLL).x, at(CameraCurve::FOV).x};
}

} // namespace

SuperCamConfig* GetSuperCamConfig()
{
    return ComponentOf<SuperCamConfig>(Resources::Load<Template>("Cameras/SuperCamConfig"));
}

std::string GetCameraDirectory()
{
    const SuperCamConfig* config = GetSuperCamConfig();
    return config ? config->cameraDirectory : "";
}

std::string GetSequencesDirectory()
{
    const SuperCamConfig* config = GetSuperCamConfig();
    return config ? config->sequenceDirectory : "";
}

std::shared_ptr<Template> LoadSequenceObjPrefab(std::string_view name)
{
    // Without a config the directory is empty, and the path is then just a slash and the name.
    return Resources::Load<Template>(fmt::format("{}/{}", GetSequencesDirectory(), name));
}

SuperCamSequence* LoadSequence(std::string_view name)
{
    return ComponentOf<SuperCamSequence>(LoadSequenceObjPrefab(name));
}

bool SequenceExists(std::string_view name)
{
    return LoadSequenceObjPrefab(name) != nullptr;
}

SuperCamController* FindCamera()
{
    // The manager is asked first, since it also knows a rig that is switched off behind a popup.
    const SuperCamManager* manager = SuperCamManager::Existing();
    return manager && manager->MainCamera() ? manager->MainCamera() : InScene<SuperCamController>(SUPER_CAM);
}

SceneObject* GetSequenceContainer()
{
    // A container below the rig wins over one elsewhere in the scene, which is used only if the
    // rig has none or there is no rig.
    const SuperCamController* rig = FindCamera();
    SceneObject* own = rig ? rig->Object().Find(SEQUENCE_CONTAINER) : nullptr;
    return own ? own : World::Instance().Find(SEQUENCE_CONTAINER);
}

SuperCamSequence* FindSequence(std::string_view name)
{
    return InScene<SuperCamSequence>(name);
}

SuperCamSequence* LoadAndCreateSequence(std::string_view name, SceneObject* container)
{
    // An object of this name in the container settles the search even if it has no sequence on it;
    // the result is then null and nothing is loaded.
    if (const SceneObject* known = container ? container->Find(name) : nullptr)
        return known->Get<SuperCamSequence>();
    if (SuperCamSequence* known = FindSequence(name))
        return known;
    const std::shared_ptr<Template> source = LoadSequenceObjPrefab(name);
    if (!source)
        return nullptr;
    SceneObject& object = source->Instantiate(container);
    // Both searches above go by this name. Without it, the next call could miss this instance and
    // create a second one.
    object.name = name;
    return object.Get<SuperCamSequence>();
}

SuperCamController* LoadAndCreateCamera(SceneObject* container, const glm::vec3& worldPosition,
                                        const glm::quat& worldRotation)
{
    if (SuperCamController* known = FindCamera())
        return known;
    // The configured camera directory is used as the complete path of the rig's template, with no
    // name added to it.
    const auto source = Resources::Load<Template>(GetCameraDirectory());
    if (!source)
        return nullptr;
    SceneObject& object = source->Instantiate(container);
    object.name = SUPER_CAM;
    // Set in world space after the object has been put into the container, so that the container's
    // own position and rotation don't shift the rig.
    object.SetWorldPosition(worldPosition);
    object.SetWorldRotation(worldRotation);
    auto* rig = object.Get<SuperCamController>();
    if (rig && rig->Cam())
        rig->Cam()->depth = 1;
    return rig;
}

void CleanUpSequence(SuperCamSequence* sequence)
{
    // Destroys the whole object on which the sequence sits, not just the component.
    if (sequence)
        sequence->Object().Destroy();
}

CameraPose GetLastCameraStart(const SuperCamSequence* sequence, float normal)
{
    if (!sequence)
        return {.fov = SuperCamController::DEFAULT_FOV};
    // Setup::fromMenu rules out the previous sequence even if one is set. The start pose then
    // comes from the sequencer, as for a sequence without a predecessor.
    if (const SuperCamSequence* previous = sequence->prevSequence.Get(); previous && !Setup::fromMenu)
        return PoseOf(*previous, 1, sequence->Duration());
    const SuperCamManager* manager = SuperCamManager::Existing();
    return manager && manager->startPose ? *manager->startPose : PoseOf(*sequence, normal, sequence->Duration());
}

const SuperCamSequence* GetIdleSequence(const SuperCamSequence* sequence)
{
    if (const SuperCamManager* manager = SuperCamManager::Existing(); manager && manager->IdleSequence())
        return manager->IdleSequence();
    if (sequence && sequence->blendSequence)
        return sequence->blendSequence.Get();
    return LoadSequence(SuperCamManager::DEFAULT_IDLE_SEQUENCE);
}

glm::vec3 GetContainerLocal(const SceneObject* parent, const glm::vec3& worldPoint)
{
    return parent ? parent->ToLocal(worldPoint) : worldPoint;
}

glm::vec3 GetContainerWorld(const SceneObject* parent, const glm::vec3& localPoint)
{
    return parent ? parent->ToWorld(localPoint) : localPoint;
}

} // namespace SuperCamUtility
