/*
 * Turns lines of text into coloured shapes in a mesh. Each line is parsed into an Instruction,
 * which works out a matrix for every copy; a primitive is then added at each of them, while a
 * named piece has its own lines added there by recursion. Places are multiplied on the way down,
 * so inner lines are relative to the piece that holds them. A failure at any depth comes out as a
 * FormatException that quotes the lines leading to it.
 */
#include "client/art/Sculptor.h"

#include <glm/ext/matrix_transform.hpp>

namespace zarn::art {
namespace {

// The first line has depth 0, so depth 8 still passes and 9 throws. This ends a piece that names
// itself, directly or through others.
constexpr int kDeepestPiece = 8;

/// One line, understood.
struct Instruction {
    std::optional<Shape> Primitive;
    std::string_view Piece;  // where it is no primitive
    Placing Place;
    std::string_view ColorName = "white";
    bool Glows = false;

    bool IsPair = false;
    int Ring = 1;
    int Row = 1;
    Vector3 RowStep{0};

    explicit Instruction(Words words) {
        Piece = words.Word();
        // Shape names win over piece names, and a shape must be followed by its three sizes.
        if (const auto kind = EnumFromName<ShapeKind>(Piece)) Primitive = Shape{*kind, words.Three()};
        while (!words.IsAtEnd()) {
            // The look comes last because it takes any word it does not know for a colour; a
            // misspelt word therefore fails only when the palette is searched.
            if (Place.Take(words) || TakeCopies(words)) continue;
            if (!Primitive) throw FormatException(fmt::format("A piece cannot be '{}'", words.Word()));
            TakeLook(words);
        }
    }

    bool TakeCopies(Words& words) {
        if (words.Take("pair")) {
            IsPair = true;
        } else if (words.Take("ring")) {
            Ring = static_cast<int>(words.Number());
        } else if (words.Take("row")) {
            Row = static_cast<int>(words.Number());
            RowStep = words.Three();
        } else {
            return false;
        }
        return true;
    }

    void TakeLook(Words& words) {
        if (words.Take("top")) {
            Primitive->Top = words.Number();
        } else if (words.Take("sides")) {
            // Fewer than three sides would enclose nothing.
            Primitive->Sides = std::max(static_cast<int>(words.Number()), 3);
        } else if (words.Take("glow")) {
            Glows = true;
        } else {
            ColorName = words.Word();
        }
    }

    /// Where each of its copies stands.
    std::vector<Matrix> Places() const {
        std::vector<Matrix> places;
        // A row is laid first, then turned around the origin for the ring, then mirrored for the
        // pair, so the numbers multiply: "row 2", "ring 3" and "pair" give 12 places. "ring 4"
        // turns by 0, 90, 180 and 270 degrees. A count of 0 gives no places at all.
        for (int step = 0; step < Row; ++step) {
            const Matrix inRow =
                glm::translate(Matrix(1), RowStep * static_cast<float>(step)) * Place.ToMatrix();
            for (int turn = 0; turn < Ring; ++turn) {
                const float degrees = 360.0f * static_cast<float>(turn) / static_cast<float>(Ring);
                places.push_back(glm::mat4_cast(FromEuler({0, degrees, 0})) * inRow);
                // Mirrors the copy just added across z = 0. The matrix then has a negative
                // determinant, which AddShape needs to see to keep the faces outwards.
                if (IsPair) places.push_back(glm::scale(Matrix(1), {1, 1, -1}) * places.back());
            }
        }
        return places;
    }
};

}  // namespace

void Sculptor::Add(std::string_view line, const Matrix& place, int depth) try {
    if (depth > kDeepestPiece) throw FormatException("The piece holds itself");
    const Instruction instruction{Words(line)};
    for (const Matrix& copy : instruction.Places()) {
        if (instruction.Primitive) {
            Paint paint = PaintNamed(instruction.ColorName);
            paint.Glows = instruction.Glows;
            AddShape(m_mesh, *instruction.Primitive, place * copy, paint);
            continue;
        }
        for (const std::string& inner : Lookup(m_descriptions.Pieces, instruction.Piece, "shape or piece")) {
            Add(inner, place * copy, depth + 1);
        }
    }
} catch (const FormatException& failure) {
    // Each level puts its own line in front, so the message reads from the outermost line to the
    // one at fault.
    throw FormatException(fmt::format("\"{}\": {}", line, failure.Message()));
}

Paint Sculptor::PaintNamed(std::string_view name) const {
    // A colour is replaced once only; the replacement is not looked up among the replacements
    // again. It also decides whether the paint takes the side's colour.
    if (const auto other = m_colors.find(name); other != m_colors.end()) name = other->second;
    return {Lookup(m_descriptions.Palette, name, "colour"), name.starts_with("side")};
}

}  // namespace zarn::art
