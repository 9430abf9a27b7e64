/*
 * Bakes short recipes, written as text in the tests, and judges the results by measurement instead
 * of by stored meshes. A recipe passes from a map of file names and texts through SourcesOf and
 * RecipeOf to Bake, which gives a model for a level of detail. VolumeOf and OpenEdgesOf then tell
 * whether its surface is whole and faces outwards, while BoundsOf measures vertices picked by
 * colour, team or openness. Most expected numbers follow from the geometry in the recipe.
 */
#include "baker/Baker.h"
#include "baker/Motions.h"
#include "baker/Shots.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Baker {
namespace {

using Files = std::map<std::string, std::string>;

// The reading function keeps its own copy of the map, so the result may outlive the argument.
// Asking for a path that isn't in the map throws std::out_of_range.
Sources SourcesOf(const Files& files)
{
    std::vector<std::string> paths;
    for (const auto& [path, text] : files)
        paths.push_back(path);
    return {paths, [files](const std::string& path) { return files.at(path); }};
}

// The text becomes a.model, which is why the expected messages below begin with that name. It
// replaces any a.model among the others.
Recipe RecipeOf(const std::string& text, Files others = {})
{
    others["a.model"] = text;
    return ReadRecipe("a", SourcesOf(others));
}

// The volume of a closed mesh whose triangles face outwards. It is negative if they face inwards.
float VolumeOf(const Mesh& mesh)
{
    float volume = 0;
    // Each triangle forms a tetrahedron with the origin, whose signed volume is added. Where the
    // origin lies doesn't matter as long as the mesh is closed, since what lies outside it cancels
    // out.
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        const auto corner = [&](int c) { return mesh.vertices[mesh.indices[i + c]].position; };
        volume += glm::dot(corner(0), glm::cross(corner(1), corner(2))) / 6;
    }
    return volume;
}

// The number of edges that belong to only one triangle. Vertices at the same position count as one, since there are two
// at each point where the paint changes.
int OpenEdgesOf(const Mesh& mesh)
{
    // The key is an edge with its direction. Two neighbours that are wound alike run along their
    // common edge in opposite directions, so its balance ends at 0. Positions must be exactly
    // equal for that.
    std::map<std::array<float, 6>, int> balance;
    for (size_t i = 0; i < mesh.indices.size(); ++i) {
        const glm::vec3 a = mesh.vertices[mesh.indices[i]].position;
        // The next corner of the same triangle, going round: for i = 5 it is index 3 + 0, so the
        // third corner leads back to the first.
        const glm::vec3 b = mesh.vertices[mesh.indices[i / 3 * 3 + (i + 1) % 3]].position;
        ++balance[{a.x, a.y, a.z, b.x, b.y, b.z}];
        --balance[{b.x, b.y, b.z, a.x, a.y, a.z}];
    }
    // An open edge leaves +1 in one direction and -1 in the other, so counting only the positive
    // ones counts it once.
    return int(std::ranges::count_if(balance, [](const auto& edge) { return edge.second > 0; }));
}

template <class Chosen> Bounds BoundsOf(const Mesh& mesh, Chosen chosen)
{
    Bounds bounds;
    for (const Vertex& vertex : mesh.vertices)
        if (chosen(vertex))
            bounds.Add(vertex.position);
    return bounds;
}

Bounds BoundsOf(const Mesh& mesh)
{
    return BoundsOf(mesh, [](const Vertex&) { return true; });
}

// The scale doubles everything: the white ball reaches up to (.5 + .2) * 2 = 1.4, and the hat to
// (.9 + .1) * 2 = 2. The part on "arm" with `pair` serves both armL and armR.
const std::string puppet = R"(
bone body height=0; bone armL on=body; bone armR on=body; bone tail on=body; bone tip on=tail
bone hat on=body hidden; bone top height=1
scale 2
part ffffff; ball 0 .5 0 .2
part ff0000 bone=arm pair; limb .2 .5 0 .05 .6 .5 0 .05
part 00ff00 bone=hat; ball 0 .9 0 .1
joint tip 0 .5 -.4
clip attack 2 hit=.5
  arm turn .5 0 0 90
  hat show .5 1
)";

} // namespace

