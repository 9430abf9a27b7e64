/*
 * Pins down the results of the integer, fixed-point, vector and hash functions, including their
 * rounding errors. An FInt keeps its value times 4096 in rawValue, and most expectations are given
 * in that unit, so that a deviation in the last bit shows. The vector tests build on the roots,
 * whose inexact results carry over into lengths and normalized vectors.
 */
#include "simulation/maths/AIHashCode.h"
#include "simulation/maths/FIntVector2.h"
#include "simulation/maths/FPoint.h"
#include "simulation/maths/IntVector2.h"

#include <gtest/gtest.h>

using namespace Tzor::Simulation;

namespace {

// Takes the number as the raw value without scaling it: Raw(6144) is 1.5.
constexpr FInt Raw(int64_t raw)
{
    return FInt::Create(raw, false);
}

constexpr int MIN = std::numeric_limits<int>::min();
constexpr int MAX = std::numeric_limits<int>::max();

} // namespace

TEST(Arithmetic, HasAnAnswerForEveryOperand)
{
    // Even for a zero divisor, quotient times divisor plus remainder gives the dividend: 0 * 0 + 7
    // = 7.
    EXPECT_EQ(Divide(7, 0), 0);
    EXPECT_EQ(Remainder(7, 0), 7);
    EXPECT_EQ(Divide(MIN, -1), MIN);
    EXPECT_EQ(Remainder(MIN, -1), 0);
    EXPECT_EQ(Divide(-7, 2), -3);
    EXPECT_EQ(Remainder(-7, 2), -1);
    EXPECT_EQ(WrapAdd(MAX, 1), MIN);
    // The product is 2147488281, which is above the largest int; less 2^32 it is -2147479015.
    EXPECT_EQ(WrapMultiply(46341, 46341), -2147479015);

    EXPECT_EQ(ToInteger(-2.9), -2);
    EXPECT_EQ(ToInteger(1e10), MAX);
    EXPECT_EQ(ToInteger(2147483647.5), MAX);
    EXPECT_EQ(ToInteger(-1e10), MIN);
    EXPECT_EQ(ToInteger(std::nan("")), 0);
    EXPECT_EQ(ToInteger(3e9f), MAX);
    EXPECT_EQ(ToInteger<int64_t>(1e30), std::numeric_limits<int64_t>::max());
}

TEST(FInt, RoundsAsEveryClientDoes)
{
    // Products are rounded and quotients truncated toward zero. Raw(-3) * Raw(2048) is -1.5 raw
    // units and goes up to -1, while Raw(-7) / 2 is -3.5 and becomes -3. Create() limits a double
    // to the range of an int, but a whole number as large as 2^40 is scaled in 64 bits.
    const std::pair<FInt, int64_t> cases[] = {
        {Raw(6144) * Raw(6144), 9216},
        {Raw(3) * Raw(2048), 2}, // ties go up
        {Raw(-3) * Raw(2048), -1},
        {Raw(-1) * Raw(2048), 0},
        {Raw(-1) * Raw(2049), -1},
        {Raw(-3) * 7, -21},
        {Raw(-28672) / Raw(8192), -14336},
        {Raw(1) / Raw(3), 1365},
        {Raw(-7) / 2, -3},
        {2 / Raw(3 * 4096), 2730},
        {FInt(5) / FInt::ZeroF, 0},
        {FInt(5) % 0, 5 * 4096},
        {Raw(-5000) % 1, -904},
        {FInt::Create(2.5 / 4096), 2}, // ties go to the even neighbour
        {FInt::Create(3.5 / 4096), 4},
        {FInt::Create(-2.5 / 4096), -2},
        {FInt::Create(-3.5 / 4096), -4},
        {FInt::Create(-0.6 / 4096), -1},
        {FInt::Create(600000.0), MAX},
        {FInt::Create(-1e300), MIN},
        {FInt::Create(std::nan("")), 0},
        {FInt::FromParts(3, 250), 3 * 4096 + 1024},
        {FInt::FromParts(-1, 500), -2048},
        {FInt(int64_t{1} << 40), int64_t{1} << 52},
        {-FInt(2) << 3, -65536},
        {FInt(6) >> 2, 6144},
    };
    for (size_t i = 0; i < std::size(cases); ++i)
        EXPECT_EQ(cases[i].first.rawValue, cases[i].second) << "case " << i;

    const std::pair<int, int> wholes[] = {{-1, 0}, {-4097, -1}, {4095, 0}, {4096, 1}, {-8192, -2}};
    for (const auto& [raw, whole] : wholes)
        EXPECT_EQ(Raw(raw).IntValue(), whole) << raw;

    EXPECT_THROW(Raw(-1) >> 1, std::domain_error);
    EXPECT_EQ(Raw(-4096).ToString(), "-4096");
    // The hash is that of the raw value's decimal text, here "10".
    EXPECT_EQ(Raw(10).GetHashCode(), (7 * 31 + '1') * 31 + '0');
}

