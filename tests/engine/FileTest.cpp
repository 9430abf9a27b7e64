/*
 * Checks that Engine::ReplaceFile writes through a chain of links without harming it, and that
 * readers see whole files while several threads replace the same one.
 */
#include "engine/File.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <thread>

TEST(File, ReplacesWhatALinkLeadsToAndKeepsTheLink)
{
    const Tzor::Trevane::TemporaryFolder folder;
    std::filesystem::create_directory(folder.path / "elsewhere");
    // A relative target counts from the folder the link stands in, so this leads to the second
    // link, which leads on to the file.
    std::filesystem::create_symlink("elsewhere/link", folder.path / "link");
    std::filesystem::create_symlink(folder.path / "file", folder.path / "elsewhere/link");
    // The first round writes where the chain still leads to nothing, the second over an existing
    // file.
    for (const char* text : {"made", "replaced"}) {
        EXPECT_TRUE(Engine::ReplaceFile(folder.path / "link", text));
        EXPECT_EQ(Engine::ReadFile(folder.path / "file"), text);
        EXPECT_TRUE(std::filesystem::is_symlink(folder.path / "elsewhere/link"));
    }
}

TEST(File, IsReplacedWholeByAnyOfSeveralAtOnce)
{
    const Tzor::Trevane::TemporaryFolder folder;
    std::vector<std::jthread> writers;
    for (const char letter : {'a', 'b', 'c', 'd'})
        writers.emplace_back([&, text = std::string(100'000, letter)] {
            for (int i = 0; i < 50; ++i) {
                EXPECT_TRUE(Engine::ReplaceFile(folder.path / "file", text, false));
                const std::string found = Engine::ReadFile(folder.path / "file").value_or("");
                // After a failed read found is empty and found[0] is the null character, so the
                // comparison fails, as it does for a mix of two writers' letters.
                EXPECT_EQ(found, std::string(text.size(), found[0]));
            }
        });
    // Destroying a jthread joins it, so the folder is counted only after the last write.
    writers.clear();
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path), {}), 1) << "nothing else stays behind";
}
