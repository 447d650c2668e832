/*
 * Keeps a picture between frames and repaints the tiles whose strokes differ from the last
 * frame's. Paint runs the pieces once with m_isNoting set, when Admit adds strokes to the tiles'
 * fingerprints and gives the painter nothing to paint, and then runs those pieces again that reach
 * a changed tile. Strokes arrive through Painter::PartsToPaint in both passes; one that bypassed
 * Admit would be missed by the comparison.
 */
#include "platform/draw/KeptLayer.h"

#include <algorithm>

namespace zarn {
namespace {

PixelArea Around(const PixelArea& one, const PixelArea& other) {
    // A reach starts out empty, and its coordinates must not pull the box towards them. The other
    // area needs no such check, as the painter drops empty ones before Admit.
    if (one.IsEmpty()) return other;
    return {std::min(one.Left, other.Left), std::min(one.Top, other.Top), std::max(one.Right, other.Right),
            std::max(one.Bottom, other.Bottom)};
}

/// Lets a part that ends right above the new one grow downwards, if it is just as wide.
void AddOrJoin(std::vector<PixelArea>& parts, const PixelArea& part) {
    const auto above = std::ranges::find_if(parts, [&part](const PixelArea& other) {
        return other.Bottom == part.Top && other.Left == part.Left && other.Right == part.Right;
    });
    if (above == parts.end()) return parts.push_back(part);
    above->Bottom = part.Bottom;
}

}  // namespace

std::span<KeptLayer::Tile> KeptLayer::TilesInRow(int row, const PixelArea& area) {
    // Right is exclusive: an area from 10 to 32 touches tiles 0 and 1, not 2.
    const int first = area.Left / kTileWidth, last = (area.Right - 1) / kTileWidth;
    return std::span(m_tiles).subspan(row * m_columns + first, last - first + 1);
}

void KeptLayer::FindParts(const PixelArea& area, std::predicate<Tile> auto isWanted,
                          std::vector<PixelArea>& parts) {
    parts.clear();
    if (area.IsEmpty()) return;
    for (int row = area.Top / kTileHeight; row * kTileHeight < area.Bottom; ++row) {
        const std::span<Tile> tiles = TilesInRow(row, area);
        const auto leftOf = [&](auto tile) {
            const int column = area.Left / kTileWidth + static_cast<int>(tile - tiles.begin());
            // For an area from 10 to 40, a run that starts at tile 0 begins at 10, and one that
            // ends behind tile 2 stops at 40 instead of 48.
            return std::clamp(column * kTileWidth, area.Left, area.Right);
        };
        for (auto from = std::ranges::find_if(tiles, isWanted); from != tiles.end();) {
            const auto to = std::find_if_not(from, tiles.end(), isWanted);
            AddOrJoin(parts, {leftOf(from), std::max(row * kTileHeight, area.Top), leftOf(to),
                              std::min((row + 1) * kTileHeight, area.Bottom)});
            from = std::find_if(to, tiles.end(), isWanted);
        }
    }
}

void KeptLayer::Paint(int width, int height, int pieces, const PaintPiece& paint) {
    const bool isNew = width != m_pixels.Width() || height != m_pixels.Height();
    if (isNew) Resize(width, height);
    NoteStrokes(pieces, paint);
    for (Tile& tile : m_tiles) {
        // The exchange stores the new fingerprint for the next frame and hands back the old one.
        // After a resize, tiles without strokes would compare equal, so isNew marks them too.
        tile.HasChanged = std::exchange(tile.StrokesBefore, tile.Strokes) != tile.Strokes || isNew;
    }
    const PixelArea whole{0, 0, width, height};
    FindParts(whole, [](const Tile& tile) { return tile.HasChanged; }, m_changed);
    FindParts(whole, [](const Tile& tile) { return tile.Strokes != Fingerprint(); }, m_covered);
    PaintChanges(paint);
}

void KeptLayer::Resize(int width, int height) {
    m_pixels = Picture(width, height);
    m_columns = (width + kTileWidth - 1) / kTileWidth;
    m_tiles.assign(m_columns * ((height + kTileHeight - 1) / kTileHeight), Tile());
}

void KeptLayer::NoteStrokes(int pieces, const PaintPiece& paint) {
    for (Tile& tile : m_tiles) tile.Strokes = Fingerprint();
    m_reaches.clear();
    m_isNoting = true;
    Painter painter(m_pixels, this);
    for (int piece = 0; piece < pieces; ++piece) {
        m_reaches.emplace_back();
        paint(painter, piece);
    }
}

void KeptLayer::PaintChanges(const PaintPiece& paint) {
    // Strokes blend over what is there, so the old pixels have to go first.
    for (const PixelArea& area : m_changed) {
        for (int y = area.Top; y < area.Bottom; ++y)
            std::fill(m_pixels.Row(y) + area.Left, m_pixels.Row(y) + area.Right, 0);
    }
    m_isNoting = false;
    Painter painter(m_pixels, this);
    for (int piece = 0; piece < std::ssize(m_reaches); ++piece) {
        // Once the noting is over, Admit ignores the fingerprint, so this just asks whether the
        // piece's reach touches a changed tile.
        if (!Admit(m_reaches[piece], Fingerprint()).empty()) paint(painter, piece);
    }
}

std::span<const PixelArea> KeptLayer::Admit(const PixelArea& area, Fingerprint stroke) {
    if (!m_isNoting) {
        FindParts(area, [](const Tile& tile) { return tile.HasChanged; }, m_admitted);
        // This is a view of m_admitted and lasts until the next call, so a stroke must be done
        // with it before another begins.
        return m_admitted;
    }
    m_reaches.back() = Around(m_reaches.back(), area);
    for (int row = area.Top / kTileHeight; row * kTileHeight < area.Bottom; ++row) {
        for (Tile& tile : TilesInRow(row, area)) tile.Strokes.Add(stroke);
    }
    return {};
}

}  // namespace zarn
