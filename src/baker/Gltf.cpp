/*
 * Turns a baked model into the bytes of one binary glTF file. Bones become nodes first, then the
 * mesh and its skin, then one animation for each clip. Later steps refer to earlier ones by index,
 * so node i has to stay bone i. Vertex data, indices and keys all go through one function that
 * appends them to a single shared buffer and returns an accessor's index.
 */
#include "baker/Baker.h"
#include "baker/Motions.h"

#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/type_precision.hpp>
#include <meshoptimizer.h>
#include <tiny_gltf.h>

#include <algorithm>
#include <sstream>

namespace Baker {
namespace {

// Clamped, so that a value above 1 doesn't wrap around, and rounded: .999 gives 254.7 and so 255,
// not 254.
glm::u8vec4 Bytes(glm::vec4 fractions)
{
    return glm::round(glm::clamp(fractions, 0.f, 1.f) * 255.f);
}

// Good for one call of `Write`, because each step appends to `file`. The model must outlive it.
class GltfWriter
{
public:
    explicit GltfWriter(const Model& model) : model(model), rest(RestPose(model.bones))
    {
        file.asset.version = "2.0";
        file.buffers.emplace_back();
        file.scenes.emplace_back();
        file.defaultScene = 0;
    }

    std::string Write()
    {
        // Bones go first, so that a bone's index is also its node's index. Joints and animation
        // channels rely on that.
        AddBones();
        AddMesh();
        for (const Clip& clip : model.clips)
            AddClip(clip);
        std::ostringstream bytes;
        tinygltf::TinyGLTF().WriteGltfSceneToStream(&file, bytes, false, true);
        return bytes.str();
    }

private:
    // Callers that have more to set, such as limits, do so through `file.accessors.back()` before
    // they add another accessor.
    template <class T>
    int AddAccessor(const std::vector<T>& values, int type, int component = TINYGLTF_COMPONENT_TYPE_FLOAT)
    {
        std::vector<unsigned char>& data = file.buffers[0].data;
        // Pads to a multiple of 4, the alignment that glTF wants for floats: 10 becomes 12, and 12
        // stays 12. The view's offset must be taken after this.
        data.resize((data.size() + 3) / 4 * 4);
        tinygltf::BufferView& view = file.bufferViews.emplace_back();
        view.buffer = 0;
        view.byteOffset = data.size();
        view.byteLength = values.size() * sizeof(T);
        const auto* bytes = reinterpret_cast<const unsigned char*>(values.data());
        data.insert(data.end(), bytes, bytes + view.byteLength);

        tinygltf::Accessor& accessor = file.accessors.emplace_back();
        accessor.bufferView = int(file.bufferViews.size()) - 1;
        accessor.count = values.size();
        accessor.type = type;
        accessor.componentType = component;
        return int(file.accessors.size()) - 1;
    }

    template <class Get> auto OfVertices(Get get) const
    {
        std::vector<decltype(get(Vertex()))> values;
        std::ranges::transform(model.mesh.vertices, std::back_inserter(values), get);
        return values;
    }

    // With `fractions`, a reader of the file sees byte 255 as 1. Joint indices need it off to stay
    // whole numbers.
    template <class Get> int AddByteAttribute(Get get, bool fractions = true)
    {
        const int accessor = AddAccessor(OfVertices(get), TINYGLTF_TYPE_VEC4, TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE);
        file.accessors.back().normalized = fractions;
        return accessor;
    }

    void AddBones()
    {
        for (size_t i = 0; i < model.bones.size(); ++i) {
            tinygltf::Node& node = file.nodes.emplace_back();
            node.name = model.bones[i].name;
            // No rotation is written, since the rest pose has none and glTF then assumes none.
            // Positions are relative to the parent.
            node.translation = {rest[i].position.x, rest[i].position.y, rest[i].position.z};
            node.scale = {rest[i].scale.x, rest[i].scale.y, rest[i].scale.z};
            const int parent = model.bones[i].parent;
            (parent < 0 ? file.scenes[0].nodes : file.nodes[parent].children).push_back(int(i));
        }
    }

    // Every bone is a joint, even one without vertices at this level: the game uses one list of bones for all levels.
    void AddSkin(tinygltf::Primitive& primitive)
    {
        tinygltf::Skin& skin = file.skins.emplace_back();
        std::vector<glm::mat4> inverseBinds;
        for (const Bone& bone : model.bones) {
            skin.joints.push_back(int(skin.joints.size()));
            // Without rotation at rest, moving the bone to the origin is enough. A hidden bone's
            // tiny scale isn't undone here, so its vertices shrink almost to a point until a clip
            // shows it.
            inverseBinds.push_back(glm::translate(glm::mat4(1), -bone.position));
        }
        skin.inverseBindMatrices = AddAccessor(inverseBinds, TINYGLTF_TYPE_MAT4);
        // Joint indices are bytes, so bone indices must stay below 256. The second is zeroed when
        // it has no influence.
        primitive.attributes["JOINTS_0"] = AddByteAttribute(
            [&](const Vertex& v) { return glm::u8vec4(v.bones.x, v.weight < 1 ? v.bones.y : 0, 0, 0); }, false);
        primitive.attributes["WEIGHTS_0"] = AddByteAttribute([](const Vertex& v) {
            // The second weight is what the first leaves of 255. Rounding both would break the
            // sum: .5 gives 128 twice, which is 256, instead of 128 and 127.
            const int first = Bytes(glm::vec4(v.weight)).x;
            return glm::u8vec4(first, 255 - first, 0, 0);
        });
    }

