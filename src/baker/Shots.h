#pragma once
// The pictures that a ".pictures" file describes: models in front of a camera. content/README.md has the grammar.

#include "baker/Recipe.h"

namespace Baker {

// What is painted behind a portrait: a glow in the middle that fades into a darker colour.
struct Backdrop
{
    glm::vec3 glow{1};
    glm::vec3 depth{0};
    bool isSky = false; // open sky: without leaves, and the models cast no shadow on it
};

struct Shot
{
    std::string name;
    glm::ivec2 size{0}; // width and height in pixels; all other widths here are in pixels too
    Recipe scene;
    float yaw = 0;   // degrees by which the scene is turned about the y axis
    float pitch = 0; // degrees by which the camera looks down
    glm::vec3 focus{0};
    float span = 0; // the height of the scene that fits into the picture; 0: all of it
    float outline = 3;
    std::optional<Backdrop> backdrop; // none: the picture is transparent behind the models
    glm::vec3 edgeColour{1};          // the colour of a rim around everything, like that of a sticker
    float edgeWidth = 0;
    float pixelsPerUnit = 3; // how many pixels make a unit of the canvas
    std::string atlas;       // the atlas of the sprites; empty: the main one of the bundle
};

// Reads all pictures of a file. Throws Error.
std::vector<Shot> ReadShots(const Sources::File& file, const Sources& sources);

} // namespace Baker
