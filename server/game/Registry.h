#pragma once
#include <algorithm>
#include <source_location>
#include <string_view>
#include <utility>
#include <vector>

namespace zarn::server {

/// What constants in many files add while the program starts. It stands in the order of the files' paths and
/// of the lines in them, in whatever order they have been linked. So game/ comes before game/answers/.
template <class T>
class Registry {
 public:
    void Add(T one, const std::source_location& place) {
        const Place its(FromRoot(place.file_name()), place.line());
        const auto behind = std::ranges::upper_bound(m_places, its);
        m_all.insert(m_all.begin() + (behind - m_places.begin()), std::move(one));
        m_places.insert(behind, its);
    }
    const std::vector<T>& All() const { return m_all; }

 private:
    using Place = std::pair<std::string_view, std::uint_least32_t>;

    /// The compiler is given some files by their whole paths, and others not.
    static std::string_view FromRoot(std::string_view file) {
        const std::size_t root = file.rfind("/server/");
        return root == std::string_view::npos ? file : file.substr(root);
    }

    std::vector<T> m_all;
    std::vector<Place> m_places;  // of each
};

}  // namespace zarn::server
