#pragma once
#include "platform/draw/Picture.h"

// Arithmetic on whole pixels, two of their four parts at a time.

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

/// How far a circle reaches to each side in a row that lies `up` from its centre; 0 beyond the circle.
inline float HalfChord(float radius, float up) {
    return radius > up ? std::sqrt(radius * radius - up * up) : 0;
}

inline void FillSpan(Pixel* from, Pixel* to, Pixel color) {
    if (color >> 24 == 255) {
        std::fill(from, to, color);
        return;
    }
    const unsigned rest = 256 - ToFactor(color >> 24);
    for (; from < to; ++from) *from = color + Scaled(*from, rest);
}

}  // namespace zarn::detail
