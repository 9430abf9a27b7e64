#include "baker/Baker.h"

#include "baker/Face.h"
#include "baker/Motions.h"
#include "baker/Surface.h"

#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>
#include <utility>

namespace Baker {
namespace {

// Errors, steps and reaches are lengths, as multiples of the recipe's size.
constexpr float PORTRAIT_ERROR = .001f;
constexpr float FINEST_BATTLE_ERROR = .002f;
constexpr float COARSEST_ERROR = .4f;
constexpr float SHADE_STEP = .055f;
constexpr int SHADE_SAMPLES = 4;
constexpr float COVER_REACH[] = {.1f, .2f, .36f, .6f}; // how far up Cover looks
constexpr float COVER_STRENGTH = .5f;
constexpr float SHADE_ON_FACES = .35f; // faces get this share of the usual shade, to stay bright under any hat
constexpr int BUDGET_SEARCH_STEPS = 7;
constexpr float BATTLE_FINENESS = .6f;
constexpr float EDGE_ON_FACING = -.3f; // RemoveUnseen drops triangles that face the viewer less than this (cosine)

// A part with its surface, and the values for measuring distances to it in the model's space.
struct Piece
{
    const Part* part;
    Surface surface;
    glm::mat4 toPart;
    float scale;
    float thickness;
    Bounds bounds; // in the model's space
    int bone;
    int stage; // the hidden bone with which the piece appears, or -1; only pieces of the same stage shade each other

    glm::vec3 ToModel(glm::vec3 point) const { return part->frame * glm::vec4(point, 1); }
    float Distance(glm::vec3 point) const { return part->solid.Distance(toPart * glm::vec4(point, 1)) * scale; }
};

void RemoveUnseen(Mesh& mesh, glm::vec3 viewer)
{
    Mesh seen;
    std::vector<int> renumbered(mesh.vertices.size(), -1);
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        const auto corner = [&](int c) { return mesh.vertices[mesh.indices[i + c]].position; };
        const glm::vec3 normal = glm::cross(corner(1) - corner(0), corner(2) - corner(0));
        if (glm::dot(normal, viewer) < EDGE_ON_FACING * glm::length(normal))
            continue;
        for (const unsigned index : std::span(&mesh.indices[i], 3)) {
            if (renumbered[index] < 0) {
                renumbered[index] = int(seen.vertices.size());
                seen.vertices.push_back(mesh.vertices[index]);
            }
            seen.indices.push_back(renumbered[index]);
        }
    }
    mesh = std::move(seen);
}

// Holds the surfaces of one recipe while the model's levels of detail are made from them.
class Oven
{
public:
    Oven(const Recipe& recipe, bool forPortrait) : recipe(recipe), bones(MakeSkeleton(recipe)), forPortrait(forPortrait)
    {
        float top = 0;
        for (const Part& part : recipe.parts) {
            pieces.push_back(MakePiece(part));
            top = std::max(top, pieces.back().bounds.high.y);
        }
        for (Bone& bone : bones)
            if (const std::optional<float> height = recipe.FindJoint(bone.name)->height)
                bone.position.y = *height * top;
    }

    Model Bake(Level level, glm::ivec2 budget)
    {
        Mesh mesh;
        for (const Piece& piece : pieces)
            if (IsShown(piece, level))
                AddMarks(mesh, piece, level);
        const int allowed = (level == Level::LOW ? budget.y : budget.x) - int(mesh.Triangles());
        const float error = level == Level::PORTRAIT ? 0 : ErrorWithin(allowed, level);
        for (const Piece& piece : pieces)
            if (IsShown(piece, level))
                AddPiece(mesh, piece, error);
        for (const Placement& placement : recipe.placements)
            AddPlacement(mesh, placement, level);
        if (recipe.seenFrom)
            RemoveUnseen(mesh, *recipe.seenFrom);

        Model model{.bones = bones};
        model.mesh.Append(mesh, glm::scale(glm::mat4(1), glm::vec3(recipe.scale)));
        for (Bone& bone : model.bones)
            bone.position *= recipe.scale;
        return model;
    }

private:
    static bool IsShown(const Piece& piece, Level level) { return level != Level::LOW || !piece.part->fine; }

    Piece MakePiece(const Part& part) const
    {
        Piece piece{&part, {}, glm::inverse(part.frame), glm::length(part.frame[0]), part.solid.Thickness()};
        if (part.twin) {
            piece.surface = pieces.back().surface;
        } else {
            piece.surface = FindSurface(part, forPortrait ? 1 : BATTLE_FINENESS);
            const float error = (forPortrait ? PORTRAIT_ERROR : FINEST_BATTLE_ERROR) * recipe.size / piece.scale;
            Thin(piece.surface, std::min(error, piece.thickness * (forPortrait ? .03f : .08f)));
        }
        for (const glm::vec3 point : piece.surface.points)
            piece.bounds.Add(piece.ToModel(point));
        piece.bone = std::max(BoneIndex(bones, part.bone), 0);
        piece.stage = bones.empty() ? -1 : piece.bone;
        while (piece.stage >= 0 && !bones[piece.stage].hidden)
            piece.stage = bones[piece.stage].parent;
        return piece;
    }

