/*
 * Weighs the interests of a task once, when its result is built, and later picks among the stored
 * weights. Asking for the closest interest therefore gives a repeatable answer, although a
 * weighting may vary at random.
 */
#include "extras/data/DynamicAI.h"

#include "foundation/RandomUtility.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace Tzor::Trevane::DynamicAI {

int AIWeightingBase::EnumerateSchemes(const std::vector<const AISchemeBase*>& schemes, const AIInterestBase& source,
                                      const AIInterestBase& interest) const
{
    int64_t sum = 0;
    int count = 0;
    for (const AISchemeBase* scheme : schemes)
        if (scheme->CanEvaluate(source, interest)) {
            sum += scheme->Evaluate(source, interest);
            ++count;
        }
    // Avoids dividing by zero, and leaves out the random part.
    if (count == 0)
        return 0;
    // Weights of 40 and 75 average to 57, as the division drops the fraction. The variance comes
    // after that, so the limits have to be applied last.
    return static_cast<int>(
        std::clamp<int64_t>(sum / count + RandomUtility::RandRange(lowVariance, highVariance), 0, 100));
}

AITaskResultBase::AITaskResultBase(Interest source, const std::vector<Interest>& interests,
                                   const AIWeightingBase& weighting)
    : source(std::move(source)), weighting(weighting)
{
    for (const Interest& interest : interests) {
        // Compares pointers, so two equal but separate objects both stay.
        const bool known = std::any_of(weightedInterests.begin(), weightedInterests.end(),
                                       [&](const auto& weighted) { return weighted.first == interest; });
        // The parameter has been moved from, hence this->source. The size counts duplicates, so
        // one interest given twice is weighed instead of getting 100.
        if (!known)
            weightedInterests.emplace_back(
                interest, interests.size() == 1 ? 100 : weighting.GetWeighting(*this->source, *interest));
    }
}

std::vector<Interest> AITaskResultBase::Interests() const
{
    std::vector<Interest> interests;
    for (const auto& [interest, weight] : weightedInterests)
        interests.push_back(interest);
    return interests;
}

int AITaskResultBase::AverageWeighting() const
{
    if (weightedInterests.empty())
        return 0;
    int64_t sum = 0;
    // The stored weights stay unchanged. A single interest gets its real weight here, not the
    // fixed 100.
    for (const auto& [interest, weight] : weightedInterests)
        sum += weighting.GetWeighting(*source, *interest);
    return static_cast<int>(sum / static_cast<int64_t>(weightedInterests.size()));
}

Interest AITaskResultBase::ClosestInterest(int targetWeight) const
{
    Interest closest;
    int64_t least = std::numeric_limits<int64_t>::max();
    // With weights of 30 and 50 and a target of 40, the later one wins because of the <=.
    for (const auto& [interest, weight] : weightedInterests)
        if (const int64_t distance = std::abs(int64_t(weight) - targetWeight); distance <= least) {
            least = distance;
            closest = interest;
        }
    return closest;
}

int AIAttributeCurve::Evaluate(int n) const
{
    // The cast selects the float overload; without it this function would call itself forever.
    return static_cast<int>(Evaluate(static_cast<float>(n)) + std::numeric_limits<float>::denorm_min());
}

} // namespace Tzor::Trevane::DynamicAI
