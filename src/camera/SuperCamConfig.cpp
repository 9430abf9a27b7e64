#include "camera/SuperCamConfig.h"

#include "camera/curves/CurveGroup.h"
#include "engine/scene/ComponentClass.h"

static const Engine::ComponentClasses<SuperCamConfig, SuperCamUISettings> configClasses;

Engine::Color SuperCamUISettings::GetSplineColor(const std::string& group, int spline) const
{
    const auto* listed = CameraCurveInfo::Find(group) ? colors.Find(group) : nullptr;
    return listed && spline >= 0 && spline < std::ssize(*listed) ? (*listed)[spline] : Engine::Color::White();
}
