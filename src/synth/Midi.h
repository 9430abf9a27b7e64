#pragma once
// Reads the music that abc2midi writes. Any thread.

#include <string>
#include <vector>

namespace Synth {

struct MidiNote
{
    int program; // the number of the instrument, from 0
    int pitch;   // the number of the key; 60 is middle C
};

struct MidiMusic
{
    double seconds = 0;          // the length up to the end of the last bar
    std::vector<MidiNote> notes; // ordered by voice; drums are left out
};

// Throws std::out_of_range if the file is incomplete.
MidiMusic ReadMidi(const std::string& bytes);

} // namespace Synth
