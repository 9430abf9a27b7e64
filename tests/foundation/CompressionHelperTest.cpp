#include "foundation/elsewhere/CompressionHelper.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace Tzor::Trevane {

TEST(CompressionHelper, UnpacksWhatItPackedAndNothingElse)
{
    std::string large;
    for (int i = 0; i < 300'000; ++i)
        large += std::to_string(i * 7919);
    for (const std::string& text : {std::string(), std::string("für 5 €"), large}) {
        const std::string packed = CompressionHelper::CompressString(text);
        EXPECT_TRUE(CompressionHelper::DecompressString(packed) == text);
        EXPECT_TRUE(CompressionHelper::DecompressString(packed + packed) == text + text);
        EXPECT_FALSE(CompressionHelper::DecompressString(packed.substr(0, packed.size() - 1)));
    }
    EXPECT_FALSE(CompressionHelper::DecompressString(""));
    EXPECT_FALSE(CompressionHelper::DecompressString("{\"no\": \"gzip\"}"));
    EXPECT_FALSE(CompressionHelper::DecompressString(CompressionHelper::CompressString(large), 1000));
}

TEST(CompressionHelper, PacksAFileInItsPlace)
{
    const TemporaryFolder folder;
    const auto source = folder.path / "log";
    const auto packed = folder.path / "log.gz";

    EXPECT_FALSE(CompressionHelper::Compress(source, packed));
    EXPECT_TRUE(std::filesystem::is_empty(folder.path));

    const std::string text(1 << 20, 'x'); // exactly one piece
    WriteFile(source, text);
    EXPECT_FALSE(CompressionHelper::Compress(source, source));
    EXPECT_EQ(std::filesystem::file_size(source), text.size());

    EXPECT_TRUE(CompressionHelper::Compress(source, packed));
    EXPECT_FALSE(std::filesystem::exists(source));
    EXPECT_TRUE(CompressionHelper::DecompressString(ReadFile(packed)) == text);
}

} // namespace Tzor::Trevane
