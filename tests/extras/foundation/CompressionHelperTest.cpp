/*
 * Checks that compressing a file replaces it with a packed one, and that records survive the way
 * through compressed text and back while unreadable input gives no record.
 */
#include "extras/foundation/CompressionHelper.h"

#include "engine/File.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace Tzor::Trevane {

TEST(CompressionHelper, PacksAFileInItsPlace)
{
    const TemporaryFolder folder;
    const auto source = folder.path / "log";
    const auto packed = folder.path / "log.gz";

    // With no source the call fails and must not leave an empty target behind.
    EXPECT_FALSE(CompressionHelper::Compress(source, packed));
    EXPECT_TRUE(std::filesystem::is_empty(folder.path));

    const std::string text(1 << 20, 'x'); // exactly as long as the buffer of Compress
    WriteFile(source, text);
    // Packing a file onto itself is refused before anything is written, so its size stays at
    // 1048576 bytes.
    EXPECT_FALSE(CompressionHelper::Compress(source, source));
    EXPECT_EQ(std::filesystem::file_size(source), text.size());

    EXPECT_TRUE(CompressionHelper::Compress(source, packed));
    EXPECT_FALSE(std::filesystem::exists(source));
    EXPECT_TRUE(CompressionHelper::DecompressString(ReadFile(packed)) == text);
}

TEST(CompressionHelper, PacksRecordsAndRefusesWhatIsNone)
{
    using Record = std::map<std::string, int>;
    const Record record = {{"acorns", 3}};
    EXPECT_EQ(CompressionHelper::DecompressObject<Record>(CompressionHelper::CompressObject(record)), record);
    // The first text unpacks but is broken JSON; the second is valid JSON that was never
    // compressed.
    EXPECT_FALSE(CompressionHelper::DecompressObject<Record>(CompressionHelper::CompressString("[1")));
    EXPECT_FALSE(CompressionHelper::DecompressObject<Record>("{}"));
}

} // namespace Tzor::Trevane
