/*
 * Builds one mesh of leaning quads from the rows when the object is created. PlantRows first picks
 * a sprite, foot, width and brightness for each plant and sorts them by depth; OnCreate then turns
 * them into vertices.
 */
#include "render/scenery/Foliage.h"

#include "engine/scene/ComponentClass.h"
#include "graphics/meshes/Mesh.h"

#include <random>

namespace {

const Engine::ComponentClasses<Foliage> foliageClass;

struct Plant
{
    const Engine::Sprite* sprite;
    glm::vec3 foot;
    float width;
    uint8_t brightness;
};

// Places all plants. They are the same in every match.
std::vector<Plant> PlantRows(const std::vector<Foliage::Row>& rows)
{
    // The default seed is fixed. An extra draw anywhere changes all plants placed after it.
    std::minstd_rand generator;
    const auto between = [&](float least, float most) { return glm::mix(least, most, generator() % 1000 / 999.0f); };
    std::vector<Plant> plants;
    for (const Foliage::Row& row : rows)
        for (int i = 0; i < row.count * (row.mirrored ? 2 : 1) && !row.sprites.empty(); ++i) {
            // With 5 plants from x 0 to 8, plant 2 stands at 2/4 of the way, at 4. A single plant
            // stands at `from`, as the divisor is at least 1. In a mirrored row, i % count repeats
            // the places.
            const glm::vec2 place = glm::mix(row.from, row.to, float(i % row.count) / std::max(row.count - 1, 1));
            const glm::vec3 foot{(i < row.count ? place.x : -place.x) + between(-row.jitter, row.jitter), 0,
                                 place.y + between(-row.jitter, row.jitter)};
            if (const Engine::Sprite* sprite = row.sprites[generator() % row.sprites.size()].Get())
                plants.push_back({sprite, foot, between(row.width.x, row.width.y), uint8_t(between(215, 255))});
        }
    std::ranges::stable_sort(plants, std::greater(), [](const Plant& plant) { return plant.foot.z; }); // far ones first
    return plants;
}

} // namespace

void Foliage::OnCreate()
{
    // At 54 degrees this is about (0, 0.59, 0.81), at right angles to the camera's view.
    const glm::vec3 up{0, std::cos(glm::radians(pitch)), std::sin(glm::radians(pitch))};
    const auto made = std::make_shared<Engine::Mesh>();
    for (const Plant& plant : PlantRows(rows)) {
        const Engine::Rect uv = plant.sprite->Uv();
        // Keeps the picture's aspect: a sprite of 100 by 150 at width 2 is 3 high.
        const float height = plant.width * plant.sprite->Size().y / plant.sprite->Size().x;
        for (const glm::vec2 corner : {glm::vec2(0, 0), {0, 1}, {1, 1}, {1, 0}})
            made->vertices.push_back(
                {.position = plant.foot + glm::vec3((corner.x - 0.5f) * plant.width, 0, 0) + up * corner.y * height,
                 .uv = glm::vec2(uv.x, uv.y) + corner * glm::vec2(uv.width, uv.height),
                 .color = {plant.brightness, plant.brightness, plant.brightness, 255}});
        made->CloseQuad();
        properties.SetTexture("_MainTex", plant.sprite->texture);
    }
    made->Changed();
    mesh = made;
    castsShadows = false;
}
