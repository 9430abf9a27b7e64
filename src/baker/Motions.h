#pragma once
// Makes a skeleton and its poses from the bones and clips in a model's text.

#include "baker/Model.h"
#include "baker/Recipe.h"

namespace Baker {

// Reads a line such as "arm turn .3 -90 0 0 | .4 20 0 0", and adds its tracks. Throws Error.
void ReadTracks(Statement statement, const Recipe& recipe, std::vector<Track>& tracks);

// Makes a bone for each joint that has a position. The model's scale isn't applied yet.
std::vector<Bone> MakeSkeleton(const Recipe& recipe);

// -1 if no bone has this name.
int BoneIndex(const std::vector<Bone>& bones, std::string_view name);

Pose RestPose(const std::vector<Bone>& bones);

// The pose at a time from 0 to 1. How far tracks move bones is multiplied by `moveScale`.
Pose PoseAt(const Motion& motion, float time, const std::vector<Bone>& bones, float moveScale);

Clip SampleClip(const Motion& motion, const std::vector<Bone>& bones, float moveScale);

// The model's mesh, bent into the pose. Parts that the pose hides are left out.
Mesh Posed(const Model& model, const Pose& pose);

} // namespace Baker
