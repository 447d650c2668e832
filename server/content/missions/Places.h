#pragma once
#include "server/content/reading/Source.h"

namespace zarn::server {

/// Cells.
struct Place {
    int X, Y;
    int W = 1, H = 1;
};

/// The places that the file of a map names. They are written as the side on the first seat has them; each
/// other seat sees them mirrored, so one script serves all sides.
class Places {
 public:
    /// `map` must outlive this object.
    Places(const Source& map, int width, int height) : m_map(map), m_width(width), m_height(height) {}

    /// Seats are counted from 1. A side for which the map has none sees the places as they are written.
    Place Find(const Source& name, int seat) const { return SeenFrom(seat, Written(name)); }
    Place SeenFrom(int seat, Place written) const;

 private:
    Place Written(const Source& name) const;
    Place Mirrored(Place place, const Source& mirror) const;

    Source m_map;
    int m_width;
    int m_height;
};

}  // namespace zarn::server
