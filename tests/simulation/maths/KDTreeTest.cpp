/*
 * Tests the tree's range and nearest-neighbour searches, which must agree on every device down to
 * the order of the results. The field holds the positions and is handed to the tree for each build
 * and search, while the tree deals only in item numbers. Positions can therefore change without a
 * new build, which one test does on purpose. Another compares the searches with a plain loop over
 * items that stand still.
 */
#include "simulation/maths/KDTree.h"

#include <gtest/gtest.h>

#include <numeric>

using namespace Tzor::Trevane;

namespace {

// Items are numbered; those with an even number look for odd ones and the other way round. The lower number wins a tie.
struct Field
{
    struct Position
    {
        int x;
        int y;
    };

    std::vector<Position> positions;
    KDTree<int> tree{KDTreeBoundingBox{{0, 0}, {18000, 32000}}};

    // An even index asks for x and an odd one for y, so the splits alternate between the axes.
    int KDTreeGetCompareValue(int item, int index) const
    {
        return index % 2 == 0 ? positions[item].x : positions[item].y;
    }
    // Only the search for the closest item is bound by this rule. A range search returns items of
    // either kind.
    bool KDTreeIsValidNode(int source, int target) const { return source % 2 != target % 2; }
    bool KDTreeChooseEquivalent(int, const std::optional<int>& best, int candidate) const
    {
        return !best || candidate < *best;
    }

    void Build()
    {
        std::vector<int> items(positions.size());
        std::iota(items.begin(), items.end(), 0);
        tree.BuildTree(std::span<const int>(items), *this);
    }
    // The tree returns a span, which owns nothing, so the numbers are copied before the next
    // search.
    std::vector<int> Range(int item, int range)
    {
        const std::span<const int> found = tree.FindRange(item, range, *this);
        return {found.begin(), found.end()};
    }
    int Closest(int item, int distance) { return tree.FindClosest(item, distance, *this).value_or(99); }
};

struct Random
{
    // Unsigned arithmetic wraps in a defined way, so each platform draws the same numbers. The low
    // 16 bits are dropped because they repeat soonest in a generator of this kind.
    uint32_t state = 1;
    int operator()(int limit)
    {
        state = state * 1103515245 + 12345;
        return static_cast<int>((state >> 16) % static_cast<uint32_t>(limit));
    }
};

} // namespace

TEST(KDTree, SplitsWhereEveryPeerDoes)
{
    Field field{{{18000, 28000}, {12000, 24000}, {3000, 28000}, {3000, 32000}, {9000, 12000},  {12000, 28000},
                 {0, 0},         {9000, 16000},  {12000, 8000}, {0, 12000},    {3000, 28000},  {0, 8000},
                 {3000, 28000},  {0, 28000},     {15000, 4000}, {6000, 0},     {12000, 20000}, {18000, 28000},
                 {9000, 28000},  {15000, 28000}, {9000, 0},     {9000, 8000},  {12000, 32000}, {0, 4000}}};
    field.positions.push_back({9000, 16000}); // item 24: it searches from the middle, but isn't in the tree
    // The range of 40000 exceeds the field's diagonal of about 36700, so all 24 items are found.
    // Their order then shows how the tree was split.
    std::vector<int> items(24);
    std::iota(items.begin(), items.end(), 0);
    field.tree.BuildTree(std::span<const int>(items), field);
    EXPECT_EQ(field.Range(24, 40000),
              (std::vector<int>{4, 2, 6, 11, 15, 23, 9, 3, 13, 10, 12, 22, 17, 16, 7, 8, 14, 20, 21, 19, 5, 1, 18, 0}));
}

// Items move between the build and the searches, so that some neighbours (26 here) are missed: the same ones on every
// device. The expected hash comes from a simple model that was written independently of the tested code.
TEST(KDTree, MissesTheSameMovedItemsEverywhere)
{
    Random random;
    uint32_t hash = 7;
    const auto add = [&](int item) { hash = hash * 31 + static_cast<uint32_t>(item); };
    Field field;
    for (int round = 0; round < 50; ++round) {
        field.positions.clear();
        for (int i = 0; i < 60; ++i) {
            // The expected hash depends on the order of the draws, x before y, as much as on the
            // tree.
            const int x = random(181) * 100;
            field.positions.push_back({x, random(321) * 100});
        }
        field.Build();
        field.positions.push_back({9000, 16000});
        for (int item : field.Range(60, 40000))
            add(item);
        // The extra searcher goes before the items move; otherwise it would use up two draws and
        // change all later ones.
        field.positions.pop_back();

        // Each item moves by -1000 to 1000 on each axis, in steps of 50, and is kept inside the
        // tree's box. The tree isn't built again.
        for (auto& [x, y] : field.positions) {
            x = std::clamp(x + random(41) * 50 - 1000, 0, 18000);
            y = std::clamp(y + random(41) * 50 - 1000, 0, 32000);
        }
        for (int i = 0; i < 60; ++i) {
            add(field.Closest(i, 5000));
            for (int item : field.Range(i, 4000))
                add(item);
        }
    }
    EXPECT_EQ(hash, 3808261147u);
}

TEST(KDTree, FindsTheNearestOfItemsThatStand)
{
    Random random;
    Field field;
    for (int count : {0, 1, 2, 3, 17, 200}) {
        field.positions.clear();
        for (int i = 0; i < count; ++i)
            field.positions.push_back({random(30) * 600, random(30) * 1000}); // a coarse grid gives ties
        field.Build();
        for (int i = 0; i < count; ++i) {
            const int limit = random(10) * 1000;
            int nearest = 99;
            // Starting from the limit lets an item exactly at that distance count, as long as none
            // was found before. Numbers go up, so the lower one keeps a tie.
            int64_t nearestSq = int64_t{limit} * limit;
            std::vector<int> inRange;
            for (int k = 0; k < count; ++k) {
                const int64_t dx = field.positions[i].x - field.positions[k].x;
                const int64_t dy = field.positions[i].y - field.positions[k].y;
                const int64_t distanceSq = dx * dx + dy * dy;
                if (k != i && distanceSq <= int64_t{limit} * limit)
                    inRange.push_back(k);
                if (k % 2 != i % 2 && (distanceSq < nearestSq || (distanceSq == nearestSq && nearest == 99))) {
                    nearest = k;
                    nearestSq = distanceSq;
                }
            }
            EXPECT_EQ(field.Closest(i, limit), nearest);
            std::vector<int> found = field.Range(i, limit);
            // The tree returns its own order, while the loop collects ascending numbers.
            std::ranges::sort(found);
            EXPECT_EQ(found, inRange);
        }
    }
}
