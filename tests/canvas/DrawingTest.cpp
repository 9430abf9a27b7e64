/*
 * Checks the canvas renderer by the pixels it leaves and by the work it does. Drawing tests place
 * boxes and call Seen, which takes a picture and turns chosen points into short colour codes over
 * a black ground. Batching tests step frames and read the draw calls, triangles, mesh builds and
 * allocations. Most expectations follow from the edges of the boxes, in canvas units from the
 * middle of the screen.
 */
#include "CanvasScene.h"
#include "canvas/CanvasGroup.h"
#include "canvas/RectMask.h"
#include "engine/scene/Codecs.h"
#include "graphics/Graphics.h"
#include "graphics/driver/HeadlessContext.h"
#include "support/Allocations.h"

#include <fmt/ranges.h>

#include <random>

using namespace Engine;

namespace {

constexpr Color RED{1, 0, 0, 1}, GREEN{0, 1, 0, 1}, BLUE{0, 0, 1, 1};

std::shared_ptr<Sprite> PlainSprite(Color color)
{
    // Each call makes a texture of its own, which keeps images with different sprites in different
    // draw calls.
    return Sprite::Whole(std::make_shared<Texture>(Picture(4, 4, ToPixel(color))));
}

struct Counting : Image
{
    int builds = 0;

    void BuildMesh(QuadMesh& mesh) override
    {
        builds++;
        Image::BuildMesh(mesh);
    }
};

struct Drawing : CanvasScene
{
    HeadlessContext context;

    // The colours at these points, each channel as 0 (none), 1 (about half) or 2 (full).
    std::string Seen(std::vector<glm::vec2> points)
    {
        const Picture picture = Graphics::TakePicture();
        std::vector<std::string> colors;
        for (const glm::vec2 point : points) {
            const glm::ivec2 place = PixelOf(point);
            // Canvas points count upwards and picture rows downwards: the middle, at pixel 400 of
            // 800, is row 399.
            const Pixel pixel = picture.At(place.x, picture.height - 1 - place.y);
            // Values up to 63 give 0, 64 to 191 give 1, and 192 upwards give 2, wide enough to
            // swallow small rounding differences.
            colors.push_back(fmt::format("{}{}{}", (pixel.x + 64) / 128, (pixel.y + 64) / 128, (pixel.z + 64) / 128));
        }
        return fmt::format("{}", fmt::join(colors, " "));
    }
};

struct Batching : CanvasScene
{
};

} // namespace

TEST_F(Drawing, LaterSiblingsCoverEarlierOnesUnlessACanvasLiftsThem)
{
    Image& red = Paint(Box(root, {40, 40}), RED);
    Paint(Box(root, {40, 40}, {20, 0}), GREEN);
    // Red spans x from -20 to 20 and green from 0 to 40, so the point at 10 lies in both and shows
    // which is on top.
    EXPECT_EQ(Seen({{-10, 0}, {10, 0}, {50, 0}}), "200 020 000");
    red.Object().SetSiblingIndex(1);
    EXPECT_EQ(Seen({{10, 0}}), "200");
    auto& lift = red.Object().Add<Canvas>();
    lift.SetOverrideSorting(true);
    // Red is the later sibling by now, but the order of its own canvas decides first, and -1 puts
    // it below the root's content.
    lift.SetSortingOrder(-1);
    EXPECT_EQ(Seen({{10, 0}}), "020");
}

TEST_F(Drawing, GroupsGradientsAndGreyColourAGraphic)
{
    Image& image = Paint(Box(root, {40, 100}), RED);
    image.SetBottomColor(BLUE);
    EXPECT_EQ(Seen({{0, 48}, {0, 0}, {0, -48}}), "200 101 002");
    CanvasGroup::Of(root).SetAlpha(0.5f);
    EXPECT_EQ(Seen({{0, 48}}), "100");
    CanvasGroup::Of(root).SetAlpha(1);
    image.SetColor(GREEN);
    CanvasGroup::Of(root).SetGrey(1);
    // Grey evens out the channels: full green becomes one middle value in all three.
    EXPECT_EQ(Seen({{0, 48}}), "111");
}