TEST(Baker, ShapesAreClosedFaceOutwardsAndHaveTheirVolume)
{
    const float pi = glm::pi<float>();
    // Sizes count from the centre, so the box .5 .3 .2 has 8 times their product as its volume.
    // The cut box covers y from 0 to 2 and takes half of the ball, the kept one leaves a quarter,
    // and paint takes nothing away.
    const std::vector<std::pair<std::string, float>> cases = {
        {"ball 1 2 3 .5", 4 * pi / 3 * .125f},
        {"ball 0 0 0 .6 .3 .04 20 30 40", 4 * pi / 3 * .6f * .3f * .04f},
        {"box 0 0 0 .5 .3 .2 .01 0 45 0", 8 * .5f * .3f * .2f},
        {"disc 0 0 0 .5 .2 .01", pi * .25f * .4f},
        {"cone 0 0 0 .5 .25 .3 .01", pi * .6f / 3 * (.25f + .125f + .0625f)},
        {"ring 0 0 0 .5 .1 90 0 0", 2 * pi * pi * .5f * .01f},
        {"curve 0 0 0 .1 0 .5 0 .1 0 1 0 .1", pi * .01f + 4 * pi / 3 * .001f}, // no thicker at joints
        {"plate 0 0 0 .1 .01 -.5 0 .5 0 0 1", .5f * .2f},
        {"both ball 1 0 0 .5", 2 * 4 * pi / 3 * .125f},
        {"ball 1 0 0 .3 around=3", 3 * 4 * pi / 3 * .027f},
        {"ball 0 0 0 .5; cut box 0 1 0 1 1 1 .01", 2 * pi / 3 * .125f},
        {"ball 0 0 0 .5; keep box 1 1 0 1 1 1 .01", pi / 3 * .125f},
        {"ball 0 0 0 .5; paint team box 0 0 0 1 .1 1 .01", 4 * pi / 3 * .125f},
    };
    for (const auto& [shapes, volume] : cases) {
        const Mesh mesh = Bake(RecipeOf("part ffffff blend=.1; " + shapes), Level::PORTRAIT).mesh;
        EXPECT_EQ(OpenEdgesOf(mesh), 0) << shapes;
        // This also catches triangles that face inwards, as they would make the volume negative.
        EXPECT_NEAR(VolumeOf(mesh), volume, volume * .05f) << shapes;
    }
    EXPECT_EQ(OpenEdgesOf(Bake(RecipeOf("part ffffff; petals 0 0 0 5 0 .14 .45 .04 52"), Level::PORTRAIT).mesh), 0);
}

TEST(Baker, AMistakeNamesItsFileAndLine)
{
    const Files others = {{"rigs/loop.rig", "use loop"}, {"b.model", "\n\npart ffffff; ball 0 0"}, {"c.model", ""}};
    const std::vector<std::pair<std::string, std::string>> cases = {
        {"part ffffff\n  bal 0 0 0 1", "a.model:2: unknown word \"bal\""},
        {"part ffffff; ball 0 0 0 1 1", "a.model:1: ball takes 4 or 6 or 9 numbers, not 5"},
        {"part ffffff; ball 0 0 0 1x", "a.model:1: \"1x\" is no number"},
        {"part ffffff; ball 0 0 0 0", "a.model:1: this ball has no size"},
        {"# ball\nball 0 0 0 1", "a.model:2: a `part` must come first"},
        {"part fffff", "a.model:1: \"fffff\" is no colour"},
        {"part ffffff blnd=1", "a.model:1: unknown option \"blnd\""},
        {"part ffffff\npart 000000", "a.model:1: a part must begin with a shape"},
        {"part $fur", "a.model:1: no `let` gives $fur a value"},
        {"part ffffff; ball 0 0 0 1; cut ball 0 0 0 2", "a.model:1: nothing is left of this part"},
        {"part ffffff; ball 0 0 0 1\neyes 000000 3 0 .1", "a.model:2: 3.00 0.00 lies beside the part"},
        {"bone body\npart ffffff bone=head; ball 0 0 0 1", "a.model:2: there is no bone \"head\""},
        {"bone a; bone b on=a; bone a on=b", "a.model:1: a bone can't hang on itself"},
        {"bone a; clip c 1\na turn .5 0 0 0 | .4 0 0 0", "a.model:2: the times of keys rise from 0 to 1"},
        {"use loop", "rigs/loop.rig:1: \"loop\" uses itself"},
        {"\nplace b", "a.model:2: b.model:3: ball takes"},
        {"place c colour=ffffff", "a.model:1: unknown option \"colour\""},
        {"place c pose=run", "a.model:1: \"c\" has no clip \"run\""},
        {"place a", "\"a\" is placed inside itself"},
    };
    for (const auto& mistake : cases)
        EXPECT_THAT([&] { Bake(RecipeOf(mistake.first, others), Level::LOW); },
                    testing::ThrowsMessage<Error>(testing::HasSubstr(mistake.second)));
}

