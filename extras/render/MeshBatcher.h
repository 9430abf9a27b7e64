#pragma once
// Merges the meshes below its object into a few children, one for each lightmap and with a submesh for each material,
// and destroys the objects that they came from. For objects that never move. A tool that builds levels calls it before
// it saves one; the packer already merges the models of this game's levels.

#include "graphics/cameras/MeshRenderer.h"

class MeshBatcher2 : public Engine::Component
{
public:
    static constexpr size_t MOST_VERTICES = 65000; // of a merged mesh, unless one source has more

    // Batches every object below the given one whose name contains "MergeGroup".
    static void FindAndMerge(Engine::SceneObject& object);

    void Batch();
    std::vector<int> GetLightmapIndicies() const; // in the order in which they occur

    static bool MeshIsFlipped(const Engine::SceneObject& object);
    static void CalculateMeshTangents(Engine::Mesh& mesh, const std::vector<glm::vec3>& vertexScales);

private:
    struct Merged;

    void BatchLightmapIndex(int index);
    void Append(const Engine::MeshRenderer& source, Merged& merged) const;
    void MakeMeshChild(Merged merged, int lightmapIndex);

    std::vector<Engine::Handle<Engine::MeshRenderer>> renderersToRemove;
};

// Lines for the log of a tool.
struct MeshBatcherLog
{
    struct MeshBatcherLogItem
    {
        std::string logInfo;
        std::string id;
    };

    static inline std::vector<MeshBatcherLogItem> meshBatcherLog;

    static void Log(std::string text, std::string id = {})
    {
        meshBatcherLog.push_back({std::move(text), std::move(id)});
    }
    static void Clear() { meshBatcherLog.clear(); }
};
