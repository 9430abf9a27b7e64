/*
 * Joins meshes by copying vertices through a transform and shifting the indices past the vertices
 * already there.
 */
#include "baker/Model.h"

namespace Baker {

void Mesh::Append(const Mesh& other, const glm::mat4& frame)
{
    const unsigned first = unsigned(vertices.size());
    for (Vertex vertex : other.vertices) {
        vertex.position = frame * glm::vec4(vertex.position, 1);
        vertex.normal = glm::normalize(glm::mat3(frame) * vertex.normal);
        vertices.push_back(vertex);
    }
    // Mirroring turns triangles inside out, so corners 0, 1, 2 become 0, 2, 1 to stay
    // counter-clockwise from outside.
    const bool mirrored = glm::determinant(frame) < 0;
    for (size_t i = 0; i < other.indices.size(); i += 3)
        for (const size_t corner : {0, mirrored ? 2 : 1, mirrored ? 1 : 2})
            indices.push_back(first + other.indices[i + corner]);
}

} // namespace Baker
