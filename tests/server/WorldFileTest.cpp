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
