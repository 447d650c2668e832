#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/math/Math.h"

namespace zarn {

/// Four bytes, alpha the highest, then red, green and blue, each already multiplied by alpha.
using Pixel = std::uint32_t;

Pixel ToPixel(const Color& color);
Color ToColor(Pixel pixel);

/// A picture in memory. Its rows go from the top down.
class Picture {
 public:
    Picture(int width, int height, Pixel fill = 0);
    /// A copy has stamps of its own: it may come to stand where another copy stood.
    Picture(const Picture& other);
    Picture(Picture&&) = default;
    Picture& operator=(Picture&&) = default;

    /// Reads a PNG, JPEG or other image file. Damaged bytes give none.
    static std::shared_ptr<Picture> Decode(std::string_view bytes);
    std::string EncodePng() const;
    /// The quality goes from 0 to 100. A JPEG knows no alpha.
    std::string EncodeJpeg(int quality = 75) const;

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    Pixel* Row(int y) {
        m_half = nullptr;
        ++m_stamp;
        return m_pixels.data() + static_cast<std::size_t>(y) * m_width;
    }
    const Pixel* Row(int y) const { return m_pixels.data() + static_cast<std::size_t>(y) * m_width; }
    /// Makes it transparent everywhere, without asking for new memory at the same size.
    void Clear(int width, int height);

    /// Differs once the pixels may have been changed.
    unsigned Stamp() const { return m_stamp; }

    /// The picture at half its size, for drawing it small without losing lines. It is made once.
    const Picture& Half() const;

 private:
    template <class Save>
    std::string Encode(Save save) const;

    int m_width, m_height;
    std::vector<Pixel> m_pixels;
    unsigned m_stamp = 0;
    mutable std::shared_ptr<const Picture> m_half;
};

}  // namespace zarn
