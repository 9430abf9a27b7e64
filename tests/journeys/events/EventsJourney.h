#pragma once
// Helpers for the journeys of the suite Events.

#include "../player/TestPlayer.h"

namespace Journeys {

inline void ComeBackAt(TestPlayer& player, double time)
{
    player.Quit();
    player.Clock().SetUtcTime(time);
    player.Start();
}

inline void FailOnce(TestPlayer& player, const std::string& path)
{
    player.AllowError(path);
    player.Server().FailNext(path, {.message = "ID_ERROR_PROCESSING_REQUEST", .statusCode = 400, .silent = true});
}

} // namespace Journeys
