#pragma once
#include <cstdint>
#include <span>
#include <vector>

namespace zarn {

/// Four numbers for each texel, which reach the shaders as they are; a Picture's colours are multiplied by
/// their alpha. Rows go from the bottom up.
class DataTexture {
 public:
    struct Texel {
        std::uint8_t R = 0, G = 0, B = 0, A = 0;
    };

    DataTexture(int width, int height, Texel fill)
        : m_width(width), m_height(height), m_texels(static_cast<std::size_t>(width) * height, fill) {}

    bool IsSmooth = true;  // else a shader gets the nearest texel
    bool Repeats = false;  // else the edge goes on for ever

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    std::span<Texel> Texels() { return m_texels; }
    std::span<const Texel> Texels() const { return m_texels; }

    /// Lets the shaders see what has been changed.
    void Apply() { ++m_stamp; }
    unsigned Stamp() const { return m_stamp; }

 private:
    int m_width, m_height;
    std::vector<Texel> m_texels;
    unsigned m_stamp = 0;
};

}  // namespace zarn
