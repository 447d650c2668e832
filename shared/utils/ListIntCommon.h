#pragma once
#include <vector>

namespace zarn {

/// The stack of cells that a flood fill still has to visit. It keeps its memory when it is cleared.
class ListIntCommon {
 public:
    ListIntCommon() = default;
    explicit ListIntCommon(int capacity) { m_values.reserve(capacity); }

    void clear() { m_values.clear(); }
    bool Empty() const { return m_values.empty(); }
    void add(int value) { m_values.push_back(value); }
    /// Only of a list that is not empty.
    int RemoveLastElement() {
        const int last = m_values.back();
        m_values.pop_back();
        return last;
    }

 private:
    std::vector<int> m_values;
};

}  // namespace zarn
