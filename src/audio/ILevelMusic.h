#pragma once
// The part of the table of levels that AudioManager uses, as an interface, since src/audio can't include src/arena. The
// table registers itself with the service registry.

#include <optional>
#include <string>
#include <string_view>

class ILevelMusic
{
public:
    struct Music
    {
        std::string id;
        float volume = 0; // decibels
    };

    virtual ~ILevelMusic() = default;
    // An unknown level gets the first level's music. No value if the table is empty.
    virtual std::optional<Music> MusicOf(std::string_view level) const = 0;
};
