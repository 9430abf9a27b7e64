// A whole frame of 300 buttons with labels, five in a row in an area that scrolls, without the driver's time. The
// baseline is the same screen in an immediate-mode GUI.

#include "canvas/Canvas.h"
#include "canvas/Image.h"
#include "canvas/RectMask.h"
#include "canvas/controls/Button.h"
#include "canvas/controls/ScrollRect.h"
#include "canvas/layout/Fitters.h"
#include "canvas/layout/LayoutGroup.h"
#include "canvas/text/Label.h"
#include "engine/device/Screen.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "graphics/Graphics.h"
#include "graphics/cameras/Camera.h"
#include "support/Allocations.h"

#include <benchmark/benchmark.h>
#include <imgui.h>

namespace {

using namespace Engine;

// In rows of five this makes 60 rows. The grid is 5 * 60 + 4 * 4 = 316 units wide and 60 * 24 + 59
// * 4 = 1676 high, far more than fits on the screen at once.
constexpr int WIDGET_COUNT = 300;
constexpr int WIDGETS_IN_ROW = 5;
const glm::vec2 WIDGET_SIZE(60, 24); // canvas units
constexpr float WIDGET_GAP = 4;

// Builds the screen that all canvas benchmarks share. The world owns the objects, so content and
// labels are plain pointers that are valid only as long as this struct lives. The clock is
// declared before the world and therefore outlives it.
struct WidgetScreen
{
    ManualClock clock;
    World world;
    RectTransform* content;
    std::vector<Label*> labels;

    WidgetScreen()
    {
        SceneObject& root = world.Create("Canvas");
        root.Add<RectTransform>();
        root.Add<CanvasScaler>();
        root.Add<Canvas>().camera = &world.Create("Camera").Add<Camera>();

        SceneObject& view = Child(root).Object();
        content = &Child(view);
        // The content is as wide as the view and hangs from its top edge. With the pivot at the
        // top as well, the height that the fitter gives it extends downwards.
        content->SetAnchors({0, 1}, {1, 1});
        content->SetPivot({0.5f, 1});
        view.Add<RectMask>();
        view.Add<ScrollRect>().content = content;
        view.Add<ScrollOcclusion>();
        auto& grid = content->Object().Add<GridLayout>();
        grid.SetCellSize(WIDGET_SIZE);
        grid.SetSpacing(glm::vec2(WIDGET_GAP));
        grid.SetColumns(WIDGETS_IN_ROW);
        content->Object().Add<ContentFitter>().SetFits(VERTICAL, true);

        // One sprite serves all buttons. A border of 8 on each side of the 32 by 32 picture leaves
        // a middle of 16 by 16.
        const auto skin = Sprite::Whole(std::make_shared<Texture>(Picture(32, 32)));
        skin->border = glm::vec4(8);
        for (int i = 0; i < WIDGET_COUNT; i++) {
            SceneObject& button = Child(content->Object()).Object();
            button.Add<Image>().SetSprite(skin);
            button.Add<Button>();
            labels.push_back(&Child(button).Object().Add<Label>());
            labels.back()->SetText(fmt::format("Card {}", i));
        }
    }

    // Adds an object whose rectangle fills its parent. The constructor replaces the anchors of the
    // content afterwards.
    RectTransform& Child(SceneObject& parent)
    {
        auto& rect = world.Create("Part", &parent).Add<RectTransform>();
        rect.FillParent();
        return rect;
    }
};

// Runs `change` before each frame, so that the step includes the work that the change causes. The
// frame number goes on from the warm-up into the timed loop, so movements continue without a jump.
template <class Change> void TimeFrames(benchmark::State& state, const Change& change)
{
    WidgetScreen screen;
    int frame = 0;
    const auto step = [&] {
        change(screen, frame++);
        screen.clock.Advance(1.0 / 60);
        screen.world.Step();
    };
    while (frame < 300) // until no list has to grow any more
        step();

    // Taken after the warm-up, so the average covers only timed frames.
    const int64_t before = AllocationCount();
    for (auto _ : state)
        step();
    const int64_t allocations = AllocationCount() - before;
    state.counters["allocations"] = {static_cast<double>(allocations), benchmark::Counter::kAvgIterations};
    // Draws and triangles are read once after the loop, and unlike the allocations they aren't
    // averages.
    state.counters["draws"] = Graphics::Counts().drawCalls;
    state.counters["triangles"] = Graphics::Counts().triangles;
}

// Changes nothing, which shows what a frame costs when the screen stays the same.
void CanvasIdle(benchmark::State& state)
{
    TimeFrames(state, [](WidgetScreen&, int) {});
}

void CanvasOneLabel(benchmark::State& state)
{
    // The text differs in each frame. The remainder keeps it to four digits at most: after "4999"
    // comes "0".
    TimeFrames(state, [](WidgetScreen& screen, int frame) { screen.labels[7]->SetText(std::to_string(frame % 5000)); });
}

void CanvasScroll(benchmark::State& state)
{
    TimeFrames(state, [](WidgetScreen& screen, int frame) {
        // The content moves by 7 units a frame, so it takes about 129 frames to cover the 900
        // units before it turns back.
        screen.content->SetAnchoredPosition({0, PingPong(static_cast<float>(frame) * 7, 900)});
    });
}

// No backend is attached: Render only builds the lists of triangles, so no driver time is included
// here either.
void ImmediateModeWidgets(benchmark::State& state)
{
    ImGui::CreateContext();
    ImGuiIO& io = ImGui::GetIO();
    // Without a file name, ImGui neither reads nor writes its window settings, so earlier runs
    // can't change the result.
    io.IniFilename = nullptr;
    io.DisplaySize = {337, 730};
    // With no backend to do it, the font atlas has to be built by hand before the first NewFrame.
    io.Fonts->Build();
    // The labels are formatted beforehand, to keep that work out of the loop. They must differ,
    // since ImGui derives a button's identity from its label.
    std::vector<std::string> texts;
    for (int i = 0; i < WIDGET_COUNT; i++)
        texts.push_back(fmt::format("Card {}", i));

    for (auto _ : state) {
        ImGui::NewFrame();
        ImGui::SetNextWindowPos({0, 0});
        ImGui::SetNextWindowSize(io.DisplaySize);
        ImGui::Begin("Widgets", nullptr, ImGuiWindowFlags_NoTitleBar);
        for (int i = 0; i < WIDGET_COUNT; i++) {
            // Buttons 0, 5, 10 and so on skip this call and start a new row.
            if (i % WIDGETS_IN_ROW > 0)
                ImGui::SameLine(0, WIDGET_GAP);
            ImGui::Button(texts[i].c_str(), {WIDGET_SIZE.x, WIDGET_SIZE.y});
        }
        ImGui::End();
        ImGui::Render();
    }
    ImGui::DestroyContext();
}

} // namespace

BENCHMARK(CanvasIdle)->Name("canvas/idle")->Unit(benchmark::kMicrosecond);
BENCHMARK(CanvasOneLabel)->Name("canvas/one_label")->Unit(benchmark::kMicrosecond);
BENCHMARK(CanvasScroll)->Name("canvas/scroll")->Unit(benchmark::kMicrosecond);
BENCHMARK(ImmediateModeWidgets)->Name("baseline/imgui/300")->Unit(benchmark::kMicrosecond);
