/*
 * Looks up the camera rig and its sequences by object name in the world, and loads their templates
 * from paths that SuperCamConfig holds. The LoadAndCreate functions search the scene first,
 * instantiate a template only if nothing is found, and give the new object the name by which the
 * next search finds it. Nothing is cached here: results depend on the scene, on the
 * SuperCamManager if there is one, and on Setup::fromMenu.
 */
#include "camera/SuperCamUtility.h"

#include "assets/AssetLibrary.h"
#include "camera/SuperCamManager.h"
#include "engine/scene/World.h"
#include "modes/Setup.h"

namespace SuperCamUtility {

using Engine::Resources;
using Engine::SceneObject;
using Engine::Template;
using Engine::World;
using SuperCamCommon::PlayerTypes;

namespace {

constexpr float HalfFrame = TimePerFrame() / 2;

// The result points into the template and doesn't keep it alive.
template <class T> T* ComponentOf(const std::shared_ptr<Template>& source)
{
    return source ? source->Root().Get<T>() : nullptr;
}

template <class T> T* InScene(std::string_view name)
{
    const SceneObject* object = World::Instance().Find(name);
    return object ? object->Get<T>() : nullptr;
}

CameraPose PoseOf(const SuperCamSequence& sequence, float normal, float duration)
{
    const auto at = [&](CameraCurve curve) { return sequence.Evaluate(curve, normal, duration); };
    return {at(CameraCurve::MOVE), at(CameraCurve::INTEREST), at(CameraCurve::ROLL).x, at(CameraCurve::FOV).x};
}

} // namespace

float FrameToTime(int frame)
{
    return float(frame) * TimePerFrame();
}

int TimeToFrame(float seconds)
{
    return static_cast<int>(seconds * BezierUtility::TARGET_FRAME_RATE + HalfFrame);
}

// Clamps first, then adds half a frame so that truncation rounds to the nearest frame: 10.6 frames
// become 11. A duration between two frames can thus come out slightly longer than it is.
float SnapTimeToFrame(float seconds, float duration)
{
    return FrameToTime(TimeToFrame(std::max(0.f, std::min(seconds, duration)) + HalfFrame));
}

// The sign is dropped and nothing is clamped: 3 of 2 seconds gives 1.5, and -1 of 2 gives 0.5.
float NormalizeTime(float seconds, float duration)
{
    return duration == 0 ? 0 : std::abs(seconds / duration);
}

SuperCamConfig* GetSuperCamConfig()
{
    return ComponentOf<SuperCamConfig>(Resources::Load<Template>("Cameras/SuperCamConfig"));
}

SuperCamUISettings* GetUISettings()
{
    const SuperCamConfig* config = GetSuperCamConfig();
    if (!config)
        return nullptr;
    // The name is appended without a separator, so the directory has to end in one.
    // LoadSequenceObjPrefab adds its own slash.
    return ComponentOf<SuperCamUISettings>(
        Resources::Load<Template>(config->uiSettingsDirectory + "SuperCamUISettings"));
}

// LoadAndCreateCamera loads this value as it stands, so it has to be the full path of the rig's
// template, not of a folder.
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
    return Resources::Load<Template>(fmt::format("{}/{}", GetSequencesDirectory(), name));
}

std::vector<std::shared_ptr<Template>> LoadSequencePrefabs()
{
    return Resources::LoadAll<Template>(GetSequencesDirectory());
}

// Can be null even where SequenceExists says true, since that checks for the template and not for
// its component.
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
    // The sequencer also knows a rig that is switched off behind a popup.
    const SuperCamManager* manager = SuperCamManager::Existing();
    return manager && manager->MainCamera() ? manager->MainCamera() : InScene<SuperCamController>(SUPER_CAM);
}

// A container below the rig goes first; one elsewhere in the scene is the fallback.
SceneObject* GetSequenceContainer()
{
    const SuperCamController* rig = FindCamera();
    SceneObject* own = rig ? rig->Object().Find(SEQUENCE_CONTAINER) : nullptr;
    return own ? own : World::Instance().Find(SEQUENCE_CONTAINER);
}

SuperCamSequence* FindSequence(std::string_view name)
{
    return InScene<SuperCamSequence>(name);
}

// Looks in the container, then in the whole scene, then loads. An object of that name in the
// container ends the search even if it has no SuperCamSequence, and the result is then null.
SuperCamSequence* LoadAndCreateSequence(std::string_view name, SceneObject* container)
{
    if (const SceneObject* known = container ? container->Find(name) : nullptr)
        return known->Get<SuperCamSequence>();
    if (SuperCamSequence* known = FindSequence(name))
        return known;
    const std::shared_ptr<Template> source = LoadSequenceObjPrefab(name);
    if (!source)
        return nullptr;
    SceneObject& object = source->Instantiate(container);
    // FindSequence and the container's Find go by name, so without this a second call could create
    // a duplicate.
    object.name = name;
    return object.Get<SuperCamSequence>();
}

