#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/widgets/Panels.h"

namespace zarn::campaign {

/// Names the chapter, and leads to the others by its arrows and by the parts "Dot1", "Dot2" and so on.
class CampaignChaptersSwitcherPanelView final : public UIElement {
 public:
    Part<TextLabel> Title{this, "Title"};
    Part<UIButton> LeftButton{this, "Left"}, RightButton{this, "Right"};

    std::vector<UIButton*> Dots() const { return PartsNamed<UIButton>(*this, "Dot"); }
    /// One for each chapter. An arrow can be pressed where there is an open one on its side.
    void SetChapters(const std::vector<bool>& areOpen, int selectedIndex) const;
    void DataParts(DataFields& data);

 private:
    struct DotLook {
        zarn::Color Color;
        float Scale = 1;
        void DataParts(DataFields& data);
    };
    DotLook m_open, m_selected, m_locked;
};

}  // namespace zarn::campaign