    // Thin parts get a smaller error, or they would vanish long before thick parts lose their roundness. Parts with
    // marks or paint get a smaller error, too.
    float ErrorOf(const Piece& piece, float error) const
    {
        const float share = std::clamp(std::sqrt(piece.thickness * piece.scale / (.1f * recipe.size)), .5f, 1.f);
        return error * (piece.part->marks.empty() && piece.part->paints.empty() ? share : .6f);
    }

    bool IsBuried(const Piece& piece, const unsigned* triangle, float margin) const
    {
        glm::vec3 points[4];
        for (int i = 0; i < 3; ++i)
            points[i] = piece.ToModel(piece.surface.points[triangle[i]]);
        points[3] = (points[0] + points[1] + points[2]) / 3.f;
        return std::ranges::any_of(pieces, [&](const Piece& other) {
            const bool covers = &other != &piece && other.bone == piece.bone && !other.part->fine &&
                                other.part->soft == piece.part->soft;
            return covers && std::ranges::all_of(points, [&](glm::vec3 p) { return other.bounds.Distance(p) == 0; }) &&
                   std::ranges::all_of(points, [&](glm::vec3 p) { return other.Distance(p) < -margin; });
        });
    }

    // The piece's triangles, simplified with this error, without those inside other pieces of its bone.
    std::vector<unsigned> Triangles(const Piece& piece, float error) const
    {
        const std::vector<unsigned> all =
            error > 0 ? Simplified(piece.surface, ErrorOf(piece, error) / piece.scale) : piece.surface.indices;
        std::vector<unsigned> open;
        for (size_t i = 0; i < all.size(); i += 3)
            if (!IsBuried(piece, &all[i], error * 1.5f + .004f * recipe.size))
                open.insert(open.end(), &all[i], &all[i] + 3);
        return open;
    }

    // The smallest error at which the pieces have no more triangles than allowed.
    float ErrorWithin(int allowed, Level level) const
    {
        float tooFine = FINEST_BATTLE_ERROR * recipe.size;
        float enough = COARSEST_ERROR * recipe.size;
        for (int step = 0; step < BUDGET_SEARCH_STEPS; ++step) {
            const float error = std::sqrt(tooFine * enough);
            int count = 0;
            for (const Piece& piece : pieces)
                count += IsShown(piece, level) && count <= allowed ? int(Triangles(piece, error).size() / 3) : 0;
            (count > allowed ? tooFine : enough) = error;
        }
        return enough;
    }

    // How far a point is from everything that shades the piece, but never more than `most`.
    float FreeSpace(const Piece& piece, glm::vec3 point, float most) const
    {
        for (const Piece& other : pieces)
            if (most > 0 && !other.part->bare && other.stage == piece.stage && other.bounds.Distance(point) < most)
                most = std::min(most, other.Distance(point));
        return most;
    }

    // How open the space above a point is: 1 if it is free, less near other parts or the ground.
    float Openness(const Piece& piece, const Vertex& vertex) const
    {
        float shade = 0;
        for (int sample = 1; sample <= SHADE_SAMPLES; ++sample) {
            const float reach = sample * SHADE_STEP * recipe.size;
            const glm::vec3 point = vertex.position + vertex.normal * reach;
            const float free = FreeSpace(piece, point, recipe.floats ? reach : std::min(reach, point.y + .03f));
            shade += std::clamp(1 - free / reach, 0.f, 1.f) / SHADE_SAMPLES;
        }
        float open = std::max(1 - shade * 1.05f, 0.f);
        if (!forPortrait && !bones.empty()) {
            open *= 1 - COVER_STRENGTH * Cover(piece, vertex);
            open = piece.part->marks.empty() ? open : glm::mix(1.f, open, SHADE_ON_FACES);
        }
        return glm::mix(open, 1.f, vertex.glow);
    }

    // How much of the sky the figure hides from a point. Such points are darker in battle, where figures cast no
    // shadows on themselves. Portraits have real shadows.
    float Cover(const Piece& piece, const Vertex& vertex) const
    {
        float cover = 0;
        for (const float share : COVER_REACH) {
            const float reach = share * recipe.size;
            const glm::vec3 upwards = glm::normalize(glm::vec3(0, 1, 0) + vertex.normal * .6f);
            const float needed = reach * .45f;
            cover = std::max(cover, 1 - FreeSpace(piece, vertex.position + upwards * reach, needed) / needed);
        }
        return std::clamp(cover, 0.f, 1.f);
    }