    int AddIndices()
    {
        std::vector<unsigned> indices(model.mesh.indices.size());
        // Reorders triangles but doesn't renumber vertices, so the attributes need no matching
        // change.
        meshopt_optimizeVertexCache(indices.data(), model.mesh.indices.data(), indices.size(),
                                    model.mesh.vertices.size());
        // glTF reserves the highest value of an index type. With 65,534 vertices the highest index
        // is 65,533, which still fits 16 bits.
        if (model.mesh.vertices.size() >= 0xffff)
            return AddAccessor(indices, TINYGLTF_TYPE_SCALAR, TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT);
        return AddAccessor(std::vector<uint16_t>(indices.begin(), indices.end()), TINYGLTF_TYPE_SCALAR,
                           TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT);
    }

    void AddMesh()
    {
        tinygltf::Primitive primitive;
        primitive.mode = TINYGLTF_MODE_TRIANGLES;
        primitive.indices = AddIndices();
        auto& attributes = primitive.attributes;
        attributes["POSITION"] =
            AddAccessor(OfVertices([](const Vertex& v) { return v.position; }), TINYGLTF_TYPE_VEC3);
        Bounds bounds;
        for (const Vertex& vertex : model.mesh.vertices)
            bounds.Add(vertex.position);
        // glTF requires limits for positions. Set them while the position accessor is still the
        // last one.
        file.accessors.back().minValues = {bounds.low.x, bounds.low.y, bounds.low.z};
        file.accessors.back().maxValues = {bounds.high.x, bounds.high.y, bounds.high.z};
        attributes["NORMAL"] = AddAccessor(OfVertices([](const Vertex& v) { return v.normal; }), TINYGLTF_TYPE_VEC3);
        attributes["COLOR_0"] = AddByteAttribute([](const Vertex& v) { return Bytes({v.colour, v.openness}); });
        attributes["_SURFACE"] = AddByteAttribute([](const Vertex& v) {
            return Bytes({v.team, v.glow, v.gloss, v.outline});
        });

        tinygltf::Node node;
        node.name = "mesh";
        node.mesh = 0;
        // The skin's attributes must be in `primitive` before it is copied into the mesh below.
        if (!model.bones.empty()) {
            AddSkin(primitive);
            node.skin = 0;
        }
        file.meshes.emplace_back().primitives.push_back(primitive);
        file.scenes[0].nodes.push_back(int(file.nodes.size()));
        file.nodes.push_back(node);
    }

    int AddTimes(float seconds, size_t count)
    {
        std::vector<float> times;
        // `count` must be at least 2, or this divides by 0. For 2 seconds and 5 keys the times are
        // 0, .5, 1, 1.5 and 2.
        for (size_t i = 0; i < count; ++i)
            times.push_back(seconds * i / (count - 1));
        const int accessor = AddAccessor(times, TINYGLTF_TYPE_SCALAR);
        file.accessors.back().minValues = {0};
        file.accessors.back().maxValues = {times.back()};
        return accessor;
    }

    // Every clip sets everything that any clip of the model moves, so that no bone keeps its pose from an earlier clip.
    template <class T>
    void AddChannel(const Clip& clip, size_t bone, T BonePose::*member, const char* path, glm::ivec2 times)
    {
        const auto moves = [&](const Clip& some, const T& from) {
            return std::ranges::any_of(some.frames, [&](const Pose& pose) { return pose[bone].*member != from; });
        };
        if (std::ranges::none_of(model.clips, [&](const Clip& some) { return moves(some, rest[bone].*member); }))
            return;
        // Still means equal to this clip's own first frame, not to the rest pose. Two equal keys,
        // at the start and the end, are then enough.
        const bool still = !moves(clip, clip.frames[0][bone].*member);
        std::vector<T> values;
        for (const Pose& pose : std::span(clip.frames).first(still ? 2 : clip.frames.size()))
            values.push_back(pose[bone].*member);

        tinygltf::Animation& animation = file.animations.back();
        tinygltf::AnimationChannel& channel = animation.channels.emplace_back();
        channel.sampler = int(animation.samplers.size());
        channel.target_node = int(bone);
        channel.target_path = path;
        tinygltf::AnimationSampler& sampler = animation.samplers.emplace_back();
        sampler.input = still ? times.x : times.y;
        sampler.output = AddAccessor(values, T::length() == 4 ? TINYGLTF_TYPE_VEC4 : TINYGLTF_TYPE_VEC3);
    }

    void AddClip(const Clip& clip)
    {
        static_assert(offsetof(glm::quat, w) == 3 * sizeof(float), "glTF stores x, y, z, w");
        tinygltf::Value::Object extras{{"loop", tinygltf::Value(clip.loop)}};
        if (clip.hitSeconds)
            extras["hit"] = tinygltf::Value(double(*clip.hitSeconds));
        // `AddChannel` adds to the last animation, so this one must exist before the loop.
        file.animations.emplace_back().name = clip.name;
        file.animations.back().extras = tinygltf::Value(extras);

        // Shared by all channels of the clip: x has the start and the end, y has each frame.
        const glm::ivec2 times{AddTimes(clip.seconds, 2), AddTimes(clip.seconds, clip.frames.size())};
        for (size_t bone = 0; bone < model.bones.size(); ++bone) {
            AddChannel(clip, bone, &BonePose::position, "translation", times);
            AddChannel(clip, bone, &BonePose::rotation, "rotation", times);
            AddChannel(clip, bone, &BonePose::scale, "scale", times);
        }
    }

    const Model& model;
    const Pose rest;
    tinygltf::Model file;
};

} // namespace

std::string WriteGlb(const Model& model)
{
    return GltfWriter(model).Write();
}

} // namespace Baker
