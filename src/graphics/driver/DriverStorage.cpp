// The part of Driver that stores textures, meshes and render targets in the driver's memory.

#include "graphics/driver/Driver.h"

#include "engine/Log.h"
#include "graphics/images/AtlasPage.h"

#include <bit>

#include <epoxy/gl.h>

namespace Engine {
namespace {

struct VertexAttribute
{
    int size;
    GLenum type;
    size_t offset;
};

// In the order of the attribute locations in common.glsl.
constexpr VertexAttribute VERTEX_ATTRIBUTES[] = {
    {3, GL_FLOAT, offsetof(Vertex, position)},      {2, GL_FLOAT, offsetof(Vertex, uv)},
    {4, GL_UNSIGNED_BYTE, offsetof(Vertex, color)}, {3, GL_FLOAT, offsetof(Vertex, normal)},
    {2, GL_FLOAT, offsetof(Vertex, uv2)},           {4, GL_UNSIGNED_BYTE, offsetof(Vertex, surface)},
};

// With colours multiplied by alpha, filtering gives no dark seams where a picture turns transparent.
Pixel MultipliedByAlpha(Pixel pixel)
{
    if (pixel.a == 255)
        return pixel;
    // Computed in ints, as the product doesn't fit a byte. Adding 127 rounds to the nearest: 101
    // at alpha 128 gives 13055 / 255 = 51, where plain division would give 50.
    return pixel.a == 0 ? Pixel(0) : Pixel((glm::ivec3(pixel) * int{pixel.a} + 127) / 255, pixel.a);
}

// Sends whole rows to the bound texture, by way of the buffer. The driver counts rows from the bottom.
void SendBand(const Pixel* pixels, int top, int rowCount, glm::ivec2 textureSize, std::vector<Pixel>& buffer)
{
    const std::ptrdiff_t width = textureSize.x;
    buffer.resize(rowCount * width);
    auto to = buffer.begin();
    // Rows are copied last to first, which turns the band over for OpenGL.
    for (int row = rowCount - 1; row >= 0; --row)
        to = std::transform(pixels + row * width, pixels + (row + 1) * width, to,
                            [](Pixel pixel) { return MultipliedByAlpha(pixel); });
    // The band's last row is its lowest, so the offset is measured from there: 64 rows from top 0
    // in a texture 256 high start at 192.
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, textureSize.y - top - rowCount, textureSize.x, rowCount, GL_RGBA,
                    GL_UNSIGNED_BYTE, buffer.data());
}

constexpr int ATLAS_MIPMAPS = 2;

void SendPage(const AtlasPage& page, std::vector<Pixel>& buffer)
{
    // The length of a full mipmap chain, such as 11 for a side of 1024. glTexStorage2D refuses
    // more levels than that, so a page of 2 by 2 gets 2 levels instead of 3.
    const int mostLevels = std::bit_width(static_cast<unsigned>(std::max(page.Width(), page.Height())));
    glTexStorage2D(GL_TEXTURE_2D, std::min(1 + ATLAS_MIPMAPS, mostLevels), GL_RGBA8, page.Width(), page.Height());
    int sentRows = 0;
    page.Unpack([&](const Picture& band, int top) {
        SendBand(band.pixels.data(), top, band.height, page.Size(), buffer);
        // Holds the end of the latest band, so the rows below it count as missing. This relies on
        // bands that come from top to bottom without gaps.
        sentRows = top + band.height;
    });

    // The missing rows of a damaged page become half transparent grey, so that buttons can still be found and texts
    // read.
    if (const int missingRows = page.Height() - sentRows; missingRows > 0) {
        const std::vector<Pixel> veil(size_t(page.Width()) * missingRows, Pixel(128, 128, 128, 128));
        SendBand(veil.data(), sentRows, missingRows, page.Size(), buffer);
    }
}

void AttachRenderbuffer(DriverObject& buffer, GLenum attachment, GLenum format, glm::ivec2 size, int samples)
{
    glBindRenderbuffer(GL_RENDERBUFFER, buffer.Make());
    // With 0 samples this makes ordinary storage, so one call serves both cases.
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, format, size.x, size.y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer.Name());
}

} // namespace

DriverObject& DriverObject::operator=(const DriverObject& other)
{
    // Neither the name nor the kind is copied: two owners of one name would delete it twice. The
    // object is released because its contents no longer fit the assigned data, and the next use
    // makes a new one. Assigning an object to itself keeps it.
    if (this != &other)
        Release();
    return *this;
}

unsigned DriverObject::Name() const
{
    // The same number may name another object in a later context, so a name counts only in the
    // context that made it.
    return name && context == Driver::ContextNumber() ? name : 0;
}

