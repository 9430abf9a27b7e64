/*
 * Draws its numbers from one shared generator, which is seeded from the system at first use and
 * restarted by Seed.
 */
#include "engine/Random.h"

#include <random>

namespace Engine::Random {

namespace {

std::mt19937& Generator()
{
    static std::mt19937 generator(std::random_device{}());
    return generator;
}

} // namespace

void Seed(uint32_t seed)
{
    Generator().seed(seed);
}

float Value()
{
    // 24 bits fit a float exactly; all 32 could round up to 1.
    return float(Generator()() >> 8) / (1 << 24);
}

float Range(float from, float to)
{
    return Lerp(from, to, Value());
}

int Range(int from, int below)
{
    return below <= from ? from : std::uniform_int_distribution(from, below - 1)(Generator());
}

glm::vec2 InsideUnitCircle()
{
    const float angle = Range(0.f, 2 * PI);
    // The root spreads the points evenly: half the radius holds a quarter of the area.
    return glm::vec2(std::cos(angle), std::sin(angle)) * std::sqrt(Value());
}

glm::vec3 OnUnitSphere()
{
    // On a sphere, slices of equal height have equal area.
    const float height = Range(-1.f, 1.f);
    const float angle = Range(0.f, 2 * PI);
    const float radius = std::sqrt(1 - height * height);
    return {radius * std::cos(angle), height, radius * std::sin(angle)};
}

glm::vec3 InsideUnitSphere()
{
    const glm::vec3 direction = OnUnitSphere();
    return direction * std::cbrt(Value());
}

} // namespace Engine::Random
