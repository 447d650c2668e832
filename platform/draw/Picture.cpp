/*
 * Keeps pictures as premultiplied pixels and turns them into plain colours only where they leave
 * as a Color or a file. Decode reads the size from the head of the file first, then lets SDL
 * decode, converts to one format and premultiplies; Encode goes the opposite way through a writer
 * that fills a string. Half keeps a smaller copy for later calls, and Clear drops it. The stamp
 * tells apart pictures, and contents before and after Clear, where an address alone would not.
 */
#include "platform/draw/Picture.h"

#include <SDL2/SDL_image.h>

#include <atomic>
#include <bit>
#include <optional>

#include "platform/draw/Blend.h"
#include "platform/values/Exception.h"

namespace zarn {
namespace {

struct FreeSurface {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

/// Of each of the four bytes: the bits that both have, and half of those that only one has.
Pixel Mean(Pixel one, Pixel other) { return (one & other) + ((one ^ other) >> 1 & 0x7f7f7f7f); }

// Adding a half rounds to the nearest byte: 0.5 becomes 128.
unsigned ToByte(float part) { return static_cast<unsigned>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); }

Pixel Premultiplied(Pixel plain) {
    const unsigned alpha = plain >> 24;
    if (alpha == 255) return plain;
    // Adding 127 rounds to the nearest: 200 at alpha 128 becomes 100. A part of 255 becomes alpha
    // itself, so none ends up above it.
    const auto part = [&](int shift) { return ((plain >> shift & 255) * alpha + 127) / 255 << shift; };
    return alpha << 24 | part(16) | part(8) | part(0);
}

Pixel Plain(Pixel pixel) {
    const unsigned alpha = pixel >> 24;
    // Nothing is left of the colour here, and the division below needs an alpha above zero.
    if (alpha == 0) return 0;
    const auto part = [&](int shift) {
        // Faint pixels come back coarsely: 70 at alpha 10 was stored as 3 and returns as 77. The
        // limit keeps a part that is larger than alpha from running into the next byte.
        return std::min(255u, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha) << shift;
    };
    return alpha << 24 | part(16) | part(8) | part(0);
}

/// Far from those of the pictures before it: one of them may have stood at the same address.
unsigned FirstStamp() {
    static std::atomic<unsigned> made;
    // The factor is odd, so different counts give different stamps until the counter wraps.
    // Clear() moves a stamp by only 1. The counter is atomic, so pictures made on several threads
    // get different counts.
    return made++ * 2654435761u;
}

/// Larger pictures are refused before they are decoded: a small file can hold any number of pixels.
constexpr unsigned kLongestSide = 8192;
// This is 64 MiB at four bytes each: 8192 by 2048 just passes, 8192 by 8192 does not.
constexpr std::uint64_t kMostPixels = 1 << 24;

struct Size {
    unsigned Width, Height;
};

/// What the head of the file says of it; none for a kind of file that is not known.
std::optional<Size> SizeOf(std::string_view file) {
    // Callers check first that the bytes are there. Without the cast, a byte above 127 could be
    // negative and spoil the higher bits.
    const auto number = [file](std::size_t place, int count) {  // the highest byte first
        unsigned value = 0;
        for (int i = 0; i < count; ++i) value = value << 8 | static_cast<std::uint8_t>(file[place + i]);
        return value;
    };
    if (file.starts_with("\x89PNG") && file.size() >= 24) return Size{number(16, 4), number(20, 4)};
    // BMP stores the lowest byte first, so the numbers are turned round. A negative height, used
    // for rows stored from the top, reads as a huge number and is refused.
    if (file.starts_with("BM") && file.size() >= 26)
        return Size{std::byteswap(number(18, 4)), std::byteswap(number(22, 4))};
    if (!file.starts_with("\xFF\xD8")) return std::nullopt;
    // A JPEG is a row of segments, each behind a mark and its length.
    for (std::size_t place = 2; place + 9 <= file.size(); place += 2 + number(place + 2, 2)) {
        // `place` is at a mark. The length behind it counts its own two bytes but not the mark,
        // hence the 2 in the step: a mark at 2 with length 16 leads to 20.
        const unsigned mark = number(place, 2);
        // The three left out lie in the same range but are not frame heads, so they hold no size.
        const bool isFrame =
            mark >= 0xFFC0 && mark <= 0xFFCF && mark != 0xFFC4 && mark != 0xFFC8 && mark != 0xFFCC;
        // The height comes before the width. The last byte read is place + 8, which the loop's
        // condition covers.
        if (isFrame) return Size{number(place + 7, 2), number(place + 5, 2)};
    }
    return std::nullopt;
}

bool IsTooLarge(std::string_view file) {
    const std::optional<Size> size = SizeOf(file);
    // A file whose size cannot be told is refused like one that is too large.
    return !size || size->Width > kLongestSide || size->Height > kLongestSide ||
           std::uint64_t{size->Width} * size->Height > kMostPixels;
}

/// Collects what SDL writes; SDL itself can only write into a file or a block of fixed size.
SDL_RWops WriterInto(std::string& bytes) {
    SDL_RWops writer{};
    writer.type = SDL_RWOPS_UNKNOWN;
    // The writer only points to the string, which must outlive it and stay where it is.
    writer.hidden.unknown.data1 = &bytes;
    writer.size = [](SDL_RWops* self) -> Sint64 {
        return static_cast<Sint64>(static_cast<std::string*>(self->hidden.unknown.data1)->size());
    };
    // Seeking fails, so a format can be saved this way only if it is written from front to back.
    writer.seek = [](SDL_RWops*, Sint64, int) -> Sint64 { return -1; };
    writer.write = [](SDL_RWops* self, const void* data, size_t size, size_t count) -> size_t {
        static_cast<std::string*>(self->hidden.unknown.data1)
            ->append(static_cast<const char*>(data), size * count);
        // SDL expects the number of items, not bytes; fewer would mean a failure.
        return count;
    };
    writer.close = [](SDL_RWops*) { return 0; };
    return writer;
}

}  // namespace

Pixel ToPixel(const Color& color) {
    return Premultiplied(ToByte(color.A) << 24 | ToByte(color.R) << 16 | ToByte(color.G) << 8 |
                         ToByte(color.B));
}

Color ToColor(Pixel pixel) {
    const Pixel plain = Plain(pixel);
    const auto part = [&](int shift) { return static_cast<float>(plain >> shift & 255) / 255; };
    return {part(16), part(8), part(0), part(24)};
}

Picture::Picture(int width, int height, Pixel fill)
    : m_width(std::max(width, 0)),
      m_height(std::max(height, 0)),
      m_pixels(static_cast<std::size_t>(m_width) * m_height, fill),
      m_stamp(FirstStamp()) {}

// The copy gets its own stamp, since it may change apart from the other. The half is not taken
// over but made again when asked for.
Picture::Picture(const Picture& other)
    : m_width(other.m_width), m_height(other.m_height), m_pixels(other.m_pixels), m_stamp(FirstStamp()) {}

void Picture::Clear(int width, int height) {
    m_width = std::max(width, 0);
    m_height = std::max(height, 0);
    m_pixels.assign(static_cast<std::size_t>(m_width) * m_height, 0);
    // It would still show the old pixels. References that Half() returned before must not be used
    // after this.
    m_half = nullptr;
    ++m_stamp;
}

std::shared_ptr<Picture> Picture::Decode(std::string_view bytes) {
    if (IsTooLarge(bytes)) return nullptr;
    SDL_RWops* reader = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
    if (!reader) return nullptr;
    // The 1 lets SDL_image close the reader, even when loading fails.
    const Surface decoded(IMG_Load_RW(reader, 1));
    if (!decoded) return nullptr;
    // In this format a pixel is one 32-bit number with alpha on top, which is what the shifts in
    // Premultiplied() rely on.
    const Surface surface(SDL_ConvertSurfaceFormat(decoded.get(), SDL_PIXELFORMAT_ARGB8888, 0));
    if (!surface) return nullptr;

    auto picture = std::make_shared<Picture>(surface->w, surface->h);
    for (int y = 0; y < surface->h; ++y) {
        // Rows are `pitch` bytes apart, which can be more than their pixels take up.
        const auto* from = reinterpret_cast<const Pixel*>(static_cast<const char*>(surface->pixels) +
                                                          static_cast<std::ptrdiff_t>(y) * surface->pitch);
        std::transform(from, from + surface->w, picture->Row(y), Premultiplied);
    }
    return picture;
}

const Picture& Picture::Half() const {
    if (m_half) return *m_half;
    // Needs a picture with at least one pixel, as DrawPart() checks. An odd last column or row is
    // left out: a width of 5 becomes 2 and reads columns 0 to 3.
    auto half = std::make_shared<Picture>(std::max(m_width / 2, 1), std::max(m_height / 2, 1));
    // With a single column or row, the same pixel is read twice instead of one beyond the end.
    const int toRight = m_width > 1 ? 1 : 0, below = m_height > 1 ? 1 : 0;
    for (int y = 0; y < half->m_height; ++y) {
        const Pixel* const upper = Row(2 * y);
        const Pixel* const lower = Row(2 * y + below);
        Pixel* const row = half->Row(y);
        for (int x = 0; x < half->m_width; ++x) {
            row[x] =
                Mean(Mean(upper[2 * x], upper[2 * x + toRight]), Mean(lower[2 * x], lower[2 * x + toRight]));
        }
    }
    m_half = half;
    return *half;
}

template <class Save>
std::string Picture::Encode(Save save) const {
    // The surface uses this memory without copying it, so it is declared first and freed last.
    std::vector<Pixel> plain(m_pixels.size());
    std::ranges::transform(m_pixels, plain.begin(), Plain);
    const Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(plain.data(), m_width, m_height, 32,
                                                             m_width * static_cast<int>(sizeof(Pixel)),
                                                             SDL_PIXELFORMAT_ARGB8888));
    std::string bytes;
    SDL_RWops writer = WriterInto(bytes);
    if (!surface || save(surface.get(), &writer) != 0) {
        throw InvalidOperationException(std::string("The picture cannot be encoded: ") + SDL_GetError());
    }
    return bytes;
}

std::string Picture::EncodePng() const {
    // The 0 keeps SDL_image from closing the writer, which lives on the stack of Encode().
    return Encode([](SDL_Surface* surface, SDL_RWops* writer) { return IMG_SavePNG_RW(surface, writer, 0); });
}

std::string Picture::EncodeJpeg(int quality) const {
    return Encode([quality](SDL_Surface* surface, SDL_RWops* writer) {
        return IMG_SaveJPG_RW(surface, writer, 0, quality);
    });
}

}  // namespace zarn
