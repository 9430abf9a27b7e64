#pragma once
// Chooses the target of an action: a task collects the interests around its source, a weighting gives each interest a
// weight from 0 to 100 by its schemes, and the result finds the interest whose weight is closest to the one that the
// caller asks for.
//
// For our other games, whose templates have tasks and weightings as components. This game has none: its units run
// programs, and its bot is part of the simulation. Main thread only.

#include "engine/scene/Component.h"

#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace Tzor::Trevane::DynamicAI {

// The base of anything that makes a decision or is the target of one.
class AIInterestBase
{
public:
    virtual ~AIInterestBase() = default;
};
using Interest = std::shared_ptr<AIInterestBase>;

class AISchemeBase
{
public:
    virtual ~AISchemeBase() = default;
    virtual int Evaluate(const AIInterestBase& source, const AIInterestBase& interest) const = 0;
    virtual bool CanEvaluate(const AIInterestBase& /*source*/, const AIInterestBase& /*interest*/) const
    {
        return true;
    }
};

class AIWeightingBase : public Engine::Component
{
public:
    int highVariance = 1;
    int lowVariance = -1;

    virtual int GetWeighting(const AIInterestBase& source, const AIInterestBase& interest) const = 0;

    template <class F> static void Fields(F& f)
    {
        f("HighVariance", &AIWeightingBase::highVariance);
        f("LowVariance", &AIWeightingBase::lowVariance);
    }

protected:
    // The average of all schemes that apply, varied a little at random, from 0 to 100. 0 if none applies.
    int EnumerateSchemes(const std::vector<const AISchemeBase*>& schemes, const AIInterestBase& source,
                         const AIInterestBase& interest) const;
};

class AITaskResultBase
{
public:
    // A single interest always weighs 100. The weighting must outlive the result.
    AITaskResultBase(Interest source, const std::vector<Interest>& interests, const AIWeightingBase& weighting);
    virtual ~AITaskResultBase() = default;

    std::vector<Interest> Interests() const;
    const std::vector<std::pair<Interest, int>>& WeightedInterests() const { return weightedInterests; }

    // Weighs all interests again, and returns their average weight.
    virtual int AverageWeighting() const;

    // The interest whose weight is closest to the target; the last one if several are equally close. Null if it isn't a
    // T.
    template <class T> std::shared_ptr<T> GetClosestInterest(int targetWeight) const
    {
        return std::dynamic_pointer_cast<T>(ClosestInterest(targetWeight));
    }

private:
    Interest ClosestInterest(int targetWeight) const;

    Interest source;
    std::vector<std::pair<Interest, int>> weightedInterests;
    const AIWeightingBase& weighting;
};

class AITaskBase : public Engine::Component
{
public:
    virtual std::unique_ptr<AITaskResultBase> Run(const Interest& source) = 0;
    virtual std::vector<Interest> GetInterests(const Interest& source) = 0;
};

// A value that follows a curve.
struct AIAttributeCurve
{
    std::function<float(float)> curve;

    float Evaluate(float n) const { return curve ? curve(n) : 0; }
    int Evaluate(int n) const;
};

struct AIAttribute
{
    std::string id;
    AIAttributeCurve curve;
};

} // namespace Tzor::Trevane::DynamicAI
