/*
 * Sends data through Deflate and Inflate and back, and checks that Inflate throws for bad or
 * oversized data.
 */
#include "platform/compression/Deflate.h"

#include <gtest/gtest.h>

#include <numeric>

namespace zarn {
namespace {

using Bytes = std::vector<std::uint8_t>;

TEST(DeflateTest, GivesBackWhatWasCompressed) {
    for (const std::size_t size : {0, 1, 10'000, 300'000}) {
        Bytes original(size);
        std::iota(original.begin(), original.end(), 0);
        // The bytes already in both vectors must survive, as the functions append. The one in
        // `restored` counts towards the limit, hence size + 1.
        Bytes compressed{7, 7}, restored{9};
        Deflate(original, compressed);
        Inflate(std::span(compressed).subspan(2), restored, size + 1);
        restored.erase(restored.begin());
        EXPECT_EQ(restored, original) << size;
    }
}

TEST(DeflateTest, RefusesWhatIsDamagedCutOffOrTooLarge) {
    Bytes compressed, output;
    Deflate(Bytes(100'000, 1), compressed);
    EXPECT_THROW(Inflate(compressed, output, 99'999), CompressionException);
    // A failed call leaves what it had unpacked, which would use up the next call's limit.
    output.clear();
    EXPECT_THROW(Inflate(std::span(compressed).first(compressed.size() / 2), output, 100'000),
                 CompressionException);
    output.clear();
    EXPECT_THROW(Inflate(Bytes{0xFF, 0xFF, 0xFF}, output, 100'000), CompressionException);
}

}  // namespace
}  // namespace zarn
