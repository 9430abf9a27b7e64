/*
 * Measures sounds and encodes them as Ogg Vorbis. Both loudness functions use RunningEnergy, whose
 * sums give the energy of any stretch by one subtraction, and ToLoudness, which turns that into
 * LUFS. EncodeOgg hands the sound in pieces to OggEncoder, which gathers finished pages in bytes.
 * Apart from PeakDecibels, the functions take the length from the first channel, so there must be
 * one.
 */
#include "synth/Samples.h"

#include "synth/Filter.h"

#include <vorbis/vorbisenc.h>

#include <stdexcept>

namespace Synth {

namespace {

// Element i is the weighted energy of all frames before i.
std::vector<double> RunningEnergy(const Samples& samples)
{
    std::vector<double> energy(samples.front().size() + 1);
    // The energies of the channels add up, so the same sound on two channels measures 3 dB more
    // than on one.
    for (const Channel& channel : samples) {
        Filter head(1682), rumble(38, 0.5f);
        for (size_t i = 0; i < channel.size(); ++i) {
            const auto [low, band, high] = head.Step(channel[i]);
            const double weighted = rumble.Step(low + 1.259f * band + 1.585f * high).high; // highs count 4 dB more
            energy[i + 1] += weighted * weighted;
        }
    }
    for (size_t i = 1; i < energy.size(); ++i)
        energy[i] += energy[i - 1];
    return energy;
}

// The tiny summand keeps silence finite, at about -201. The number of frames must not be 0.
float ToLoudness(double energy, size_t frames)
{
    return static_cast<float>(-0.691 + 10 * std::log10(energy / static_cast<double>(frames) + 1e-20));
}

class OggEncoder
{
public:
    explicit OggEncoder(int channels)
    {
        constexpr float QUALITY = 0.4f;
        vorbis_info_init(&info);
        if (vorbis_encode_init_vbr(&info, channels, SAMPLE_RATE, QUALITY) != 0)
            throw std::runtime_error("this can't be encoded as Vorbis");
        vorbis_analysis_init(&state, &info);
        vorbis_block_init(&state, &block);
        // The fixed serial number helps to keep the bytes the same each time.
        ogg_stream_init(&stream, 1);

        vorbis_comment comment;
        vorbis_comment_init(&comment);
        ogg_packet headers[3];
        vorbis_analysis_headerout(&state, &comment, &headers[0], &headers[1], &headers[2]);
        for (ogg_packet& header : headers)
            ogg_stream_packetin(&stream, &header);
        vorbis_comment_clear(&comment);
        // Vorbis requires the audio to begin on a new page, so the headers are flushed.
        WritePages(ogg_stream_flush);
    }

    ~OggEncoder()
    {
        // Frees in reverse order, because the block refers to the state, and the state to info.
        ogg_stream_clear(&stream);
        vorbis_block_clear(&block);
        vorbis_dsp_clear(&state);
        vorbis_info_clear(&info);
    }

    // With 0 frames, ends the file.
    void Add(const Samples& samples, size_t from, int frames)
    {
        float** into = vorbis_analysis_buffer(&state, frames);
        for (const Channel& channel : samples)
            std::copy_n(channel.data() + from, frames, *into++);
        vorbis_analysis_wrote(&state, frames);

        // One piece may complete no block or several. After the end was signalled, this drains
        // what libvorbis still holds.
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&state, &packet);)
                ogg_stream_packetin(&stream, &packet);
        }
        // Until the end, pages leave only when libogg finds them full enough; the flush forces out
        // the rest.
        WritePages(frames > 0 ? ogg_stream_pageout : ogg_stream_flush);
    }

    // Complete only after Add was called with 0 frames.
    std::string bytes;

private:
    void WritePages(int (*next)(ogg_stream_state*, ogg_page*))
    {
        // A page points into memory of the stream, so it is copied before the next call.
        for (ogg_page page; next(&stream, &page);) {
            bytes.append(page.header, page.header + page.header_len);
            bytes.append(page.body, page.body + page.body_len);
        }
    }

    vorbis_info info;
    vorbis_dsp_state state;
    vorbis_block block;
    ogg_stream_state stream;
};

} // namespace

float PeakDecibels(const Samples& samples)
{
    // This floor gives silence -200 dB instead of minus infinity.
    float peak = 1e-10f;
    for (const Channel& channel : samples)
        for (const float sample : channel)
            peak = std::max(peak, std::abs(sample));
    return 20 * std::log10(peak);
}

float MeanLoudness(const Samples& samples)
{
    return ToLoudness(RunningEnergy(samples).back(), samples.front().size());
}

float LoudestMoment(const Samples& samples)
{
    const size_t moment = FramesIn(0.2);
    const std::vector<double> energy = RunningEnergy(samples);
    double most = 0;
    // Near the start the window is shorter, but its energy is still divided by the full 0.2 s, so
    // a steady sound of 0.1 s measures 3 dB below its mean.
    for (size_t end = 0; end < energy.size(); ++end)
        most = std::max(most, energy[end] - energy[end - std::min(end, moment)]);
    return ToLoudness(most, moment);
}

std::string EncodeOgg(const Samples& samples)
{
    constexpr size_t PIECE = 4096;
    const size_t frames = samples.front().size();
    OggEncoder encoder(static_cast<int>(samples.size()));
    // 10000 frames go in as 4096, 4096 and 1808.
    for (size_t from = 0; from < frames; from += PIECE)
        encoder.Add(samples, from, static_cast<int>(std::min(PIECE, frames - from)));
    encoder.Add(samples, frames, 0);
    return std::move(encoder.bytes);
}

} // namespace Synth