TEST(Baker, LevelsUseTheirBudgetAndKeepTheFace)
{
    const std::vector<Model> levels = Bake(RecipeOf(R"(budget 900 200
        part 808080 blend=.05; ball 0 1 0 .4; tufts 0 1 -.1 .3 .3 .3 9 .2 .06 .01 .3
          eyes 0000ff .15 1 .1
          stroke ff0000 .02 -.1 .82 0 .78 .1 .82
        part 00ff00 fine; ball 0 .3 0 .2)"),
                                           {Level::BATTLE, Level::LOW});
    // The upper bound is the budget itself. The lower one fails if the baker wastes much of it.
    EXPECT_THAT(levels[0].mesh.Triangles(), testing::AllOf(testing::Le(900u), testing::Gt(750u)));
    EXPECT_THAT(levels[1].mesh.Triangles(), testing::AllOf(testing::Le(200u), testing::Gt(150u)));

    const Mesh& low = levels[1].mesh;
    const Bounds irises = BoundsOf(low, [](const Vertex& v) { return v.colour.b > v.colour.r + .1f; });
    // The green ball would count as a pupil too, having neither red nor blue, but it is `fine` and
    // so is missing at this level.
    const Bounds pupils = BoundsOf(low, [](const Vertex& v) { return std::max(v.colour.r, v.colour.b) < .2f; });
    const Bounds mouth = BoundsOf(low, [](const Vertex& v) { return v.colour == glm::vec3(1, 0, 0); });
    // The eyes are centred at .15 on either side, so colour beyond both centres shows that neither
    // eye was lost when triangles were saved.
    EXPECT_LT(irises.low.x, -.15f);
    EXPECT_GT(irises.high.x, .15f);
    EXPECT_LT(pupils.low.x, -.15f);
    EXPECT_GT(pupils.high.x, .15f);
    EXPECT_GT(mouth.low.z, .3f);
    // The stroke runs from -.1 to .1, so at least nine tenths of its length must survive.
    EXPECT_GT(mouth.high.x - mouth.low.x, .18f);
    // The grey ball ends at .6, while the fine one would reach from .5 down to .1.
    EXPECT_GT(BoundsOf(low).low.y, .5f) << "what is fine is left out";
}

TEST(Baker, PaintHasACrispEdgeAndCreasesAreDark)
{
    const Mesh mesh =
        Bake(RecipeOf("floats; part ffffff; both ball .3 0 0 .35; paint team box 0 0 0 1 .1 1 .01"), Level::BATTLE)
            .mesh;
    const Bounds band = BoundsOf(mesh, [](const Vertex& v) { return v.team == 1; });
    EXPECT_NEAR(band.high.y, .1f, .01f);
    EXPECT_NEAR(band.low.y, -.1f, .01f);
    // All corners of a triangle must agree with its first one, so the paint ends along edges and
    // never fades across a triangle.
    for (size_t i = 0; i < mesh.indices.size(); ++i)
        ASSERT_EQ(mesh.vertices[mesh.indices[i]].team, mesh.vertices[mesh.indices[i / 3 * 3]].team);

    // The two balls meet at x = 0, so the dark vertices must stay close to that crease and not
    // spread over the outer sides.
    const Bounds dark = BoundsOf(mesh, [](const Vertex& v) { return v.openness < .8f; });
    EXPECT_THAT(dark.high.x, testing::AllOf(testing::Gt(0), testing::Lt(.2f)));
}

TEST(Baker, AClipMovesMirroredBonesAndShowsHiddenOnes)
{
    const Model model = Bake(RecipeOf(puppet), Level::BATTLE);
    EXPECT_EQ(BoneIndex(model.bones, "tail"), -1) << "nothing is on it";
    // The tip hangs on the tail in the recipe. As the tail is dropped, the tip must move up to the
    // tail's own parent.
    EXPECT_EQ(model.bones.at(BoneIndex(model.bones, "tip")).parent, BoneIndex(model.bones, "body"));
    EXPECT_NEAR(model.bones.at(BoneIndex(model.bones, "top")).position.y, 2, .02f);

    const Clip& attack = model.clips.at(0);
    EXPECT_EQ(attack.name, "an_chr_ability0_default");
    // The hit is given as a share of the clip: .5 of 2 seconds.
    EXPECT_EQ(attack.hitSeconds, 1);
    EXPECT_EQ(attack.frames.front(), RestPose(model.bones));
    const auto isArm = [](const Vertex& v) { return v.colour == glm::vec3(1, 0, 0); };
    // The middle frame is at time .5, where the arms have turned by 90 degrees and the hat
    // appears.
    const Mesh struck = Posed(model, attack.frames[attack.frames.size() / 2]);
    // Upright arms begin at (.5 - .05) * 2 = .9. If the mirrored arm turned the same way as the
    // other, it would point down and reach far lower.
    EXPECT_NEAR(BoundsOf(struck, isArm).low.y, .9f, .03f) << "both arms point up";
    EXPECT_NEAR(BoundsOf(struck, isArm).low.x, -.5f, .03f);
    EXPECT_NEAR(BoundsOf(struck).high.y, 2, .03f);
    EXPECT_NEAR(BoundsOf(Posed(model, attack.frames.front())).high.y, 1.4f, .03f);
    EXPECT_GT(VolumeOf(struck), 0);
}

