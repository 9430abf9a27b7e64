/*
 * Keeps a sequence's curve groups, finds them by the id that CameraCurveInfo gives for each curve,
 * and evaluates them. ValidateCurveGroups brings loaded groups in line with that table, while
 * Evaluate only reads and never adds a group.
 */
#include "camera/SuperCamSequence.h"

#include "engine/scene/ComponentClass.h"
#include "json/Find.h"

static const Engine::ComponentClasses<SuperCamSequence> sequenceClass;

glm::vec3 SuperCamSequence::Evaluate(CameraCurve curve, float normal, float overDuration) const
{
    const auto* group = Json::FindRow(curveGroups, CameraCurveInfo::Of(curve).id, &CurveGroup::Name);
    return group ? group->EvaluateToVector3(normal, overDuration) : glm::vec3(0);
}

CurveGroup& SuperCamSequence::Group(CameraCurve curve)
{
    return LookUp(CameraCurveInfo::Of(curve).id, CameraCurveInfo::Of(curve).splineCount);
}

CurveGroup& SuperCamSequence::LookUp(std::string_view id, int splineCount)
{
    CurveGroup* group = GetById(id);
    // The spline count matters only for a new group; an existing one is returned without a check.
    return group ? *group : curveGroups.emplace_back(std::string(id), splineCount);
}

CurveGroup* SuperCamSequence::GetById(std::string_view id)
{
    return Json::FindRow(curveGroups, id, &CurveGroup::Name);
}

void SuperCamSequence::Init()
{
    curveGroups.clear();
    ValidateCurveGroups();
}

void SuperCamSequence::ValidateCurveGroups()
{
    // Must come before the loop below: LookUp accepts a group by its id alone, so one with the
    // wrong number of splines would otherwise stay and no correct one be added.
    std::erase_if(curveGroups, [](const CurveGroup& group) {
        return !ValidateGroup(group.Name(), static_cast<int>(group.Splines().size()));
    });
    for (const CameraCurveInfo& info : CameraCurveInfo::All())
        LookUp(info.id, info.splineCount);
}

bool SuperCamSequence::ValidateGroup(std::string_view id, int splineCount)
{
    const CameraCurveInfo* info = CameraCurveInfo::Find(id);
    return info && info->splineCount == splineCount;
}

std::string SuperCamSequence::GetFriendlyName(std::string_view id)
{
    const CameraCurveInfo* info = CameraCurveInfo::Find(id);
    return info ? std::string(info->label) : fmt::format("ERR - NO FID: {}", id);
}