TEST_F(Drawing, MasksCutAlsoWhatIsTurned)
{
    RectTransform& outer = Box(root, {60, 200});
    RectTransform& inner = Box(outer.Object(), {200, 60});
    outer.Object().Add<RectMask>();
    inner.Object().Add<RectMask>();
    Paint(Box(inner.Object(), {64, 64}), RED).Object().SetEulerAngles({0, 0, 45});
    // Together the masks leave a square from -30 to 30. The turned box holds points whose |x| +
    // |y| is below 45, half its diagonal. So (-20, 20) is in with 40, (32, 0) is in the box but
    // masked, and (28, 28) is inside the masks but outside the box with 56.
    EXPECT_EQ(Seen({{0, 0}, {28, 0}, {0, -28}, {-20, 20}, {32, 0}, {0, 32}, {28, 28}}), "200 200 200 200 000 000 000");
}

TEST_F(Drawing, SlicesKeepTheirBordersAndFillsTheirSides)
{
    Picture framed(30, 30, ToPixel(RED));
    framed.Paste(Picture(10, 10, ToPixel(GREEN)), 10, 10);
    const auto sprite = Sprite::Whole(std::make_shared<Texture>(framed));
    // Sharp texels: smoothing would mix red and green along the border.
    sprite->texture->filter = TextureFilter::POINT;
    sprite->border = glm::vec4(10);
    sprite->pixelsPerUnit = 2;
    Image& image = Paint(Box(root, {100, 100}));
    image.SetSprite(sprite);
    // A border of 10 pixels at 2 pixels to the unit is 5 units wide, so red runs from 45 to 50 and
    // the stretched green middle lies within.
    EXPECT_EQ(Seen({{47, 0}, {43, 0}, {0, -43}}), "200 020 020");
    image.SetType(ImageType::TILED);
    // The tile is the whole sprite, 15 units wide, laid from the top left. -42.5 is the green
    // middle of the first, -35 the seam, -27.5 the middle of the second. Seven whole tiles would
    // reach x 55, so the empty point at 52 shows that the last one is cut.
    EXPECT_EQ(Seen({{-42.5f, 42.5f}, {-35, 42.5f}, {-27.5f, 27.5f}, {52, 0}}), "020 200 020 000");

    image.SetSprite(nullptr);
    image.SetType(ImageType::FILLED);
    image.SetFillAmount(0.4f);
    // The y of -20 separates the last case: 0.4 of a turn is 144 degrees, and clockwise from the
    // right (-30, -20) lies at 146, just unfilled. At y -30 it would be at 135 and filled.
    const std::vector<glm::vec2> quarters{{30, 30}, {30, -20}, {-30, -20}, {-30, 30}};
    for (const auto& [method, origin, clockwise, expected] :
         std::vector<std::tuple<FillMethod, FillOrigin, bool, const char*>>{
             {FillMethod::HORIZONTAL, FillOrigin::LEFT, true, "000 000 222 222"},
             {FillMethod::VERTICAL, FillOrigin::TOP, true, "222 000 000 222"},
             {FillMethod::RADIAL, FillOrigin::TOP, true, "222 222 000 000"},
             {FillMethod::RADIAL, FillOrigin::BOTTOM, false, "222 222 000 000"},
             {FillMethod::RADIAL, FillOrigin::RIGHT, true, "000 222 000 000"}}) {
        image.SetFill(method, origin, clockwise);
        EXPECT_EQ(Seen(quarters), expected);
    }
}

