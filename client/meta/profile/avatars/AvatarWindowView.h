#pragma once
#include <functional>

#include "client/gui/layers/OrderedWindowAbstract.h"
#include "client/gui/lists/CellGrid.h"
#include "client/gui/players/PlayerWidgets.h"
#include "client/gui/widgets/CostButton.h"
#include "client/gui/widgets/DynamicTabs.h"
#include "client/meta/profile/avatars/AvatarsToDisplayRepository.h"
#include "platform/ui/controls/ScrollView.h"

namespace zarn::profile {

/// A picture or a frame to choose. Template "Profile/AvatarCell"; the button is on its own object.
class AvatarEntityViewNew final : public UIElement {
 public:
    void SetElement(const AvatarCell& cell, std::function<void()> onPress);
    int ElementId() const { return m_elementId; }
    void SetHighlighted(bool isHighlighted) const { m_highlightPanel->SetActive(isHighlighted); }
    void SetUsed(bool isUsed) const { m_usedPanel->SetActive(isUsed); }
    void DataParts(DataFields& data);

 private:
    Part<Image> m_icon{this, "Picture"}, m_additionalIcon{this, "PictureTop"};
    Part<SceneObject> m_pricePanel{this, "Price"}, m_usedPanel{this, "Used"},
        m_highlightPanel{this, "Selected"}, m_unavailablePanel{this, "Locked"};
    Part<TextLabel> m_priceText{this, "PriceText"};
    Color m_unavailableToningColor;
    int m_elementId = 0;
    NotCopied<Subscription> m_press;
};

/// The cells of one kind, in rows of four. What is left of the rows that can be seen is filled up.
class AvatarElementTabView final : public UIElement {
 public:
    static constexpr CellGrid kGrid{.InRow = 4, .InView = 12};

    void Initialize(std::vector<AvatarCell> cells, const std::function<void(const AvatarCell&)>& onPress);
    /// Which one the player looks at, and which one is worn.
    void Mark(int selectedId, int usedId) const;

 private:
    Part<ScrollView> m_scroll{this, "Cells"};
    NotCopied<std::vector<Live<AvatarEntityViewNew>>> m_avatarEntityPool;
    NotCopied<std::vector<Live<UIElement>>> m_emptyItemPool;
};

class ChangeAvatarWindowView final : public OrderedWindowAbstract {
 public:
    Part<UIAvatarView> AvatarView{this, "Avatar"};
    Part<CostButtonView> BuyButton{this, "Buy"};
    Part<UIButton> SelectButton{this, "Select"};
    Part<zarn::CurrencyView> CurrencyView{this, "Currency"};
    Part<AvatarElementTabView> AvatarTabView{this, "Avatars"}, FrameTabView{this, "Frames"};
    Part<zarn::DynamicTabLayout> DynamicTabLayout{this, "Tabs"};

    void UpdatePreviewView(const ClientAvatarElement& element, bool isUsed) const;

 private:
    Part<TextLabel> m_nameText{this, "Name"}, m_unavailableText{this, "Unavailable"};
};

}  // namespace zarn::profile
