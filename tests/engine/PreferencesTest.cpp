/*
 * Checks that Preferences keep their values through restarts, full disks, slow disks and damaged
 * files. Most tests write through one Preferences object and read through a second one on the same
 * path, so that they see what reached the disk and not what is in memory. SlowStorage replaces the
 * file where the timing of background writes matters.
 */
#include "engine/device/Preferences.h"
#include "support/FullDisk.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <cmath>
#include <limits>
#include <mutex>

using namespace Engine;

namespace {

struct PreferencesTest : testing::Test
{
    Tzor::Trevane::TemporaryFolder folder;
    std::filesystem::path path = folder.path / "new" / "preferences"; // in a folder that isn't there yet

    std::unique_ptr<PreferencesStorage> File() const
    {
        // The check the file applies to what it reads. A text cut off at its end is refused here,
        // but one that is broken in the middle passes.
        return std::make_unique<PreferencesFile>(path, [](std::string_view bytes) { return bytes.ends_with('}'); });
    }
};

TEST_F(PreferencesTest, KeepsEveryValueAcrossRuns)
{
    {
        Preferences preferences(File());
        preferences.SetInt("int", -7);
        preferences.SetFloat("whole", 2);
        preferences.SetFloat("small", 0.1f);
        preferences.SetFloat("endless", std::numeric_limits<float>::infinity());
        preferences.SetFloat("undefined", std::nanf(""));
        preferences.SetString("text", "Grüße \"x\"\n");
        // Bytes that are no valid UTF-8 have to come back unchanged too.
        preferences.SetString("bytes", "\xff\xfe");
        preferences.SetString("empty", "");
        preferences.SetInt("deleted", 1);
        preferences.DeleteKey("deleted");
        EXPECT_TRUE(preferences.Flush());
        preferences.SetInt("int", 8); // written by the destructor
    }
    struct stat status
    {
    };
    ASSERT_EQ(stat(path.c_str(), &status), 0);
    // Only the owner may read and write the file.
    EXPECT_EQ(status.st_mode & 0777, 0600u);

    Preferences preferences(File());
    EXPECT_EQ(preferences.GetInt("int"), 8);
    EXPECT_EQ(preferences.GetFloat("whole"), 2);
    EXPECT_EQ(preferences.GetFloat("small"), 0.1f);
    // The key exists, so the default of 5 isn't used: what isn't a number is read as 0.
    EXPECT_EQ(preferences.GetFloat("undefined", 5), 0);
    EXPECT_EQ(preferences.GetString("text"), "Grüße \"x\"\n");
    EXPECT_EQ(preferences.GetString("bytes"), "\xff\xfe");
    EXPECT_TRUE(preferences.HasKey("empty"));
    EXPECT_FALSE(preferences.HasKey("deleted"));
    EXPECT_EQ(preferences.GetInt("text", 3), 3) << "a text is no int";
    // The first object is gone by now, so the instance is the one living here.
    EXPECT_EQ(&Preferences::Instance(), &preferences);

    preferences.DeleteAll();
    EXPECT_TRUE(preferences.Flush());
    EXPECT_FALSE(Preferences(File()).HasKey("int"));
}

TEST_F(PreferencesTest, AFailedWriteLosesNothing)
{
    {
        Preferences preferences(File());
        preferences.SetInt("kept", 1);
    }
    Preferences preferences(File());
    preferences.SetInt("kept", 2);
    {
        // Fills the disk until the end of this block, so the later Flush can succeed.
        const FullDisk disk(0);
        EXPECT_FALSE(preferences.Flush());
    }
    // A fresh object reads the file, which must still hold the old value, while the one above
    // keeps 2 in memory.
    EXPECT_EQ(Preferences(File()).GetInt("kept"), 1);

    EXPECT_TRUE(preferences.Flush()) << "what couldn't be written is tried again";
    EXPECT_EQ(Preferences(File()).GetInt("kept"), 2);
}

// A storage as slow as a disk can be while another program writes.
struct SlowStorage : PreferencesStorage
{
    // The test holds this lock to keep a write from getting on. Both references must outlive the
    // storage.
    std::mutex& disk;
    std::vector<std::string>& written;

    SlowStorage(std::mutex& disk, std::vector<std::string>& written) : disk(disk), written(written) {}
    std::optional<std::string> Read() override { return std::nullopt; }
    bool Write(std::string_view bytes) override
    {
        const std::scoped_lock wait(disk);
        written.emplace_back(bytes);
        // The text is noted even though the attempt counts as failed, so the test can see what was
        // tried.
        return written.size() != 1; // the first attempt fails
    }
};

TEST(PreferencesInBackground, NobodyWaitsForTheDiskAndTheNewestValuesWin)
{
    std::mutex disk;
    std::vector<std::string> written;
    {
        Preferences preferences(std::make_unique<SlowStorage>(disk, written));
        {
            const std::scoped_lock busy(disk); // a call that waited for the disk would hang here
            preferences.SetInt("plays", 1);
            preferences.FlushInBackground();
            preferences.SetInt("plays", 2);
            preferences.FlushInBackground();
        }
        // The lock has to be released first, or the write that Flush waits for could never end.
        EXPECT_TRUE(preferences.Flush());
        // The write of 1 fails, and the next attempt carries 2 instead of trying the old text
        // again.
        EXPECT_EQ(written, (std::vector<std::string>{R"({"plays":1})", R"({"plays":2})"}));
        preferences.SetInt("plays", 3);
        preferences.FlushInBackground();
    }
    EXPECT_EQ(written.back(), R"({"plays":3})") << "the end waits for what is being written";
}

TEST_F(PreferencesTest, ADamagedFileIsSetAsideAndCountsAsEmptyWithoutACopy)
{
    std::filesystem::create_directory(path.parent_path());
    // The first text fails the check of the file for want of a closing brace. The second passes it
    // and fails only as JSON.
    for (const std::string damaged : {"{\"int\": 5", "{\"int\": }"}) {
        // A copy would be read in place of the damaged file, and the key would not have to be
        // missing.
        std::filesystem::remove(path.string() + ".copy");
        Tzor::Trevane::WriteFile(path, damaged);
        Preferences preferences(File());
        EXPECT_FALSE(preferences.HasKey("int"));
        preferences.SetInt("int", 6);
        EXPECT_TRUE(preferences.Flush());
        EXPECT_EQ(Preferences(File()).GetInt("int"), 6);
    }
    // Still the text of the first round, also after the second.
    EXPECT_EQ(Tzor::Trevane::ReadFile(path.string() + ".damaged"), "{\"int\": 5");
}

// While one program looks for the file, another one may write it for the first time.
TEST_F(PreferencesTest, AFileThatAppearsInTheMeantimeStays)
{
    std::filesystem::create_directory(path.parent_path());
    Tzor::Trevane::WriteFile(path.string() + ".copy", "damaged");
    // With no file at the path, the reader turns to the damaged copy and calls this check. Writing
    // the file from here puts the other program's write exactly between the two steps.
    PreferencesFile reader(path, [&](std::string_view) {
        EXPECT_TRUE(PreferencesFile(path, {}).Write("{}"));
        return false;
    });
    // The read finds nothing usable, but must not move or overwrite the file that has just
    // appeared.
    EXPECT_FALSE(reader.Read());
    EXPECT_EQ(Tzor::Trevane::ReadFile(path), "{}");
}

} // namespace
