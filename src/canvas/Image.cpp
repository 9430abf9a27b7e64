/*
 * Turns sprites and textures into quads that fill a rectangle. An image first picks its area, then
 * adds the sprite whole, in nine slices or in tiles, and last cuts the result down to its fill
 * amount, by a straight edge or by a sector. The setters only store a value and mark the mesh
 * dirty; the quads are made later, in BuildMesh.
 */
#include "canvas/Image.h"

#include "engine/scene/ComponentClass.h"

namespace Engine {

static const ComponentClasses<Image, RawImage> imageClasses;

namespace {

// The largest rectangle of this shape that fits, with the spare room shared out by the pivot. A
// square shape of 50 in an area of 200 by 100 has factors 4 and 2 and becomes 100 by 100; a pivot
// of 0.5 leaves 50 free on each side, a pivot of 0 puts it at the left.
Rect WithAspect(const Rect& area, glm::vec2 shape, glm::vec2 pivot)
{
    const glm::vec2 factors = area.Size() / shape;
    const glm::vec2 size = shape * std::min(factors.x, factors.y);
    const glm::vec2 min = area.Min() + (area.Size() - size) * pivot;
    return Rect::Between(min, min + size);
}

Rect Grown(const Rect& area, glm::vec2 margin)
{
    return Rect::Between(area.Min() - margin, area.Max() + margin);
}

void AddWhole(QuadMesh& mesh, const Sprite& sprite, const Rect& inner)
{
    // The bleed is a margin in pixels outside the inner rectangle, and stretches with the sprite:
    // 2 pixels at one pixel per unit become 4 units if the sprite is drawn at twice its size.
    const Rect area = Grown(inner, sprite.bleed / sprite.pixelsPerUnit * inner.Size() / sprite.Size());
    mesh.Add(area.Min(), area.Max(), sprite.texture.get(), sprite.Uv().Min(), sprite.Uv().Max());
}

void AddSlices(QuadMesh& mesh, const Sprite& sprite, const Rect& inner, float borderScale, bool fillCenter)
{
    const glm::vec2 low(sprite.border.x, sprite.border.y), high(sprite.border.z, sprite.border.w);

    // Borders that don't fit shrink on both axes alike, so that round corners stay round.
    float unitsPerPixel = borderScale / sprite.pixelsPerUnit;
    // The borders include the bleed, which lies outside the inner rectangle and so needs no room
    // in it. Borders of 20 and 20 without bleed in a width of 30 give 30 / 40 = 0.75 units per
    // pixel, so each becomes 15 wide.
    for (const Axis axis : {HORIZONTAL, VERTICAL})
        if (const float pixels = low[axis] + high[axis] - 2 * sprite.bleed; pixels > 0)
            unitsPerPixel = std::min(unitsPerPixel, inner.Size()[axis] / pixels);
    // Must follow the loop, as the bleed shrinks together with the borders.
    const Rect area = Grown(inner, glm::vec2(sprite.bleed * unitsPerPixel));

    const Rect uv = sprite.Uv();
    const glm::vec2 uvPerPixel = uv.Size() / glm::vec2(sprite.area.width, sprite.area.height);
    const std::array places{area.Min(), area.Min() + low * unitsPerPixel, area.Max() - high * unitsPerPixel,
                            area.Max()};
    const std::array uvs{uv.Min(), uv.Min() + low * uvPerPixel, uv.Max() - high * uvPerPixel, uv.Max()};
    for (int row = 0; row < 3; row++) {
        for (int column = 0; column < 3; column++) {
            const glm::vec2 min(places[column].x, places[row].y), max(places[column + 1].x, places[row + 1].y);
            // Leaves out pieces without any width or height, such as the middle column when the
            // borders take up all the room.
            if (min.x < max.x && min.y < max.y && (fillCenter || row != 1 || column != 1))
                mesh.Add(min, max, sprite.texture.get(), {uvs[column].x, uvs[row].y},
                         {uvs[column + 1].x, uvs[row + 1].y});
        }
    }
}

// The piece of an upright quad that lies within `part`.
Quad PartOf(const Quad& quad, const Rect& part)
{
    // Texture coordinates run evenly from corner 0, the lowest, to corner 2, the highest. The quad
    // must have a width and a height, or this divides by 0.
    const auto uvAt = [&quad](glm::vec2 point) {
        return quad.uv[0] + (quad.uv[2] - quad.uv[0]) * (point - quad.corners[0]) / (quad.corners[2] - quad.corners[0]);
    };
    Quad piece = quad;
    piece.corners = {part.Min(), {part.x, part.Max().y}, part.Max(), {part.Max().x, part.y}};
    std::ranges::transform(piece.corners, piece.uv.begin(), uvAt);
    return piece;
}

void KeepWithin(QuadMesh& mesh, const Rect& area)
{
    const auto inside = [&area](const Quad& quad) {
        return Rect::Between(quad.corners[0], quad.corners[2]).Intersection(area);
    };
    // Quads wholly outside go first, so that PartOf gets only pieces with an area.
    std::erase_if(mesh.quads, [&](const Quad& quad) { return inside(quad).IsEmpty(); });
    for (Quad& quad : mesh.quads)
        quad = PartOf(quad, inside(quad));
}

void AddTiles(QuadMesh& mesh, const Sprite& sprite, const Rect& area, float scale)
{
    constexpr float MOST_IN_LINE = 100; // tiles in a row or column; if more were needed, the tiles grow instead
    // The lower limit also keeps the tile above 0 for a sprite or scale of 0, so the division
    // below has a finite result.
    const glm::vec2 tile = glm::max(sprite.Size() * scale, area.Size() / MOST_IN_LINE);
    // Rounded up, so the last tiles may stick out until KeepWithin cuts them: a width of 250 with
    // tiles of 100 takes three, the last cut to 50. Tiles start at the top left.
    const glm::ivec2 count = glm::ceil(area.Size() / tile);
    for (int row = 0; row < count.y; row++) {
        for (int column = 0; column < count.x; column++) {
            const glm::vec2 min = glm::vec2(area.x, area.Max().y) + tile * glm::vec2(column, -row - 1);
            mesh.Add(min, min + tile, sprite.texture.get(), sprite.Uv().Min(), sprite.Uv().Max());
        }
    }
    KeepWithin(mesh, area);
}

Rect FilledPart(const Rect& area, Axis axis, bool fromFarEdge, float amount)
{
    // Moves the edge opposite to the origin. For x from 0 to 200 and an amount of 0.25, the part
    // is 0 to 50, or 150 to 200 from the far edge.
    glm::vec2 min = area.Min(), max = area.Max();
    (fromFarEdge ? min : max)[axis] += area.Size()[axis] * (1 - amount) * (fromFarEdge ? 1 : -1);
    return Rect::Between(min, max);
}

// Replaces the mesh's one quad by a piece for each eighth of a turn that the amount covers.
void CutToSector(QuadMesh& mesh, FillOrigin origin, bool clockwise, float amount)
{
    // A copy, since the quad is removed and the list then grows. BuildMesh adds exactly one quad
    // for a radial fill.
    const Quad whole = mesh.quads.back();
    mesh.quads.pop_back();
    const float start = 180 + 90 * static_cast<float>(origin); // the origins run counter-clockwise from the left
    const auto onEdge = [&](float turned) {
        const float angle = glm::radians(start + (clockwise ? -turned : turned));
        const glm::vec2 direction(std::cos(angle), std::sin(angle));
        // Dividing by the larger component pushes the point from the circle out to the square's
        // edge: 45 degrees gives the corner (1, 1), and 180 degrees the middle of the left side,
        // (0, 0.5).
        return 0.5f + 0.5f * direction / std::max(std::abs(direction.x), std::abs(direction.y));
    };
    // Eighths, because the corners lie at odd multiples of 45 degrees from the start, so each
    // piece has one straight outer side. An amount of 0.3 makes 2.4 eighths: two full pieces and
    // one that ends at 108 degrees. An amount of 0 adds nothing.
    for (int eighth = 0; eighth < 8 * amount; eighth++) {
        const glm::vec2 middle(0.5f), from = onEdge(45.f * eighth),
                                      to = onEdge(45 * std::min(eighth + 1.f, 8 * amount));
        Quad& piece = mesh.quads.emplace_back(whole);
        // The last point is used twice, which makes a triangle out of a quad's four corners.
        for (int i = 0; const glm::vec2 fraction : {middle, from, to, to}) {
            piece.corners[i] = whole.corners[0] + (whole.corners[2] - whole.corners[0]) * fraction;
            piece.uv[i++] = whole.uv[0] + (whole.uv[2] - whole.uv[0]) * fraction;
        }
    }
}

} // namespace

void Image::SetSprite(AssetRef<Sprite> value)
{
    if (value == sprite)
        return;
    sprite = std::move(value);
    MarkMeshDirty();
}

void Image::SetType(ImageType value)
{
    type = value;
    MarkMeshDirty();
}

void Image::SetPreserveAspect(bool value)
{
    preserveAspect = value;
    MarkMeshDirty();
}

void Image::SetFillAmount(float value)
{
    value = value > 0 ? std::min(value, 1.f) : 0; // NaN, as from 0 / 0, becomes 0
    if (std::exchange(fillAmount, value) != value)
        MarkMeshDirty();
}

void Image::SetFill(FillMethod method, FillOrigin origin, bool isClockwise)
{
    fillMethod = method;
    fillOrigin = origin;
    clockwise = isClockwise;
    MarkMeshDirty();
}

void Image::SetNativeSize()
{
    if (const Sprite* shown = sprite.Get())
        GetRect().SetSize(shown->Size());
}

void Image::BuildMesh(QuadMesh& mesh)
{
    const Sprite* shown = sprite.Get();
    Rect area = GetRect().LocalRect();
    // A sprite that is set but not available draws nothing, while an image with no sprite at all
    // becomes a plain rectangle.
    if (area.IsEmpty() || (sprite.IsSet() && !shown))
        return;
    if (shown && preserveAspect)
        area = WithAspect(area, shown->Size(), GetRect().Pivot());

    const bool isRadial = type == ImageType::FILLED && fillMethod == FillMethod::RADIAL;
    // Not used for a radial fill, for which the second branch gives a meaningless result.
    const Rect filled = fillMethod == FillMethod::HORIZONTAL
                            ? FilledPart(area, HORIZONTAL, fillOrigin == FillOrigin::RIGHT, fillAmount)
                            : FilledPart(area, VERTICAL, fillOrigin == FillOrigin::TOP, fillAmount);

    // A horizontal bar keeps its round ends, unless the filled part is narrower than the bar is high.
    if (shown && type == ImageType::FILLED && fillMethod == FillMethod::HORIZONTAL && shown->border.z > 0 &&
        filled.width >= area.height)
        return AddSlices(mesh, *shown, filled, borderScale, fillCenter);

    // A bar of 200 by 20 filled to 0.5 has been drawn above as slices 100 wide. At 0.05 its part
    // is only 10 wide, so it gets here, is built at full width and is cut at 10.
    if (!shown)
        mesh.Add(area.Min(), area.Max());
    else if (type == ImageType::TILED)
        AddTiles(mesh, *shown, area, borderScale);
    else if (type == ImageType::SIMPLE || isRadial || shown->border == glm::vec4(0))
        AddWhole(mesh, *shown, area);
    else
        AddSlices(mesh, *shown, area, borderScale, fillCenter);

    if (type != ImageType::FILLED || fillAmount >= 1)
        return;
    if (isRadial)
        CutToSector(mesh, fillOrigin, clockwise, fillAmount);
    else
        KeepWithin(mesh, filled);
}

void RawImage::SetTexture(AssetRef<Texture> value)
{
    texture = std::move(value);
    MarkMeshDirty();
}

void RawImage::BuildMesh(QuadMesh& mesh)
{
    const Rect area = GetRect().LocalRect();
    // Without a texture nothing is drawn, unlike an Image without a sprite.
    if (texture && !area.IsEmpty())
        mesh.Add(area.Min(), area.Max(), texture.Get(), uvRect.Min(), uvRect.Max());
}

} // namespace Engine
