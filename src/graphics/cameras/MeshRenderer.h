#pragma once
// Draws a mesh where its object is, each submesh with the material of the same index, or with the last material if
// there are fewer materials.

#include "graphics/cameras/Renderer.h"

namespace Engine {

class MeshRenderer : public Renderer
{
public:
    AssetRef<Mesh> mesh;

    // Drawn in place of the mesh while Quality asks for low detail; may be none.
    AssetRef<Mesh> lowDetailMesh;

    const Mesh* ShownMesh() const; // null if there is none
    virtual Bounds WorldBounds() const;

    template <class F> static void Fields(F& f)
    {
        Renderer::Fields(f);
        f("mesh", &MeshRenderer::mesh);
        f("lowDetailMesh", &MeshRenderer::lowDetailMesh);
    }

protected:
    void Collect(DrawList& list) override;
    void AddSubMeshes(DrawList& list, const Mesh& shown, const glm::mat4& toWorld) const;
};

// Draws a mesh that is bent by bones. The bones are objects, usually of the same model, that clips move. The mesh is
// posed once a frame, however many passes draw it.
class SkinnedMeshRenderer : public MeshRenderer
{
public:
    std::vector<Handle<SceneObject>> bones; // in the order of the mesh's bind poses

    Bounds WorldBounds() const override; // exact for the current pose, but too slow to be called in every frame
    void Pose(Mesh& into) const;         // writes the mesh in its current pose, in world space

    template <class F> static void Fields(F& f)
    {
        MeshRenderer::Fields(f);
        f("bones", &SkinnedMeshRenderer::bones);
    }

private:
    void Collect(DrawList& list) override;

    glm::mat4 BoneMatrix(const Mesh& shown, size_t index) const;
    void MoveVertices(const Mesh& shown, Mesh& into) const;

    Mesh posed;
    const Mesh* posedFrom = nullptr;
};

} // namespace Engine
