/*
 * Turns a glTF file, binary or text, into a Template with objects, renderers, materials and clips.
 * GltfFile parses it and checks accessors while turning them into numbers; ModelReader builds from
 * that, first the nodes, then the renderers, then the clips, because bones and tracks look up
 * objects by node number. glTF is right-handed, and the result is mirrored in x, so positions,
 * normals, rotations, bind poses, the order of corners and clip keys must all be flipped in the
 * same way. LoadModel adds the model's name to what goes wrong.
 */
#include "graphics/meshes/Model.h"

#include "animation/ClipPlayer.h"
#include "graphics/cameras/MeshRenderer.h"

#define GLM_ENABLE_EXPERIMENTAL // for matrix_decompose.hpp
#include <glm/gtx/matrix_decompose.hpp>
#include <tiny_gltf.h>

#include <cstring>
#include <numeric>

namespace Engine {
namespace {

constexpr std::string_view MODEL_SHADER = "Tzor/Character/Character Ultimate";

glm::vec3 MirroredVector(const glm::vec3& vector)
{
    return {-vector.x, vector.y, vector.z};
}

// Mirroring x keeps turns about x and reverses those about y and z: 90 degrees about y, (0, 0.707,
// 0, 0.707), becomes -90 degrees, (0, -0.707, 0, 0.707). glTF puts w last, while glm's constructor
// takes it first.
glm::quat MirroredRotation(const glm::vec4& xyzw)
{
    return glm::normalize(glm::quat(xyzw.w, xyzw.x, -xyzw.y, -xyzw.z));
}

// The mirror is its own inverse. The right one takes a mirrored point back to the file's space,
// the matrix acts there, and the left one mirrors the result.
glm::mat4 MirroredMatrix(const glm::mat4& matrix)
{
    const glm::mat4 mirror = Compose({0, 0, 0}, NO_ROTATION, {-1, 1, 1});
    return mirror * matrix * mirror;
}

// Parts that the file leaves out keep the fallback: {1, 2, 3} over zeros gives (1, 2, 3, 0), and
// an empty list gives the fallback itself.
glm::vec4 NumbersOr(const std::vector<double>& numbers, glm::vec4 fallback)
{
    std::copy_n(numbers.begin(), std::min<size_t>(numbers.size(), 4), &fallback.x);
    return fallback;
}

// Copies nested values recursively. Whole numbers become doubles too, and kinds without a
// counterpart here become null.
Json::Value ExtrasToJson(const tinygltf::Value& value)
{
    if (value.IsObject()) {
        boost::json::object object;
        for (const std::string& key : value.Keys())
            object[key] = ExtrasToJson(value.Get(key));
        return object;
    }
    if (value.IsArray()) {
        boost::json::array array;
        for (size_t index = 0; index < value.ArrayLen(); ++index)
            array.push_back(ExtrasToJson(value.Get(static_cast<int>(index))));
        return array;
    }
    if (value.IsString())
        return boost::json::string(value.Get<std::string>());
    if (value.IsBool())
        return value.Get<bool>();
    return value.IsNumber() ? Json::Value(value.GetNumberAsDouble()) : Json::Value();
}

// Copies the bytes, since they may not be aligned for T. Normalised integers are divided by their
// type's maximum: 255 as uint8_t gives 1. For int8_t, -128 / 127 falls just below -1 and is raised
// to it. Floats ignore the flag.
template <class T> double ReadComponent(const unsigned char* bytes, bool normalised)
{
    T value;
    std::memcpy(&value, bytes, sizeof value);
    return normalised && std::is_integral_v<T> ? std::max(-1.0, 1.0 * value / std::numeric_limits<T>::max()) : value;
}

// A parsed file. Every index and length in it is checked before it is followed.
class GltfFile : public tinygltf::Model
{
public:
    explicit GltfFile(std::string_view bytes)
    {
        tinygltf::TinyGLTF parser;
        parser.SetFsCallbacks({}); // a model may not name other files
        // Keeps the images as compressed bytes. Only those that a material uses are decoded later,
        // in TextureAt.
        parser.SetImageLoader([](tinygltf::Image* image, int, std::string*, std::string*, int, int,
                                 const unsigned char* data, int size,
                                 void*) { return image->image.assign(data, data + size), true; },
                              nullptr);
        std::string error, warning;
        const auto size = static_cast<unsigned>(bytes.size());
        const auto* data = reinterpret_cast<const unsigned char*>(bytes.data());
        if (!(bytes.starts_with("glTF") ? parser.LoadBinaryFromMemory(this, &error, &warning, data, size)
                                        : parser.LoadASCIIFromString(this, &error, &warning, bytes.data(), size, "")))
            throw std::runtime_error(error.substr(0, error.find('\n')));
    }