    // Appends `local`, which is in the piece's space, to the model's mesh. Shades it and binds it to the bone.
    void Bind(Mesh& mesh, const Mesh& local, const Piece& piece, int bone) const
    {
        const size_t first = mesh.vertices.size();
        mesh.Append(local, piece.part->frame);
        const bool bends = piece.part->soft > 0 && !bones.empty() && bone == piece.bone && bones[bone].parent >= 0;
        for (Vertex& vertex : std::span(mesh.vertices).subspan(first)) {
            vertex.openness = Openness(piece, vertex);
            vertex.bones = {bone, bends ? bones[bone].parent : bone};
            if (!bends)
                continue;
            const glm::vec3 joint = bones[bone].position;
            const glm::vec3 along = glm::normalize(piece.bounds.Centre() - joint + glm::vec3(0, 1e-4f, 0));
            vertex.weight = glm::smoothstep(0.f, piece.part->soft, glm::dot(vertex.position - joint, along));
        }
    }

    Vertex SurfaceVertex(const Piece& piece, unsigned index, float error) const
    {
        const Part& part = *piece.part;
        const glm::vec3 point = piece.surface.points[index];
        const int paint = piece.surface.paints[index];
        const Finish& finish = paint < 0 ? part.finish : part.paints[paint].finish;
        const float slack = ErrorOf(piece, error) / piece.scale;
        Vertex vertex{.position = point,
                      .normal = part.solid.Normal(point, std::max(piece.surface.cell * .6f, slack)),
                      .colour = finish.ColourAt(point, piece.surface.bounds),
                      .team = float(finish.team),
                      .glow = finish.glow,
                      .gloss = finish.gloss,
                      .outline = part.bare ? 0.f : 1.f};
        for (const Paint& soft : part.paints) {
            const float share =
                soft.fade > 0 ? 1 - glm::smoothstep(-soft.fade, soft.fade, soft.area.Distance(point)) : 0;
            vertex.colour = glm::mix(vertex.colour, soft.finish.ColourAt(point, piece.surface.bounds), share);
            vertex.glow = glm::mix(vertex.glow, soft.finish.glow, share);
        }
        // Flat triangles lie inside the round shape that they stand for, so the vertices move outwards to keep its
        // volume. Parts with a face stay as they are, or the face would be covered.
        if (part.marks.empty())
            vertex.position += vertex.normal * std::min(slack * .5f, piece.thickness * .4f);
        return vertex;
    }

    void AddPiece(Mesh& mesh, const Piece& piece, float error) const
    {
        Mesh local{.indices = Triangles(piece, error)};
        std::vector<int> renumbered(piece.surface.points.size(), -1);
        for (unsigned& index : local.indices) {
            if (renumbered[index] < 0) {
                renumbered[index] = int(local.vertices.size());
                local.vertices.push_back(SurfaceVertex(piece, index, error));
            }
            index = renumbered[index];
        }
        Bind(mesh, local, piece, piece.bone);
    }

    void AddMarks(Mesh& mesh, const Piece& piece, Level level) const
    {
        const Part& part = *piece.part;
        for (size_t i = 0; i < part.marks.size(); ++i) {
            const Mark& mark = part.marks[i];
            const int bone = BoneIndex(bones, mark.bone);
            Bind(mesh, MakeMark(part, piece.surface.bounds, i, level), piece, bone < 0 ? piece.bone : bone);
        }
    }

    void AddPlacement(Mesh& mesh, const Placement& placement, Level level)
    {
        const Recipe& other = *placement.recipe;
        const glm::ivec2 budget = placement.budget.value_or(other.budget);
        const auto [entry, added] = placed.try_emplace({other.digest, level, budget.x, budget.y});
        if (added)
            entry->second = ovens.try_emplace(other.digest, other, forPortrait).first->second.Bake(level, budget);
        const Model& model = entry->second;

        const Motion* motion = other.FindMotion(placement.pose);
        Mesh copy = Posed(model, motion ? PoseAt(*motion, placement.poseTime, model.bones, other.size * other.scale)
                                        : RestPose(model.bones));
        for (Vertex& vertex : copy.vertices) {
            if (placement.team)
                vertex.colour *= glm::mix(glm::vec3(1), *placement.team, std::exchange(vertex.team, 0));
            vertex.colour *= glm::mix(placement.tint, glm::vec3(1), vertex.glow);
            vertex.bones = glm::ivec2(std::max(BoneIndex(bones, placement.bone), 0));
            vertex.weight = 1;
        }
        for (const glm::mat4& frame : placement.frames)
            mesh.Append(copy, frame);
    }

    const Recipe& recipe;
    std::vector<Bone> bones;
    const bool forPortrait;
    std::vector<Piece> pieces;
    std::map<uint64_t, Oven> ovens; // of placed models, by digest
    std::map<std::tuple<uint64_t, Level, int, int>, Model> placed;
};

} // namespace

Model Bake(const Recipe& recipe, Level level)
{
    return std::move(Bake(recipe, std::vector{level})[0]);
}

std::vector<Model> Bake(const Recipe& recipe, const std::vector<Level>& levels)
{
    Oven oven(recipe, std::ranges::count(levels, Level::PORTRAIT) > 0);
    std::vector<Model> models;
    for (const Level level : levels) {
        Model model = oven.Bake(level, recipe.budget);
        for (const Motion& motion : recipe.motions)
            model.clips.push_back(SampleClip(motion, model.bones, recipe.size * recipe.scale));
        models.push_back(std::move(model));
    }
    return models;
}

} // namespace Baker
