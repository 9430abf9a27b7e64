#include "engine/File.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

TEST(File, ReplacesWhatALinkLeadsToAndKeepsTheLink)
{
    const Tzor::Trevane::TemporaryFolder folder;
    std::filesystem::create_directory(folder.path / "elsewhere");
    std::filesystem::create_symlink("elsewhere/link", folder.path / "link");
    std::filesystem::create_symlink(folder.path / "file", folder.path / "elsewhere/link");
    for (const char* text : {"made", "replaced"}) {
        EXPECT_TRUE(Engine::ReplaceFile(folder.path / "link", text));
        EXPECT_EQ(Engine::ReadFile(folder.path / "file"), text);
        EXPECT_TRUE(std::filesystem::is_symlink(folder.path / "elsewhere/link"));
    }
}
