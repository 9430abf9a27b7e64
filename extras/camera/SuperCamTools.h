#pragma once
// For an editor of camera sequences: it makes their objects and its own camera, finds sequences and targets, previews a
// sequence on the rig, and draws the curves in the colours of SuperCamUISettings. Only such a tool calls these; the
// game plays the templates that it saves. Functions that return a pointer give null if nothing is found.

#include "camera/SuperCamLoader.h"
#include "camera/SuperCamTarget.h"

// The colours in which the curves are drawn, in the template "SuperCamUISettings".
class SuperCamUISettings : public Engine::Component
{
public:
    Json::OrderedMap<std::string, std::vector<Engine::Color>> colors; // by the group's id, one for each spline

    Engine::Color GetSplineColor(const std::string& group, int spline) const; // white if there is none

    template <class F> static void Fields(F& f) { f("colors", &SuperCamUISettings::colors); }
};

namespace SuperCamUtility {

using Targets = SuperCamController::Targets;

inline constexpr std::string_view SEQUENCE_PREFIX = "s_";
inline constexpr std::string_view LOOK_POINT = "LookPoint";
inline constexpr std::string_view EDITOR_CAM = "SuperEditorCam";

// The length of a frame in seconds. Sequences are authored at 30 frames a second.
constexpr float TimePerFrame()
{
    return 1.f / BezierUtility::TARGET_FRAME_RATE;
}
float FrameToTime(int frame);
int TimeToFrame(float seconds);
float SnapTimeToFrame(float seconds, float duration);
float NormalizeTime(float seconds, float duration); // 0 if the duration is 0

SuperCamUISettings* GetUISettings(); // the template's own component, so don't keep the pointer
std::vector<std::shared_ptr<Engine::Template>> LoadSequencePrefabs();

Engine::Camera& CreateEditorCamera();
Engine::SceneObject& CreateLookPointObject();
Engine::SceneObject* FindLookPoint();
SuperCamSequence& CreateSequenceObject(std::string name, Engine::SceneObject* container);
void ClearSequencesFromCamera(Engine::SceneObject* rig = nullptr); // by default the scene's rig
void CleanUpEditor();                                              // destroys look point, rig and the editor camera

void JumpTo(const SuperCamSequence* sequence, SuperCamController* rig, float normal);
void UpdateCameraAtFrame(SuperCamController& rig, int frame, const SuperCamSequence& sequence, Targets players = {},
                         Targets opponents = {});
// Takes only the camera's position from the sequence.
void UpdateSimpleCamera(SuperCamController& rig, float normal, const SuperCamSequence* sequence);

// Poses the camera as the first sequence below the rig does `seconds` after its start.
void PreviewAtTime(SuperCamController& rig, float seconds, Targets players = {}, Targets opponents = {});

// The box around the curves: from time 0 to the duration, and over the values of all keys.
SplineBox GetControlCurveBounds(std::span<const BezierSpline> splines, float duration);

// The share (0 to 1) of its own time that each spline has reached at the share `t` of the group's box. 0 for a null
// one.
glm::vec3 TimePerAxis(float t, const SplineBox& group, const BezierSpline* x, const BezierSpline* y,
                      const BezierSpline* z);

// The targets on that side: in the game those that SuperCamManager knows, else all in the scene.
std::vector<SuperCamTarget*> GetCameraTargets(SuperCamCommon::PlayerTypes side);
std::vector<Engine::Handle<Engine::SceneObject>> GetCameraTargetsGameObjects(SuperCamCommon::PlayerTypes side);
SuperCamCommon::PlayerTypes InversePlayerType(SuperCamCommon::PlayerTypes side);

} // namespace SuperCamUtility