// Position and rotation apply only to a new rig; one that exists is returned where it stands.
SuperCamController* LoadAndCreateCamera(SceneObject* container, const glm::vec3& worldPosition,
                                        const glm::quat& worldRotation)
{
    if (SuperCamController* known = FindCamera())
        return known;
    const auto source = Resources::Load<Template>(GetCameraDirectory());
    if (!source)
        return nullptr;
    SceneObject& object = source->Instantiate(container);
    object.name = SUPER_CAM;
    object.SetWorldPosition(worldPosition);
    object.SetWorldRotation(worldRotation);
    auto* rig = object.Get<SuperCamController>();
    if (rig && rig->Cam())
        rig->Cam()->depth = 1;
    return rig;
}

void CleanUpSequence(SuperCamSequence* sequence)
{
    if (sequence)
        sequence->Object().Destroy();
}

// When fromMenu is false, a previous sequence takes priority even over the manager's start pose. A
// null sequence gives a pose in which just the default field of view is set.
CameraPose GetLastCameraStart(const SuperCamSequence* sequence, float normal)
{
    if (!sequence)
        return {.fov = SuperCamController::DEFAULT_FOV};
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

// Reuses the object and its camera if they exist. The mask has the single bit 1 << 10, so the
// camera draws nothing but layer 10.
Engine::Camera& CreateEditorCamera()
{
    constexpr int EditorLayer = 10;
    SceneObject* known = World::Instance().Find(EDITOR_CAM);
    SceneObject& object = known ? *known : World::Instance().Create(std::string(EDITOR_CAM));
    object.SetWorldPosition(glm::vec3(100000));
    auto& camera = object.GetOrAdd<Engine::Camera>();
    camera.cullingMask = 1 << EditorLayer;
    return camera;
}

// Puts the object beside the rig, not below it, so that moving the rig doesn't carry it along.
// Each call creates another one; FindLookPoint tells whether one is there.
SceneObject& CreateLookPointObject()
{
    const SuperCamController* rig = FindCamera();
    return World::Instance().Create(std::string(LOOK_POINT), rig ? rig->Object().Parent() : nullptr);
}

SceneObject* FindLookPoint()
{
    return World::Instance().Find(LOOK_POINT);
}

SuperCamSequence& CreateSequenceObject(std::string name, SceneObject* container)
{
    return World::Instance().Create(std::move(name), container).Add<SuperCamSequence>();
}

void ClearSequencesFromCamera(SceneObject* rig)
{
    if (!rig)
        rig = World::Instance().Find(SUPER_CAM);
    // Either holder may be null. The conditional yields a copy of the child list, so destroying
    // children doesn't disturb the loop.
    for (SceneObject* holder : {rig, rig ? rig->Find(SEQUENCE_CONTAINER) : nullptr})
        for (SceneObject* child : holder ? holder->Children() : std::vector<SceneObject*>())
            if (child->name.find(SEQUENCE_PREFIX) != std::string::npos)
                child->Destroy();
}

void CleanUpEditor()
{
    for (const std::string_view name : {LOOK_POINT, SUPER_CAM, EDITOR_CAM})
        if (SceneObject* object = World::Instance().Find(name))
            object->Destroy();
}

void JumpTo(const SuperCamSequence* sequence, SuperCamController* rig, float normal)
{
    if (sequence && rig)
        rig->UpdateCamera(normal, sequence);
}

// With fromMenu set, the manager's own list counts; otherwise, or without a manager, the whole
// scene is searched root by root.
std::vector<SuperCamTarget*> GetCameraTargets(PlayerTypes side)
{
    if (const SuperCamManager* manager = SuperCamManager::Existing(); manager && Setup::fromMenu)
        return manager->Targets(side);
    std::vector<SuperCamTarget*> targets;
    for (const SceneObject* root : World::Instance().Roots())
        for (SuperCamTarget* target : root->GetAllBelow<SuperCamTarget>())
            if (target->targetType == side)
                targets.push_back(target);
    return targets;
}

std::vector<Engine::Handle<SceneObject>> GetCameraTargetsGameObjects(PlayerTypes side)
{
    std::vector<Engine::Handle<SceneObject>> bones;
    // TargetBone falls back to the target's own object, so there is one entry per target, in the
    // same order.
    for (SuperCamTarget* target : GetCameraTargets(side))
        bones.emplace_back(&target->TargetBone());
    return bones;
}

PlayerTypes InversePlayerType(PlayerTypes side)
{
    return side == PlayerTypes::OPPONENT ? PlayerTypes::PLAYER : PlayerTypes::OPPONENT;
}

} // namespace SuperCamUtility
