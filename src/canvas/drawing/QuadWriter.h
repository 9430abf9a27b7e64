#pragma once
// Turns the quads of one graphic into vertices of its canvas: places and colours them, and cuts them to the masks.
// Cutting here keeps the shader short, needs no further draw call, and spares the driver the pixels outside.

#include "canvas/Graphic.h"
#include "canvas/drawing/CanvasWalk.h"

namespace Engine {

class QuadWriter
{
public:
    // The most quads into which one quad can be cut.
    static constexpr int MAX_PIECES = 3;

    // The box holds all of the graphic's quads, in the space of the canvas.
    QuadWriter(const Graphic& graphic, const CanvasState& state, const Rect& box);

    // Writes four vertices for each piece that is left, and returns their end.
    Vertex* Write(const Quad& quad, Vertex* out) const;

private:
    struct Corner
    {
        glm::vec2 position;
        glm::vec2 uv;
        Color color;
    };

    Color ColorOf(const Quad& quad, int corner) const;
    Vertex* WriteCut(const Quad& quad, Vertex* out) const;
    void Put(Vertex& vertex, glm::vec2 position, glm::vec2 uv, Pixel color) const;

    const CanvasState& state;
    Rect area;
    Color top;
    Color bottom;
    Pixel surface;
    bool hasGradient;
    bool isWhole; // nothing of the graphic is cut

    // Neighbouring quads mostly have the same colour, so the last colour's pixel is kept.
    mutable Color lastColor{-1, -1, -1, -1};
    mutable bool lastTinted = false;
    mutable Pixel lastPixel{};
};

} // namespace Engine