unsigned DriverObject::Make()
{
    Release();
    context = Driver::ContextNumber();
    if (kind == PROGRAM)
        return name = glCreateProgram();
    // The kind is the index into this table and the one in Release, so both must follow the order
    // of the enum. PROGRAM is handled apart and must stay behind the others, because its functions
    // have other signatures.
    const PFNGLGENTEXTURESPROC make[] = {glGenTextures, glGenBuffers, glGenVertexArrays, glGenFramebuffers,
                                         glGenRenderbuffers};
    make[kind](1, &name);
    return name;
}

void DriverObject::Release()
{
    // For an ended context Name gives 0 and nothing is deleted; its objects are gone, and the
    // number could now belong to something else. The name is forgotten in either case.
    if (Name() && kind == PROGRAM) {
        glDeleteProgram(name);
    } else if (Name()) {
        const PFNGLDELETETEXTURESPROC release[] = {glDeleteTextures, glDeleteBuffers, glDeleteVertexArrays,
                                                   glDeleteFramebuffers, glDeleteRenderbuffers};
        release[kind](1, &name);
    }
    name = 0;
}

void Driver::BindMesh(const Mesh& mesh)
{
    const bool isNew = !mesh.layout.Name();
    glBindVertexArray(isNew ? mesh.layout.Make() : mesh.layout.Name());
    if (isNew) {
        // The vertex array remembers this binding, and glVertexAttribPointer records the vertex
        // buffer that is bound when it is called. Both buffers must therefore be bound after the
        // vertex array and before the attributes are set.
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.indexBuffer.Make());
        glBindBuffer(GL_ARRAY_BUFFER, mesh.vertexBuffer.Make());
        for (GLuint location = 0; const auto& [size, type, offset] : VERTEX_ATTRIBUTES) {
            glEnableVertexAttribArray(location);
            // Types other than float are normalised: a byte of 255 reaches the shader as 1.
            glVertexAttribPointer(location++, size, type, type != GL_FLOAT, sizeof(Vertex),
                                  reinterpret_cast<const void*>(offset));
        }
    }

    // The exchange stands first so that isStored is set even for a new layout. A mesh that isn't
    // stored is sent whole, with its indices; otherwise only the changed vertices are sent.
    const bool whole = !std::exchange(mesh.isStored, true) || isNew;
    const int count = static_cast<int>(mesh.vertices.size());
    // The changed range is cut to the vertices that exist now, since the mesh may have shrunk: a
    // range of 10 to 50 in a mesh of 30 sends 10 to 30.
    const int first = whole ? 0 : std::max(mesh.firstChanged, 0);
    const int end = whole ? count : std::min(mesh.endOfChanged, count);
    mesh.firstChanged = mesh.endOfChanged = 0;
    if (first >= end)
        return;

    // The first upload expects a mesh that stays as it is. One that is sent again is likely to
    // change further.
    const GLenum usage = isNew ? GL_STATIC_DRAW : GL_DYNAMIC_DRAW;
    glBindBuffer(GL_ARRAY_BUFFER, mesh.vertexBuffer.Name());
    if (end - first == count) // new memory, so that the driver needn't wait for draws that use the old
        glBufferData(GL_ARRAY_BUFFER, count * sizeof(Vertex), mesh.vertices.data(), usage);
    else
        glBufferSubData(GL_ARRAY_BUFFER, first * sizeof(Vertex), (end - first) * sizeof(Vertex), &mesh.vertices[first]);
    // Goes into the index buffer of the bound vertex array. Changed indices are sent only with the
    // whole mesh, so marking a range of vertices doesn't update them.
    if (whole)
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, mesh.indices.size() * sizeof(uint32_t), mesh.indices.data(), usage);
}

