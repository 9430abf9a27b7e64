#pragma once
// A two-dimensional search tree over items of an owner. After the items have moved, it is built again in the same
// memory: if it has held as many items before, neither building nor searching allocates.
//
// The results depend on the shape of the tree. Searches read the items' current positions, not those for which the tree
// was built, so an item that has moved since can be passed over, and which one depends on the splits. Two peers agree
// only because both build from the same items in the same order, by exactly these steps.

#include <algorithm>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <type_traits>
#include <vector>

namespace Tzor::Trevane {

// What a tree asks its owner about items, which are small values such as pointers or indices:
//  - KDTreeGetCompareValue: the item's x coordinate for 0, its y coordinate for 1.
//  - KDTreeIsValidNode: whether FindClosest for the first item may return the second.
//  - KDTreeChooseEquivalent: whether a candidate replaces `best`, which is just as near. `best` is empty if the
//    candidate is the first one found and lies exactly at the limit of the search.
template <class D, class T>
concept IKDTreeDelegate = requires(const D& owner, const T& item, const std::optional<T>& best)
{
    {
        owner.KDTreeGetCompareValue(item, 0)
        } -> std::same_as<int>;
    {
        owner.KDTreeIsValidNode(item, item)
        } -> std::same_as<bool>;
    {
        owner.KDTreeChooseEquivalent(item, best, item)
        } -> std::same_as<bool>;
};

// Inclusive bounds, x and y.
struct KDTreeBoundingBox
{
    int min[2];
    int max[2];
};

template <class T> class KDTree
{
public:
    // All items must lie within the box whenever the tree is built or searched.
    explicit KDTree(const KDTreeBoundingBox& maxBoundingBox) : maxBoundingBox(maxBoundingBox) {}

    template <IKDTreeDelegate<T> D> void BuildTree(std::span<const T> items, const D& owner);

    // The nearest valid item no farther away than distance.
    template <IKDTreeDelegate<T> D> std::optional<T> FindClosest(const T& item, int distance, const D& owner);
    // All items no farther away than range, except the item itself. Their order is that of the tree: a node, then its
    // lower, then its upper subtree. The list holds until the next search.
    template <IKDTreeDelegate<T> D> std::span<const T> FindRange(const T& item, int range, const D& owner);

private:
    static constexpr int NONE = -1;

    struct Node
    {
        T item;
        int axis; // 0: its children are split by x, 1: by y; changes with each level
        int leftChild = NONE;
        int rightChild = NONE;
    };
    struct Entry // an item in the list from which a subtree is made
    {
        T item;
        int position[2];
    };
    struct Part // a subtree that is still to be searched, and the box that held its items when it was built
    {
        int node;
        KDTreeBoundingBox box;
    };
    struct Circle
    {
        int64_t GetDistanceSq(const int (&to)[2]) const
        {
            const int64_t dx = centre[0] - to[0];
            const int64_t dy = centre[1] - to[1];
            return dx * dx + dy * dy;
        }
        // Items may have crossed a split since the tree was built, so min can exceed max. The order of the tests then
        // matters: keep it.
        bool Reaches(const KDTreeBoundingBox& box) const
        {
            const auto [x, y] = centre;
            const int64_t dx = x < box.min[0] ? box.min[0] - x : std::max(x - box.max[0], 0);
            const int64_t dy = y > box.max[1] ? y - box.max[1] : std::max(box.min[1] - y, 0);
            return dx * dx + dy * dy <= radiusSq;
        }

        int centre[2];
        int64_t radiusSq;
    };

    int BuildTreeInternal(size_t begin, size_t end, int axis);
    Entry FindMedian(const Entry* items, size_t count, int axis);
    // Visits all nodes whose part of the field the circle reaches; the visitor may shrink the circle. With
    // nearSideFirst, the side of a split where the centre lies comes first; otherwise it is always the lower one.
    template <class D, class Visitor>
    void Search(const Circle& circle, bool nearSideFirst, const D& owner, Visitor visit);

    KDTreeBoundingBox maxBoundingBox;
    std::vector<Node> nodes; // the root first
    int nodeCount = 0;
    std::vector<Entry> entries;
    std::vector<Entry> lower; // `lower` and `upper` are work space for building the tree
    std::vector<Entry> upper;
    std::vector<Part> parts;
    std::vector<T> itemsInRange;
};

template <class T> template <IKDTreeDelegate<T> D> void KDTree<T>::BuildTree(std::span<const T> items, const D& owner)
{
    nodeCount = 0;
    entries.clear();
    for (const T& item : items)
        entries.push_back({item, {owner.KDTreeGetCompareValue(item, 0), owner.KDTreeGetCompareValue(item, 1)}});
    nodes.resize(entries.size());
    lower.resize(entries.size());
    upper.resize(entries.size());
    parts.resize(entries.size());
    itemsInRange.resize(entries.size());
    BuildTreeInternal(0, entries.size(), 0);
}

// Makes the subtree of entries[begin, end), which it reorders, and returns its root node.
template <class T> int KDTree<T>::BuildTreeInternal(size_t begin, size_t end, int axis)
{
    if (begin == end)
        return NONE;
    const int node = nodeCount++;
    if (end - begin == 1) {
        nodes[node] = {entries[begin].item, axis};
        return node;
    }
    const Entry median = FindMedian(&entries[begin], end - begin, axis);
    const int medianValue = median.position[axis];

    // Both sides keep the order of the list, which decides the medians further down.
    Entry* left = &entries[begin];
    Entry* right = upper.data();
    for (const Entry* next = left; next != entries.data() + end; ++next) {
        const bool less = next->position[axis] < medianValue;
        const Entry entry = *next;
        *left = entry;
        *right = entry;
        left += less;
        right += !less && entry.item != median.item;
    }
    std::copy(upper.data(), right, left);

    const auto middle = static_cast<size_t>(left - entries.data());
    const auto last = middle + static_cast<size_t>(right - upper.data());
    const int leftChild = BuildTreeInternal(begin, middle, 1 - axis);
    const int rightChild = BuildTreeInternal(middle, last, 1 - axis);
    nodes[node] = {median.item, axis, leftChild, rightChild};
    return node;
}

// Finds an entry near the median. Takes the entry in the middle of the list if half of the others are less. If not,
// drops it and goes on in the larger part of the others: those that are less, or those that are greater or equal.
template <class T> typename KDTree<T>::Entry KDTree<T>::FindMedian(const Entry* items, size_t count, int axis)
{
    while (true) {
        if (count == 2) // a quicker way for a frequent case, with the same result
            return items[items[0].position[axis] < items[1].position[axis]];
        const size_t middle = count / 2;
        const Entry pivot = items[middle];
        const int pivotValue = pivot.position[axis];
        size_t less = 0;
        const auto sort = [&](size_t from, size_t to, size_t passedOver) {
            for (size_t i = from; i < to; ++i) {
                const bool isLess = items[i].position[axis] < pivotValue;
                const Entry entry = items[i]; // a copy, since `items` may be `lower` or `upper` itself
                lower[less] = entry;
                upper[i - passedOver - less] = entry;
                less += isLess;
            }
        };
        sort(0, middle, 0);
        sort(middle + 1, count, 1);
        if (less == middle)
            return pivot;
        const size_t greater = count - 1 - less;
        items = less > greater ? lower.data() : upper.data();
        count = std::max(less, greater);
    }
}

template <class T>
template <IKDTreeDelegate<T> D>
std::optional<T> KDTree<T>::FindClosest(const T& item, int distance, const D& owner)
{
    std::optional<T> closest;
    Circle circle = {{owner.KDTreeGetCompareValue(item, 0), owner.KDTreeGetCompareValue(item, 1)},
                     int64_t{distance} * distance};
    Search(circle, true, owner, [&](const T& candidate, int64_t distanceSq) {
        if (distanceSq > circle.radiusSq || !owner.KDTreeIsValidNode(item, candidate))
            return;
        if (distanceSq < circle.radiusSq || owner.KDTreeChooseEquivalent(item, closest, candidate)) {
            closest = candidate;
            circle.radiusSq = distanceSq;
        }
    });
    return closest;
}

template <class T>
template <IKDTreeDelegate<T> D>
std::span<const T> KDTree<T>::FindRange(const T& item, int range, const D& owner)
{
    T* end = itemsInRange.data();
    const Circle circle = {{owner.KDTreeGetCompareValue(item, 0), owner.KDTreeGetCompareValue(item, 1)},
                           int64_t{range} * range};
    Search(circle, false, owner, [&](const T& candidate, int64_t distanceSq) {
        *end = candidate;
        end += distanceSq <= circle.radiusSq && candidate != item;
    });
    return {itemsInRange.data(), end};
}

template <class T>
template <class D, class Visitor>
void KDTree<T>::Search(const Circle& circle, bool nearSideFirst, const D& owner, Visitor visit)
{
    Part* const bottom = parts.data();
    Part* next = bottom; // the end of the stack of parts that are still to be searched
    Part part = {nodes.empty() ? NONE : 0, maxBoundingBox};
    while (true) {
        while (part.node == NONE || !circle.Reaches(part.box)) {
            if (next == bottom)
                return;
            part = *--next;
        }
        const Node& node = nodes[part.node];
        const int position[2] = {owner.KDTreeGetCompareValue(node.item, 0), owner.KDTreeGetCompareValue(node.item, 1)};
        visit(node.item, circle.GetDistanceSq(position));

        const auto split = [&](auto axis) { // `axis` is a constant, so that the compiler keeps the box in registers
            const bool leftFirst = !nearSideFirst || circle.centre[axis] < position[axis];
            const int first = leftFirst ? node.leftChild : node.rightChild;
            const int second = leftFirst ? node.rightChild : node.leftChild;
            KDTreeBoundingBox box = part.box;
            (leftFirst ? box.min : box.max)[axis] = position[axis];
            *next = {second, box};
            next += second != NONE;
            (leftFirst ? part.box.max : part.box.min)[axis] = position[axis];
            part.node = first;
        };
        if (node.axis == 0)
            split(std::integral_constant<int, 0>());
        else
            split(std::integral_constant<int, 1>());
    }
}

} // namespace Tzor::Trevane
