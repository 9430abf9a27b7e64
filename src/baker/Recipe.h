#pragma once
// A model as its text describes it, before any meshing. A plain value; reading one is quick.

#include "baker/Shapes.h"

#include <memory>
#include <optional>

namespace Baker {

// The look of a surface: a gradient from the bottom of a part to its top, and how it reflects light.
struct Finish
{
    glm::vec3 bottom{1};
    glm::vec3 top{1};
    bool team = false; // whether the colours are shades of the team's colour
    float glow = 0;
    float gloss = 0;

    glm::vec3 ColourAt(glm::vec3 point, const Bounds& whole) const;
};

// An area of a part's surface in another colour.
struct Paint
{
    Finish finish;
    Solid area;
    float fade = 0; // the width of the edge; 0 makes it crisp
};

// A feature that is projected onto the front of a part, along z.
struct Mark
{
    enum class Kind
    {
        EYE,    // one point; size.x is the radius
        SPOT,   // one point; size holds the radii and the bulge
        STROKE, // a line; size.x is half its width
        PATCH,  // an outline
    };

    Kind kind = Kind::SPOT;
    std::string place;
    std::string bone; // the bone that it moves with; empty: the part's
    Finish finish;
    std::vector<glm::vec4> points;
    glm::vec3 size{0};
    float lid = 0;   // how much of an eye the lid covers, from 0 to 1
    float slant = 0; // degrees by which the lid gets lower towards the nose
    float iris = .72f;
    glm::vec2 pupil{.46f, .48f};
    glm::vec3 white{1, .98f, .94f};
};

// A solid with one finish that moves with one bone.
struct Part
{
    std::string place;
    Solid solid;
    Finish finish;
    std::vector<Paint> paints;
    std::vector<Mark> marks;
    glm::mat4 frame{1}; // from the part's space to the model's; scales all axes alike
    std::string bone = "body";
    float soft = 0;    // up to this distance from the bone's joint, the part also follows the parent bone
    bool bare = false; // whether it has no outline and darkens nothing around it
    bool fine = false; // whether Level::LOW leaves it out
    bool twin = false; // whether it is the mirror image of the part before it
};

struct Joint
{
    std::string name;
    std::string parent;
    std::optional<glm::vec3> position; // none: the rig has this bone, but the model doesn't
    bool hidden = false;               // whether the bone is scaled to nothing unless a clip shows it
    std::optional<float> height;       // replaces the position's y by a share of the model's height
};

// What one line of a clip does to one bone. If several tracks move a bone, their effects add up.
struct Track
{
    enum class Channel
    {
        TURN,
        MOVE,
        SCALE, // given as the difference from 1
        SHOW,  // x is 1 for shown and 0 for hidden, and changes at once
    };
    struct Key
    {
        float time = 0; // from 0 to 1
        glm::vec3 value{0};
    };

    std::string bone;
    Channel channel = Channel::TURN;
    std::vector<Key> keys;
    bool steady = false; // whether it moves from key to key at an even speed

    // Above 0, the bone swings in this many sine waves. The only key then holds their amplitude as its value, and their
    // delay in waves as its time.
    float beats = 0;
};

struct Motion
{
    std::string name;
    float seconds = 1;
    bool loop = false;
    std::optional<float> hit; // when the blow lands, from 0 to 1
    std::vector<Track> tracks;
};

struct Recipe;

// Places copies of another model inside this one.
struct Placement
{
    std::shared_ptr<const Recipe> recipe;
    std::vector<glm::mat4> frames;
    std::string bone = "body";
    std::string pose;              // the placed model's clip from which its pose comes; empty: it is at rest
    float poseTime = 0;            // the moment in that clip, from 0 to 1
    std::optional<glm::vec3> team; // replaces the team's colour on the placed model
    glm::vec3 tint{1};
    std::optional<glm::ivec2> budget; // replaces the placed model's own budget
};

struct Recipe
{
    std::vector<Part> parts;
    std::vector<Joint> joints; // empty if the model doesn't move
    std::vector<Motion> motions;
    std::vector<Placement> placements;
    float size = 1;  // how large its features are, compared with a small fighter's; shading and movements grow with it
    float scale = 1; // scales the finished model
    glm::ivec2 budget{4500, 1100};     // the most triangles of its own parts at Level::BATTLE and at Level::LOW
    bool floats = false;               // true if the ground doesn't darken it from below
    std::optional<glm::vec3> seenFrom; // a direction; triangles that can't be seen from there are left out
    uint64_t digest = 0;               // changes with every statement, including those of models that it uses or places

    const Joint* FindJoint(std::string_view name) const;
    const Motion* FindMotion(std::string_view name) const;
};

// Both throw Error. `name` is a model's file without folder and extension.
Recipe ReadRecipe(const std::string& name, const Sources& sources);
Recipe ReadRecipe(const Script& script, const Sources& sources);

} // namespace Baker
