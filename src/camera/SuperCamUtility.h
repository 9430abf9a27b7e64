#pragma once
// Finds, loads and creates the rig and its sequences. Functions that return a pointer return null if the thing is
// missing. Functions for tools are in extras/camera/SuperCamTools.h.

#include "camera/SuperCamConfig.h"
#include "camera/SuperCamController.h"
#include "engine/scene/Template.h"

namespace SuperCamUtility {

// Names of objects.
inline constexpr std::string_view SUPER_CAM = "SuperCam";
inline constexpr std::string_view SEQUENCE_CONTAINER = "SequenceContainer";

// These return components of templates. Don't store them.
SuperCamConfig* GetSuperCamConfig();
SuperCamSequence* LoadSequence(std::string_view name);

std::string GetCameraDirectory();
std::string GetSequencesDirectory();
std::shared_ptr<Engine::Template> LoadSequenceObjPrefab(std::string_view name);
bool SequenceExists(std::string_view name);

// Searches the scene.
SuperCamController* FindCamera();
Engine::SceneObject* GetSequenceContainer();
SuperCamSequence* FindSequence(std::string_view name);

// The LoadAndCreate functions return the sequence or rig that the scene already has, else a new one.
SuperCamSequence* LoadAndCreateSequence(std::string_view name, Engine::SceneObject* container);
SuperCamController* LoadAndCreateCamera(Engine::SceneObject* container = nullptr, const glm::vec3& worldPosition = {},
                                        const glm::quat& worldRotation = Engine::NO_ROTATION);
void CleanUpSequence(SuperCamSequence* sequence);

// The pose from which a sequence blends: the sequencer's start pose; in a preview the end of its `prevSequence`; else
// the pose of the sequence itself at that time.
CameraPose GetLastCameraStart(const SuperCamSequence* sequence, float normal);

// The sequence into which the given one blends: the sequencer's idle one, else its `blendSequence`, else the template
// of the default idle sequence.
const SuperCamSequence* GetIdleSequence(const SuperCamSequence* sequence);

// Convert a point from the world into the parent's space, and back. Without a parent the point stays as it is.
glm::vec3 GetContainerLocal(const Engine::SceneObject* parent, const glm::vec3& worldPoint);
glm::vec3 GetContainerWorld(const Engine::SceneObject* parent, const glm::vec3& localPoint);

} // namespace SuperCamUtility