TEST(Baker, PlacedModelsTakeSettingsPosesAndTheirOwnBudget)
{
    Files others = {{"pebble.model", "let stone 808080\npart $stone; ball 0 0 0 .2\npart team; ball 0 1 0 .2"},
                    {"puppet.model", puppet}};
    const Mesh pair =
        Bake(RecipeOf("both place pebble 3 0 0 scale=2 stone=ff0000 team=0000ff", others), Level::BATTLE).mesh;
    // Each ball has the radius .2 * 2 = .4 and so the volume .268, and there are two in each of
    // the two copies. A mirrored copy facing inwards would bring the sum to about 0.
    EXPECT_NEAR(VolumeOf(pair), 4 * .268f, .05f) << "the mirrored one faces outwards too";
    EXPECT_NEAR(BoundsOf(pair, [](const Vertex& v) { return v.colour.r == 1; }).low.x, -3.4f, .02f);
    // Giving `team` a colour turns the team's paint into a plain one, so no vertex is marked for
    // the team. The absence of green shows that the default grey is gone as well.
    EXPECT_TRUE(std::ranges::all_of(pair.vertices, [](const Vertex& v) { return v.team == 0 && v.colour.g == 0; }));
    EXPECT_NEAR(BoundsOf(Bake(RecipeOf("place puppet pose=attack at=.5", others), Level::LOW).mesh).high.y, 2, .05f);

    const std::string field = "scatter pebble 20 -5 0 -5 5 0 5 apart=1.5 budget=60,30";
    const Recipe scattered = RecipeOf(field, others);
    const std::vector<glm::mat4>& frames = scattered.placements.at(0).frames;
    ASSERT_EQ(frames.size(), 20u);
    // Column 3 of a frame is its position. Its w is 1 in both, so it adds nothing to the distance.
    for (size_t i = 0; i < frames.size(); ++i)
        for (size_t j = 0; j < i; ++j)
            EXPECT_GE(glm::distance(frames[i][3], frames[j][3]), 1.5f);
    const Model whole = Bake(scattered, Level::BATTLE);
    EXPECT_LE(whole.mesh.Triangles(), 20u * 60);
    // Naming a direction from which the field is seen must save more than a fifth of the
    // triangles.
    EXPECT_LT(Bake(RecipeOf("seen 0 1 0;" + field, others), Level::BATTLE).mesh.Triangles(),
              whole.mesh.Triangles() * .8);
    // Reading and baking the same text again must give the same bytes, so the scattering can't
    // depend on chance that differs between runs.
    EXPECT_EQ(WriteGlb(whole), WriteGlb(Bake(RecipeOf(field, others), Level::BATTLE)));
}

TEST(Baker, PicturesShareWhatStandsBeforeTheFirst)
{
    const std::vector<Shot> shots = ReadShots(
        {"a.pictures", "sprite 20 30; camera 10 5\npicture one; part ffffff; ball 0 0 0 1\npicture two; sprite 8 8"},
        SourcesOf({}));
    ASSERT_EQ(shots.size(), 2u);
    // The first picture inherits its height of 30. The second replaces the size, keeps the
    // camera's yaw of 10, and gets none of the first one's parts.
    EXPECT_EQ(std::tuple(shots[0].size.y, shots[0].scene.parts.size()), std::tuple(30, 1u));
    EXPECT_EQ(std::tuple(shots[1].size.y, shots[1].scene.parts.size(), shots[1].yaw), std::tuple(8, 0u, 10.f));
    EXPECT_THROW(ReadShots({"a.pictures", "picture sizeless"}, SourcesOf({})), Error);
}

} // namespace Baker
