#include "server/records/Records.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>

using Tzor::Server::Records;
using Tzor::Server::WorldFile;

namespace {

// Two kinds of records in one file.
struct Notes
{
    WorldFile file;
    Records<std::string> notes{file, "notes"};
    Records<std::string> echoes{file, "echoes", WorldFile::Written::WITH_OTHERS};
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
    world.notes["a"] = std::string(100'000, 'a');
    ASSERT_TRUE(world.file.Save());

    std::filesystem::remove(path);
    world.notes["a"] = "changed";
    world.notes["b"] = std::string(100'000, 'b');
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit limit{};
    getrlimit(RLIMIT_FSIZE, &limit);
    const rlimit full{.rlim_cur = 50'000, .rlim_max = limit.rlim_max}; // enough for an empty database
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_FALSE(world.file.Save());
    setrlimit(RLIMIT_FSIZE, &limit);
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
        ASSERT_TRUE(world.file.Save()); // which alone is no reason to write
        world.notes["a"] = "second";
        ASSERT_TRUE(world.file.Save());
    }
    Notes later;
    ASSERT_EQ(later.file.Open(path), "");
    EXPECT_EQ(later.notes.All().at("a"), "second");
    EXPECT_TRUE(later.echoes.All().empty());
}
