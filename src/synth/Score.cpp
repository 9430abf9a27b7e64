#include "synth/Score.h"

#include "synth/Midi.h"
#include "json/Find.h"

#include <fmt/format.h>

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <regex>
#include <sstream>
#include <stdexcept>

namespace Synth {

namespace {

constexpr const char* SOUNDFONT = "/usr/share/sounds/sf3/MuseScore_General_Lite.sf3";

// A temporary folder in which programs hand files to each other.
class Workshop
{
public:
    Workshop() : folder((std::filesystem::temp_directory_path() / "vortiglade-score-XXXXXX").string())
    {
        if (!mkdtemp(folder.data()))
            throw std::runtime_error("there is no temporary folder");
    }

    ~Workshop()
    {
        std::error_code ignored;
        std::filesystem::remove_all(folder, ignored);
    }

    std::string Path(const char* name) const { return folder + "/" + name; }

    std::string Read(const char* name) const
    {
        std::ostringstream bytes;
        bytes << std::ifstream(Path(name), std::ios::binary).rdbuf();
        return std::move(bytes).str();
    }

    // Throws if the program fails or prints anything.
    void Run(std::vector<std::string> command) const
    {
        std::vector<char*> arguments;
        for (std::string& word : command)
            arguments.push_back(word.data());
        arguments.push_back(nullptr);

        // Newer releases of fluidsynth look for speakers even when they write a file, and PipeWire then complains if it
        // isn't installed completely.
        char quiet[] = "PIPEWIRE_DEBUG=0";
        std::vector<char*> variables{quiet};
        for (char** variable = environ; *variable; ++variable)
            variables.push_back(*variable);
        variables.push_back(nullptr);

        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, Path("said").c_str(), O_WRONLY | O_CREAT | O_TRUNC,
                                         0600);
        posix_spawn_file_actions_adddup2(&files, STDOUT_FILENO, STDERR_FILENO);
        pid_t process = 0;
        const int error = posix_spawnp(&process, arguments[0], &files, nullptr, arguments.data(), variables.data());
        posix_spawn_file_actions_destroy(&files);
        if (error != 0)
            throw std::runtime_error(command[0] + " can't be started: " + std::strerror(error));

        int status = -1;
        while (waitpid(process, &status, 0) < 0 && errno == EINTR) {
        }
        if (const std::string said = Read("said"); status != 0 || !said.empty())
            throw std::runtime_error(command[0] + " failed: " + said.substr(0, said.find('\n')));
    }

private:
    std::string folder;
};

// The ranges of an orchestra's instruments, by their General MIDI programs. "strings" are the whole section, from
// double basses to violins.
struct Instrument
{
    int program;
    const char* name;
    int lowest, highest; // 60 is middle C
};
constexpr Instrument INSTRUMENTS[] = {
    {0, "piano", 21, 108},
    {8, "celesta", 60, 108},
    {9, "glockenspiel", 79, 108},
    {12, "marimba", 36, 96},
    {13, "xylophone", 65, 108},
    {32, "bass", 24, 67},
    {44, "trembling strings", 28, 103},
    {45, "plucked strings", 28, 103},
    {46, "harp", 23, 104},
    {47, "timpani", 36, 60},
    {48, "strings", 28, 103},
    {49, "slow strings", 28, 103},
    {56, "trumpet", 52, 86},
    {60, "horn", 35, 77},
    {68, "oboe", 58, 91},
    {70, "bassoon", 34, 76},
    {71, "clarinet", 50, 94},
    {73, "flute", 60, 98},
};

// The soundfont plays any note without a complaint, even those that a real instrument can't play.
void CheckRanges(const std::vector<MidiNote>& notes)
{
    constexpr const char* NAMES[] = {"C", "C#", "D", "Eb", "E", "F", "F#", "G", "G#", "A", "Bb", "B"};
    for (const auto [program, pitch] : notes) {
        const auto* instrument = Json::FindRow(INSTRUMENTS, program, &Instrument::program);
        if (!instrument)
            throw std::runtime_error(fmt::format("the range of program {} isn't known yet", program));
        if (pitch < instrument->lowest || pitch > instrument->highest)
            throw std::runtime_error(
                fmt::format("{}{} is beyond the {}", NAMES[pitch % 12], pitch / 12 - 1, instrument->name));
    }
}

// By itself abc2midi would apply the transposition of a voice to the voices that follow. No line is added, so that its
// complaints name the right lines.
std::string WithVoicesApart(const std::string& abc)
{
    static const std::regex voice("(^|\n)V:([^\n]*)");
    return std::regex_replace(abc, voice, "$1[V:$2][I:MIDI transpose 0]");
}

} // namespace

PlayedScore PlayScore(const std::string& abc)
{
    const Workshop shop;
    std::ofstream(shop.Path("score.abc")) << WithVoicesApart(abc);
    shop.Run({"abc2midi", shop.Path("score.abc"), "-silent", "-o", shop.Path("score.mid")});
    const MidiMusic music = ReadMidi(shop.Read("score.mid"));
    CheckRanges(music.notes);
    PlayedScore played{.samples = Samples(2), .seconds = music.seconds};

    // No settings file of this machine is read, and only the samples that are played are unpacked.
    shop.Run({"fluidsynth", "-niq",
              "-f",         "/dev/null",
              "-o",         "synth.dynamic-sample-loading=1",
              "-o",         "synth.lock-memory=0",
              "-o",         "synth.chorus.active=0",
              "-o",         "synth.reverb.room-size=0.6",
              "-o",         "synth.reverb.width=1",
              "-r",         std::to_string(SAMPLE_RATE),
              "-T",         "raw",
              "-O",         "float",
              "-F",         shop.Path("score.raw"),
              SOUNDFONT,    shop.Path("score.mid")});

    const std::string raw = shop.Read("score.raw");
    const size_t frames = raw.size() / (2 * sizeof(float));
    for (size_t side = 0; side < 2; ++side) {
        played.samples[side].resize(frames);
        for (size_t i = 0; i < frames; ++i)
            std::memcpy(&played.samples[side][i], &raw[(2 * i + side) * sizeof(float)], sizeof(float));
    }
    return played;
}

} // namespace Synth