// 524288 * 4096 is 2^31, which wraps to the smallest int. That is why 0 counts as greater than
// 524288 here.
TEST(FInt, ScalesAnIntIn32BitsWhenComparing)
{
    EXPECT_EQ(Raw(MIN), 524288);
    EXPECT_LT(FInt(3), 4);
    EXPECT_GT(FInt(0), 524288);
    EXPECT_EQ(FInt(524288) - 524288, 0);
}

TEST(FPoint, RootsAreTheNamedOnes)
{
    // The quick root drops the fraction and falls short for large squares: 1000000 gives 999.
    const std::pair<FInt, int> quick[] = {{Raw(4095), 0}, {1, 1},         {2, 1},       {3, 1},  {4, 2},
                                          {100, 10},      {1000000, 999}, {MAX, 45977}, {-4, 0}, {32, 5}};
    for (const auto& [square, root] : quick)
        EXPECT_EQ(FPoint::Sqrt2(square), FInt(root)) << square.ToString();

    EXPECT_EQ(FPoint::Sqrt(100), FInt(10));
    EXPECT_EQ(FPoint::Sqrt(0), FInt::ZeroF);
    EXPECT_EQ(FPoint::Sqrt(-9), FInt::ZeroF);
    EXPECT_EQ(FPoint::Sqrt(2).rawValue, 5792);
    EXPECT_EQ(IntVector2::Dist({0, 0}, {600, 800}), 1000);
    // Sixteen steps don't reach the root of a large square; every client must make the same error.
    EXPECT_EQ(FPoint::Sqrt(1 << 30).rawValue, 134307808);
    EXPECT_THROW(FPoint::Sqrt(Raw(std::numeric_limits<int64_t>::max())), std::exception);
}

TEST(Vectors, KeepTheirRoundings)
{
    EXPECT_EQ(FIntVector2(3, 4).Length(), FInt(5));
    FIntVector2 vector(0, 0);
    vector.Normalize();
    EXPECT_EQ(vector, FIntVector2(0, 0));
    vector = {-30, 40};
    vector.Normalize();
    // The quick root of 2500 is 49, not 50, and -30 * 4096 / 49 gives -2507.
    EXPECT_EQ(vector, FIntVector2(Raw(-2507), Raw(3343)));
    EXPECT_EQ(FIntVector2(1, 2).ToString(), "[4096, 8192]");

    EXPECT_EQ(IntVector2(1, 2).ToString(), "[1, 2]");
    EXPECT_EQ(IntVector2(-7, 7) / 2, IntVector2(-3, 3));
    EXPECT_EQ(IntVector2(-7, 7) / 0, IntVector2(0, 0));
}

TEST(AIHashCode, CountsUtf16Units)
{
    EXPECT_EQ(AIHashCode(""), 7);
    EXPECT_EQ(AIHashCode("ab"), (7 * 31 + 'a') * 31 + 'b');
    EXPECT_EQ(AIHashCode("é"), 7 * 31 + 0xE9);
    // A character beyond 16 bits enters the hash as its two surrogates, one after the other.
    EXPECT_EQ(AIHashCode("\U0001F600"), (7 * 31 + 0xD83D) * 31 + 0xDE00);
    EXPECT_EQ(AIHashCode("\xF0"), AIHashCode("\xF0")); // a character cut short may have any hash, but always the same
}
