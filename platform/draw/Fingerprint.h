#pragma once
#include <bit>
#include <cstdint>
#include <span>

#include "platform/draw/Painter.h"

namespace zarn {

/// A number that stands for a row of values: other values, or another order, all but certainly give another.
/// Of a pointer only the address counts; a text in quotes so tells one kind of thing from the others.
class Fingerprint {
 public:
    template <class... Values>
    explicit Fingerprint(const Values&... values) {
        (Add(values), ...);
    }

    void Add(std::integral auto value) {
        m_value = (m_value ^ static_cast<std::uint64_t>(value)) * 0x9E3779B97F4A7C15 + 1;
        m_value ^= m_value >> 29;
    }
    void Add(Fingerprint other) { Add(other.m_value); }
    void Add(const void* identity) { Add(reinterpret_cast<std::uintptr_t>(identity)); }
    void Add(float value) { Add(std::bit_cast<std::uint32_t>(value)); }
    void Add(Vector2 point) { Add(std::bit_cast<std::uint64_t>(point)); }
    void Add(const Rect& rect) { AddHalves(rect); }
    void Add(const Color& color) { AddHalves(color); }
    void Add(const PixelArea& area) { AddHalves(area); }
    void Add(std::span<const Vector2> points) {
        Add(points.size());
        for (const Vector2 point : points) Add(point);
    }

    friend bool operator==(Fingerprint, Fingerprint) = default;

 private:
    void AddHalves(const auto& fourNumbers) {
        for (const std::uint64_t half : std::bit_cast<std::array<std::uint64_t, 2>>(fourNumbers)) Add(half);
    }

    std::uint64_t m_value = 0;
};

}  // namespace zarn