    // All numbers of the accessor's elements, one after the other.
    std::vector<double> Numbers(int accessorIndex) const
    {
        static const std::map<int, double (*)(const unsigned char*, bool)> readers{
            {TINYGLTF_COMPONENT_TYPE_BYTE, ReadComponent<int8_t>},
            {TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE, ReadComponent<uint8_t>},
            {TINYGLTF_COMPONENT_TYPE_SHORT, ReadComponent<int16_t>},
            {TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT, ReadComponent<uint16_t>},
            {TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT, ReadComponent<uint32_t>},
            {TINYGLTF_COMPONENT_TYPE_FLOAT, ReadComponent<float>},
        };
        // An index that the file leaves out is -1, which at() sees as a huge number, so it throws
        // std::out_of_range. LoadModel turns that into its own message.
        const tinygltf::Accessor& accessor = accessors.at(accessorIndex);
        const tinygltf::BufferView& view = bufferViews.at(accessor.bufferView);
        const std::vector<unsigned char>& data = buffers.at(view.buffer).data;
        // Comes before the size is asked for, so that a component type without a reader throws
        // here.
        const auto read = readers.at(accessor.componentType);
        const size_t size = tinygltf::GetComponentSizeInBytes(accessor.componentType);
        const size_t width = tinygltf::GetNumComponentsInType(accessor.type);
        // A stride of 0 means that elements follow each other directly: three floats give 4 * 3 =
        // 12.
        const size_t stride = view.byteStride ? view.byteStride : size * width;
        const size_t start = view.byteOffset + accessor.byteOffset;
        // Count, stride and start are first limited by the buffer's size, so that the sum after
        // them isn't made from absurd values. The last element needs only its own bytes, not a
        // full stride: 3 elements of 12 bytes, 20 apart from byte 8, end at 8 + 2 * 20 + 12 = 60.
        if (accessor.sparse.isSparse || std::max({accessor.count, stride, start}) > data.size() ||
            (accessor.count > 0 && start + (accessor.count - 1) * stride + size * width > data.size()))
            throw std::runtime_error("an accessor is sparse or reaches beyond its buffer");

        std::vector<double> numbers;
        numbers.reserve(accessor.count * width);
        for (size_t element = 0; element < accessor.count; ++element)
            for (size_t part = 0; part < width; ++part)
                numbers.push_back(read(&data[start + element * stride + part * size], accessor.normalized));
        return numbers;
    }

    // The accessor's elements as vectors. If they have only three parts, the fourth is 1.
    std::vector<glm::vec4> Vectors(int accessorIndex) const
    {
        const std::vector<double> numbers = Numbers(accessorIndex);
        const size_t width = tinygltf::GetNumComponentsInType(accessors[accessorIndex].type);
        // The defaults fill what narrower elements lack, so a colour without alpha is opaque.
        // Parts beyond the fourth are dropped.
        std::vector<glm::vec4> vectors(numbers.size() / width, {0, 0, 0, 1});
        for (size_t index = 0; index < vectors.size(); ++index)
            std::copy_n(&numbers[index * width], std::min<size_t>(width, 4), &vectors[index].x);
        return vectors;
    }

