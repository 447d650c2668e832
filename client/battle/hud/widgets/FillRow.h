#pragma once

#include "client/gui/layout/UIHelper.h"
#include "platform/scene/BuiltInResources.h"

namespace zarn::view {

/// Shows a copy of the template for each value below `row`, and calls `fill(value, item)`. The pool keeps the
/// copies for the next time.
template <class Item>
void FillRow(std::string_view templateName, const std::ranges::random_access_range auto& values,
             std::vector<Live<Item>>& pool, Transform& row, const auto& fill) {
    if (values.empty() && pool.empty()) return;
    const Live original = BuiltInResources::Current().LoadTemplate(templateName);
    UIHelper::UpdateList<Item>(std::ssize(values), *original, pool, row,
                               [&](int index, Item& item) { fill(values[index], item); });
}

}  // namespace zarn::view
