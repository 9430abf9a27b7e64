#pragma once
// Plays music in ABC notation, through the programs abc2midi and fluidsynth and the installed General MIDI soundfont.
// Any thread.

#include "synth/Samples.h"

#include <string>

namespace Synth {

struct PlayedScore
{
    Samples samples;    // in stereo, with the sound that remains after the last bar
    double seconds = 0; // the length up to the end of the last bar
};

// Plays a score. A transposition only counts for its own voice. Throws std::runtime_error if an instrument can't play a
// note, and for everything of which abc2midi warns, such as a bar of the wrong length.
PlayedScore PlayScore(const std::string& abc);

} // namespace Synth
