#include "server/content/missions/Places.h"

namespace zarn::server {

Place Places::SeenFrom(int seat, Place place) const {
    const std::vector<Source> seats = m_map.Has("Seats") ? m_map["Seats"].Items() : std::vector<Source>();
    if (seat < 1 || seat > std::ssize(seats)) return place;
    for (const Source& mirror : seats[seat - 1].Items()) place = Mirrored(place, mirror);
    return place;
}

Place Places::Written(const Source& name) const {
    if (!m_map["Places"].Has(name.String())) name.Expected("the name of a place on the map");
    const Source written = m_map["Places"][name.String()];
    const std::vector<Source> numbers = written.Items();
    if (numbers.size() != 2 && numbers.size() != 4)
        written.Fail("expected x and y, or x, y, width and height");
    const auto number = [&](int index, int least, int most) {
        return static_cast<int>(numbers[index].Integer(least, most));
    };
    Place place{number(0, 0, m_width - 1), number(1, 0, m_height - 1)};
    if (numbers.size() == 4) {
        place.W = number(2, 1, m_width - place.X);
        place.H = number(3, 1, m_height - place.Y);
    }
    return place;
}

Place Places::Mirrored(Place place, const Source& mirror) const {
    const auto [x, y, w, h] = place;
    if (mirror.String() == "X") return {m_width - x - w, y, w, h};
    if (mirror.String() == "Y") return {x, m_height - y - h, w, h};
    if (mirror.String() == "Diagonal" && m_width == m_height) return {y, x, h, w};
    mirror.Expected("X, Y or, on a square map, Diagonal");
}

}  // namespace zarn::server