    // The primitives become submeshes of one mesh, in their order, which AddRenderer follows for
    // the materials. The skin comes from the node, so the same mesh can give different results for
    // different nodes.
    std::shared_ptr<Mesh> ReadMesh(const tinygltf::Node& node) const
    {
        auto mesh = std::make_shared<Mesh>();
        mesh->name = meshes.at(node.mesh).name;
        // Mesh starts with true here; AppendPrimitive switches it on once a primitive brings
        // colours.
        mesh->hasColors = false;
        for (const tinygltf::Primitive& primitive : meshes[node.mesh].primitives)
            AppendPrimitive(primitive, node.skin >= 0, *mesh);
        if (node.skin < 0)
            return mesh;

        const tinygltf::Skin& skin = skins.at(node.skin);
        const auto numbers = skin.inverseBindMatrices < 0 ? std::vector<double>() : Numbers(skin.inverseBindMatrices);
        for (size_t bone = 0; bone < skin.joints.size(); ++bone) {
            // Stays the identity if the skin has no matrices. If it has too few, at() below
            // throws.
            glm::mat4 pose(1);
            // Both sides store columns one after the other: part 13 goes to pose[3][1], the y of
            // the translation.
            for (int part = 0; part < 16 && !numbers.empty(); ++part)
                pose[part / 4][part % 4] = static_cast<float>(numbers.at(bone * 16 + part));
            mesh->bindPoses.push_back(MirroredMatrix(pose));
        }
        return mesh;
    }

private:
    void AppendPrimitive(const tinygltf::Primitive& primitive, bool skinned, Mesh& mesh) const
    {
        if (primitive.mode != TINYGLTF_MODE_TRIANGLES || !primitive.attributes.contains("POSITION"))
            throw std::runtime_error("a mesh isn't made of triangles");
        // Vertices of earlier primitives come first, so this one's indices are shifted: with 100
        // vertices already there, its index 5 becomes 105.
        const size_t base = mesh.vertices.size();
        const size_t count = Vectors(primitive.attributes.at("POSITION")).size();
        mesh.vertices.resize(base + count);
        // Stays empty without a skin, which makes read skip the joints and weights below.
        mesh.skin.resize(skinned ? base + count : 0);

        // Tells whether the attribute was there. One with fewer elements than there are positions
        // throws at values.at; vertices without the attribute keep their defaults.
        const auto read = [&](const char* attribute, auto& list, const auto& store) {
            const auto found = primitive.attributes.find(attribute);
            if (found == primitive.attributes.end() || list.empty())
                return false;
            const std::vector<glm::vec4> values = Vectors(found->second);
            for (size_t index = 0; index < count; ++index)
                store(list[base + index], values.at(index));
            return true;
        };
        auto& vertices = mesh.vertices;
        read("POSITION", vertices, [](Vertex& to, glm::vec4 value) { to.position = MirroredVector(value); });
        read("NORMAL", vertices, [](Vertex& to, glm::vec4 value) { to.normal = MirroredVector(value); });
        // In glTF, v runs down from the top of the image; here it runs up, so 0.25 becomes 0.75.
        read("TEXCOORD_0", vertices, [](Vertex& to, glm::vec4 value) { to.uv = {value.x, 1 - value.y}; });
        read("_SURFACE", vertices, [](Vertex& to, glm::vec4 value) { to.surface = ToPixel(value); });
        // With |=, read runs for each primitive. A short-circuiting || would skip it once the flag
        // is set, and later primitives would lose their values.
        mesh.hasUv2 |= read("TEXCOORD_1", vertices, [](Vertex& to, glm::vec4 v) { to.uv2 = {v.x, 1 - v.y}; });
        mesh.hasColors |= read("COLOR_0", vertices, [](Vertex& to, glm::vec4 value) { to.color = ToPixel(value); });
        read("JOINTS_0", mesh.skin, [](SkinWeights& to, glm::vec4 value) { to.bones = glm::clamp(value, 0.f, 255.f); });
        // Must follow JOINTS_0, because SetWeights reorders the bones that are already stored.
        read("WEIGHTS_0", mesh.skin, SetWeights);

        // Without an index list, the vertices are taken in their order, three for each triangle.
        std::vector<double> indices(count);
        if (primitive.indices >= 0)
            indices = Numbers(primitive.indices);
        else
            std::iota(indices.begin(), indices.end(), 0);
        // Added before the triangles, while the size of the list is still this submesh's first
        // index. Leftover indices are cut off as in the loop below: 7 give 7 / 3 * 3 = 6.
        mesh.subMeshes.push_back({static_cast<int>(mesh.indices.size()), static_cast<int>(indices.size() / 3 * 3)});
        for (size_t first = 0; first + 2 < indices.size(); first += 3) {
            // Two corners are swapped, since x is mirrored.
            for (const double index : {indices[first], indices[first + 2], indices[first + 1]}) {
                // Written as a negation so that NaN, which fails both comparisons, is rejected
                // too.
                if (!(index >= 0 && index < static_cast<double>(count)))
                    throw std::runtime_error("a triangle names a vertex that doesn't exist");
                mesh.indices.push_back(static_cast<uint32_t>(base + static_cast<size_t>(index)));
            }
        }
    }

