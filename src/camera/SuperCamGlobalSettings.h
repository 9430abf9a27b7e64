#pragma once
// The settings of the battle camera for each shape of screen. Belongs on the camera's object.

#include "animation/Curve.h"
#include "engine/scene/Component.h"

class SuperCamGlobalSettings : public Engine::Component
{
public:
    // The shape of the screen, by its width over its height. Every upright screen is RATIO_4_3.
    enum class ScreenRatio
    {
        RATIO_16_9, // from 1.7 on
        RATIO_4_3,  // below 1.5
        RATIO_3_2,
    };

    struct CamSettings
    {
        ScreenRatio ratio = ScreenRatio::RATIO_4_3;
        float fovOffset = 0;          // degrees added to every sequence's field of view in the game
        float interruptBlendTime = 1; // seconds in which the camera blends from an interrupted sequence into the next
        Engine::Curve interruptBlendCurve = Engine::Curve::EaseInOut(0, 0, 1, 1); // empty: a straight line

        // A screen that is narrower than this (width over height) sees as much from side to side as one of this shape,
        // so that the arena's edges stay in the picture.
        float minAspect = 0;

        template <class F> static void Fields(F& f)
        {
            f("ratio", &CamSettings::ratio);
            f("fovOffset", &CamSettings::fovOffset);
            f("interruptBlendTime", &CamSettings::interruptBlendTime);
            f("interruptBlendCurve", &CamSettings::interruptBlendCurve);
            f("minAspect", &CamSettings::minAspect);
        }
    };

    std::vector<CamSettings> settings;

    ScreenRatio GetRatio() const;                 // the shape of the camera's picture
    const CamSettings* GetActiveSettings() const; // null, with an error in the log, if there are none for this shape

    template <class F> static void Fields(F& f) { f("settings", &SuperCamGlobalSettings::settings); }
};

JSON_ENUM(SuperCamGlobalSettings::ScreenRatio, RATIO_16_9, RATIO_4_3, RATIO_3_2)
