/*
 * Checks the preferences on the device at two levels. DevicePreferences keeps them encrypted in a
 * folder, with a secret and a copy of each file; while it lives it is the instance that the static
 * calls use, and it saves when it ends. Each block or lambda that makes one therefore stands for
 * one run of the program. EncryptedPlayerPrefs adds check entries to single values and works on
 * any preferences, so its own tests need no folder.
 */
#include "engine/Log.h"
#include "engine/device/Preferences.h"
#include "foundation/storage/DevicePreferences.h"
#include "foundation/storage/EncryptedPlayerPrefs.h"
#include "foundation/storage/EncryptedStorage.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <string>

namespace Tzor::Trevane {

namespace {

// Counts log messages instead of printing them.
struct ErrorCount
{
    int errors = 0;
    // The level is ignored, so every message counts. The counter is declared first, as the new
    // sink writes to it.
    Engine::LogSink previous = Engine::SetLogSink([this](Engine::LogLevel, std::string_view) { ++errors; });
    ~ErrorCount() { Engine::SetLogSink(previous); }
};

} // namespace

TEST(DevicePreferences, SurviveARestartUnreadableForOthers)
{
    const TemporaryFolder folder;
    {
        DevicePreferences preferences(folder.path);
        EncryptedPlayerPrefs::SetString("token", "first-secret-token");
        EncryptedPlayerPrefs::Save();
    }
    const std::string first = ReadFile(folder.path / "preferences");
    // Goes through all files in the folder, so the secret and the copies are covered too.
    for (const auto& file : std::filesystem::directory_iterator(folder.path)) {
        EXPECT_EQ(ReadFile(file).find("secret-token"), std::string::npos);
        EXPECT_EQ(file.status().permissions(), std::filesystem::perms(0600)) << file;
    }
    {
        DevicePreferences preferences(folder.path);
        EXPECT_EQ(EncryptedPlayerPrefs::GetString("token", "changed"), "first-secret-token");
        // Empties the store on disk and then writes the same value again. There is no Save after
        // it: the end of the block must do that.
        Engine::Preferences::Instance().DeleteAll();
        Engine::Preferences::Instance().Flush();
        EncryptedPlayerPrefs::SetString("token", "first-secret-token");
    }
    DevicePreferences preferences(folder.path);
    EXPECT_EQ(EncryptedPlayerPrefs::GetString("token"), "first-secret-token");
    // The value is the same as in the first run, yet the file must start differently, as a nonce
    // may be used only once with a key.
    EXPECT_NE(ReadFile(folder.path / "preferences").substr(0, 40), first.substr(0, 40)) << "same nonce twice";
}

TEST(DevicePreferences, OutliveADamagedFile)
{
    const TemporaryFolder folder;
    {
        DevicePreferences preferences(folder.path);
        Engine::Preferences::Instance().SetInt("kept", 1);
    }
    // One full run: opens the folder, reads the value and closes it again, which may also repair
    // files.
    const auto isKept = [&] {
        DevicePreferences preferences(folder.path);
        return Engine::Preferences::Instance().GetInt("kept") == 1;
    };
    for (const std::string name : {"secret", "preferences"}) {
        const auto path = folder.path / name;
        const std::string good = ReadFile(path);
        std::string changed = good;
        // Flips a single bit in the first third of the file.
        changed[good.size() / 3] ^= 1;
        // Empty, never encrypted, one byte short, one bit changed, one byte too long: each must be
        // noticed as damage.
        for (const std::string& bytes :
             {std::string(), std::string("{\"kept\":1}"), good.substr(0, good.size() - 1), changed, good + "x"}) {
            SCOPED_TRACE(fmt::format("{} of {} bytes", name, bytes.size()));
            const ErrorCount log;
            WriteFile(path, bytes);
            EXPECT_TRUE(isKept());
            // Exactly one message for one damaged file, so the repair itself must not log.
            EXPECT_EQ(log.errors, 1);
            // The damaged bytes are set aside, not lost, and the file gets the contents of its
            // copy back.
            EXPECT_EQ(ReadFile(path.string() + ".damaged"), bytes);
            EXPECT_EQ(ReadFile(path), good) << "as good as new";
            // Now only the copy is damaged and the file itself is good. The good copy is put back
            // afterwards, so that the next case starts from an intact pair.
            WriteFile(path.string() + ".copy", bytes);
            EXPECT_TRUE(isKept());
            WriteFile(path.string() + ".copy", good);
        }
        // A missing file is replaced by its copy as well.
        std::filesystem::remove(path);
        EXPECT_TRUE(isKept());
    }

    // If the secret and its copy are damaged, the installation starts from scratch. The old preferences are still
    // there, in case somebody can repair the secret.
    const ErrorCount log;
    // Read before the next run, which moves this file aside.
    const std::string last = ReadFile(folder.path / "preferences");
    for (const char* file : {"secret", "secret.copy"})
        WriteFile(folder.path / file, "short");
    EXPECT_FALSE(isKept());
    EXPECT_EQ(ReadFile(folder.path / "preferences.damaged"), last);
}

TEST(DevicePreferences, OutliveTheirFolder)
{
    const TemporaryFolder folder;
    const auto path = folder.path / "client";
    {
        DevicePreferences preferences(path);
        Engine::Preferences::Instance().SetInt("kept", 1);
        EXPECT_TRUE(Engine::Preferences::Instance().Flush());
        // The folder disappears while the store is open. The change after it gives the store
        // something to save, and the save must bring back the folder with everything in memory,
        // including the older value.
        std::filesystem::remove_all(path);
        Engine::Preferences::Instance().SetInt("later", 1);
    }
    DevicePreferences preferences(path);
    EXPECT_EQ(Engine::Preferences::Instance().GetInt("kept"), 1);
}

TEST(DevicePreferences, KnowTheSecretOfAnEarlierVersion)
{
    const TemporaryFolder folder;
    {
        DevicePreferences preferences(folder.path);
        Engine::Preferences::Instance().SetInt("kept", 1);
    }
    // Leaves only the first 32 bytes of the secret, and no copy, as an older installation has it.
    WriteFile(folder.path / "secret", ReadFile(folder.path / "secret").substr(0, 32));
    std::filesystem::remove(folder.path / "secret.copy");
    // The second start shows that what the first one wrote can be read again. After that the
    // secret and its copy are the same.
    for (int start = 0; start < 2; ++start) {
        DevicePreferences preferences(folder.path);
        EXPECT_EQ(Engine::Preferences::Instance().GetInt("kept"), 1);
    }
    EXPECT_EQ(ReadFile(folder.path / "secret"), ReadFile(folder.path / "secret.copy"));
}

TEST(DevicePreferences, LeaveAloneWhatCantBeReadNow)
{
    const TemporaryFolder folder;
    {
        DevicePreferences preferences(folder.path);
        Engine::Preferences::Instance().SetInt("kept", 1);
    }
    for (const std::string name : {"secret", "preferences"}) {
        SCOPED_TRACE(name);
        // Locks a file and its copy by moving them aside and putting a directory in the place of
        // each, or undoes that. To undo it, the directory must go first, as a file can't be
        // renamed onto it.
        const auto swap = [&](bool locks) {
            for (const auto& file : {folder.path / name, folder.path / (name + ".copy")}) {
                const std::filesystem::path locked = file.string() + ".locked";
                if (!locks)
                    std::filesystem::remove(file);
                std::filesystem::rename(locks ? file : locked, locks ? locked : file);
                if (locks)
                    std::filesystem::create_directory(file); // there, but unreadable
            }
        };
        swap(true);
        {
            const ErrorCount log;
            DevicePreferences preferences(folder.path);
            // The store opens empty and logs the trouble, but must not take the files for missing
            // or damaged.
            EXPECT_FALSE(Engine::Preferences::Instance().HasKey("kept"));
            EXPECT_GT(log.errors, 0);

            // The files become readable again while the program runs.
            swap(false);
            Engine::Preferences::Instance().SetInt("kept", 2);
            // This store never saw the old contents, so saving would overwrite them with almost
            // nothing. It refuses, also when it ends.
            EXPECT_FALSE(EncryptedPlayerPrefs::Save()) << "the player is to hear of it";
        }
        DevicePreferences preferences(folder.path);
        // Still 1 and not 2: the files are as they were before the lock. The next round relies on
        // that too.
        EXPECT_EQ(Engine::Preferences::Instance().GetInt("kept"), 1);
    }
}

TEST(EncryptedPlayerPrefs, RefuseValuesThatWereChangedFromOutside)
{
    Engine::Preferences preferences;
    EncryptedPlayerPrefs::SetString("user", "anna");
    EncryptedPlayerPrefs::SetInt("coins", 5);
    EncryptedPlayerPrefs::SetFloat("rate", 0.1f);
    EXPECT_EQ(EncryptedPlayerPrefs::GetString("user"), "anna");
    EXPECT_EQ(EncryptedPlayerPrefs::GetInt("coins"), 5);
    EXPECT_EQ(EncryptedPlayerPrefs::GetFloat("rate"), 0.1f);

    // Writes past EncryptedPlayerPrefs, so the check entries still belong to the old values.
    preferences.SetString("user", "berta");
    preferences.SetInt("coins", 5000);
    EXPECT_EQ(EncryptedPlayerPrefs::GetString("user", "nobody"), "nobody");
    EXPECT_EQ(EncryptedPlayerPrefs::GetInt("coins", -1), -1);
    // Refusing a value doesn't delete or correct it.
    EXPECT_EQ(preferences.GetString("user"), "berta");

    // Here the value is untouched and only its entry "rate_used_key" is wrong. That too must lead
    // to the default, not to a failure.
    for (const int salt : {-1, 6}) {
        preferences.SetInt("rate_used_key", salt);
        EXPECT_EQ(EncryptedPlayerPrefs::GetFloat("rate", 9), 9);
    }

    EncryptedPlayerPrefs::DeleteKey("user");
    // A value has two entries beside it, and all three must go together.
    for (const auto* key : {"user", "user_encryption_check", "user_used_key"})
        EXPECT_FALSE(preferences.HasKey(key));
}

TEST(EncryptedPlayerPrefs, TakeOverValuesWithoutADigest)
{
    Engine::Preferences preferences;
    preferences.SetString("old", "value");
    // The first read accepts a value that has no check entry and adds one, so the change that
    // follows is refused.
    EXPECT_EQ(EncryptedPlayerPrefs::GetString("old", "default"), "value");
    preferences.SetString("old", "changed");
    EXPECT_EQ(EncryptedPlayerPrefs::GetString("old", "default"), "default");

    // A key without any value is taken over in the same way, as an empty string: the default isn't
    // used, and a check entry is written by a mere read.
    EXPECT_EQ(EncryptedPlayerPrefs::GetString("never written", "default"), "");
    EXPECT_TRUE(preferences.HasKey("never written_encryption_check"));
}

} // namespace Tzor::Trevane
