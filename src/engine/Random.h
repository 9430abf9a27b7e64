#pragma once
// Random numbers for pictures and sound; the simulation has its own. They differ in every run unless a test sets the
// seed. Main thread only.

#include "engine/Math.h"

namespace Engine::Random {

void Seed(uint32_t seed);

float Value();                     // from 0 up to 1
float Range(float from, float to); // either may be the greater
int Range(int from, int below);    // `from` if the range is empty
glm::vec2 InsideUnitCircle();
glm::vec3 InsideUnitSphere();
glm::vec3 OnUnitSphere();

} // namespace Engine::Random
