#pragma once
#include "client/layout/UIHelper.h"
#include "platform/scene/BuiltInResources.h"

namespace zarn {

namespace detail {
void ArrangeChangedRow(const Transform& row);
}

/// Shows a copy of the template for each value below `row`, and calls `fill(value, item)`:
///
///     FillRow("Friends/Row", friends, m_rows, view.List->Content(),
///             [](const Ref<Friend>& who, FriendRow& row) { row.Show(*who); });
///
/// The pool, a `std::vector<Live<FriendRow>>`, keeps the copies for the next time. When there are more or
/// fewer of them than before, the row's layout and the fading of a scroll view around it follow.
template <class Item>
void FillRow(std::string_view templateName, const std::ranges::random_access_range auto& values,
             std::vector<Live<Item>>& pool, Transform& row, const auto& fill) {
    if (values.empty() && pool.empty()) return;
    const auto countShown = [&pool] {
        return std::ranges::count_if(
            pool, [](const Live<Item>& item) { return item && item->Object().IsActiveSelf(); });
    };
    const auto before = countShown();
    const Live original = BuiltInResources::Current().LoadTemplate(templateName);
    UIHelper::UpdateList<Item>(std::ssize(values), *original, pool, row,
                               [&](int index, Item& item) { fill(values[index], item); });
    if (countShown() != before) detail::ArrangeChangedRow(row);
}

}  // namespace zarn
