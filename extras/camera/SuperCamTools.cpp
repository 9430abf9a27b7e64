/*
 * Converts between seconds, frame numbers and shares of a duration, and hands such shares to
 * SuperCamController::UpdateCamera to preview a sequence on the rig. It also creates, finds and
 * destroys the editor's objects in the scene. These are found again by name, so creation and
 * cleanup must use the same constants. The functions keep no state of their own between calls: it
 * lives in the scene, the rig and the loaded templates.
 */
#include "extras/camera/SuperCamTools.h"

#include "assets/AssetLibrary.h"
#include "camera/SuperCamManager.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "foundation/Setup.h"

static const Engine::ComponentClasses<SuperCamUISettings> uiSettingsClass;

Engine::Color SuperCamUISettings::GetSplineColor(const std::string& group, int spline) const
{
    // A group needs an entry both in CameraCurveInfo and in the colours; if either is missing, or
    // the index is out of range, the result is white.
    const auto* listed = CameraCurveInfo::Find(group) ? colors.Find(group) : nullptr;
    return listed && spline >= 0 && spline < std::ssize(*listed) ? (*listed)[spline] : Engine::Color::White();
}

namespace SuperCamUtility {

using Engine::Resources;
using Engine::SceneObject;
using Engine::Template;
using Engine::World;
using SuperCamCommon::PlayerTypes;

float FrameToTime(int frame)
{
    return float(frame) * TimePerFrame();
}

int TimeToFrame(float seconds)
{
    // The small addition (1/60) only makes up for rounding errors, so that 2.99999 counts as frame
    // 3. Otherwise the fraction is cut off: 0.05 seconds is frame 1.5 and gives 1.
    return static_cast<int>(seconds * BezierUtility::TARGET_FRAME_RATE + TimePerFrame() / 2);
}

float SnapTimeToFrame(float seconds, float duration)
{
    // Half a frame is added before the cut, so this rounds to the nearest frame: 0.04 seconds goes
    // to frame 1 and 0.06 to frame 2. The time is first limited to the range from 0 to the
    // duration.
    return FrameToTime(TimeToFrame(std::max(0.f, std::min(seconds, duration)) + TimePerFrame() / 2));
}

float NormalizeTime(float seconds, float duration)
{
    // A negative time gives a positive share, and a time past the duration gives more than 1.
    return duration == 0 ? 0 : std::abs(seconds / duration);
}

SuperCamUISettings* GetUISettings()
{
    const SuperCamConfig* config = GetSuperCamConfig();
    const auto source =
        config ? Resources::Load<Template>(config->uiSettingsDirectory + "SuperCamUISettings") : nullptr;
    return source ? source->Root().Get<SuperCamUISettings>() : nullptr;
}

std::vector<std::shared_ptr<Template>> LoadSequencePrefabs()
{
    return Resources::LoadAll<Template>(GetSequencesDirectory());
}

Engine::Camera& CreateEditorCamera()
{
    constexpr int EDITOR_LAYER = 10;
    // An existing editor camera is used again, so repeated calls don't add a second one.
    SceneObject* known = World::Instance().Find(EDITOR_CAM);
    SceneObject& object = known ? *known : World::Instance().Create(std::string(EDITOR_CAM));
    object.SetWorldPosition(glm::vec3(100000));
    auto& camera = object.GetOrAdd<Engine::Camera>();
    // The mask has only the bit of layer 10 (1 << 10 = 1024), so the camera draws nothing from
    // other layers.
    camera.cullingMask = 1 << EDITOR_LAYER;
    return camera;
}

SceneObject& CreateLookPointObject()
{
    const SuperCamController* rig = FindCamera();
    // The look point becomes a sibling of the rig, not its child.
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
    // Sequences may lie directly below the rig or in its container, so both are searched. A null
    // holder gives an empty list. The loop walks a list of its own, which destroying a child can't
    // change.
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

void UpdateCameraAtFrame(SuperCamController& rig, int frame, const SuperCamSequence& sequence, Targets players,
                         Targets opponents)
{
    // UpdateCamera expects a share of the sequence: frame 15 is 0.5 seconds, which in a sequence
    // of 2 seconds is 0.25.
    rig.UpdateCamera(FrameToTime(frame) / sequence.Duration(), &sequence, players, opponents);
}

void PreviewAtTime(SuperCamController& rig, float seconds, Targets players, Targets opponents)
{
    if (const auto* sequence = rig.Object().GetBelow<SuperCamSequence>())
        rig.UpdateCamera(seconds / sequence->Duration(), sequence, players, opponents);
}

void UpdateSimpleCamera(SuperCamController& rig, float normal, const SuperCamSequence* sequence)
{
    if (sequence) {
        normal = Engine::Clamp01(normal);
        const glm::vec3 move = SuperCamController::GetCurrentMove(sequence, GetIdleSequence(sequence),
                                                                  GetLastCameraStart(sequence, normal).move,
                                                                  normal * sequence->Duration());
        // One NaN axis drops the whole move, so that it can't reach the rig.
        if (!glm::any(glm::isnan(move)))
            rig.SetMove(move);
    }
    rig.UpdateCamera(normal, nullptr); // without a sequence, this only advances the blend and the shake
}

SplineBox GetControlCurveBounds(std::span<const BezierSpline> splines, float duration)
{
    // Without splines the limits below would stay infinite, so the box gets no height instead.
    if (splines.empty())
        return {{duration / 2, 0, 0}, {duration, 0, 0}};
    float low = INFINITY, high = -INFINITY;
    for (const BezierSpline& spline : splines) {
        low = std::min(low, spline.SplineBounds().Min().y);
        high = std::max(high, spline.SplineBounds().Max().y);
    }
    // The box takes its centre and its size: values from -1 to 3 over 4 seconds give the centre
    // (2, 1) and the size (4, 4).
    return {{duration / 2, (low + high) / 2, 0}, {duration, high - low, 0}};
}

glm::vec3 TimePerAxis(float t, const SplineBox& group, const BezierSpline* x, const BezierSpline* y,
                      const BezierSpline* z)
{
    // The share becomes a common time first, because the splines may start and end at different
    // times. In a group from 0 to 4 seconds, 0.25 means second 1 for all three.
    const float time = glm::mix(group.Min().x, group.Max().x, t);
    const auto share = [time](const BezierSpline* spline) { return spline ? spline->ShareAt(time) : 0; };
    return {share(x), share(y), share(z)};
}

std::vector<SuperCamTarget*> GetCameraTargets(PlayerTypes side)
{
    // A manager alone isn't enough: unless Setup::fromMenu is set too, the scene is searched.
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
    for (SuperCamTarget* target : GetCameraTargets(side))
        bones.emplace_back(&target->TargetBone());
    return bones;
}

PlayerTypes InversePlayerType(PlayerTypes side)
{
    // Any side other than OPPONENT gives OPPONENT.
    return side == PlayerTypes::OPPONENT ? PlayerTypes::PLAYER : PlayerTypes::OPPONENT;
}

} // namespace SuperCamUtility
