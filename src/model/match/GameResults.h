#pragma once

namespace Tzor::Client::Model {

enum class GameResults // numbered as the server knows them
{
    OPPONENT_WIN,
    PLAYER_WIN,
    DRAW,
};

} // namespace Tzor::Client::Model
