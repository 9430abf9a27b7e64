#pragma once
// The base of every component that cameras draw: meshes, canvases, particles, trails. While it is active, each camera
// that sees its object's layer asks it for its draws:
//
//     void Ribbon::Collect(DrawList& list)
//     {
//         list.Add({.mesh = &mesh, .range = mesh.All(), .material = material.get()});
//     }
//
// Opaque draws come first. The others are drawn by sorting order, then by queue, then from far to near, and otherwise
// in the order in which they were added.

#include "engine/Asset.h"
#include "engine/scene/Component.h"
#include "graphics/images/Texture.h"
#include "graphics/materials/Material.h"
#include "graphics/meshes/Mesh.h"

#include <span>

namespace Engine {

class Camera;
class Renderer;

// A mesh that a renderer wants drawn. Nothing that a Draw points to may change before the camera has drawn it.
struct Draw
{
    const Mesh* mesh = nullptr;
    SubMesh range;
    const Material* material = nullptr;
    const Texture* texture = nullptr;          // replaces the material's "_MainTex"
    const PropertyBlock* properties = nullptr; // replaces the renderer's
    glm::mat4 toWorld{1};
    std::optional<Rect> scissor;     // in the camera's viewport: 0 to 1 from the bottom left
    std::optional<int> sortingOrder; // replaces the renderer's
    // The world position by which the draw is sorted; if unset, the position of the renderer's object.
    std::optional<glm::vec3> center;

    // For many small meshes in world space, like those of particles: the camera joins consecutive draws with the same
    // material, texture and property block into one call. Their meshes need no call of Mesh::Changed.
    bool joinable = false;
};

// Collects the draws for one camera's picture.
class DrawList
{
public:
    const Camera& GetCamera() const { return *camera; }
    bool Sees(const Bounds& inWorld) const;

    // False while draws are only counted. Work that only changes the pixels can then be skipped.
    bool IsDrawn() const { return drawn; }

    // A draw without a material or triangles is dropped.
    void Add(const Draw& draw);

private:
    friend class CameraPass;

    struct Entry
    {
        Draw draw;
        const Renderer* renderer;
        float distance;
    };

    const Camera* camera = nullptr;
    const Renderer* renderer = nullptr; // the renderer that is being asked for its draws
    glm::mat4 view{1};
    std::array<glm::vec4, 6> planes{};
    bool drawn = false;
    std::vector<Entry> entries;
};

class Renderer : public Component
{
public:
    std::vector<AssetRef<Material>> materials; // one for each submesh
    int sortingOrder = 0;
    bool castsShadows = true;
    bool receivesShadows = true;
    PropertyBlock properties;

    // The index of the mesh's lightmap in Graphics::lightmaps; -1: none. The place in the lightmap is the vertex's uv2,
    // scaled by x and y of lightmapScaleOffset and moved by its z and w.
    int lightmapIndex = -1;
    glm::vec4 lightmapScaleOffset{1, 1, 0, 0};

    ~Renderer() override;

    Material* FirstMaterial() const; // null if there is none
    void SetMaterial(AssetRef<Material> material) { materials = {std::move(material)}; }

    template <class F> static void Fields(F& f)
    {
        f("materials", &Renderer::materials);
        f("sortingOrder", &Renderer::sortingOrder);
        f("castsShadows", &Renderer::castsShadows);
        f("receivesShadows", &Renderer::receivesShadows);
        f("lightmapIndex", &Renderer::lightmapIndex);
        f("lightmapScaleOffset", &Renderer::lightmapScaleOffset);
    }

protected:
    // An override must not add, remove, enable or disable renderers.
    virtual void Collect(DrawList& list) = 0;

    // By default the layer of the object decides. A canvas overrides this, since it belongs to one camera.
    virtual bool IsSeenBy(const Camera& camera) const;

    // Subclasses that override OnEnable or OnDisable must call this class's version.
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class CameraPass;

    static std::vector<Renderer*>& Enabled(); // in the order in which they were enabled

    bool isListed = false;
};

} // namespace Engine
