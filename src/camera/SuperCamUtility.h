#pragma once
// Finds, loads and creates the rig and its sequences, and serves the tools that preview them. Whatever returns a
// pointer gives null for what is missing.

#include "camera/SuperCamConfig.h"
#include "camera/SuperCamController.h"
#include "camera/SuperCamTarget.h"
#include "engine/scene/Template.h"

namespace SuperCamUtility {

// Names of objects.
inline constexpr std::string_view SUPER_CAM = "SuperCam";
inline constexpr std::string_view SEQUENCE_CONTAINER = "SequenceContainer";
inline constexpr std::string_view SEQUENCE_PREFIX = "s_";
inline constexpr std::string_view LOOK_POINT = "LookPoint";
inline constexpr std::string_view EDITOR_CAM = "SuperEditorCam";

// The grid of 30 frames a second on which sequences are authored.
constexpr float TimePerFrame()
{
    return 1.f / BezierUtility::TARGET_FRAME_RATE;
}
float FrameToTime(int frame);
int TimeToFrame(float seconds);
float SnapTimeToFrame(float seconds, float duration);
float NormalizeTime(float seconds, float duration); // 0 if the duration is

// Components of templates, which are not to be kept beyond the current call.
SuperCamConfig* GetSuperCamConfig();
SuperCamUISettings* GetUISettings();
SuperCamSequence* LoadSequence(std::string_view name);

std::string GetCameraDirectory();
std::string GetSequencesDirectory();
std::shared_ptr<Engine::Template> LoadSequenceObjPrefab(std::string_view name);
std::vector<std::shared_ptr<Engine::Template>> LoadSequencePrefabs();
bool SequenceExists(std::string_view name);

// In the scene.
SuperCamController* FindCamera();
Engine::SceneObject* GetSequenceContainer();
SuperCamSequence* FindSequence(std::string_view name);

// These two give the one that is in the scene already, if there is one.
SuperCamSequence* LoadAndCreateSequence(std::string_view name, Engine::SceneObject* container);
SuperCamController* LoadAndCreateCamera(Engine::SceneObject* container = nullptr, const glm::vec3& worldPosition = {},
                                        const glm::quat& worldRotation = Engine::NoRotation);
void CleanUpSequence(SuperCamSequence* sequence);

// The pose from which a sequence blends: the sequencer's start pose, in a preview the end of its `prevSequence`, else
// its own at that time.
CameraPose GetLastCameraStart(const SuperCamSequence* sequence, float normal);

// The sequence into which it blends: the sequencer's idle one, else its `blendSequence`, else the default's template.
const SuperCamSequence* GetIdleSequence(const SuperCamSequence* sequence);

// Without a parent the point stays as it is.
glm::vec3 GetContainerLocal(const Engine::SceneObject* parent, const glm::vec3& worldPoint);
glm::vec3 GetContainerWorld(const Engine::SceneObject* parent, const glm::vec3& localPoint);

// For editors and previews.
Engine::Camera& CreateEditorCamera();
Engine::SceneObject& CreateLookPointObject();
Engine::SceneObject* FindLookPoint();
SuperCamSequence& CreateSequenceObject(std::string name, Engine::SceneObject* container);
void ClearSequencesFromCamera(Engine::SceneObject* rig = nullptr); // by default the one in the scene
void CleanUpEditor();                                              // destroys look point, rig and editor camera
void JumpTo(const SuperCamSequence* sequence, SuperCamController* rig, float normal);

// The sequencer's in the game, else all in the scene that are on that side.
std::vector<SuperCamTarget*> GetCameraTargets(SuperCamCommon::PlayerTypes side);
std::vector<Engine::Handle<Engine::SceneObject>> GetCameraTargetsGameObjects(SuperCamCommon::PlayerTypes side);
SuperCamCommon::PlayerTypes InversePlayerType(SuperCamCommon::PlayerTypes side);

} // namespace SuperCamUtility
