#pragma once
// The one mesh of a root canvas and the draw calls into which it falls. Lives as long as its canvas, and allocates
// nothing once its lists have grown.
//
// A draw call has one texture, since on a software driver every further texture would cost time for each pixel. Calls
// are few all the same: quads join an earlier call with their texture whenever nothing that is drawn in between lies
// under them. So a grid of cards takes as many calls as one card.
//
// A graphic that changes within the place it had is rewritten where it stands. After any other change, the mesh is put
// together anew from the quads that the graphics keep.

#include "canvas/Graphic.h"
#include "canvas/drawing/CanvasWalk.h"

namespace Engine {

class CanvasBatch
{
public:
    void Update(const Canvas& root);
    void AddDraws(DrawList& list, const glm::mat4& toWorld) const;

private:
    // A graphic that can be seen.
    struct Item
    {
        Graphic* graphic; // may have gone since, so it is only compared
        uint64_t version;
        CanvasState state;
        Rect box; // around its quads, before masks
        int sequence;
    };

    struct Call
    {
        int order;
        const Material* material;
        const Texture* texture;
        int quadCount = 0;
        int firstQuad = 0; // its place among the indices
    };

    // Consecutive quads of one item with one texture.
    struct Run
    {
        int call;
        int firstQuad; // its place among the vertices
        int quadCount; // includes the spare ones
    };

    // Where an item stands in the mesh.
    struct Slot
    {
        int firstRun;
        int runCount;
        Rect claimed; // what it may cover without getting in the way of a later call
    };

    void Gather(const Canvas& root);
    void Consider(Graphic& graphic, const Rect& area, CanvasState state);
    void Build(Graphic& graphic, const Rect& area) const;
    void DropCovered();
    bool Patch();
    bool PatchItem(const Item& item, const Slot& slot);
    void Assemble();
    void Append(const Item& item);
    int ChooseCall(const Call& wanted, const Rect& claimed);
    void WriteIndices();

    static constexpr int GRID_SIDE = 48;

    uint64_t changesSeen = 0;
    bool mustLook = true; // look for changes in the next frame, although none was counted
    Rect screen;
    float scale = 1;

    std::vector<Item> items;
    std::vector<Item> previous;
    std::vector<Slot> slots; // one for each item
    std::vector<Run> runs;
    std::vector<Call> calls;
    std::vector<Vertex> scratch;
    std::array<std::array<int16_t, GRID_SIDE>, GRID_SIDE> topCall; // the last call to draw in each cell of the screen
    int quadCount = 0;
    Mesh mesh;
};

} // namespace Engine
