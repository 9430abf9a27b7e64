#include "Listening.h"
#include "sound/AudioSource.h"
#include "support/TemporaryFolder.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <fstream>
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

    // Runs 50 frames a second in real time. The test's clock advances by `frameSeconds` in each.
    bool RunUntil(const std::function<bool()>& condition, double frameSeconds = FRAME_SECONDS)
    {
        for (int frame = 0; frame < 1000 && !condition(); ++frame) {
            clock.Advance(frameSeconds);
            world.Step();
            output->FollowSpeakers();
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
        return condition();
    }

    Tzor::Trevane::TemporaryFolder folder;
    int reader = -1;
};

} // namespace

TEST_F(SoundOutputTest, GoesOnWhereItIsWhenTheSpeakersComeBack)
{
    auto& source = world.Create("Source").Add<AudioSource>();
    source.clip = Tone(441, 10);
    source.loop = true;
    source.Play();

    const auto isHeard = [] { return SoundOutput::Instance() != nullptr; };
    ASSERT_TRUE(RunUntil(isHeard));

    // The next speakers are named first, since another thread may look for them at once.
    const std::string file = folder.path / "speakers";
    setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
    HangUp();
    ASSERT_TRUE(RunUntil([&] { return !isHeard(); }, 1)) << "the speakers have gone";
    ASSERT_TRUE(RunUntil(isHeard, 1));
    const auto size = [&] { return std::filesystem::exists(file) ? std::filesystem::file_size(file) : 0; };
    ASSERT_TRUE(RunUntil([&] { return size() > 400'000; }));
    output.reset();

    std::vector<float> stereo(size() / sizeof(float));
    std::ifstream(file, std::ios::binary).read(reinterpret_cast<char*>(stereo.data()), size());
    Synth::Samples heard(2);
    for (size_t i = stereo.size() / 2 & ~1ul; i < stereo.size(); ++i)
        heard[i % 2].push_back(stereo[i]);
    for (const Synth::Channel& speaker : heard)
        EXPECT_NEAR(Strength(speaker, 441), 1, 0.1);
}
