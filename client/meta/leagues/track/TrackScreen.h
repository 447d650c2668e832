#pragma once
#include "client/meta/leagues/track/TrackViews.h"
#include "platform/ui/controls/RecyclingList.h"

namespace zarn::leagues {

/// All steps of a faction from left to right. The one in the middle is larger, unless the player is dragging.
class VprStepsListAdapter final : public RecyclingList {
 public:
    /// The steps, or what can be seen of them.
    Event<> Changed;

    /// Both bars then end at those points.
    void SetItems(std::vector<VprStepsListItemModel> steps, float points);
    const std::vector<VprStepsListItemModel>& Items() const { return m_steps.Items(); }
    /// The division names follow the language.
    void UpdateModelsDivisionNames(const std::function<std::string(const Text&)>& localize);

    /// Steps that are reached celebrate that.
    void SetVprPoints(float lastSeen, float active);
    bool IsCelebrating() const { return m_celebrations > 0; }
    /// Puts the step that so many points reach into the middle.
    void ScrollToVprStep(int points, bool isImmediate);

    bool IsDragged() const { return m_isDragged; }
    VprStepView* ViewOf(int index) const;
    float ActivePoints() const { return m_active; }
    /// How much of a step's piece the active bar fills.
    float FillOf(int index) const;
    void DataParts(DataFields& data);

 private:
    void OnCreated() override;
    std::shared_ptr<ViewsHolder> CreateViewsHolder(int index) override;
    void UpdateViewsHolder(ViewsHolder& holder) override;
    void OnBeginDrag() override;
    void OnScrollPositionChanged(double) override { UpdateScales(false); }

    void UpdateScales(bool isImmediate);
    bool ShowProgress(VprStepView& view, int index) const;
    Task<> Celebrate(VprStepView& view);

    ItemStore<VprStepsListItemModel> m_steps;
    NotCopied<std::vector<int>> m_thresholds;
    float m_lastSeen = 0, m_active = 0;
    int m_centered = -1, m_celebrations = 0;
    bool m_isDragged = false;
};

/// The track with what floats above it: the division at its left end, and the player's points.
class VprScreenView final : public UIElement {
 public:
    Part<VprStepsListAdapter> Adapter{this, "Steps"};

    void UpdateView(FactionEnum faction) const;
    void DataParts(DataFields& data);

 private:
    void OnCreated() override { Adapter->Changed.Add(this, &VprScreenView::OnTrackChanged); }
    void OnTrackChanged();
    void ShowTitle() const;
    void ShowPoints() const;

    Part<RectTransform> m_titleMask{this, "TitleMask"}, m_vprPointsIndicator{this, "Points"};
    Part<TextLabel> m_titleText{this, "Title"}, m_indicatorText{this, "PointsText"};
    Part<CanvasGroup> m_vprHighlight{this, "Highlight"};
    UIFactionSpecificColor m_highlightColor{this, "HighlightGlow"}, m_indicatorColor{this, "PointsPlate"};
    bool m_isHighlighted = true;
};

}  // namespace zarn::leagues
