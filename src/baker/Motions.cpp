/*
 * Turns the bones and motions of a recipe into a skeleton, poses and sampled clips, and bends a
 * mesh into a pose. Lines of text become tracks of keys, each for one bone and one channel.
 * `PoseAt` evaluates a motion's tracks at one time, and `SampleClip` calls it for evenly spaced
 * frames. Poses and bones are matched by index, with parents before children, so that a parent's
 * transform is ready when a child needs it.
 */
#include "baker/Motions.h"

#include <fmt/format.h>
#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>

namespace Baker {
namespace {

using Channel = Track::Channel;

constexpr float FRAMES_PER_SECOND = 30;
constexpr int FRAME_MULTIPLE = 10;    // so that each tenth of a clip, where blows land, has a frame
constexpr float HIDDEN_SCALE = .001f; // not 0, which would leave normals without a direction

// Clip names in .model files, and the names that the game's animators use for the same clips.
const std::map<std::string, std::string> GAME_CLIP_NAMES = {
    {"idle", "an_chr_idle_default"},
    {"move", "an_chr_move_default"},
    {"attack", "an_chr_ability0_default"},
    {"ability", "an_chr_ability0_special"},
    {"charge", "an_chr_move_charge"},
    {"intro", "an_chr_intro"},
    {"death", "an_chr_death"},
};

struct ChannelWord
{
    std::string_view word;
    Channel channel;
    size_t numbers;
    glm::vec3 (*value)(const float* numbers);
};

glm::vec3 AsGiven(const float* n)
{
    return {n[0], n[1], n[2]};
}

// Scales are stored less 1, so that 0 means rest as it does for turns and moves. `PoseAt` adds the
// 1 again.
const ChannelWord CHANNEL_WORDS[] = {
    {"turn", Channel::TURN, 3, AsGiven},
    {"move", Channel::MOVE, 3, AsGiven},
    {"scale", Channel::SCALE, 3, [](const float* n) { return AsGiven(n) - 1.f; }},
    {"grow", Channel::SCALE, 1, [](const float* n) { return glm::vec3(*n - 1); }},
    // Keeps the volume: what gets lower gets wider.
    {"squash", Channel::SCALE, 1,
     [](const float* n) {
         // A height of .25 gives a width of 2, and 2 * .25 * 2 is 1. The limit keeps heights of 0
         // or less out of the root.
         const float width = 1 / std::sqrt(std::max(*n, .05f));
         return glm::vec3(width, *n, width) - 1.f;
     }},
    {"show", Channel::SHOW, 1, [](const float* n) { return glm::vec3(*n); }},
};

// Without times there is exactly one key, at 0. Each round leaves `i` on the `|`, which the loop
// then steps over. The test for empty `keys` makes a line without numbers ask for one too.
std::vector<Track::Key> ReadKeys(const Statement& statement, const ChannelWord& kind, bool timed)
{
    std::vector<Track::Key> keys;
    for (size_t i = 2; i < statement.words.size() || keys.empty(); ++i) {
        Track::Key key{timed ? statement.Number(i++) : 0};
        float numbers[3] = {};
        for (size_t n = 0; n < kind.numbers; ++n)
            numbers[n] = statement.Number(i++);
        key.value = kind.value(numbers);
        if (i < statement.words.size() && (statement.words[i] != "|" || !timed))
            statement.Fail(fmt::format("unexpected \"{}\"", statement.words[i]));
        if (key.time < 0 || key.time > 1 || (!keys.empty() && key.time <= keys.back().time))
            statement.Fail("the times of keys rise from 0 to 1");
        keys.push_back(key);
    }
    return keys;
}

// A track without keys at 0 and 1 begins and ends at rest.
glm::vec3 Evaluate(const Track& track, float time)
{
    // A wave has its amplitude in the key's value and its delay, in beats, in the key's time. With
    // 2 beats and a delay of .25, it crosses 0 at time .125 and peaks at .25.
    if (track.beats > 0)
        return track.keys[0].value * std::sin((time * track.beats - track.keys[0].time) * glm::two_pi<float>());
    Track::Key before;
    Track::Key after{1};
    for (const Track::Key& key : track.keys) {
        if (key.time > time) {
            after = key;
            break;
        }
        before = key;
    }
    // True once a key at 1 has been reached: nothing is left to blend towards, and the division
    // below would be by 0.
    if (before.time >= after.time)
        return before.value;
    const float share = (time - before.time) / (after.time - before.time);
    return glm::mix(before.value, after.value, track.steady ? share : glm::smoothstep(0.f, 1.f, share));
}

// Goes depth first, so that parents precede their children. A joint without a position makes no
// bone, and its children hang on the nearest ancestor that has one.
void AddBones(const Recipe& recipe, const std::string& parentName, int parent, std::vector<Bone>& bones)
{
    for (const Joint& joint : recipe.joints) {
        if (joint.parent != parentName)
            continue;
        if (joint.position)
            bones.push_back({joint.name, parent, *joint.position, joint.hidden});
        AddBones(recipe, joint.name, joint.position ? int(bones.size()) - 1 : parent, bones);
    }
}

} // namespace

void ReadTracks(Statement statement, const Recipe& recipe, std::vector<Track>& tracks)
{
    const auto kind = std::ranges::find(CHANNEL_WORDS, statement.Word(1), &ChannelWord::word);
    if (kind == std::end(CHANNEL_WORDS))
        statement.Fail(fmt::format("a bone can't \"{}\"", statement.Word(1)));
    Track track{statement.Word(0), kind->channel};
    // The options are taken before `ReadKeys`, which reads every word from the third on as part of
    // a key.
    track.beats = statement.TakeNumber("waves", 0);
    const float delay = statement.TakeNumber("delay", 0);
    track.steady = statement.TakeFlag("steady");
    const bool held = statement.TakeFlag("held");
    const bool opposed = statement.TakeFlag("opposed");
    statement.ExpectEnd(statement.words.size());

    track.keys = ReadKeys(statement, *kind, !held && track.beats <= 0);
    // A second, equal key at 1 keeps the value for the whole clip. Without it the track would fade
    // back to rest.
    if (held)
        track.keys.push_back({1, track.keys[0].value});
    else if (track.beats > 0)
        track.keys[0].time = delay;

    if (recipe.FindJoint(track.bone))
        return tracks.push_back(std::move(track));
    if (!recipe.FindJoint(track.bone + "L"))
        statement.Fail(fmt::format("there is no bone \"{}\"", track.bone));
    Track right = track;
    // Mirrors across the plane x = 0: a turn of (10, 20, 30) becomes (10, -20, -30), and a move of
    // (1, 2, 3) becomes (-1, 2, 3). With `opposed` that turn becomes (-10, 20, 30), so the two
    // sides swing against each other.
    const glm::vec3 mirror = track.channel == Channel::TURN   ? glm::vec3(1, -1, -1)
                             : track.channel == Channel::MOVE ? glm::vec3(-1, 1, 1)
                                                              : glm::vec3(1);
    for (Track::Key& key : right.keys)
        key.value *= opposed ? -mirror : mirror;
    track.bone += "L";
    right.bone += "R";
    tracks.push_back(std::move(track));
    tracks.push_back(std::move(right));
}

std::vector<Bone> MakeSkeleton(const Recipe& recipe)
{
    std::vector<Bone> bones;
    AddBones(recipe, "", -1, bones);
    return bones;
}

int BoneIndex(const std::vector<Bone>& bones, std::string_view name)
{
    const auto found = std::ranges::find(bones, name, &Bone::name);
    return found == bones.end() ? -1 : int(found - bones.begin());
}

Pose RestPose(const std::vector<Bone>& bones)
{
    // A motion without tracks changes nothing, but hidden bones still get their tiny scale.
    return PoseAt({}, 0, bones, 1);
}

Pose PoseAt(const Motion& motion, float time, const std::vector<Bone>& bones, float moveScale)
{
    Pose pose;
    for (const Bone& bone : bones) {
        // As no bone is rotated at rest, the difference of two positions is already the offset in
        // the parent's space.
        BonePose posed{bone.position - (bone.parent < 0 ? glm::vec3(0) : bones[bone.parent].position)};
        glm::vec3 turn(0);
        bool shown = !bone.hidden;
        for (const Track& track : motion.tracks) {
            if (track.bone != bone.name)
                continue;
            // Tracks for the same bone and channel combine: turns and moves add up, scales
            // multiply. Angles are summed before they become a rotation.
            if (track.channel == Channel::TURN)
                turn += Evaluate(track, time);
            else if (track.channel == Channel::MOVE)
                posed.position += Evaluate(track, time) * moveScale;
            else if (track.channel == Channel::SCALE)
                posed.scale *= 1.f + Evaluate(track, time);
            else
                for (const Track::Key& key : track.keys)
                    shown = key.time <= time ? key.value.x > 0 : shown;
        }
        posed.rotation = glm::quat_cast(Rotation(turn));
        // Being hidden overrides the scale from the tracks. The limit holds for each axis by
        // itself.
        posed.scale = glm::max(shown ? posed.scale : glm::vec3(0), HIDDEN_SCALE);
        pose.push_back(posed);
    }
    return pose;
}

Clip SampleClip(const Motion& motion, const std::vector<Bone>& bones, float moveScale)
{
    const auto gameName = GAME_CLIP_NAMES.find(motion.name);
    Clip clip{gameName == GAME_CLIP_NAMES.end() ? motion.name : gameName->second, motion.seconds, motion.loop};
    // A motion has its hit as a share of its length, a clip has it in seconds.
    if (motion.hit)
        clip.hitSeconds = *motion.hit * motion.seconds;
    // Rounds up to whole tens: 1.25 seconds make 37.5 steps, so 40, and 41 frames with both ends.
    // The clip keeps its length; the frames just lie closer together.
    const int steps = int(std::ceil(motion.seconds * FRAMES_PER_SECOND / FRAME_MULTIPLE)) * FRAME_MULTIPLE;
    for (int step = 0; step <= steps; ++step) {
        Pose pose = PoseAt(motion, float(step) / steps, bones, moveScale);
        // A quaternion and its negative mean the same rotation. Blending between two frames only turns a bone the short
        // way if their quaternions are near each other.
        for (size_t bone = 0; step > 0 && bone < pose.size(); ++bone)
            if (glm::dot(pose[bone].rotation, clip.frames.back()[bone].rotation) < 0)
                pose[bone].rotation = -pose[bone].rotation;
        clip.frames.push_back(std::move(pose));
    }
    return clip;
}

Mesh Posed(const Model& model, const Pose& pose)
{
    if (model.bones.empty())
        return model.mesh;
    std::vector<glm::mat4> frames;
    for (size_t i = 0; i < pose.size(); ++i) {
        const int parent = model.bones[i].parent;
        const glm::mat4 moved = glm::translate(parent < 0 ? glm::mat4(1) : frames[parent], pose[i].position);
        frames.push_back(glm::scale(moved * glm::mat4_cast(pose[i].rotation), pose[i].scale));
    }
    // Takes vertices from the model's space to the bone's before the bone moves them. This needs
    // its own loop, because children build on their parent's frame without this shift.
    for (size_t i = 0; i < pose.size(); ++i)
        frames[i] = glm::translate(frames[i], -model.bones[i].position);

    Mesh mesh;
    std::vector<int> renumbered(model.mesh.vertices.size(), -1);
    for (size_t i = 0; i < renumbered.size(); ++i) {
        Vertex vertex = model.mesh.vertices[i];
        // A hidden bone's scale of .001 gives a determinant of 1e-9 if its parents aren't scaled,
        // far below this limit of 1e-6.
        if (glm::determinant(frames[vertex.bones.x]) < HIDDEN_SCALE * HIDDEN_SCALE)
            continue;
        const glm::mat4 frame = frames[vertex.bones.x] * vertex.weight + frames[vertex.bones.y] * (1 - vertex.weight);
        vertex.position = frame * glm::vec4(vertex.position, 1);
        vertex.normal = glm::normalize(glm::mat3(frame) * vertex.normal);
        renumbered[i] = int(mesh.vertices.size());
        mesh.vertices.push_back(vertex);
    }
    // The corners of a triangle share their first bone, so they are kept or left out together.
    for (const unsigned index : model.mesh.indices)
        if (renumbered[index] >= 0)
            mesh.indices.push_back(renumbered[index]);
    return mesh;
}

} // namespace Baker
