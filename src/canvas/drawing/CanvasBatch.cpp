/*
 * Turns the visible graphics of a root canvas into one mesh and a short list of draw calls. Update
 * gathers the items in drawing order, building the quads of those that need it, and compares them
 * with the items of the last update. Patch then overwrites changed parts in place, and if it
 * can't, Assemble lays out all vertices, assigns each run of quads to a call and writes the
 * indices. AddDraws only reads the result, so Update has to come first.
 */
#include "canvas/drawing/CanvasBatch.h"

#include "canvas/drawing/CanvasChanges.h"
#include "canvas/drawing/QuadWriter.h"

namespace Engine {

namespace {

// Canvas units by which a graphic may draw beyond its rectangle, as an overflowing text does. A graphic that is further
// off the screen isn't built.
constexpr float OVERHANG = 200;

// Given to a graphic once it has outgrown its run. A run of 3 quads that needs 4 is assembled
// again with 4 + 8 = 12, so later growth up to 12 can be patched.
constexpr int SPARE_QUADS = 8;

bool Covers(const Rect& outer, const Rect& inner)
{
    constexpr float SLACK = 0.01f;
    return inner.x >= outer.x - SLACK && inner.y >= outer.y - SLACK && inner.Max().x <= outer.Max().x + SLACK &&
           inner.Max().y <= outer.Max().y + SLACK;
}

const Material* MaterialOf(const Graphic& graphic)
{
    static const Material* const standard = Material::Shared("Tzor/UI/Regular").get();
    const Material* own = graphic.GetMaterial().Get();
    return own ? own : standard;
}

// Shrinks the quads to a point, so that the driver skips them.
void Collapse(Vertex* from, Vertex* to)
{
    for (; from < to; from++)
        from->position = {0, 0, 0};
}

size_t VerticesFor(size_t quads)
{
    // An upper bound: each quad may be written as up to MAX_PIECES pieces of 4 vertices.
    return 4 * QuadWriter::MAX_PIECES * quads;
}

} // namespace

void CanvasBatch::Update(const Canvas& root)
{
    if (changesSeen == CanvasChanges::Count() && scale == root.ScaleFactor() && !mustLook)
        return;
    changesSeen = CanvasChanges::Count();
    scale = root.ScaleFactor();
    const Rect before = std::exchange(screen, RectTransform::Of(root.Object()).LocalRect());
    // The old items are kept for Patch to compare with, and their vector's memory is used again in
    // the next update.
    std::swap(items, previous);
    Gather(root);
    // The grid behind the choice of calls is laid over the screen, so a new screen size needs a
    // new assembly. Patch may fail after overwriting some items; that does no harm, as Assemble
    // writes everything again.
    if (screen != before || !Patch())
        Assemble();
}

void CanvasBatch::Gather(const Canvas& root)
{
    items.clear();
    CanvasWalk walk(root, CanvasWalk::Faded::SKIP);
    walk.Run([this](Graphic& graphic, const RectTransform& rect, const CanvasState& state) {
        if (graphic.color.a * state.alpha > 0 && !state.clip.IsEmpty())
            Consider(graphic, rect.LocalRect(), state);
    });
    mustLook = walk.MetPlainObject();

    // The sort isn't stable, so the sequence keeps the order of the tree among items of equal
    // sorting order. DropCovered and ChooseCall both rely on items being in drawing order.
    const auto place = [](const Item& item) { return std::pair(item.state.order, item.sequence); };
    if (!std::ranges::is_sorted(items, {}, place))
        std::ranges::sort(items, {}, place);
    DropCovered();
}

void CanvasBatch::Consider(Graphic& graphic, const Rect& area, CanvasState state)
{
    Affine& map = state.toCanvas;
    if (!graphic.isBuilt || graphic.builtFor != area || graphic.builtAtScale != scale) {
        // The bounds of the quads aren't known before they are built, so the rectangle with its
        // overhang stands in for them. A graphic that is passed over here stays unbuilt and is
        // considered again in the next update.
        if (!map.Box(Rect::Between(area.Min() - OVERHANG, area.Max() + OVERHANG)).Overlaps(state.clip))
            return;
        Build(graphic, area);
    }
    // Moves the origin to a whole pixel, counted from the screen's corner. At scale 2 and a corner
    // at 0, both 10.3 and 10.4 become 10.5, so the state stays equal and such a small movement
    // needs no patch. Rotated or scaled graphics are left alone.
    if (graphic.built.snapToPixels && map.x == glm::vec2(1, 0) && map.y == glm::vec2(0, 1))
        map.origin = screen.Min() + glm::floor((map.origin - screen.Min()) * scale + 0.5f) / scale;
    const Rect box = map.Box(graphic.builtBounds);
    if (!box.IsEmpty() && box.Overlaps(state.clip))
        items.push_back({&graphic, graphic.version, state, box, static_cast<int>(items.size())});
}

void CanvasBatch::Build(Graphic& graphic, const Rect& area) const
{
    graphic.isBuilt = true;
    graphic.builtFor = area;
    graphic.builtAtScale = scale;
    // Patch compares versions, so this number makes it write the graphic again even if its state
    // is the same.
    graphic.version = CanvasChanges::NewVersion();
    graphic.built.quads.clear();
    graphic.BuildMesh(graphic.built);

    glm::vec2 min(INFINITY), max(-INFINITY);
    for (const Quad& quad : graphic.built.quads) {
        for (const glm::vec2& corner : quad.corners) {
            min = glm::min(min, corner);
            max = glm::max(max, corner);
        }
    }
    graphic.builtBounds = graphic.built.quads.empty() ? Rect() : Rect::Between(min, max);
}

void CanvasBatch::DropCovered()
{
    // A tilted graphic can't count, because its upright box is larger than what it really fills.
    const auto hidesAll = [this](const Item& item) {
        return item.graphic->opaque && item.graphic->color.a * item.state.alpha >= 1 && item.state.toCanvas.x.y == 0 &&
               Covers(item.box, screen) && Covers(item.state.clip, screen);
    };
    if (const auto last = std::find_if(items.rbegin(), items.rend(), hidesAll); last != items.rend())
        items.erase(items.begin(), last.base() - 1);
}

// Overwrites the changed graphics in the mesh. False if the whole mesh has to be assembled again.
bool CanvasBatch::Patch()
{
    // The slots are matched to the items by index, so the same graphics must come in the same
    // order. A changed sorting order would also need another call.
    const auto place = [](const Item& item) { return std::pair(item.graphic, item.state.order); };
    if (!std::ranges::equal(items, previous, {}, place, place))
        return false;
    for (size_t i = 0; i < items.size(); i++) {
        const bool isSame = items[i].version == previous[i].version && items[i].state == previous[i].state;
        if (!isSame && !PatchItem(items[i], slots[i]))
            return false;
    }
    return true;
}

bool CanvasBatch::PatchItem(const Item& item, const Slot& slot)
{
    // Later items chose their calls by this claim. Beyond it, the graphic could come to lie over
    // or under something in the wrong order.
    if (!Covers(slot.claimed, item.box.Intersection(item.state.clip)))
        return false;
    Graphic& graphic = *item.graphic;
    const std::vector<Quad>& quads = graphic.built.quads;
    const QuadWriter writer(graphic, item.state, item.box);
    if (scratch.size() < VerticesFor(quads.size()))
        scratch.resize(VerticesFor(quads.size()));

    auto quad = quads.begin();
    // The new quads must fall into the same sequence of textures as the old runs. A run whose
    // texture no longer comes up takes no quads and is collapsed.
    for (const Run& run : std::span(runs).subspan(slot.firstRun, slot.runCount)) {
        const Call& call = calls[run.call];
        Vertex* end = scratch.data();
        for (; quad != quads.end() && quad->texture == call.texture; ++quad)
            end = writer.Write(*quad, end);
        if (end - scratch.data() > 4 * run.quadCount) {
            graphic.spareQuads = SPARE_QUADS;
            return false;
        }
        if (call.material != MaterialOf(graphic))
            return false;
        Vertex* const place = mesh.vertices.data() + 4 * run.firstQuad;
        Collapse(std::copy(scratch.data(), end, place), place + 4 * run.quadCount);
        mesh.VerticesChanged(4 * run.firstQuad, 4 * run.quadCount);
    }
    // Quads are left over if a texture is new or has moved in the sequence.
    return quad == quads.end();
}

void CanvasBatch::Assemble()
{
    slots.clear();
    runs.clear();
    calls.clear();
    topCall = {};
    quadCount = 0;
    for (const Item& item : items)
        Append(item);
    mesh.vertices.resize(4 * quadCount);
    WriteIndices();
    mesh.Changed();
}

void CanvasBatch::Append(const Item& item)
{
    const Graphic& graphic = *item.graphic;
    const std::vector<Quad>& quads = graphic.built.quads;
    const QuadWriter writer(graphic, item.state, item.box);

    // The graphic's whole rectangle is claimed, so that a text or a fill can change within it.
    const Rect claimed = item.box.Union(item.state.toCanvas.Box(graphic.builtFor)).Intersection(item.state.clip);
    slots.push_back({static_cast<int>(runs.size()), 0, claimed});

    for (auto quad = quads.begin(); quad != quads.end(); slots.back().runCount++) {
        // Makes room for the worst case before the pointers below are taken, since a resize would
        // make them invalid. Assemble cuts off the excess at the end.
        const size_t needed = 4 * (quadCount + graphic.spareQuads) + VerticesFor(quads.end() - quad);
        if (mesh.vertices.size() < needed)
            mesh.vertices.resize(needed);

        const Texture* texture = quad->texture;
        Vertex* const first = mesh.vertices.data() + 4 * quadCount;
        Vertex* end = first;
        for (; quad != quads.end() && quad->texture == texture; ++quad)
            end = writer.Write(*quad, end);
        Collapse(end, end + 4 * graphic.spareQuads);

        const int count = static_cast<int>(end - first) / 4 + graphic.spareQuads;
        // All runs of an item claim the same area, so with textures A, B, A the third run can't
        // join the first one's call and slip below B.
        const int call = ChooseCall({item.state.order, MaterialOf(graphic), texture}, claimed);
        runs.push_back({call, quadCount, count});
        calls[call].quadCount += count;
        quadCount += count;
    }
}

// Returns the index of the call that draws a graphic: the first one like `wanted`, or a new one. The search begins at
// the last call that draws in the claimed area, since that call would cover whatever an earlier one draws.
int CanvasBatch::ChooseCall(const Call& wanted, const Rect& claimed)
{
    // On a screen 1920 wide that begins at 0, x = 960 falls into column 24 of 48. Points off the
    // screen count for the cells at its edge.
    const auto cell = [this](glm::vec2 point) {
        return glm::ivec2(glm::clamp((point - screen.Min()) / screen.Size() * float(GRID_SIDE), 0.f, GRID_SIDE - 1.f));
    };
    const glm::ivec2 min = cell(claimed.Min()), max = cell(claimed.Max());

    // An untouched cell also holds 0, which just lets the search begin at the first call.
    int16_t call = 0;
    for (int y = min.y; y <= max.y; y++)
        for (int x = min.x; x <= max.x; x++)
            call = std::max(call, topCall[y][x]);

    const auto fits = [&wanted](const Call& other) {
        return other.texture == wanted.texture && other.material == wanted.material && other.order == wanted.order;
    };
    // If calls 0 to 3 have textures A, B, C, A and call 2 is the last in the area, a graphic with
    // A joins call 3, not call 0.
    call = static_cast<int16_t>(std::find_if(calls.begin() + call, calls.end(), fits) - calls.begin());
    if (call == std::ssize(calls))
        calls.push_back(wanted);

    // The call is never lower than what these cells held, so they can be overwritten without a
    // comparison.
    for (int y = min.y; y <= max.y; y++)
        std::fill(&topCall[y][min.x], &topCall[y][max.x] + 1, call);
    return call;
}

void CanvasBatch::WriteIndices()
{
    // Each call's quadCount begins again at 0, and grows below as the indices of the call's runs are written.
    int next = 0;
    // Calls with 5, 3 and 4 quads begin at 0, 5 and 8.
    for (Call& call : calls)
        call.firstQuad = std::exchange(next, next + std::exchange(call.quadCount, 0));

    mesh.indices.resize(6 * quadCount);
    for (const Run& run : runs) {
        Call& call = calls[run.call];
        // A call's runs may lie apart in the vertex buffer; its indices bring them together, so
        // one range draws them. A quad at vertices 8 to 11 gets 8, 9, 10, 8, 10, 11.
        uint32_t* index = mesh.indices.data() + 6 * (call.firstQuad + call.quadCount);
        call.quadCount += run.quadCount;
        for (uint32_t first = 4 * run.firstQuad, end = first + 4 * run.quadCount; first < end; first += 4)
            for (const uint32_t corner : {0, 1, 2, 0, 2, 3})
                *index++ = first + corner;
    }
}

void CanvasBatch::AddDraws(DrawList& list, const glm::mat4& toWorld) const
{
    Draw draw;
    draw.mesh = &mesh;
    draw.toWorld = toWorld;
    for (const Call& call : calls) {
        // Counted in indices: a call of 3 quads that begins at quad 5 has the range {30, 18}.
        draw.range = {6 * call.firstQuad, 6 * call.quadCount};
        draw.material = call.material;
        draw.texture = call.texture;
        draw.sortingOrder = call.order;
        list.Add(draw);
    }
}

} // namespace Engine
