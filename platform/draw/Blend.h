#pragma once
#include <cstring>
#include <span>

#include "platform/draw/Picture.h"

// Arithmetic on whole pixels, two of their four parts at a time, and on rows of them, four pixels at a time.

namespace zarn::detail {

/// A part from 0 to 255 as a factor from 0 to 256.
inline unsigned ToFactor(unsigned part) { return part + (part >> 7); }

inline Pixel Scaled(Pixel pixel, unsigned factor) {
    return ((pixel & 0x00ff00ff) * factor >> 8 & 0x00ff00ff) |
           ((pixel >> 8 & 0x00ff00ff) * factor & 0xff00ff00);
}

inline Pixel Over(Pixel below, Pixel above) { return above + Scaled(below, 256 - ToFactor(above >> 24)); }

/// Between one pixel and another; `factor` goes from 0 to 256.
inline Pixel Between(Pixel one, Pixel other, unsigned factor) {
    const Pixel low = (one & 0x00ff00ff) * (256 - factor) + (other & 0x00ff00ff) * factor;
    const Pixel high = (one >> 8 & 0x00ff00ff) * (256 - factor) + (other >> 8 & 0x00ff00ff) * factor;
    return (low >> 8 & 0x00ff00ff) | (high & 0xff00ff00);
}

inline Pixel Multiplied(Pixel pixel, Pixel tint) {
    const auto part = [&](int shift) {
        return (pixel >> shift & 255) * ToFactor(tint >> shift & 255) >> 8 << shift;
    };
    return part(24) | part(16) | part(8) | part(0);
}

/// Four neighbours in a row. Two parts of each stand in `FourPairs`, with room for their products.
using FourPixels = Pixel __attribute__((vector_size(16)));
using FourPairs = std::uint16_t __attribute__((vector_size(16)));

inline FourPairs LowParts(FourPixels pixels) { return FourPairs(pixels & 0x00ff00ff); }
inline FourPairs HighParts(FourPixels pixels) { return FourPairs(pixels >> 8 & 0x00ff00ff); }
/// From parts that were multiplied by factors.
inline FourPixels Joined(FourPairs low, FourPairs high) {
    return FourPixels(low >> 8) | (FourPixels(high) & 0xff00ff00);
}

inline FourPixels FourAt(const Pixel* pixels) {
    FourPixels four;
    std::memcpy(&four, pixels, sizeof four);
    return four;
}

/// Lets `four` change the row as far as it has four pixels, and `one` what remains. Both get a place in it,
/// too.
inline void ChangeRow(std::span<Pixel> row, auto four, auto one) {
    std::size_t i = 0;
    for (; i + 4 <= row.size(); i += 4) {
        const FourPixels changed = four(FourAt(&row[i]), i);
        std::memcpy(&row[i], &changed, sizeof changed);
    }
    for (; i < row.size(); ++i) row[i] = one(row[i], i);
}

/// Over, for a row.
inline void DrawRow(std::span<Pixel> below, const Pixel* above) {
    ChangeRow(
        below,
        [above](FourPixels pixels, std::size_t i) {
            const FourPixels drawn = FourAt(above + i), alpha = drawn >> 24;
            const FourPixels rest = 256 - (alpha + (alpha >> 7));
            const auto factors = FourPairs(rest | rest << 16);
            return drawn + Joined(LowParts(pixels) * factors, HighParts(pixels) * factors);
        },
        [above](Pixel pixel, std::size_t i) { return Over(pixel, above[i]); });
}

/// Multiplied, for a row.
inline void TintRow(std::span<Pixel> row, Pixel tint) {
    const FourPixels tints = FourPixels{} + tint;
    const FourPairs low = LowParts(tints) + (LowParts(tints) >> 7);
    const FourPairs high = HighParts(tints) + (HighParts(tints) >> 7);
    ChangeRow(
        row,
        [=](FourPixels pixels, std::size_t) {
            return Joined(LowParts(pixels) * low, HighParts(pixels) * high);
        },
        [tint](Pixel pixel, std::size_t) { return Multiplied(pixel, tint); });
}

/// Between, for a row: `row` holds the first pixels, and then the result.
inline void MixRow(std::span<Pixel> row, const Pixel* other, unsigned factor) {
    const FourPairs share = FourPairs{} + static_cast<std::uint16_t>(factor), rest = 256 - share;
    ChangeRow(
        row,
        [=](FourPixels pixels, std::size_t i) {
            const FourPixels others = FourAt(other + i);
            return Joined(LowParts(pixels) * rest + LowParts(others) * share,
                          HighParts(pixels) * rest + HighParts(others) * share);
        },
        [=](Pixel pixel, std::size_t i) { return Between(pixel, other[i], factor); });
}

/// How far a circle reaches to each side in a row that lies `up` from its centre; 0 beyond the circle.
inline float HalfChord(float radius, float up) {
    return radius > up ? std::sqrt(radius * radius - up * up) : 0;
}

inline void FillSpan(Pixel* from, Pixel* to, Pixel color) {
    if (color >> 24 == 255) {
        std::fill(from, to, color);
        return;
    }
    const auto rest = static_cast<std::uint16_t>(256 - ToFactor(color >> 24));
    ChangeRow(
        {from, to},
        [=](FourPixels pixels, std::size_t) {
            return color + Joined(LowParts(pixels) * rest, HighParts(pixels) * rest);
        },
        [=](Pixel pixel, std::size_t) { return color + Scaled(pixel, rest); });
}

}  // namespace zarn::detail
