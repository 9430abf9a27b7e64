#pragma once
// How the rig behaves on each shape of screen. Sits on the rig, beside its controller.

#include "animation/Curve.h"
#include "engine/scene/Component.h"

class SuperCamGlobalSettings : public Engine::Component
{
public:
    // By width over height, so every upright screen is RATIO_4_3.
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
        float interruptBlendTime = 1; // seconds
        Engine::Curve interruptBlendCurve = Engine::Curve::EaseInOut(0, 0, 1, 1); // straight if it is empty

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

    ScreenRatio GetRatio() const;                 // of the rig's camera
    const CamSettings* GetActiveSettings() const; // null, and logged, if there are none for that ratio

    template <class F> static void Fields(F& f) { f("settings", &SuperCamGlobalSettings::settings); }
};

JSON_ENUM(SuperCamGlobalSettings::ScreenRatio, RATIO_16_9, RATIO_4_3, RATIO_3_2)
