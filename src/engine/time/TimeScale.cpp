/*
 * Stores named factors and keeps their product ready for Value().
 */
#include "engine/time/TimeScale.h"

#include "json/Find.h"

namespace Engine {

double TimeScale::Of(std::string_view name) const
{
    return Json::ValueOr(factors, name, 1);
}

void TimeScale::Set(std::string_view name, double factor)
{
    auto found = factors.find(name);
    if (found == factors.end())
        found = factors.emplace(name, 1).first;
    found->second = factor > 0 ? factor : 0;
    // Multiplied afresh, since a factor of 0 couldn't be divided out: 0 and 2 give 0, then 1 and 2
    // give 2.
    product = 1;
    for (const auto& entry : factors)
        product *= entry.second;
}

void TimeScale::Reset()
{
    factors.clear();
    product = 1;
}

} // namespace Engine
