#pragma once
// A model as its text describes it, before any meshing. A plain value; reading one is quick.

#include "baker/Shapes.h"

#include <memory>
#include <optional>

namespace Baker {

// A gradient from the bottom of a part to its top, and how it takes the light.
struct Finish
{
    glm::vec3 bottom{1};
    glm::vec3 top{1};
    bool team = false; // the colours are shades of the team's
    float glow = 0;
    float gloss = 0;

    glm::vec3 ColourAt(glm::vec3 point, const Bounds& whole) const;
};

// An area of a part's surface in another colour.
struct Paint
{
    Finish finish;
    Solid area;
    float fade = 0; // width of a soft edge; 0 gives a crisp one
};

// A feature that is projected onto the front of a part, along z.
struct Mark
{
    enum class Kind
    {
        EYE,    // one point; size.x is the radius
        SPOT,   // one point; size holds the radii and the height
        STROKE, // a line; size.x is half its width
        PATCH,  // an outline
    };

    Kind kind = Kind::SPOT;
    std::string place;
    std::string bone; // empty: the part's
    Finish finish;
    std::vector<glm::vec4> points;
    glm::vec3 size{0};
    float lid = 0;   // how much of an eye is covered, 0 to 1
    float slant = 0; // degrees by which the lid sinks towards the nose
    float iris = .72f;
    glm::vec2 pupil{.46f, .48f};
    glm::vec3 white{1, .98f, .94f};
};

// One solid of one finish on one bone.
struct Part
{
    std::string place;
    Solid solid;
    Finish finish;
    std::vector<Paint> paints;
    std::vector<Mark> marks;
    glm::mat4 frame{1}; // from the part's space to the model's; scales evenly
    std::string bone = "body";
    float soft = 0;    // over this length from its joint the part passes from the parent bone to its own
    bool bare = false; // has no outline and darkens nothing
    bool fine = false; // left out of the low level
    bool twin = false; // the mirror image of the part before it
};

struct Joint
{
    std::string name;
    std::string parent;
    std::optional<glm::vec3> position; // none: the model doesn't have this bone of its rig
    bool hidden = false;               // scaled to nothing unless a clip shows it
    std::optional<float> height;       // in place of the position's y, as a share of the model's height
};

// What one line of a clip does to one bone. Tracks add up.
struct Track
{
    enum class Channel
    {
        TURN,
        MOVE,
        SCALE, // as the difference from 1
        SHOW,  // x: 1 shown, 0 hidden; steps from key to key
    };
    struct Key
    {
        float time = 0; // 0 to 1
        glm::vec3 value{0};
    };

    std::string bone;
    Channel channel = Channel::TURN;
    std::vector<Key> keys;
    bool steady = false; // goes from key to key at an even pace
    float beats = 0;     // above 0: the one key is the amplitude of so many sine waves, and its time their delay
};

struct Motion
{
    std::string name;
    float seconds = 1;
    bool loop = false;
    std::optional<float> hit; // when the blow lands, 0 to 1
    std::vector<Track> tracks;
};

struct Recipe;

// Copies of another model inside this one.
struct Placement
{
    std::shared_ptr<const Recipe> recipe;
    std::vector<glm::mat4> frames;
    std::string bone = "body";
    std::string pose; // a clip of the placed model; empty: at rest
    float poseTime = 0;
    std::optional<glm::vec3> team; // none: the team's parts stay the team's
    glm::vec3 tint{1};
    std::optional<glm::ivec2> budget; // in place of the placed model's own
};

struct Recipe
{
    std::vector<Part> parts;
    std::vector<Joint> joints; // empty for a model that doesn't move
    std::vector<Motion> motions;
    std::vector<Placement> placements;
    float size = 1;  // how large its features are beside a small fighter's: sets the reach of shade and of moves
    float scale = 1; // applied to the finished model
    glm::ivec2 budget{4500, 1100};     // triangles of its own parts at the battle level and the low level
    bool floats = false;               // no ground darkens it from below
    std::optional<glm::vec3> seenFrom; // a direction: triangles that face away from it are left out
    uint64_t digest = 0;               // changes whenever a statement does, also in what the model uses or places

    const Joint* FindJoint(std::string_view name) const;
    const Motion* FindMotion(std::string_view name) const;
};

// Both throw Error. The name is that of a model's file without folder and extension.
Recipe ReadRecipe(const std::string& name, const Sources& sources);
Recipe ReadRecipe(const Script& script, const Sources& sources);

} // namespace Baker
