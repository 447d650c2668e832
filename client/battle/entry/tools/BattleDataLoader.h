// Ready, but the game does not use it yet.
#pragma once
#include <cstdint>
#include <vector>

#include "shared/wire/serializer/ByteBuffer.h"

namespace zarn::view {

/// Reads a file of the rules' tables of numbers: three tables of bytes and one of ints, each of several
/// records.
struct BattleDataLoader {
    /// Throws where the file ends early or has too many records.
    explicit BattleDataLoader(HolmvikByteBuffer& buffer);

    // By the rows of BattleConstants.
    std::vector<std::vector<std::int8_t>> MiscData;
    std::vector<std::vector<int>> MintData;
};

}  // namespace zarn::view