    // The largest weight comes first, and takes what rounding leaves over.
    static void SetWeights(SkinWeights& to, glm::vec4 weights)
    {
        std::array order{0, 1, 2, 3};
        // Weights (0.2, 0.5, 0, 0.3) give the order 1, 3, 0, 2. Equal weights keep their slots'
        // order.
        std::ranges::stable_sort(order, std::greater(), [&](int slot) { return weights[slot]; });
        // A copy, because the loop overwrites to.bones while it still reads the old order.
        const glm::u8vec4 bones = to.bones;
        // The lower limit avoids a division by zero. If all weights are 0, they stay so, and the
        // first bone gets the full 255 below.
        const Pixel rounded = ToPixel(weights / std::max(weights.x + weights.y + weights.z + weights.w, 1e-6f));
        for (int slot = 0; slot < 4; ++slot) {
            to.bones[slot] = bones[order[slot]];
            to.weights[slot] = rounded[order[slot]];
        }
        to.weights[0] = static_cast<uint8_t>(255 - to.weights[1] - to.weights[2] - to.weights[3]);
    }
};

// Builds one model in one call of Read. The objects belong to the tree under the root; the list by
// node only points into it.
class ModelReader
{
public:
    ModelReader(std::string_view bytes, std::string_view lowDetailBytes) : file(bytes), objects(file.nodes.size())
    {
        if (!lowDetailBytes.empty())
            lowDetail.emplace(lowDetailBytes);
    }

    std::unique_ptr<SceneObject> Read(std::string_view name)
    {
        auto root = std::make_unique<SceneObject>(std::string(name));
        // A file that names no default scene has -1 here and gets its first scene. Without any
        // scene, at() throws.
        for (const int node : file.scenes.at(std::max(file.defaultScene, 0)).nodes)
            AddNode(node, *root);
        // A second pass, since a skin may name joints that come later in the tree. Nodes outside
        // the scene have no object and are skipped.
        for (size_t node = 0; node < objects.size(); ++node)
            if (objects[node] && file.nodes[node].mesh >= 0)
                AddRenderer(file.nodes[node], *objects[node]);
        for (const tinygltf::Animation& animation : file.animations) {
            // All clips share one player on the root, and a model without animations gets none.
            auto& player = root->GetOrAdd<ClipPlayer>();
            player.clips.emplace_back(ReadClip(animation));
        }
        return root;
    }

private:
    void AddNode(int index, SceneObject& parent)
    {
        const tinygltf::Node& node = file.nodes.at(index);
        if (objects[index])
            throw std::runtime_error("a node has two parents");
        SceneObject& object = Template::AddChild(parent, node.name.empty() ? fmt::format("node{}", index) : node.name);
        // Set before the children are visited: a node that turns up among its own descendants then
        // fails the check above, which ends the recursion.
        objects[index] = &object;

        glm::vec3 position = NumbersOr(node.translation, glm::vec4(0));
        glm::vec4 rotation = NumbersOr(node.rotation, {0, 0, 0, 1});
        glm::vec3 scale = NumbersOr(node.scale, glm::vec4(1));
        // A matrix replaces the three separate parts. What it holds of skew and perspective is
        // dropped.
        if (node.matrix.size() == 16) {
            glm::mat4 matrix;
            for (int part = 0; part < 16; ++part)
                matrix[part / 4][part % 4] = static_cast<float>(node.matrix[part]);
            glm::quat turn = NO_ROTATION;
            glm::vec3 skew;
            glm::vec4 perspective;
            glm::decompose(matrix, scale, turn, position, skew, perspective);
            // Back in glTF's order, so that both ways go through MirroredRotation.
            rotation = {turn.x, turn.y, turn.z, turn.w};
        }
        object.SetPosition(MirroredVector(position));
        object.SetRotation(MirroredRotation(rotation));
        // Needs no mirroring: it acts along the object's own axes, where the two flips cancel.
        object.SetScale(scale);
        for (const int child : node.children)
            AddNode(child, object);
    }

