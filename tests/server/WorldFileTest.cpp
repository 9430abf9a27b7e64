/*
 * Checks a store of records in an SQLite file by saving, spoiling the files or the disk, and
 * opening it again to see what is left. The store's tests mainly use two kinds of records that
 * share one file object, so that a single save covers both. Opening returns an empty text on
 * success and the reason otherwise. Where a file is opened again, the world before has left its
 * scope and closed it. The last test stands apart: it damages JSON text letter by letter and
 * counts what can still be read.
 */
#include "engine/Log.h"
#include "engine/time/Clock.h"
#include "server/records/DamagedRecords.h"
#include "server/records/Records.h"
#include "support/FullDisk.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sqlite3.h>

using Tzor::Server::Records;
using Tzor::Server::WorldFile;

namespace {

// Two kinds of records in one file.
struct Notes
{
    // Stands first because both kinds of records are given it when they are made, and it has to
    // outlive them.
    WorldFile file;
    Records<std::string> notes{file, "notes"};
    Records<std::string> echoes{file, "echoes", WorldFile::Written::WITH_OTHERS};
};

// Collects log lines while it lives, then puts the earlier sink back. The sink holds `this`, so a
// Log must stay where it was made.
struct Log
{
    std::string lines;
    Engine::LogSink previous =
        Engine::SetLogSink([this](Engine::LogLevel, std::string_view line) { lines += std::string(line) + "\n"; });
    ~Log() { Engine::SetLogSink(previous); }
};

struct Pouch
{
    std::string label;
    int coins = 0;
    std::vector<std::string> gems;

    template <class F> static void Fields(F& f)
    {
        f("label", &Pouch::label);
        f("coins", &Pouch::coins);
        f("gems", &Pouch::gems);
    }
};

struct Traveller
{
    std::string name;
    std::map<std::string, Pouch> pouches;
    bool isAway = false;
    std::vector<Pouch> lost;

    template <class F> static void Fields(F& f)
    {
        f("name", &Traveller::name);
        f("pouches", &Traveller::pouches);
        f("away", &Traveller::isAway);
        f("lost", &Traveller::lost);
    }
};

struct WorldFileTest : testing::Test
{
    const Tzor::Trevane::TemporaryFolder folder;
    const std::filesystem::path path = folder.path / "world.db";
};

} // namespace

TEST_F(WorldFileTest, OfAServerThatKnewFewerKindsOfRecordsIsRead)
{
    {
        WorldFile earlier;
        Records<std::string> notes{earlier, "notes"};
        ASSERT_EQ(earlier.Open(path), "");
        notes["a"] = "old";
        ASSERT_TRUE(earlier.Save());
    }
    // The first pass meets a file without echoes, the second the file that the first has saved: 0
    // echoes, then 1.
    for (const bool isFirst : {true, false}) {
        Notes now;
        ASSERT_EQ(now.file.Open(path), "");
        EXPECT_EQ(now.notes.All().at("a"), "old");
        EXPECT_EQ(now.echoes.All().size(), isFirst ? 0u : 1u);
        now.notes["b"] = now.echoes["b"] = "new";
        ASSERT_TRUE(now.file.Save());
    }
}

