/*
 * Walks the bytes of a MIDI file once, from front to back, and gathers its length and the notes
 * that are struck. MidiReader's constructor does all the reading: ReadTrack goes through a track's
 * events, keeps the time and leaves notes to ReadEvent. They share the position in the bytes,
 * which each read moves on.
 */
#include "synth/Midi.h"

#include <cstdint>
#include <utility>

namespace Synth {

namespace {

class MidiReader
{
public:
    explicit MidiReader(const std::string& bytes) : bytes(bytes)
    {
        // The ticks per beat stand at byte 12 of the header, and the tracks start right after
        // them.
        at = 12;
        ticksPerBeat = Fixed(2);
        while (at < bytes.size())
            ReadTrack();
    }

    MidiMusic music;

private:
    uint32_t Fixed(int length)
    {
        // The high byte comes first: 0x01 0xe0 gives 480. Reading past the end makes at() throw.
        uint32_t number = 0;
        while (length-- > 0)
            number = number << 8 | static_cast<uint8_t>(bytes.at(at++));
        return number;
    }

    uint32_t Variable()
    {
        // Each byte brings seven bits, and the last one lacks the top bit: 0x81 0x40 gives 1 * 128
        // + 64 = 192.
        uint32_t number = 0;
        for (uint32_t byte = 0x80; byte & 0x80;)
            number = number << 7 | ((byte = Fixed(1)) & 0x7f);
        return number;
    }

    // The first track holds the tempo, and may end before the others. Each of the others is a voice.
    void ReadTrack()
    {
        constexpr uint32_t REMARK = 0xff, TEMPO = 0x51, END = 0x2f;
        uint32_t time = 0;
        int program = 0;
        // Skips the track's tag and its length, which isn't needed because the END event stops the
        // loop.
        at += 8;
        for (uint32_t kind = 0; kind != END;) {
            time += Variable();
            // Only time beyond the longest track so far counts, so voices that sound together
            // aren't added up. At 480 ticks and 0.5 seconds per beat, going from 0 to 960 adds 1
            // second.
            if (time > longest)
                music.seconds += (time - std::exchange(longest, time)) / ticksPerBeat * beat;
            if (const uint32_t status = Fixed(1); status != REMARK) {
                ReadEvent(status, program);
                continue;
            }
            kind = Fixed(1);
            const uint32_t length = Variable();
            // The tempo is in microseconds per beat: 500,000 gives 0.5 seconds.
            if (kind == TEMPO)
                beat = Fixed(3) / 1e6;
            else
                at += length;
        }
    }

    void ReadEvent(uint32_t status, int& program)
    {
        constexpr uint32_t NOTE_ON = 0x90, PROGRAM = 0xc0, PRESSURE = 0xd0, DRUM_CHANNEL = 9;
        const uint32_t event = status & 0xf0;
        const auto value = static_cast<int>(Fixed(1));
        if (event == PROGRAM)
            program = value;
        if (event == PROGRAM || event == PRESSURE)
            return; // these events have only one data byte
        const uint32_t strength = Fixed(1);
        // A NOTE_ON with strength 0 is MIDI's other way to end a note.
        if (event == NOTE_ON && strength > 0 && (status & 0x0f) != DRUM_CHANNEL)
            music.notes.push_back({program, value});
    }

    const std::string& bytes;
    size_t at = 0;
    double ticksPerBeat = 0;
    double beat = 0.5;    // seconds
    uint32_t longest = 0; // the length of the longest track so far, in ticks
};

} // namespace

MidiMusic ReadMidi(const std::string& bytes)
{
    return MidiReader(bytes).music;
}

} // namespace Synth
