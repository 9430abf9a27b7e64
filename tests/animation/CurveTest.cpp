/*
 * Checks easing functions, curves and colour gradients by value. Each row of a table holds a JSON
 * text, a time and the expected result: the text is parsed and evaluated, then written and read
 * again, and the restored object must equal the first. Texts that don't describe a curve must
 * throw.
 */
#include "animation/Curve.h"

#include "animation/Gradient.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

TEST(Ease, EveryOneLeadsSmoothlyFromItsStartToItsEnd)
{
    for (const Json::EnumName& entry : EnumNames(Ease())) {
        const auto ease = static_cast<Ease>(entry.value);
        EXPECT_EQ(Eased(ease, 1), ease == Ease::PUNCH ? 0 : 1) << entry.name;
        // A step of a thousandth may change the result by 0.05 at the most, so a gap between two
        // parts of a formula shows up here. STEP is left out, as it jumps.
        for (float t = 0; ease != Ease::STEP && t < 1; t += 0.001f)
            ASSERT_NEAR(Eased(ease, t), Eased(ease, t + 0.001f), 0.05) << entry.name << " at " << t;
    }
    EXPECT_NEAR(Eased(Ease::IN_BACK, 0.42f), -0.1, 0.001);
    EXPECT_NEAR(Eased(Ease::OUT_BACK, 0.58f), 1.1, 0.001);
    EXPECT_NEAR(Eased(Ease::IN_OUT_CUBIC, 0.25f), 0.0625, 1e-6);
    EXPECT_NEAR(Eased(Ease::PUNCH, 0.14f), 1, 0.02);
}

TEST(Curve, IsReadInEveryFormAndWrittenBack)
{
    // At 1.5, [[1, 2], [3, 6]] is a quarter of the way: 2 + 0.25 * 4 = 3. An ease belongs to the
    // key it leads to: "out-quad" halfway to 4 gives 0.75 * 4 = 3. Of two keys at the same time,
    // the later one holds from then on.
    for (const auto& [text, time, expected] :
         std::vector<std::tuple<const char*, float, float>>{{"[]", 0.5f, 0},
                                                            {"3", 7, 3},
                                                            {R"("in-quad")", 0.5f, 0.25f},
                                                            {"[[1, 2], [3, 6]]", 1.5f, 3},
                                                            {"[[1, 2], [3, 6]]", -5, 2},
                                                            {"[[1, 2], [3, 6]]", 50, 6},
                                                            {"[[0, 0], [1, 1], [1, 5], [2, 5]]", 1, 5},
                                                            {R"({"2": "4 out-quad", "0": 0})", 1, 3},
                                                            {"[[0, 0, 0, 0], [2, 1, 0, 0]]", 0.5f, 0.15625f},
                                                            {"[[0, 0, 0, 2], [2, 0, -2, 0]]", 1, 1}}) {
        const auto curve = Json::Parse<Curve>(text);
        EXPECT_NEAR(curve.Evaluate(time), expected, 1e-5) << text;
        EXPECT_EQ(Json::Read<Curve>(Json::Write(curve)), curve) << text;
    }
    EXPECT_NEAR(Curve::Linear(1, 2, 3, 6).Evaluate(1.5f), 3, 1e-5);
    for (const char* text : {R"("out-bakc")", R"({"0": "1 outback"})", R"({"soon": 1})", "[[0]]", "[[0, 1, 2]]"})
        EXPECT_THROW(Json::Parse<Curve>(text), Json::Error) << text;
}

TEST(Gradient, IsReadInEveryFormAndWrittenBack)
{
    EXPECT_EQ(Gradient().Evaluate(0.3f), Color::White());
    // Colours without times are spread evenly, so 0.6 is a fifth of the way from the middle colour
    // to the last: green is 0.2 * 255 = 51, hex 33, and alpha 0.8 * 255 = 204, hex cc.
    for (const auto& [text, time, expected] : std::vector<std::tuple<const char*, float, const char*>>{
             {R"("#ff000080")", 0.7f, "#ff000080"},
             {R"(["#000000", "#ff0000", "#ffff0000"])", 0.6f, "#ff3300cc"},
             {R"({"0.5": "#000000", "1": "#ffffff"})", 0.1f, "#000000ff"},
             {R"([[0, "#000000"], [1, "#ffffff"]])", 9, "#ffffffff"},
             {R"({"color": "#0000ff", "alpha": {"0": 1, "1": 0}})", 0.8f, "#0000ff33"}}) {
        const auto gradient = Json::Parse<Gradient>(text);
        EXPECT_EQ(gradient.Evaluate(time).ToHex(), expected) << text;
        EXPECT_EQ(Json::Read<Gradient>(Json::Write(gradient)), gradient) << text;
    }
}

} // namespace