TEST_F(WorldFileTest, TakesBackOnlyWhatIsNewAlsoIfTheFileIsGone)
{
    Notes world;
    ASSERT_EQ(world.file.Open(path), "");
    // Larger than the 50'000 that the disk allows below, so the new file cannot be where TakeBack
    // finds this value.
    world.notes["a"] = std::string(100'000, 'a');
    ASSERT_TRUE(world.file.Save());

    std::filesystem::remove(path);
    world.notes["a"] = "changed";
    world.notes["b"] = std::string(100'000, 'b');
    {
        const FullDisk disk(50'000); // enough for an empty database
        EXPECT_FALSE(world.file.Save());
    }
    ASSERT_TRUE(std::filesystem::exists(path));
    world.file.TakeBack();
    ASSERT_EQ(world.notes.All().size(), 1u);
    EXPECT_EQ(world.notes.All().at("a").size(), 100'000u);
}

TEST_F(WorldFileTest, LosesWhatIsErasedWithTheNextChange)
{
    {
        Notes world;
        ASSERT_EQ(world.file.Open(path), "");
        world.notes["a"] = world.echoes["a"] = "first";
        ASSERT_TRUE(world.file.Save());
        world.echoes.Erase("a");
        ASSERT_TRUE(world.file.Save()); // a change of the echoes alone is no reason to write
        // The erasure has stayed unwritten until here; this change to the notes takes it along.
        world.notes["a"] = "second";
        ASSERT_TRUE(world.file.Save());
    }
    Notes later;
    ASSERT_EQ(later.file.Open(path), "");
    EXPECT_EQ(later.notes.All().at("a"), "second");
    EXPECT_TRUE(later.echoes.All().empty());
}

TEST_F(WorldFileTest, CanBeCopiedWhileItIsOpen)
{
    Engine::ManualClock clock;
    Notes world;
    ASSERT_EQ(world.file.Open(path), "");
    world.notes["a"] = "here";
    ASSERT_TRUE(world.file.Save());

    const auto hasAll = [&](const char* copy) {
        Notes copied;
        return copied.file.Open(folder.path / copy) == "" && copied.notes.All().contains("a");
    };
    sqlite3* other = nullptr;
    sqlite3_open(path.c_str(), &other);
    // A second connection makes this copy, so SQLite itself includes what is still in the log
    // beside the file.
    const std::string copy = "VACUUM INTO '" + (folder.path / "tool.db").string() + "'";
    EXPECT_EQ(sqlite3_exec(other, copy.c_str(), nullptr, nullptr, nullptr), SQLITE_OK) << sqlite3_errmsg(other);
    sqlite3_close(other);
    EXPECT_TRUE(hasAll("tool.db"));

    clock.Advance(60);
    // The plain copy takes the main file alone. Records that are still in the log would be missing
    // from it without this merge.
    world.file.MergeLog();
    std::filesystem::copy_file(path, folder.path / "plain.db");
    EXPECT_TRUE(hasAll("plain.db"));
}

TEST_F(WorldFileTest, GoesWithTheFolderThatItIsIn)
{
    const std::filesystem::path previous = std::filesystem::current_path();
    std::filesystem::create_directory(folder.path / "game");
    // The name `world.db` is relative, so it follows the current folder when that is renamed. The
    // previous folder is set again at the end because it counts for the whole process.
    std::filesystem::current_path(folder.path / "game");
    {
        Notes world;
        ASSERT_EQ(world.file.Open("world.db"), "");
        world.notes["a"] = "before";
        ASSERT_TRUE(world.file.Save());
        std::filesystem::rename(folder.path / "game", folder.path / "moved");
        world.notes["b"] = "after";
        EXPECT_TRUE(world.file.Save());
    }
    Notes later;
    EXPECT_EQ(later.file.Open("world.db"), "");
    EXPECT_EQ(later.notes.All().size(), 2u);
    std::filesystem::current_path(previous);
}

TEST_F(WorldFileTest, IsOpenedForOneServerAloneWhereMemoryCannotBeShared)
{
    // A folder that is not empty can be neither opened as a file nor deleted like one.
    std::filesystem::create_directories(path.string() + "-shm/full"); // where SQLite would share memory
    for (const size_t count : {0, 1}) {
        Notes world;
        ASSERT_EQ(world.file.Open(path), "");
        EXPECT_EQ(world.notes.All().size(), count);
        world.notes["a"] = "here";
        ASSERT_TRUE(world.file.Save());
    }
}

TEST_F(WorldFileTest, IsNotBegunAnewWhereOneWasLost)
{
    const std::filesystem::path log = path.string() + "-wal", kept = folder.path / "kept";
    std::filesystem::create_directory(kept);
    {
        Notes world;
        ASSERT_EQ(world.file.Open(path), "");
        world.notes["a"] = "here";
        ASSERT_TRUE(world.file.Save());
        // This has to happen while the world is open: closing it would merge the log into the file
        // and remove it.
        for (const auto& file : {path, log}) // keeps them as a killed server leaves them
            std::filesystem::copy_file(file, kept / file.filename());
    }
    const auto refusal = [&] { return Notes().file.Open(path); };
    for (const bool isEmptied : {false, true}) {
        for (const auto& file : {path, log})
            std::filesystem::copy_file(kept / file.filename(), file, std::filesystem::copy_options::overwrite_existing);
        if (isEmptied)
            std::filesystem::resize_file(path, 0);
        else
            std::filesystem::remove(path);
        EXPECT_THAT(refusal(), testing::HasSubstr("a new world begins"));
        EXPECT_THAT(refusal(), testing::HasSubstr("a new world begins")) << "the first attempt has changed nothing";
        EXPECT_EQ(std::filesystem::file_size(log), std::filesystem::file_size(kept / log.filename()));
    }
    // Without the log nothing is left of the earlier world, and a new one may begin.
    for (const auto& file : {path, log})
        std::filesystem::remove(file);
    EXPECT_EQ(refusal(), "");
}

TEST_F(WorldFileTest, BeginsOnceThereIsRoomForIt)
{
    {
        // The failed attempt must leave nothing behind that would keep the second one from
        // beginning.
        const FullDisk disk(0);
        EXPECT_THAT(Notes().file.Open(path), testing::HasSubstr("too large"));
    }
    EXPECT_EQ(Notes().file.Open(path), "");
}

TEST_F(WorldFileTest, SaysThatItIsWrittenAgainOnceItIs)
{
    Notes world;
    ASSERT_EQ(world.file.Open(path), "");
    ASSERT_TRUE(world.file.Save());
    const Log log;
    {
        const FullDisk disk(1000);
        world.notes["a"] = std::string(100'000, 'a');
        EXPECT_FALSE(world.file.Save());
        world.file.TakeBack();
        // TakeBack has removed the change, so this succeeds without writing. Such a success says
        // nothing about the disk and must not be announced.
        EXPECT_TRUE(world.file.Save()) << "there is nothing to write";
        EXPECT_THAT(log.lines, testing::Not(testing::HasSubstr("again")));
    }
    world.notes["a"] = "short";
    EXPECT_TRUE(world.file.Save());
    EXPECT_THAT(log.lines, testing::HasSubstr("again"));
}

TEST(Salvage, LosesOnlyWhatStandsAtADamagedLetter)
{
    // One label holds a comma and braces, so that text which merely looks like structure is
    // damaged as well.
    const Traveller whole{.name = "Ada",
                          .pouches = {{"left", {"L, {1}", 120, {"opal", "jade"}}}, {"right", {"", 7, {}}}},
                          .isAway = true,
                          .lost = {{"old", 3, {"onyx"}}, {"new", 4, {}}}};
    const std::string text = Json::WriteText(whole);
    const auto countParts = [](const Traveller& traveller) {
        // Counts what differs from an empty Traveller, and each pouch itself. For `whole`, name
        // and away give 2, the left pouch 1+1+1+2 = 5, the right one 2, the old 4 and the new 3:
        // 16 together.
        size_t parts = !traveller.name.empty() + traveller.isAway;
        const auto count = [&](const Pouch& pouch) {
            parts += 1 + !pouch.label.empty() + (pouch.coins > 0) + pouch.gems.size();
        };
        for (const auto& [place, pouch] : traveller.pouches)
            count(pouch);
        std::ranges::for_each(traveller.lost, count);
        return parts;
    };
    const Log log;
    for (size_t at = 0; at < text.size(); ++at) {
        // Damage to the name of a member may cost all that the member holds.
        const size_t quote = text.find('"', at);
        // A quote followed by a colon closes a member's name, so `at` lies in that name. For the o
        // in coins all 16 parts may go; for the 1 in 120 the next quote opens another name, and
        // the limit is 2.
        const size_t mayBeLost = quote != text.npos && text[quote + 1] == ':' ? countParts(whole) : 2;
        for (const char damage : {'#', '"', '7', '\x01', '\xff'}) {
            std::string damaged = text;
            damaged[at] = damage;
            // Assigned only when Parse returns, so it keeps the last attempt that could be read.
            Traveller rest;
            ASSERT_NO_THROW(Tzor::Server::Salvage(damaged, "it", [&](std::string_view attempt) {
                rest = Json::Parse<Traveller>(attempt);
            })) << damaged;
            EXPECT_GE(countParts(rest) + mayBeLost, countParts(whole)) << damaged << "\n" << Json::WriteText(rest);
        }
    }
}
