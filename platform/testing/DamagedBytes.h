#pragma once
#include <algorithm>
#include <random>

namespace zarn {

/// What disks, lines and bad intentions do in the middle of something: some bytes become others, get lost, or
/// are there twice. `bytes` may be a text, too.
template <class Bytes>
void DamageBlock(Bytes& bytes, std::mt19937& random) {
    constexpr std::size_t kLongest = 64;
    if (bytes.empty()) return;
    const std::size_t start = random() % bytes.size();
    const std::size_t length = 1 + random() % std::min(bytes.size() - start, kLongest);
    const auto from = bytes.begin() + static_cast<std::ptrdiff_t>(start);
    const auto to = from + static_cast<std::ptrdiff_t>(length);
    switch (random() % 3) {
        case 0:
            return std::generate(from, to, [&] { return static_cast<typename Bytes::value_type>(random()); });
        case 1:
            bytes.erase(from, to);
            return;
        default:
            const Bytes block(from, to);
            bytes.insert(to, block.begin(), block.end());
    }
}

}  // namespace zarn