    void AddRenderer(const tinygltf::Node& node, SceneObject& object)
    {
        MeshRenderer* renderer = nullptr;
        if (node.skin >= 0) {
            auto& skinned = object.Add<SkinnedMeshRenderer>();
            // In the order of the skin's joints, as are the mesh's bind poses; the bone numbers in
            // the vertices count in this order.
            for (const int joint : file.skins.at(node.skin).joints)
                skinned.bones.emplace_back(objects.at(joint));
            renderer = &skinned;
        } else {
            renderer = &object.Add<MeshRenderer>();
        }

        // Nodes with the same mesh and skin share one Mesh. The skin is part of the key because
        // bind poses and weights depend on it.
        std::shared_ptr<Mesh>& mesh = meshes[{node.mesh, node.skin}];
        if (!mesh)
            mesh = file.ReadMesh(node);
        renderer->mesh = mesh;
        // One material for each submesh, in the same order. ReadMesh has already checked
        // node.mesh, now or for an earlier node.
        for (const tinygltf::Primitive& primitive : file.meshes[node.mesh].primitives)
            renderer->materials.emplace_back(MaterialAt(primitive.material));

        if (!lowDetail)
            return;
        // The two files are matched by node names. Only the mesh is taken from the other file; the
        // bones and materials set above stay in use.
        const auto twin = std::ranges::find(lowDetail->nodes, node.name, &tinygltf::Node::name);
        if (twin != lowDetail->nodes.end() && twin->mesh >= 0)
            renderer->lowDetailMesh = lowDetail->ReadMesh(*twin);
    }

    std::shared_ptr<Clip> ReadClip(const tinygltf::Animation& animation) const
    {
        auto clip = std::make_shared<Clip>();
        clip->name = animation.name;
        // Weights of morph targets are left out, and so are channels for nodes outside the scene.
        for (const tinygltf::AnimationChannel& channel : animation.channels)
            if (channel.target_path != "weights" && objects.at(channel.target_node))
                clip->AddTrack(ReadTrack(channel, animation.samplers.at(channel.sampler)));

        // The file's author can add {"loop": true, "hit": 0.4} to an animation: it then repeats,
        // and has an event at 0.4 on the scale of its keys.
        const tinygltf::Value& extras = animation.extras;
        if (extras.Has("loop") && extras.Get("loop").Get<bool>())
            clip->wrap = WrapMode::LOOP;
        if (extras.Has("hit"))
            clip->events.push_back({static_cast<float>(extras.Get("hit").GetNumberAsDouble()), MODEL_HIT_EVENT});
        return clip;
    }

    ClipTrack ReadTrack(const tinygltf::AnimationChannel& channel, const tinygltf::AnimationSampler& sampler) const
    {
        const bool moves = channel.target_path == "translation";
        const bool turns = channel.target_path == "rotation";
        ClipTrack track{.property = moves ? "position" : turns ? "orientation" : "scale"};
        // Built from the node upwards. The root has no parent, so its name is left out: spine
        // under hips gives "hips/spine".
        for (const SceneObject* object = objects[channel.target_node]; object->Parent(); object = object->Parent())
            track.path = track.path.empty() ? object->name : object->name + "/" + track.path;

        // In a spline's values, each key lies between its two tangents. The tangents are left out, and straight lines
        // join the keys.
        const bool spline = sampler.interpolation == "CUBICSPLINE";
        const std::vector<double> times = file.Numbers(sampler.input);
        const std::vector<glm::vec4> values = file.Vectors(sampler.output);
        for (size_t key = 0; key < times.size(); ++key) {
            const auto time = static_cast<float>(times[key]);
            // A step becomes a second key at the same time with the old value: a at 0 and b at 1
            // turn into a at 0, a at 1, b at 1, so the value jumps instead of sliding.
            if (sampler.interpolation == "STEP" && key > 0) {
                track.times.push_back(time);
                track.values.push_back(track.values.back());
            }
            // The same flips as for the resting pose in AddNode; otherwise an animated object
            // would leave its mirrored place.
            const glm::vec4 mirror = moves ? glm::vec4(-1, 1, 1, 1) : turns ? glm::vec4(1, -1, -1, 1) : glm::vec4(1);
            track.times.push_back(time);
            // Key 2 of a spline is at 2 * 3 + 1 = 7. If there are fewer values than times, at()
            // throws.
            track.values.push_back(values.at(spline ? key * 3 + 1 : key) * mirror);
        }
        // Equal times pass, as steps need them. A track without keys is rejected as well.
        if (track.times.empty() || !std::ranges::is_sorted(track.times))
            throw std::runtime_error("a clip's keys are out of order");
        return track;
    }

