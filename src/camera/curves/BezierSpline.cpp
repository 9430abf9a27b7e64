/*
 * Turns JSON into keys and handles, and evaluates the curve at a given share of its time. Points
 * and modes are parallel lists, from which UpdateAll derives the bounds and the arc table; code
 * that changes the points has to call it, or Evaluate and ShareAt work with old data. Both JSON
 * forms end there: the written-out one sets the lists directly, while keys go through AddKey and
 * SetPointMode.
 */
#include "camera/curves/BezierSpline.h"

#include "animation/WrittenKeys.h"

namespace {

using PointMode = BezierSpline::PointMode;

struct StoredSpline
{
    std::vector<glm::vec3> points;
    std::vector<PointMode> modes;
    std::string name;
    Engine::Color color;
    bool lockTangents = false;

    template <class F> static void Fields(F& f)
    {
        f("points", &StoredSpline::points);
        f("modes", &StoredSpline::modes);
        f("name", &StoredSpline::name);
        f("color", &StoredSpline::color);
        f("lockTangents", &StoredSpline::lockTangents);
    }
};

// Removes the word for the mode from the key, and returns the mode.
PointMode TakeMode(Engine::WrittenKey& key)
{
    if (key.ease == Engine::Ease::LINEAR)
        return PointMode::LINEAR;
    // The word for LINEAR arrives as an ease, which was handled above; the other words are still
    // the last value.
    if (!key.ease && (key.values.empty() || !key.values.back().is_string()))
        return PointMode::AUTO;
    const Json::OrderedMap<std::string, PointMode> words = {
        {"auto", PointMode::AUTO}, {"flat", PointMode::FLAT}, {"constant", PointMode::CONSTANT}};
    const PointMode* mode = key.ease ? nullptr : words.Find(key.values.back().get_string().c_str());
    if (!mode)
        throw Json::Error("a key's mode is auto, flat, linear or constant");
    // The word has to go, since FromKeys counts the remaining values as numbers.
    key.values.pop_back();
    return *mode;
}

} // namespace

void BezierSpline::Initialize(std::string name)
{
    splineName = std::move(name);
    initialized = true;
    Reset();
}

void BezierSpline::Reset()
{
    points.clear();
    modes.clear();
    UpdateAll();
}

// The start key's own mode doesn't count. CONSTANT on key 3 holds the segment from 0 to 3, and
// reaches the one from 3 to 6 through handle 4.
bool BezierSpline::IsConstantCurve(int startKey) const
{
    return IsMode(startKey + 1, PointMode::CONSTANT) || IsMode(startKey + 2, PointMode::CONSTANT) ||
           IsMode(startKey + 3, PointMode::CONSTANT);
}

int BezierSpline::GetIndexOfKeyFromTime(float time) const
{
    for (int key = 0; key < ControlPointCount(); key += 3)
        if (points[key].x == time)
            return key;
    return -1;
}

glm::vec3 BezierSpline::Evaluate(float t, bool convertToConstantTime, bool ignoreConstantCurve) const
{
    if (CurveCount() == 0 || std::isnan(t))
        return GetControlPoint(0);
    if (convertToConstantTime)
        t = BezierUtility::GetConstantTime(t, arcTable);
    // With 7 points there are 2 segments: t = 0.75 gives 1.5, which is halfway through segment 1,
    // starting at point 3. At t = 1 the min keeps the last segment, with `within` at 1.
    const float along = Engine::Clamp01(t) * float(CurveCount());
    const int segment = std::min(static_cast<int>(along), CurveCount() - 1);
    const float within = along - float(segment);
    const int key = 3 * segment;
    if (!ignoreConstantCurve && IsConstantCurve(key))
        return points[within >= 1 ? key + 3 : key];
    return BezierUtility::GetPoint(points[key], points[key + 1], points[key + 2], points[key + 3], within);
}

void BezierSpline::UpdateSplineBounds()
{
    glm::vec3 min = GetControlPoint(0);
    // Values of -4 and -2 give a maximum of 0 and thus a height of 4, not 2.
    glm::vec3 max = KeyCount() > 1 ? glm::vec3(0) : min;
    for (int key = 0; key < ControlPointCount(); key += 3) {
        min = glm::min(min, points[key]);
        max = glm::max(max, points[key]);
    }
    bounds = {min + (max - min) / 2.f, max - min};
}

BezierSpline BezierSpline::FromKeys(const Json::Value& json, size_t part, size_t partCount)
{
    BezierSpline spline;
    std::vector<PointMode> keyModes;
    const auto addKey = [&](Engine::WrittenKey key) {
        keyModes.push_back(TakeMode(key));
        const std::vector<float> numbers = key.Numbers();
        if (numbers.size() != 1 && numbers.size() != partCount)
            throw Json::Error(fmt::format("{} numbers in place of {}", numbers.size(), partCount));
        // Checked here because AddKey would just log a warning and go on.
        if (key.time < 0 || !spline.IsKeyAvailable(key.time))
            throw Json::Error("a time below 0, or one that another key has");
        spline.AddKey({key.time, numbers[numbers.size() == 1 ? 0 : part], 0}, false);
    };
    if (json.is_object())
        Engine::ReadKeys(json, addKey);
    else
        addKey(Engine::ReadKey(0, json));

    // Modes come last because handles depend on the keys on both sides. The lookup by key / 3
    // relies on the keys having been read in ascending time.
    for (int key = 0; key < spline.ControlPointCount(); key += 3) {
        const PointMode mode = keyModes[key / 3];
        if (mode == PointMode::LINEAR) { // setting the mode on the key itself wouldn't move the handles
            spline.SetPointMode(key - 1, mode);
            spline.SetPointMode(key + 1, mode);
        } else {
            spline.SetPointMode(key, mode);
        }
    }
    return spline;
}

void Json::Codec<BezierSpline>::Read(const Value& json, BezierSpline& into, const ReadOptions& options)
{
    if (!json.is_object() || !json.get_object().contains("points")) {
        into = BezierSpline::FromKeys(json, 0, 1);
        return;
    }
    StoredSpline stored;
    Json::Read(json, stored, options);
    // Valid counts are 0, 1, 4, 7 and so on. The check comes before the first assignment, so a
    // refused spline leaves `into` as it was.
    if (stored.modes.size() != stored.points.size() || (!stored.points.empty() && stored.points.size() % 3 != 1))
        throw Error("a spline has two handles between each two keys, and a mode for every point");
    into.points = stored.points;
    into.modes = stored.modes;
    into.splineName = stored.name;
    into.splineColor = stored.color;
    into.lockTangentsToMinDistance = stored.lockTangents;
    into.UpdateAll();
}

// Writes the full form even for a spline that was read from keys, which preserves its exact
// handles.
Json::Value Json::Codec<BezierSpline>::Write(const BezierSpline& spline, const WriteOptions& options)
{
    return Json::Write(StoredSpline{spline.points, spline.modes, spline.splineName, spline.splineColor,
                                    spline.lockTangentsToMinDistance},
                       options);
}
