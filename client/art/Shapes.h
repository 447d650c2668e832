#pragma once
#include <span>

#include "platform/render/Mesh.h"

namespace zarn::art {

struct Paint {
    zarn::Color Color;
    bool TakesSideColor = false;
    bool Glows = false;
};

ENUM(ShapeKind, box, round, ball, roof)

/// A primitive that stands on the origin. A roof's ridge runs along x.
struct Shape {
    ShapeKind Kind{};
    Vector3 Size{1};
    float Top = 1;  // how wide it is above; 0 makes a pyramid or a cone
    int Sides = 6;  // of what is round
};

/// Adds a flat face whose corners run clockwise as seen from the front.
void AddFace(Mesh& mesh, std::span<const Vector3> corners, const Paint& paint);
void AddShape(Mesh& mesh, const Shape& shape, const Matrix& place, const Paint& paint);
/// Adds another mesh that was made like this, at a place that keeps its proportions.
void AddCopy(Mesh& mesh, const Mesh& piece, const Matrix& place);

}  // namespace zarn::art
