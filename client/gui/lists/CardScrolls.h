#pragma once
#include <vector>

#include "client/gui/lists/ScrollHelpers.h"
#include "client/gui/lists/UIMainFastScroller.h"
#include "platform/ui/graphics/Image.h"

// Rows of cards that scroll sideways. Both stand on the scroll view's object, whose content is a row.
namespace zarn {

/// The card in the middle is the chosen one: it is larger, its nested objects rise, and the others make room.
/// After a drag the nearest card glides to the middle. Needs a UIMainFastScroller beside it. Images called
/// "SelectionFrame" appear with the card in the middle.
class UIElasticScroll final : public Component {
 public:
    using Elements = std::vector<Live<ElasticScrollElementView>>;

    static constexpr float SELECTED_REWARD_SCALE = 1.18f;
    /// So near to the middle a card has its full size, and so far from it none of that is left.
    static constexpr float MIN_DISTANCE = 32, MAX_DISTANCE = 420;

    /// The index of the card, as soon as it is clear which one it will be, and again when it has arrived.
    Event<int> SelectElement;
    Event<> DeselectElement;

    bool ScaleMainRect = true;
    /// Whether cards stay small while a drag passes them.
    bool DisableEffectsWhenScrolling = false;
    /// In units a second: slower than that, it begins to glide to the nearest card.
    float ScrollVelocityThreshold = 200;
    /// How the frames look around the last card.
    struct FrameLook {
        std::shared_ptr<const zarn::Sprite> Sprite;
        zarn::Color Color;

        void DataParts(DataFields& data);
    };
    std::optional<FrameLook> AlternativeFrame;

    /// Then RecalculateLayout.
    void SetElements(Elements elements);
    void RecalculateLayout();
    /// -1 without cards.
    int SelectedIndex() const;
    ElasticScrollElementView* FindClosestElement() const;

    /// For those who scroll by code: true at the end chooses the card in the middle.
    void OnForceScrollingStateChanged(bool isScrollingEnded);
    void SetElementSelectedDragValues(ElasticScrollElementView& element) { SetLook(element, 1); }
    void SetElementDefaultDragValues(ElasticScrollElementView& element) { SetLook(element, 0); }

    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;
    void OnDisabled() override;

 private:
    ScrollView& Scroll() const { return *Live(Object().GetComponent<ScrollView>()); }
    void OnDragBegan();
    void OnDragEnded() { m_snap = StartRoutine(Snap()); }
    void OnValueChanged(Vector2 position);
    Routine Snap();
    float NearnessOf(const ElasticScrollElementView& element) const;
    void SetLook(ElasticScrollElementView& element, float nearness) const;
    void MakeRoomFor(const ElasticScrollElementView& element, float scale) const;
    void ShowFrames(float nearness) const;

    NotCopied<Elements> m_elements;
    Live<ElasticScrollElementView> m_nearest;
    FrameLook m_standardFrame;
    RoutineHandle m_snap;
    bool m_isScrolling = false, m_passedOthers = false, m_deselects = false;
};

/// A row, or a column, without an end: what leaves it on one side comes back on the other.
class UIEndlessScroll final : public Component {
 public:
    using Elements = std::vector<Live<UIElement>>;

    /// All children of the content, at least one. The first one stands in the middle then.
    void SetElements(Elements elements);

 protected:
    void OnCreated() override;

 private:
    ScrollView& Scroll() const { return *Live(Object().GetComponent<ScrollView>()); }
    void OnValueChanged(Vector2);
    void MoveAround(const UIElement& middle) const;

    NotCopied<Elements> m_elements;
    Live<UIElement> m_nearest;
};

}  // namespace zarn
