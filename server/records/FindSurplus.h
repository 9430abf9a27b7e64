#pragma once
// Keeps what players write bounded: messages, and reports about them.

#include <algorithm>

namespace Tzor::Server {

// Of the messages that are alike, a list keeps at most `most`. This finds the one that has to go before a player adds
// another; the end if there is room. Usually that is the oldest, which comes first. But a player who has sent a fifth
// of them loses their own oldest one, so that nobody can push out what everybody else has written.
template <class Messages, class IsAlike, class IsTheirs>
auto FindSurplus(Messages& messages, int most, IsAlike isAlike, IsTheirs isTheirs)
{
    const auto isTheirsAlike = [&](const auto& message) { return isAlike(message) && isTheirs(message); };
    if (std::ranges::count_if(messages, isAlike) < most)
        return messages.end();
    if (std::ranges::count_if(messages, isTheirsAlike) >= most / 5)
        return std::ranges::find_if(messages, isTheirsAlike);
    return std::ranges::find_if(messages, isAlike);
}

} // namespace Tzor::Server
