#include "synth/Score.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace Synth {

namespace {

constexpr const char* Soundfont = "/usr/share/sounds/sf3/MuseScore_General_Lite.sf3";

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

    // Throws if the program fails or says anything.
    void Run(std::vector<std::string> command) const
    {
        std::vector<char*> arguments;
        for (std::string& word : command)
            arguments.push_back(word.data());
        arguments.push_back(nullptr);

        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, Path("said").c_str(), O_WRONLY | O_CREAT | O_TRUNC,
                                         0600);
        posix_spawn_file_actions_adddup2(&files, STDOUT_FILENO, STDERR_FILENO);
        pid_t process = 0;
        const int error = posix_spawnp(&process, arguments[0], &files, nullptr, arguments.data(), environ);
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

// The first track that abc2midi writes holds the tempo, and ends with the last bar.
double SecondsOf(const std::string& midi)
{
    size_t at = 12;
    const auto fixed = [&](int bytes) {
        uint32_t number = 0;
        while (bytes-- > 0)
            number = number << 8 | static_cast<uint8_t>(midi.at(at++));
        return number;
    };
    const auto variable = [&] {
        uint32_t number = 0;
        for (uint32_t byte = 0x80; byte & 0x80;)
            number = number << 7 | ((byte = fixed(1)) & 0x7f);
        return number;
    };

    constexpr uint32_t Remark = 0xff, Tempo = 0x51, End = 0x2f;
    const double ticksPerBeat = fixed(2);
    at += 8;
    double seconds = 0, beat = 0.5;
    for (uint32_t kind = 0; kind != End;) {
        seconds += variable() / ticksPerBeat * beat;
        if (const uint32_t status = fixed(1); status != Remark) {
            at += (status & 0xe0) == 0xc0 ? 1 : 2; // only changes of program and pressure have a single byte
            continue;
        }
        kind = fixed(1);
        const uint32_t length = variable();
        if (kind == Tempo)
            beat = fixed(3) / 1e6;
        else
            at += length;
    }
    return seconds;
}

} // namespace

PlayedScore PlayScore(const std::string& abc)
{
    const Workshop shop;
    std::ofstream(shop.Path("score.abc")) << abc;
    shop.Run({"abc2midi", shop.Path("score.abc"), "-silent", "-o", shop.Path("score.mid")});
    PlayedScore played{.samples = Samples(2), .seconds = SecondsOf(shop.Read("score.mid"))};

    // No settings file of this machine is read, and only the samples that are played are unpacked.
    shop.Run({"fluidsynth", "-niq",
              "-f",         "/dev/null",
              "-o",         "synth.dynamic-sample-loading=1",
              "-o",         "synth.lock-memory=0",
              "-o",         "synth.chorus.active=0",
              "-o",         "synth.reverb.room-size=0.6",
              "-o",         "synth.reverb.width=1",
              "-r",         std::to_string(SampleRate),
              "-T",         "raw",
              "-O",         "float",
              "-F",         shop.Path("score.raw"),
              Soundfont,    shop.Path("score.mid")});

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
