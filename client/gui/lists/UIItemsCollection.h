#pragma once
#include <algorithm>
#include <vector>

#include "client/gui/elements/UIElement.h"
#include "client/gui/lists/ScrollFading.h"
#include "client/layout/ManualLayout.h"
#include "core/collections/ListUtils.h"
#include "core/pools/GoPoolWithParentTransform.h"
#include "platform/reactive/ReactiveProperty.h"
#include "platform/scene/DataFields.h"
#include "platform/scene/FindNearest.h"

namespace zarn {

/// A widget that shows one value. A derived class overrides Customize, or follows the property.
template <class TData>
class UICustomizableItem : public UIElement {
 public:
    using DataType = TData;

    NotCopied<ReactiveProperty<TData>> DataReactiveProperty;
    const TData& Data() const { return DataReactiveProperty.Value(); }

    virtual void Customize(const TData& data) { DataReactiveProperty.SetValue(data); }
    virtual void Clear() { DataReactiveProperty.SetValue(TData{}); }

 protected:
    void OnDestroyed() override { Clear(); }
};

/// Keeps one item out of a pool for each value of a list.
template <class TItem, class TData = typename TItem::DataType>
class UIItemsCollection {
 public:
    using Pool = GoPoolWithParentTransform<TItem>;

    /// The layout is the one on the location's object, the fading that of the scroll view around it, if any.
    UIItemsCollection(Transform& itemsLocation, std::shared_ptr<Pool> itemsPool)
        : UIItemsCollection(itemsLocation, std::move(itemsPool), LayoutOf(itemsLocation.Object()),
                            FindAbove<UIAbstractScrollFadingHandler>(itemsLocation)) {}
    UIItemsCollection(Transform& itemsLocation, std::shared_ptr<Pool> itemsPool, AbstractManualLayout* layout,
                      UIAbstractScrollFadingHandler* fadingHandler)
        : ItemsPool(std::move(itemsPool)),
          Layout(layout),
          m_itemsLocation(&itemsLocation.Object()),
          m_scrollFadingHandler(fadingHandler) {}
    virtual ~UIItemsCollection() = default;

    const std::shared_ptr<Pool> ItemsPool;
    const Live<AbstractManualLayout> Layout;
    /// In the order of the data.
    std::vector<Live<TItem>> VisibleItems;

    /// The items that are there stay, and get other values. Those left over go back without being cleared.
    template <std::ranges::input_range List = std::vector<TData>>
    void SetData(const List& dataList) {
        std::size_t count = 0;
        for (const TData& data : dataList) {
            count < VisibleItems.size() ? VisibleItems[count]->Customize(data) : Append(data);
            ++count;
        }
        for (std::size_t i = count; i < VisibleItems.size(); ++i) Despawn(VisibleItems[i]);
        VisibleItems.resize(count);
        if (m_scrollFadingHandler) m_scrollFadingHandler->ResetFadeAlpha();
    }
    template <std::ranges::input_range List = std::vector<TData>>
    void AddData(const List& dataList) {
        for (const TData& data : dataList) Append(data);
    }
    /// Only the first that matches.
    void RemoveData(const std::function<bool(const TData&)>& predicate) {
        const auto found = std::ranges::find_if(
            VisibleItems, predicate, [](const Live<TItem>& item) -> const TData& { return item->Data(); });
        if (found == VisibleItems.end()) return;
        const Live<TItem> item = *found;
        VisibleItems.erase(found);
        item->Clear();
        Despawn(item);
    }
    virtual void Clear() {
        for (const Live<TItem>& item : std::exchange(VisibleItems, {})) {
            if (item) item->Clear();
            Despawn(item);
        }
    }

 private:
    void Append(const TData& data) {
        TItem& item = ItemsPool->Spawn(m_itemsLocation->GetTransform());
        item.GetTransform().SetAsLastSibling();
        VisibleItems.push_back(&item);
        MarkLayout();
        item.Customize(data);
    }
    void Despawn(const Live<TItem>& item) {
        ItemsPool->Despawn(item.Get());
        MarkLayout();
    }
    void MarkLayout() const {
        if (Layout) Layout->MarkToRecalculateAtTheEndOfFrame();
    }

    const Live<SceneObject> m_itemsLocation;
    const Live<UIAbstractScrollFadingHandler> m_scrollFadingHandler;
};

/// A widget with items of its own below its part "Items": those of its template, and copies of
/// "ItemTemplate".
template <std::derived_from<UIElement> TItem>
class UIAbstractReactiveCollection : public UIReactiveElement {
 public:
    void DataParts(DataFields& data) { data("ItemTemplate", m_itemTemplate); }

 protected:
    void OnCreated() override { GetExistingItems(); }

    virtual void GetExistingItems() {
        if (std::exchange(m_gotItems, true)) return;
        // While this is being created, its children are not active yet.
        for (TItem* item : m_itemsLocation->template GetComponentsInChildren<TItem>(Inactive::Include)) {
            if (item->Object().IsActiveSelf()) Items.push_back(item);
        }
    }
    virtual void AddItems(int count) {
        for (int i = 0; i < count; ++i) AddItem();
    }
    virtual void AddItem() {
        SceneObject& copy = SceneObject::Copy(*m_itemTemplate, {.Parent = &m_itemsLocation->GetTransform()});
        Items.push_back(copy.GetComponent<TItem>());
    }
    virtual void ActivateItems(int count) {
        for (int i = 0; i < std::ssize(Items); ++i) Items[i]->SetActive(i < count);
        ActiveItemsCount = count;
    }
    /// The count changes also where the item was so already.
    virtual void ActivateItem(int index, bool value) {
        GetValueEx(Items, index)->SetActive(value);
        ActiveItemsCount += value ? 1 : -1;
    }

    NotCopied<std::vector<Live<TItem>>> Items;
    int ActiveItemsCount = 0;

 private:
    Part<SceneObject> m_itemsLocation{this, "Items"};
    Live<SceneObject> m_itemTemplate;
    bool m_gotItems = false;
};

namespace UICollectionSortingBehaviour {

/// Sorts a list of pointers to components, and their objects with it.
void SortItems(auto& items, const auto& isBefore) {
    std::ranges::stable_sort(
        items, [&isBefore](const auto& one, const auto& other) { return isBefore(*one, *other); });
    for (int index = 0; const auto& item : items) item->GetTransform().SetSiblingIndex(index++);
}

}  // namespace UICollectionSortingBehaviour

}  // namespace zarn