void Driver::BindTexture(const Texture& texture, int unit)
{
    const bool isNew = !texture.stored.Name();
    // An atlas page counts as having pixels though its picture is empty, because SendPage unpacks
    // them.
    const auto hasPixels = [&] { return !texture.picture.pixels.empty() || dynamic_cast<const AtlasPage*>(&texture); };
    // The blank texture has a picture of one pixel, so this call doesn't repeat itself.
    if (isNew && !hasPixels()) // a render texture into which nothing was drawn
        return BindTexture(*blank, unit);

    const GLenum kind = texture.cube ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D;
    // glBindTexture acts on the active unit, so the unit is chosen first.
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(kind, isNew ? texture.stored.Make() : texture.stored.Name());

    const bool changed = isNew || texture.firstChangedRow < texture.endOfChangedRows;
    if (changed && texture.cube) {
        // A cube is sent whole, even if only some rows changed.
        SendCube(texture);
    } else if (isNew && texture.picture.pixels.empty()) {
        // The cast holds because a new texture without pixels gets past the check above only if it
        // is an atlas page.
        SendPage(static_cast<const AtlasPage&>(texture), rows);
    } else if (isNew) {
        // Reserves the memory without contents, since glTexSubImage2D can only fill a texture that
        // has storage.
        glTexImage2D(kind, 0, GL_RGBA8, texture.size.x, texture.size.y, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        SendRows(texture, 0, texture.size.y);
    } else if (changed) {
        SendRows(texture, texture.firstChangedRow, texture.endOfChangedRows);
    }
    texture.firstChangedRow = texture.endOfChangedRows = 0;

    const int sampling = static_cast<int>(texture.filter) * 2 + static_cast<int>(texture.wrap);
    // Sampling belongs to the texture object, so a new one needs it even if the number is
    // unchanged. Changed pixels also go on, because their mipmaps must be made again.
    if (std::exchange(texture.storedSampling, sampling) == sampling && !changed)
        return;
    const bool isAtlas = texture.filter == TextureFilter::ATLAS;
    // A render texture has storage for one level and no pixels here, so it gets no mipmaps
    // whatever its filter.
    const bool mipmapped = (isAtlas || texture.filter == TextureFilter::TRILINEAR) && hasPixels();
    const GLint filter = texture.filter == TextureFilter::POINT ? GL_NEAREST : GL_LINEAR;
    const GLint wrap = texture.wrap == TextureWrap::REPEAT ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(kind, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(kind, GL_TEXTURE_MIN_FILTER,
                    !mipmapped ? filter
                    : isAtlas  ? GL_LINEAR_MIPMAP_NEAREST
                               : GL_LINEAR_MIPMAP_LINEAR);
    // An atlas ends at level 2, where its storage ends; 1000 is OpenGL's default.
    glTexParameteri(kind, GL_TEXTURE_MAX_LEVEL, isAtlas ? ATLAS_MIPMAPS : 1000);
    glTexParameteri(kind, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(kind, GL_TEXTURE_WRAP_T, wrap);
    if (mipmapped)
        glGenerateMipmap(kind);
}

// Sends the rows in bands, to keep the buffer small.
void Driver::SendRows(const Texture& texture, int first, int end)
{
    constexpr int BAND = 64;
    const Picture& picture = texture.picture;
    // 150 rows are sent as 64, 64 and 22.
    for (int top = first; top < end; top += BAND)
        SendBand(picture.pixels.data() + std::ptrdiff_t{top} * picture.width, top, std::min(BAND, end - top),
                 texture.size, rows);
}

void Driver::SendCube(const Texture& texture)
{
    // The picture holds six square faces one after another, in OpenGL's order from positive x.
    // Unlike SendRows, this neither turns the rows over nor multiplies by alpha.
    const int side = texture.size.x;
    for (int face = 0; face < 6; ++face)
        glTexImage2D(GL_TEXTURE_CUBE_MAP_POSITIVE_X + face, 0, GL_RGBA8, side, side, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     texture.picture.pixels.data() + std::ptrdiff_t{face} * side * side);
}

// Makes the framebuffer on first use or after its context has ended. That leaves it bound and
// cleared, but one that exists isn't bound, so callers must bind the result themselves.
unsigned Driver::FramebufferOf(RenderTexture& target)
{
    target.Create();
    if (const unsigned name = target.framebuffer.Name())
        return name;

    GLint mostSamples = 1;
    glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
    // Asking for more samples than the driver has would fail. Colour and depth share this count,
    // because a framebuffer with mixed counts is incomplete.
    const int samples = std::min(target.format.samples, mostSamples);
    const GLenum format = target.format.color == ColorFormat::RGBA8 ? GL_RGBA8 : GL_RGBA16F;
    glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer.Make());
    if (samples > 1) {
        // A multisampled target has no texture to draw with; its picture must first go through
        // Resolve into another target.
        AttachRenderbuffer(target.sampleBuffer, GL_COLOR_ATTACHMENT0, format, target.size, samples);
    } else {
        glBindTexture(GL_TEXTURE_2D, target.stored.Make());
        glTexStorage2D(GL_TEXTURE_2D, 1, format, target.size.x, target.size.y);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target.stored.Name(), 0);
        // No sampling has this number, so BindTexture sets the filter and wrap of the new texture
        // when it is first used.
        target.storedSampling = -1;
    }
    if (target.format.hasDepth)
        AttachRenderbuffer(target.depthBuffer, GL_DEPTH_STENCIL_ATTACHMENT, GL_DEPTH24_STENCIL8, target.size, samples);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        LogError("the graphics driver can't draw into a texture of {} by {}", target.size.x, target.size.y);

    // New storage has undefined contents. The flag may still describe a smaller viewport of
    // another target, and Clear would then leave part of this one unfilled.
    viewportIsWhole = true;
    Clear(Color::Clear());
    return target.framebuffer.Name();
}

} // namespace Engine
