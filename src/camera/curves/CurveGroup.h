#pragma once
// A vector that changes during a camera sequence, with a spline for each axis, and the list of all the vectors that a
// sequence has.

#include "camera/curves/BezierSpline.h"

#include <deque>

class CurveGroup
{
public:
    bool displayed = true; // whether an editor shows it

    CurveGroup(std::string name, int splineCount); // makes at least one spline and at most three

    const std::string& Name() const { return name; }
    std::span<BezierSpline> Splines() { return splines; }
    std::span<const BezierSpline> Splines() const { return splines; }
    BezierSpline* GetSpline(int index); // null if there is no such spline
    void ResetCurves();

    // The vector at this share (0 to 1) of the duration. Each spline covers the times of its own keys, and keeps its
    // first and last value outside of them. An axis without a spline or without keys is 0.
    glm::vec3 EvaluateToVector3(float t, float duration) const;

    bool operator==(const CurveGroup&) const = default;

private:
    std::string name;
    std::vector<BezierSpline> splines;
};

// The curves that a sequence has. Weights have a value from 0 to 1 for each axis.
enum class CameraCurve
{
    MOVE,     // the camera's position
    INTEREST, // the point at which it looks
    ROLL,     // degrees
    FOV,      // degrees from bottom to top; 0 leaves the camera's angle as it is

    // Weights of the idle sequence, into which this one leads:
    MOVE_BLEND,
    INTEREST_BLEND,
    ROLL_BLEND,
    FOV_BLEND,

    // Weights of the pose that the camera had when the sequence started:
    START_MOVE_BLEND,
    START_INTEREST_BLEND,
    START_ROLL_BLEND,
    START_FOV_BLEND,

    // Weights of the objects to follow, the player's and the opponent's:
    PLAYER_INTEREST_BLEND,
    OPPONENT_INTEREST_BLEND,
    PLAYER_MOVE_BLEND,
    OPPONENT_MOVE_BLEND,

    // Added to the result at the end:
    ADD_MOVE,
    ADD_INTEREST,
};

struct CameraCurveInfo
{
    std::string_view id;    // CurveGroup::Name, and the key in JSON
    std::string_view label; // for editors
    int splineCount;

    static std::span<const CameraCurveInfo> All(); // in the order of CameraCurve
    static const CameraCurveInfo& Of(CameraCurve curve) { return All()[static_cast<size_t>(curve)]; }
    static const CameraCurveInfo* Find(std::string_view id); // null if no curve has this id
};

// The groups of a sequence. A deque, so that adding one doesn't move the others in memory. In JSON each group stands
// under its id: written like a spline (camera/curves/BezierSpline.h) whose keys have a number for each axis, or as a
// list of splines:
//
//     {"Move": {"0": "0 30 -20 flat", "2": "0 75 -56 flat"}, "Interest": [0, 0, -3], "FOV": 26,
//      "Add_Move": {"splines": [0, {"0": 0, "1": 2}, 0]}}
struct CurveGroups : std::deque<CurveGroup>
{
};

template <> struct Json::Codec<CurveGroups>
{
    static void Read(const Value& json, CurveGroups& into, const ReadOptions& options);
    static Value Write(const CurveGroups& groups, const WriteOptions& options);
};