// The canvas rewrites changed meshes in place and joins draw calls. Neither may change a pixel.
TEST_F(Drawing, AChangedCanvasLooksLikeOneThatIsDrawnPieceByPiece)
{
    const std::array sprites{PlainSprite(RED), PlainSprite(GREEN), PlainSprite(BLUE)};
    // A fixed seed repeats the same changes on each run, so a failing round can be replayed.
    std::mt19937 random(7);
    const auto anywhere = [&] { return glm::vec2(random() % 160, random() % 160) - 80.f; };
    root.Add<RectMask>();
    std::vector<Image*> images;
    for (int i = 0; i < 30; i++) {
        images.push_back(&Paint(Box(root, {30, 30}, anywhere())));
        images.back()->SetSprite(sprites[i % 3]);
    }

    for (int round = 0; round < 40; round++) {
        Image& changed = *images[random() % images.size()];
        // Tiling a plain sprite covers the same pixels with another mesh, so the expectation below
        // needs no case for it.
        const std::array<std::function<void()>, 5> changes{
            [&] { changed.GetRect().SetAnchoredPosition(anywhere()); },
            [&] { changed.GetRect().SetSizeDelta(changed.GetRect().Size() * 0.8f); },
            [&] { changed.SetSprite(sprites[random() % 3]); }, [&] { changed.SetType(ImageType::TILED); },
            [&] { changed.Object().SetActive(!changed.Object().IsActiveSelf()); }};
        changes[round % changes.size()]();

        std::vector<glm::vec2> points;
        std::vector<std::string> expected;
        for (int i = 0; i < 300; i++) {
            // A quarter unit is half a pixel, which puts the points on pixel centres and off the
            // edges that lie on whole units.
            const glm::vec2 point = anywhere() + 0.25f;
            std::string color = "000";
            // The images are in sibling order, so a later hit overwrites an earlier one. A
            // sprite's index is also its channel, which ties the order of `sprites` to red, green,
            // blue.
            for (const Image* image : images) {
                if (image->IsActive() && image->GetRect().RectIn(root).Contains(point)) {
                    color = "000";
                    color[std::ranges::find(sprites, image->GetSprite().Shared()) - sprites.begin()] = '2';
                }
            }
            points.push_back(point);
            expected.push_back(color);
        }
        ASSERT_EQ(Seen(points), fmt::format("{}", fmt::join(expected, " "))) << "round " << round;
    }
}

TEST_F(Batching, AGridOfCardsTakesTheDrawCallsOfOne)
{
    const auto skin = PlainSprite(RED), portrait = PlainSprite(GREEN);
    for (int i = 0; i < 24; i++) {
        // Cards of 40 by 50 stand 48 and 60 apart, so none overlap and the same layer of all cards
        // can be joined. Within a card the skin lies both under and over the portrait, so its two
        // layers cannot share a call: three calls in all.
        RectTransform& card = Box(root, {40, 50}, {i % 4 * 48 - 72, i / 4 * 60 - 150});
        Paint(card).SetSprite(skin);
        Paint(Box(card.Object(), {30, 30})).SetSprite(portrait);
        Paint(Box(card.Object(), {10, 10})).SetSprite(skin);
    }
    Step();
    EXPECT_EQ(Graphics::Counts().drawCalls, 3);
    EXPECT_EQ(Graphics::Counts().triangles, 24 * 3 * 2);
}

TEST_F(Batching, OnlyWhatChangedAndCanBeSeenIsBuiltAndNothingIsAllocated)
{
    auto& still = Box(root, {40, 40}).Object().Add<Counting>();
    auto& bar = Box(root, {40, 40}).Object().Add<Counting>();
    auto& faraway = Box(root, {40, 40}, {0, 5000}).Object().Add<Counting>();
    bar.SetType(ImageType::FILLED);
    int64_t allocations = 0;
    for (int frame = 0; frame < 10; frame++) {
        // Frames 0 to 3 may still allocate; frames 4 to 9 may not.
        allocations = frame == 4 ? AllocationCount() : allocations;
        bar.SetFillAmount(0.1f + 0.05f * static_cast<float>(frame));
        still.SetAlpha(1 - 0.01f * static_cast<float>(frame));
        still.GetRect().SetAnchoredPosition({frame, 0});
        Step();
    }
    EXPECT_EQ(AllocationCount(), allocations);
    // Alpha and position are applied without a new mesh, while a fill amount changes the shape and
    // costs a build each frame.
    EXPECT_EQ(still.builds, 1);
    EXPECT_EQ(bar.builds, 10);
    EXPECT_EQ(faraway.builds, 0);
}

TEST_F(Batching, NothingIsDrawnBehindAnOpaqueBackdrop)
{
    Paint(Box(root, {40, 40}));
    RectTransform& backdrop = Box(root, {200, 400});
    Json::Read(Json::Parse<Json::Value>(R"({"opaque": true})"), Paint(backdrop));
    Step();
    // Two triangles are the backdrop alone, which covers the whole canvas of 200 by 400. At alpha
    // 0.9 the box behind shows through, and both quads are drawn.
    EXPECT_EQ(Graphics::Counts().triangles, 2);
    CanvasGroup::Of(backdrop.Object()).SetAlpha(0.9f);
    Step();
    EXPECT_EQ(Graphics::Counts().triangles, 4);
}
