#pragma once
// The record in which tools hand over a list of profiles.

#include "model/player/RenderProfile.h"

#include <vector>

struct RenderingProfileWrapper
{
    std::vector<Tzor::Client::Model::RenderProfile> profiles;

    template <class F> static void Fields(F& f) { f("profiles", &RenderingProfileWrapper::profiles); }
};
