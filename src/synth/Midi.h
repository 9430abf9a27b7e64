#pragma once
// Reads the music that abc2midi writes. Any thread.

#include <string>
#include <vector>

namespace Synth {

struct MidiNote
{
    int program; // the instrument, from 0
    int pitch;   // 60 is the middle C
};

struct MidiMusic
{
    double seconds = 0;          // up to the end of the last bar
    std::vector<MidiNote> notes; // voice by voice, without the drums
};

// Throws std::out_of_range for a file that is cut off.
MidiMusic ReadMidi(const std::string& bytes);

} // namespace Synth
