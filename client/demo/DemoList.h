/*
 * Declares the demo list, which owns its items and emblems and counts the row holders it makes.
 */
#pragma once
#include "platform/ui/Image.h"
#include "platform/ui/RecyclingList.h"
#include "platform/ui/TextLabel.h"

namespace zarn {

struct DemoItem {
    int Number;
    // Index into the emblems and the names alike.
    int Emblem;
    int Level;
};

/// A list whose rows show a picture and two texts.
class DemoList final : public RecyclingList {
 public:
    TYPE_NAME("DemoList")

    enum class Order { Number, Level, Name };
    // The screen casts the index of its dropdown to Order, so the enumerators have to follow the
    // options.
    void Sort(Order order);

    int HoldersMade() const { return m_holdersMade; }

 protected:
    void OnCreated() override;
    std::shared_ptr<ViewsHolder> CreateViewsHolder(int index) override;
    void UpdateViewsHolder(ViewsHolder& holder) override;

 private:
    ItemStore<DemoItem> m_items;
    std::vector<std::shared_ptr<const Sprite>> m_emblems;
    int m_holdersMade = 0;
};

}  // namespace zarn
