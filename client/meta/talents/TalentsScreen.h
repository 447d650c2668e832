#pragma once
#include "client/meta/frame/MainSubSectionUILayer.h"
#include "client/meta/frame/buttons/BottomTabs.h"
#include "client/meta/talents/TalentsList.h"
#include "client/meta/talents/tree/TalentsTreeView.h"

namespace zarn {
class PersistentCurrencyRepository;
template <std::derived_from<UIElement> T>
class ViewLoader;
}  // namespace zarn

namespace zarn::talents {

ENUM(TalentsTabs, TalentsTree, TalentsList)

/// What the parts of the section, and those who lead the player there, tell each other.
struct TalentsScreenModel {
    ReactiveProperty<TalentsTabs> SelectedTab;
    /// Whether the tree shows the place that the player has reached.
    ReactiveProperty<bool> IsOnCurrentLeague;
    /// What the tree shows first, if anything in particular; the tutorial's milestone goes before the cell.
    std::optional<int> InitialTalentElementId, TutorialMilestoneId;
};

/// Stars behind the tree, which move as it is scrolled.
class TalentsBackgroundView final : public UIElement {
 public:
    /// Fills that width with copies of the pictures; the first time only.
    void InitializeRifts(float width);
    /// From 0 to 1.
    void ScrollBackground(float position) const;
    void DataParts(DataFields& data);

 private:
    Part<RectTransform> m_content{this, "Rifts"};
    std::vector<std::shared_ptr<const Sprite>> m_riftImages;
    float m_riftSize = 640;
    bool m_isInitialized = false;
};

class TalentsScreenView final : public UIElement {
 public:
    Part<TalentsTreeView> TreeView{this, "Tree"};
    Part<TalentsListView> ListView{this, "List"};
    Part<TalentsBackgroundView> BackgroundView{this, "Background"};
    Part<SceneObject> CurrencyView{this, "Runes"};
    Part<TextLabel> CommonRunes{this, "CommonRunes"}, RareRunes{this, "RareRunes"},
        EpicRunes{this, "EpicRunes"};
    Part<frame::BottomToggleView> TreeToggle{this, "TreeTab"}, ListToggle{this, "ListTab"};
    Part<RectTransform> Arrow{this, "TabArrow"};

    void SelectTab(TalentsTabs tab) const;
};

/// The section of the talents. The tree and the list have controllers of their own.
class TalentsUILayer final : public frame::MainSubSectionUILayer {
 public:
    struct Needs {
        std::shared_ptr<ViewLoader<TalentsScreenView>> Screen;
        std::shared_ptr<TalentsScreenModel> Model;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
    };

    TalentsUILayer(std::shared_ptr<frame::SectionFrame> frame, Needs needs)
        : MainSubSectionUILayer(std::move(frame), LocationType::Talents, {}), m(std::move(needs)) {}
    void SetDataToGo(const std::shared_ptr<const IDataToGo>& data) override;

 private:
    void OpenInternal() override;
    void CloseInternal() override;
    void ShowRunes(const TalentsScreenView& view);
    void UpdateSubLocation();

    const Needs m;
    std::unique_ptr<frame::UIButtonDynamicEffector> m_tabs;
};

}  // namespace zarn::talents
