#pragma once
// The mesh of a root canvas, and the calls that draw it. Lives as long as its canvas, and reuses its memory in each
// frame.
//
// A draw call has one texture, since on a software driver every further texture would cost time for each pixel. There
// are still few calls: a quad joins an earlier call with its texture if it covers nothing that is drawn in between. So
// a grid of cards takes as many calls as one card.
//
// If a changed graphic still fits into its old area and number of quads, only its part of the mesh is overwritten.
// After any other change, the mesh is assembled again from the quads that the graphics keep.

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
        Graphic* graphic; // in `previous` it may be destroyed by now, so it is only compared there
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
        int firstQuad = 0; // its position in the index buffer, in quads
    };

    // Consecutive quads of one item with one texture.
    struct Run
    {
        int call;
        int firstQuad; // its position in the vertex buffer, in quads
        int quadCount; // includes spare quads
    };

    // The part of the mesh that belongs to an item.
    struct Slot
    {
        int firstRun;
        int runCount;
        Rect claimed; // the item can change within this area without needing another call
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
    bool mustLook = true; // look for changes in the next frame even if none was counted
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
