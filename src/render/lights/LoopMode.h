#pragma once
// What a timer does when its time is over.

#include "json/Fields.h"

enum class LoopMode
{
    NONE, // stays at the end
    LOOP,
    PINGPONG,
};
JSON_ENUM(LoopMode, NONE, LOOP, PINGPONG)

struct LoopTimer
{
    float time = 0;
    float direction = 1;

    void Advance(float step, float length, LoopMode mode)
    {
        time += step * direction;
        if (time >= length) {
            time = mode == LoopMode::LOOP ? 0 : length;
            direction = mode == LoopMode::PINGPONG ? -1 : direction;
        } else if (time <= 0 && mode == LoopMode::PINGPONG) {
            *this = {};
        }
    }
};
