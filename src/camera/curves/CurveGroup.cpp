/*
 * Builds, evaluates and stores the vectors that a camera sequence animates. Reading looks each id
 * up in a table, which tells how many splines the curve should have, and fills a group either from
 * a list of splines or from keys that all axes share. Evaluation turns a share of the duration
 * into seconds and asks each spline for its value at that time. Writing uses the list form,
 * whichever form was read.
 */
#include "camera/curves/CurveGroup.h"

#include "json/Find.h"

namespace {

// The rows must stand in the order of CameraCurve, because CameraCurveInfo::Of uses the enum's
// value as an index.
constexpr CameraCurveInfo CAMERA_CURVES[] = {
    {"Move", "Camera", 3},
    {"Interest", "Interest", 3},
    {"Roll", "Roll", 1},
    {"FOV", "FOV", 1},
    {"Move_Blend", "Camera To Sequence Out", 3},
    {"Interest_Blend", "Interest To Sequence Out", 3},
    {"Roll_Blend", "Roll To Sequence Out", 1},
    {"FOV_Blend", "FOV To Sequence Out", 1},
    {"Start_Move_Blend", "Camera From Start", 3},
    {"Start_Interest_Blend", "Interest From Start", 3},
    {"Start_Roll_Blend", "Roll From Start", 1},
    {"Start_FOV_Blend", "FOV From Start", 1},
    {"Player_Blend", "Interest To Player Blend", 3},
    {"Opponent_Blend", "Interest To Target Blend", 3},
    {"Player_Move_Blend", "Camera To Player Blend", 3},
    {"Opponent_Move_Blend", "Camera To Target Blend", 3},
    {"Add_Move", "Camera Add", 3},
    {"Add_Interest", "Interest Add", 3},
};

CurveGroup ReadCurveGroup(std::string_view id, const Json::Value& json, const Json::ReadOptions& options)
{
    const CameraCurveInfo* info = CameraCurveInfo::Find(id);
    if (!info && options.strict) {
        std::vector<std::string_view> ids;
        for (const CameraCurveInfo& known : CAMERA_CURVES)
            ids.push_back(known.id);
        throw Json::UnknownName("curve", id, ids);
    }
    // An unknown id gets this far only if the options aren't strict, and then counts as a curve
    // with three axes.
    const auto count = static_cast<size_t>(info ? info->splineCount : 3);
    std::vector<BezierSpline> splines;
    if (const Json::Value* listed = json.is_object() ? json.get_object().if_contains("splines") : nullptr)
        Json::Read(*listed, splines, options);
    else
        for (size_t part = 0; part < count; part++)
            splines.push_back(BezierSpline::FromKeys(json, part, count));
    if (options.strict && splines.size() != count)
        throw Json::Error(fmt::format("{} splines in place of {}", splines.size(), count));

    CurveGroup group(std::string(id), static_cast<int>(splines.size()));
    // Without strict options the list can have any length: of five splines the last two are
    // dropped, and an empty list leaves the group's one default spline.
    for (size_t i = 0; i < std::min(splines.size(), group.Splines().size()); i++) {
        // The constructor has named and coloured the splines by axis. Both are copied over first,
        // as the move below would replace them.
        splines[i].splineName = group.Splines()[i].splineName;
        splines[i].splineColor = group.Splines()[i].splineColor;
        group.Splines()[i] = std::move(splines[i]);
    }
    return group;
}

} // namespace

std::span<const CameraCurveInfo> CameraCurveInfo::All()
{
    return CAMERA_CURVES;
}

const CameraCurveInfo* CameraCurveInfo::Find(std::string_view id)
{
    return Json::FindRow(CAMERA_CURVES, id, &CameraCurveInfo::id);
}

CurveGroup::CurveGroup(std::string name, int splineCount)
    : name(std::move(name)), splines(std::clamp(splineCount, 1, 3))
{
    for (size_t axis = 0; axis < splines.size(); axis++) {
        splines[axis].Initialize(std::string(1, "XYZ"[axis]));
        splines[axis].splineColor = {float(axis == 0), float(axis == 1), float(axis == 2)};
    }
}

BezierSpline* CurveGroup::GetSpline(int index)
{
    return index >= 0 && index < std::ssize(splines) ? &splines[index] : nullptr;
}

void CurveGroup::ResetCurves()
{
    std::ranges::for_each(splines, &BezierSpline::Reset);
}

// Spline keys are in seconds, so the share is scaled first: t = 0.5 of a duration of 4 asks each
// spline for its value at second 2.
glm::vec3 CurveGroup::EvaluateToVector3(float t, float duration) const
{
    glm::vec3 value(0);
    for (int axis = 0; axis < std::ssize(splines); axis++)
        value[axis] = splines[axis].Evaluate(splines[axis].ShareAt(t * duration)).y;
    return value;
}

void Json::Codec<CurveGroups>::Read(const Value& json, CurveGroups& into, const ReadOptions& options)
{
    into.clear();
    for (const auto& [id, group] : Json::Read<OrderedMap<std::string, Value>>(json)) {
        try {
            into.push_back(ReadCurveGroup(id, group, options));
        } catch (Error& error) {
            // The error is caught by reference, so the plain throw passes on the same object, now
            // with the curve's id.
            error.Within(id);
            throw;
        }
    }
}

Json::Value Json::Codec<CurveGroups>::Write(const CurveGroups& groups, const WriteOptions& options)
{
    boost::json::object written;
    for (const CurveGroup& group : groups) {
        const std::vector splines(group.Splines().begin(), group.Splines().end());
        written.emplace(group.Name(), boost::json::object{{"splines", Json::Write(splines, options)}});
    }
    return written;
}
