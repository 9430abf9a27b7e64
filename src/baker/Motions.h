#pragma once
// From the bones and clips of a model's text to a skeleton and its poses.

#include "baker/Model.h"
#include "baker/Recipe.h"

namespace Baker {

// Adds what a line such as "arm turn .3 -90 0 0 | .4 20 0 0" says. Throws Error.
void ReadTracks(Statement statement, const Recipe& recipe, std::vector<Track>& tracks);

// The bones that the model has placed, before the model's scale.
std::vector<Bone> MakeSkeleton(const Recipe& recipe);

// -1 if there is none of that name.
int BoneIndex(const std::vector<Bone>& bones, std::string_view name);

Pose RestPose(const std::vector<Bone>& bones);

// The time runs from 0 to 1. A track's moves are multiplied by `moveScale`.
Pose PoseAt(const Motion& motion, float time, const std::vector<Bone>& bones, float moveScale);

Clip SampleClip(const Motion& motion, const std::vector<Bone>& bones, float moveScale);

// The mesh bent into the pose, without what the pose hides.
Mesh Posed(const Model& model, const Pose& pose);

} // namespace Baker
