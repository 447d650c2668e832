#pragma once
#include <functional>
#include <span>
#include <vector>

#include "platform/draw/Fingerprint.h"
#include "platform/draw/Painter.h"

namespace zarn {

/// A clear picture that is painted anew in every frame, at the price of what has changed.
///
/// Nobody has to say what that is. A painter first only notes its strokes, and each tile of the picture gets
/// a fingerprint of those that touch it. The tiles whose fingerprint differs from the last frame's are then
/// cleared and painted, to the very pixels that painting everything would give.
class KeptLayer {
 public:
    /// Paints one of the pieces that lie over each other. It may be asked twice in a frame, must paint the
    /// same both times, and cannot count on the state in which the piece before has left the painter.
    using PaintPiece = std::function<void(Painter&, int piece)>;

    void Paint(int width, int height, int pieces, const PaintPiece& paint);

    const Picture& Pixels() const { return m_pixels; }
    /// What the latest frame has painted anew.
    std::span<const PixelArea> Changed() const { return m_changed; }
    /// Outside of these the picture is clear.
    std::span<const PixelArea> Covered() const { return m_covered; }

 private:
    friend class Painter;
    /// Small, so that a bar that moves takes little with it.
    static constexpr int kTileWidth = 16, kTileHeight = 8;

    struct Tile {
        Fingerprint Strokes, StrokesBefore;
        bool HasChanged = false;
    };

    /// For the painter: the parts of a stroke's area that it is to paint now.
    std::span<const PixelArea> Admit(const PixelArea& area, Fingerprint stroke);
    bool IsNoting() const { return m_isNoting; }

    void Resize(int width, int height);
    void NoteStrokes(int pieces, const PaintPiece& paint);
    void PaintChanges(const PaintPiece& paint);
    std::span<Tile> TilesInRow(int row, const PixelArea& area);
    /// Lists what lies of the area on such tiles, in few rectangles.
    void FindParts(const PixelArea& area, std::predicate<Tile> auto isWanted, std::vector<PixelArea>& parts);

    Picture m_pixels{0, 0};
    int m_columns = 0;
    std::vector<Tile> m_tiles;
    std::vector<PixelArea> m_reaches;  // for each piece, around all of its strokes
    std::vector<PixelArea> m_changed, m_covered, m_admitted;
    bool m_isNoting = false;
};

}  // namespace zarn
