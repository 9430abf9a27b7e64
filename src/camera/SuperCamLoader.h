#pragma once
// Finds, loads and creates the camera rig and its sequences. A function that returns a pointer returns null if it finds
// nothing. Functions for tools are in extras/camera/SuperCamTools.h.

#include "camera/SuperCamConfig.h"
#include "camera/SuperCamController.h"
#include "engine/scene/Template.h"

namespace SuperCamUtility {

// The names of the camera rig's object and of the object that holds the sequences.
inline constexpr std::string_view SUPER_CAM = "SuperCam";
inline constexpr std::string_view SEQUENCE_CONTAINER = "SequenceContainer";

// These return components of templates. Don't store them.
SuperCamConfig* GetSuperCamConfig();
SuperCamSequence* LoadSequence(std::string_view name);

std::string GetCameraDirectory();
std::string GetSequencesDirectory();
std::shared_ptr<Engine::Template> LoadSequenceObjPrefab(std::string_view name);
bool SequenceExists(std::string_view name);

// These search the scene.
SuperCamController* FindCamera();
Engine::SceneObject* GetSequenceContainer();
SuperCamSequence* FindSequence(std::string_view name);

// The LoadAndCreate functions return the sequence or rig that the scene already has, else a new one.
SuperCamSequence* LoadAndCreateSequence(std::string_view name, Engine::SceneObject* container);
SuperCamController* LoadAndCreateCamera(Engine::SceneObject* container = nullptr, const glm::vec3& worldPosition = {},
                                        const glm::quat& worldRotation = Engine::NO_ROTATION);
void CleanUpSequence(SuperCamSequence* sequence);

// The pose from which a sequence blends. In a preview this is the end of its `prevSequence`, if it has one. Otherwise
// it is the sequencer's start pose or, without one, the sequence's own pose at `normal`, from 0 to 1.
CameraPose GetLastCameraStart(const SuperCamSequence* sequence, float normal);

// The sequence into which the given one blends: the sequencer's idle sequence, else the given one's `blendSequence`,
// else the template of the default idle sequence.
const SuperCamSequence* GetIdleSequence(const SuperCamSequence* sequence);

// Convert a point from the world into the parent's space, and back. Without a parent the point stays as it is.
glm::vec3 GetContainerLocal(const Engine::SceneObject* parent, const glm::vec3& worldPoint);
glm::vec3 GetContainerWorld(const Engine::SceneObject* parent, const glm::vec3& localPoint);

} // namespace SuperCamUtility
