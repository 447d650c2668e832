#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "platform/scene/NotCopied.h"
#include "platform/tasks/Clock.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/graphics/Sprite.h"

namespace zarn {

/// The element that shows an item of a list, and whatever its list needs to know of it.
class ViewsHolder {
 public:
    virtual ~ViewsHolder() = default;

    /// Copies the template below the list's content and collects the views in the copy.
    void Init(const SceneObject& itemTemplate, RectTransform& content, int itemIndex);
    /// Makes an empty element below the list's content, for a holder that fills it itself.
    void InitEmpty(const char* name, RectTransform& content, int itemIndex);

    SceneObject& Root() const { return *m_root; }
    bool IsDestroyed() const { return !m_root; }
    int ItemIndex = -1;

 protected:
    virtual void CollectViews() {}

 private:
    Live<SceneObject> m_root;
};

/// A list that has elements only for the items in sight, and uses them again for others as it scrolls. It
/// stands on the object of a scroll view; a derived class makes and fills the elements:
///
///     std::shared_ptr<ViewsHolder> CreateViewsHolder(int index) override;  // mostly holder->Init(...)
///     void UpdateViewsHolder(ViewsHolder& holder) override;
///
/// An element is used again just as it was left, so filling one sets everything. The list leaves the order of
/// the elements below their parent alone.
class RecyclingList : public Component {
 public:
    float ItemSize = 0;  // of items that nobody set a size for; 0 takes that of the template
    float Spacing = 0;
    /// Around the items: before the first, behind the last and at the sides.
    Margins Padding;
    void SetItemTemplate(SceneObject& itemTemplate) { m_itemTemplate = &itemTemplate; }
    SceneObject& ItemTemplate() const { return *m_itemTemplate; }

    /// After a drag the list rolls on until an item stands in the middle.
    bool SnapsToMiddle = false;
    Event<> SnappingEnded;  // or broken off by another drag
    /// The item nearest to the middle of the viewport; -1 for an empty list.
    int MiddleItem() const;

    /// Must come before everything else; done once.
    void Initialize();
    bool IsInitialized() const { return m_isInitialized; }
    ScrollView& Scroll() const { return *m_scroll; }

    int ItemCount() const { return static_cast<int>(m_sizes.size()); }
    /// The elements in sight by their items' indices.
    const std::vector<std::shared_ptr<ViewsHolder>>& VisibleHolders() const { return m_visible; }
    template <class Holder = ViewsHolder>
    Holder* HolderIfVisible(int index) const {
        for (const auto& holder : m_visible) {
            if (holder->ItemIndex == index) return dynamic_cast<Holder*>(holder.get());
        }
        return nullptr;
    }
    void Refresh(int index);

    /// Puts a point of the item (0 its start, 1 its end) on one of the viewport, at once.
    void ScrollTo(int index, float placeInViewport = 0, float placeInItem = 0);
    /// Scrolls within that time. While such a movement is on its way a further one is dropped, which the
    /// result tells, unless it is to replace the first.
    bool SmoothScrollTo(int index, Seconds duration, float placeInViewport = 0, float placeInItem = 0,
                        bool replaces = false);
    void StopMovement();

    float SizeOf(int index) const { return static_cast<float>(m_sizes.at(index)); }
    void ChangeItemSize(int index, float size);

    double ContentSize() const { return m_contentSize; }
    double ViewportSize() const;
    /// How far the content begins behind the start of the viewport, and ends before its end; negative when it
    /// reaches beyond.
    double ContentInsetFromStart() const { return -ScrolledBy(); }
    double ContentInsetFromEnd() const { return ViewportSize() + ScrolledBy() - m_contentSize; }
    /// How far an item lies inside the viewport, whether it is in sight or not.
    double ItemInsetFromStart(int index) const { return m_starts.at(index) - ScrolledBy(); }
    double ItemInsetFromEnd(int index) const {
        return ViewportSize() - ItemInsetFromStart(index) - m_sizes.at(index);
    }

    /// Called by whoever holds the items when they have changed. With `freezeEndEdge` the end of the content
    /// stays where it is on the screen, otherwise its start does.
    virtual void OnItemsInserted(int index, int count, bool freezeEndEdge, bool keepVelocity);
    virtual void OnItemsRemoved(int index, int count, bool freezeEndEdge, bool keepVelocity);
    virtual void OnItemsReset(int count, bool keepVelocity);
    void OnItemsChanged();

 protected:
    /// Sizes of items as they were left before, new ones with the default. A derived class may set any of
    /// them.
    virtual void CollectItemsSizes(std::vector<double>& /*sizes*/) {}
    virtual std::shared_ptr<ViewsHolder> CreateViewsHolder(int index) = 0;
    virtual void UpdateViewsHolder(ViewsHolder& holder) = 0;
    virtual bool IsRecyclable(const ViewsHolder& /*holder*/, int /*index*/) { return true; }
    /// The element is about to show another item (its index follows), or none (-1).
    virtual void OnBeforeRecycle(ViewsHolder& /*holder*/, int /*newIndex*/) {}
    virtual void OnBeginDrag();
    virtual void OnEndDrag() { m_isSnapping = SnapsToMiddle; }
    virtual void OnScrollPositionChanged(double /*normalizedPosition*/) {}

