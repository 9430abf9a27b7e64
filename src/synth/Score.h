#pragma once
// Plays music in ABC notation, through the programs abc2midi and fluidsynth and the installed General MIDI soundfont.
// Any thread.

#include "synth/Samples.h"

#include <string>

namespace Synth {

struct PlayedScore
{
    Samples samples;    // stereo, with what rings on after the last bar
    double seconds = 0; // up to the end of the last bar
};

// A voice's transposition is its own. Throws std::runtime_error, also for a note that its instrument can't play, and
// for what abc2midi merely warns of, such as a bar of the wrong length.
PlayedScore PlayScore(const std::string& abc);

} // namespace Synth
