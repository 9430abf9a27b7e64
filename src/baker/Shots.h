#pragma once
// What a ".pictures" file asks for: models, set up before a camera. content/README.md has the grammar.

#include "baker/Recipe.h"

namespace Baker {

// The colours behind a portrait: a glow in the middle, and the depth that it fades into.
struct Backdrop
{
    glm::vec3 glow{1};
    glm::vec3 depth{0};
    bool isSky = false; // far away: without leaves, and nothing casts its shadow on it
};

struct Shot
{
    std::string name;
    glm::ivec2 size{0}; // in pixels, like all widths here
    Recipe scene;
    float yaw = 0;   // degrees by which the scene is turned about y
    float pitch = 0; // degrees by which the camera looks down
    glm::vec3 focus{0};
    float span = 0; // how much of the scene's height is seen at the focus; 0 fits all of it into the picture
    float outline = 3;
    std::optional<Backdrop> backdrop; // none: transparent
    glm::vec3 edgeColour{1};          // of a rim around everything, as stickers have
    float edgeWidth = 0;
    float pixelsPerUnit = 3; // of the canvas
    std::string atlas;       // empty: the main one of its bundle
};

// Throws Error.
std::vector<Shot> ReadShots(const Sources::File& file, const Sources& sources);

} // namespace Baker