    void OnCreated() override { Initialize(); }
    void OnLateUpdate() override;
    void OnDestroyed() override;
    void OnCopied(const CopyMap& copies) override;

 private:
    struct Movement {
        int Index;
        float PlaceInViewport, PlaceInItem;
        double From;
        Seconds Duration, Passed{0};
    };

    int Axis() const { return m_scroll->IsHorizontal ? 0 : 1; }
    double ScrolledBy() const { return m_scroll->Scrolled()[Axis()]; }
    void SetScrolledBy(double scrolled);
    /// The nearest place that leaves the viewport filled.
    double Reachable(double scrolled) const;
    double TargetOf(int index, float placeInViewport, float placeInItem) const;
    double DefaultSize() const;
    void OnScrolled(Vector2 normalizedPosition);
    void Measure(bool freezeEndEdge);
    void Place(ViewsHolder& holder);
    void ShowVisible();
    std::shared_ptr<ViewsHolder> TakeHolder(int index);
    void ReleaseAll();
    void StepMovement();
    void StepSnapping();
    void EndSnapping();

    Live<SceneObject> m_itemTemplate;
    Live<ScrollView> m_scroll;
    NotCopied<std::vector<double>> m_sizes, m_starts;
    double m_contentSize = 0, m_shownLength = 0;  // the latter of the viewport
    int m_passes = 0;                             // how often ShowVisible was called
    NotCopied<std::vector<std::shared_ptr<ViewsHolder>>> m_visible, m_before, m_free;
    NotCopied<std::optional<Movement>> m_movement;
    bool m_isInitialized = false;
    bool m_isSnapping = false;
};

/// The items of a list; it tells the list of every change. A list that may be copied from a template makes
/// its store when it is initialized, `Data = ItemStore<Item>(*this)`: the store of a copy belongs to no list
/// yet.
template <class Item>
class ItemStore {
 public:
    ItemStore() = default;
    explicit ItemStore(RecyclingList& list, bool keepsVelocity = true)
        : m_list(&list), m_keepsVelocity(keepsVelocity) {}
    ItemStore(const ItemStore&) {}
    ItemStore(ItemStore&&) noexcept = default;
    ItemStore& operator=(ItemStore&&) noexcept = default;

    /// Whether the store belongs to a list.
    explicit operator bool() const { return m_list != nullptr; }

    int Count() const { return static_cast<int>(m_items.size()); }
    const std::vector<Item>& Items() const { return m_items; }
    Item& operator[](int index) { return m_items.at(index); }
    const Item& operator[](int index) const { return m_items.at(index); }

    void ResetItems(std::vector<Item> items) {
        m_items = std::move(items);
        List().OnItemsReset(Count(), m_keepsVelocity);
    }
    void InsertItems(int index, std::vector<Item> items, bool freezeEndEdge = false) {
        if (index < 0 || index > Count()) throw ArgumentOutOfRangeException("The list has no such place");
        m_items.insert(m_items.begin() + index, std::make_move_iterator(items.begin()),
                       std::make_move_iterator(items.end()));
        List().OnItemsInserted(index, static_cast<int>(items.size()), freezeEndEdge, m_keepsVelocity);
    }
    void InsertOne(int index, Item item, bool freezeEndEdge = false) {
        std::vector<Item> items;
        items.push_back(std::move(item));
        InsertItems(index, std::move(items), freezeEndEdge);
    }
    void InsertOneAtStart(Item item, bool freezeEndEdge = false) {
        InsertOne(0, std::move(item), freezeEndEdge);
    }
    void InsertOneAtEnd(Item item, bool freezeEndEdge = false) {
        InsertOne(Count(), std::move(item), freezeEndEdge);
    }
    void RemoveItems(int index, int count, bool freezeEndEdge = false) {
        if (index < 0 || count < 0 || count > Count() - index) {
            throw ArgumentOutOfRangeException("The list has no such items");
        }
        m_items.erase(m_items.begin() + index, m_items.begin() + index + count);
        List().OnItemsRemoved(index, count, freezeEndEdge, m_keepsVelocity);
    }
    /// Items were changed in place: sizes are asked for again and the elements in sight are filled again.
    void NotifyListChanged() { List().OnItemsChanged(); }

 private:
    RecyclingList& List() const {
        if (!m_list) throw InvalidOperationException("The items belong to no list");
        return *m_list;
    }

    RecyclingList* m_list = nullptr;
    std::vector<Item> m_items;
    bool m_keepsVelocity = true;
};

}  // namespace zarn
