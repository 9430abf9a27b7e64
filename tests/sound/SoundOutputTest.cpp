#include "Listening.h"
#include "sound/AudioSource.h"
#include "support/TemporaryFolder.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <cstring>
#include <thread>

using namespace Engine;

namespace {

// Writes the sound to a file instead of playing it. At first this is a pipe, which has the effect of unplugged speakers
// when its reader hangs up.
class SoundOutputTest : public Listening
{
protected:
    SoundOutputTest()
    {
        const std::string pipe = folder.path / "pipe";
        mkfifo(pipe.c_str(), 0600);
        reader = open(pipe.c_str(), O_RDONLY | O_NONBLOCK);
        std::signal(SIGPIPE, SIG_IGN);
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", pipe.c_str(), 1);
        output.reset();
        output.emplace();
    }
    ~SoundOutputTest() override
    {
        HangUp();
        output.reset();
        unsetenv("SDL_AUDIODRIVER");
        unsetenv("SDL_DISKAUDIOFILE");
        std::signal(SIGPIPE, SIG_DFL);
    }

    void HangUp() { close(std::exchange(reader, -1)); }

    // Runs 50 frames a second in real time, while the test's clock stands still.
    bool RunUntil(const std::function<bool()>& condition)
    {
        for (int frame = 0; frame < 1000 && !condition(); ++frame) {
            world.Step();
            output->FollowSpeakers();
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
        return condition();
    }

    // What the file holds from the first sound on. Before that is silence: the speakers run while the mixer is still
    // being made, which may take a second on a busy machine.
    static Synth::Samples Heard(const std::filesystem::path& file)
    {
        constexpr size_t FRAME = 2 * sizeof(float);
        std::string bytes = Tzor::Trevane::ReadFile(file);
        bytes.erase(0, std::min(bytes.find_first_not_of('\0'), bytes.size()) / FRAME * FRAME);
        Synth::Samples heard(2, Synth::Channel(bytes.size() / FRAME));
        for (size_t i = 0; i < 2 * heard[0].size(); ++i)
            std::memcpy(&heard[i % 2][i / 2], &bytes[i * sizeof(float)], sizeof(float));
        return heard;
    }

    Tzor::Trevane::TemporaryFolder folder;
    int reader = -1;
};

} // namespace

TEST_F(SoundOutputTest, GoesOnWhereItIsWhenTheSpeakersComeBack)
{
    constexpr double AWAY = 11; // seconds; lost speakers aren't reopened before 10 have passed
    const auto play = [&](double hertz, double seconds) -> AudioSource& {
        auto& source = world.Create("Source").Add<AudioSource>();
        source.clip = Tone(hertz, seconds);
        source.Play();
        return source;
    };
    play(700, 1).loop = true; // decoded whole
    play(441, AWAY + 0.5);    // streamed

    const auto isHeard = [] { return SoundOutput::Instance() != nullptr; };
    ASSERT_TRUE(RunUntil(isHeard));

    // The next speakers are named first, since another thread may look for them at once.
    const std::string file = folder.path / "speakers";
    setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
    HangUp();
    clock.Advance(AWAY);
    ASSERT_TRUE(RunUntil([&] { return !isHeard(); })) << "the speakers have gone";
    ASSERT_TRUE(RunUntil(isHeard));

    Synth::Samples heard;
    ASSERT_TRUE(RunUntil([&] { return (heard = Heard(file))[0].size() >= Synth::FramesIn(1); }));
    for (Synth::Channel& speaker : heard) {
        speaker.resize(Synth::FramesIn(1));
        EXPECT_NEAR(Strength(speaker, 700), 1, 0.05);
        EXPECT_NEAR(Strength(speaker, 441), 0.5, 0.05) << "only the last half second was left to play";
    }
}
