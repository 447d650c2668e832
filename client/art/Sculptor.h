#pragma once
#include "client/art/Descriptions.h"
#include "client/art/Shapes.h"

namespace zarn::art {

/// Adds to a mesh what lines like "box .3 .2 .3 at 0 .4 0 steel" and "Sword turn 0 0 -50" say.
class Sculptor {
 public:
    Sculptor(const Descriptions& descriptions, Mesh& mesh, ByName<std::string> colors = {})
        : m_descriptions(descriptions), m_mesh(mesh), m_colors(std::move(colors)) {}

    /// Throws FormatException with the line.
    void Add(std::string_view line, const Matrix& place) { Add(line, place, 0); }

 private:
    void Add(std::string_view line, const Matrix& place, int depth);
    Paint PaintNamed(std::string_view name) const;

    const Descriptions& m_descriptions;
    Mesh& m_mesh;
    ByName<std::string> m_colors;
};

}  // namespace zarn::art
