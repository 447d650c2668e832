#pragma once
#include <algorithm>
#include <source_location>
#include <string_view>
#include <utility>
#include <vector>

namespace zarn::server {

/// What constants in many files add while the program starts. It stands in the order of the files' names and
/// of the lines in them, in whatever order they have been linked.
template <class T>
class Registry {
 public:
    void Add(T one, const std::source_location& place) {
        const Place its(place.file_name(), place.line());
        const auto behind = std::ranges::upper_bound(m_places, its);
        m_all.insert(m_all.begin() + (behind - m_places.begin()), std::move(one));
        m_places.insert(behind, its);
    }
    const std::vector<T>& All() const { return m_all; }

 private:
    using Place = std::pair<std::string_view, std::uint_least32_t>;

    std::vector<T> m_all;
    std::vector<Place> m_places;  // of each
};

}  // namespace zarn::server