    // Primitives with the same index share one material. Those without a material have -1, which
    // gets an entry of its own.
    std::shared_ptr<Material> MaterialAt(int index)
    {
        std::shared_ptr<Material>& material = materials[index];
        if (material)
            return material;
        if (index < 0)
            return material = Material::Create(MODEL_SHADER);

        const tinygltf::Material& source = file.materials.at(index);
        // The extras can hold the same fields as a material file, such as color or keywords.
        // Anything but an object counts as empty.
        Json::Value description = ExtrasToJson(source.extras);
        if (!description.is_object())
            description.emplace_object();
        // emplace doesn't replace an existing key, so a shader in the extras wins. Next comes a
        // shader with the material's own name, and last the usual one for models.
        description.as_object().emplace("shader", Shader::Find(source.name) ? source.name : std::string(MODEL_SHADER));
        material = Material::FromJson(description, {});
        material->name = source.name;

        const auto& surface = source.pbrMetallicRoughness;
        // Multiplies the two colours, so that one from the extras or the shader's default tints
        // the file's factor instead of being lost.
        material->SetVector("_Color", material->GetVector("_Color") * NumbersOr(surface.baseColorFactor, glm::vec4(1)));
        if (surface.baseColorTexture.index >= 0)
            material->SetTexture("_MainTex", TextureAt(surface.baseColorTexture.index));
        if (source.normalTexture.index >= 0) {
            material->SetTexture("_NormalMap", TextureAt(source.normalTexture.index));
            // The texture alone isn't enough: the keyword selects the variant of the shader, if
            // the shader knows it.
            material->keywords.Set("NORMALMAP_ON", true);
        }
        return material;
    }

    std::shared_ptr<Texture> TextureAt(int index)
    {
        const tinygltf::Image& image = file.images.at(file.textures.at(index).source);
        auto picture = Picture::Decode({reinterpret_cast<const char*>(image.image.data()), image.image.size()});
        if (!picture)
            throw std::runtime_error("a texture is neither PNG nor JPEG");
        // The picture is moved into the texture. The file's sampler settings aren't read;
        // repeating is glTF's default.
        auto texture = std::make_shared<Texture>(std::move(*picture), image.name);
        texture->wrap = TextureWrap::REPEAT;
        return texture;
    }

    // Must be declared before objects, whose size is taken from it: members are initialised in the
    // order of their declaration.
    GltfFile file;
    std::optional<GltfFile> lowDetail;
    std::vector<SceneObject*> objects;                           // by node
    std::map<std::pair<int, int>, std::shared_ptr<Mesh>> meshes; // by mesh and skin
    std::map<int, std::shared_ptr<Material>> materials;
};

} // namespace

// std::out_of_range must be caught first, since it is a std::exception too. It comes from the at()
// calls, and its own text would tell the user nothing about the model. The reader ends with the
// expression, while the template keeps what it has built.
std::shared_ptr<Template> LoadModel(std::string_view name, std::string_view bytes, std::string_view lowDetailBytes)
{
    try {
        return std::make_shared<Template>(ModelReader(bytes, lowDetailBytes).Read(name));
    } catch (const std::out_of_range&) {
        throw std::runtime_error(fmt::format("the model {} refers to a part that it doesn't have", name));
    } catch (const std::exception& error) {
        throw std::runtime_error(fmt::format("the model {} is damaged: {}", name, error.what()));
    }
}

} // namespace Engine
