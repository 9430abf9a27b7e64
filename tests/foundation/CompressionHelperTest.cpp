/*
 * Checks that packing and unpacking give back the same text, and that damaged, foreign or too
 * large data gives no result instead of a partial one.
 */
#include "foundation/storage/CompressionHelper.h"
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
        // The comparison stands inside EXPECT_TRUE so that a failure doesn't print the whole large
        // text.
        EXPECT_TRUE(CompressionHelper::DecompressString(packed) == text);
        // A gzip file may consist of several members in a row, and their contents are joined.
        EXPECT_TRUE(CompressionHelper::DecompressString(packed + packed) == text + text);
        EXPECT_FALSE(CompressionHelper::DecompressString(packed.substr(0, packed.size() - 1)));
    }
    EXPECT_FALSE(CompressionHelper::DecompressString(""));
    EXPECT_FALSE(CompressionHelper::DecompressString("{\"no\": \"gzip\"}"));
    // The second argument limits the unpacked size, here to far less than the text has.
    EXPECT_FALSE(CompressionHelper::DecompressString(CompressionHelper::CompressString(large), 1000));
}

} // namespace Tzor::Trevane
