#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/widgets/CommonTutorialSlotView.h"
#include "client/gui/widgets/Switches.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/quests/MainScreenQuests.h"
#include "client/meta/quests/QuestCheckmark.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
class Container;
}  // namespace zarn

namespace zarn::quests {

ENUM(MainScreenSideIconDataType, EntranceIcon, Quest)

/// An icon at the side of the main screen: a quest, or a calendar of daily rewards.
struct MainScreenSideIconData {
    using SpritePtr = std::shared_ptr<const Sprite>;

    MainScreenSideIconDataType IconDataType{};
    int QuestId = 0;                // calendars have numbers below 0
    SpritePtr Background, Outline;  // of a calendar; a quest has those of its faction
    SpritePtr Icon;
    std::string Text;
    FactionEnum Faction{};
    /// Something can be taken.
    bool IsComplete = false;
    std::function<void()> OnClick;
};

/// Where icons come from: the quests, and whatever else binds a source. Calendars stand above the quests.
class ISideIconsSource {
 public:
    virtual ~ISideIconsSource() = default;

    /// None while there is no data.
    virtual std::vector<MainScreenSideIconData> Icons() const = 0;
    Event<> OnDataChanged;
};

/// Template "Quests/Icon".
class MainScreenSideIconView final : public UIElement {
 public:
    static constexpr Seconds ANIMS_DURATION{0.5};

    std::function<void()> OnPress;

    void SetData(const MainScreenSideIconData& data);
    // Both end with the icon as it should be, also when they are cancelled.
    Task<> ShowAndExpandViewAsync(CancellationToken token);
    Task<> CollapseAndHideViewAsync(CancellationToken token);
    void DataParts(DataFields& data);

 private:
    void OnCreated() override;
    Task<> Scale(std::initializer_list<std::pair<float, Seconds>> steps, CancellationToken token) const;

    Part<UIButton> m_button{this, "Button"};
    Part<RectTransform> m_visualContainer{this, "Body"};
    Part<Image> m_backgroundImage{this, "Background"}, m_iconImage{this, "Icon"},
        m_outlineImage{this, "Outline"};
    Part<TextLabel> m_text{this, "Text"};
    /// What tells that something can be taken: a sign at a calendar, and a mark at a quest that is done.
    Part<SceneObject> m_notification{this, "News"}, m_shiny{this, "Shine"};
    Part<MainScreenQuestCheckmarkView> m_checkmark{this, "Done"};
    /// While the icon comes, and while it goes.
    Part<SceneObject> m_startVfx{this, "Flash"}, m_endVfx{this, "Ring"};
    Part<CommonTutorialSlotView> m_tutorialSlotView{this, "Slot"};
    SpriteByFaction m_backgroundSprites, m_outlineSprites;
};

/// The column of icons on the main screen. Template "Quests/Panel".
class MainScreenSideIconPanelView final : public UIElement {
 public:
    Part<RectTransform> Content{this, "Icons"};

    void RecalculateGoodsLayout() const { RecalculateLayoutsAround(Content->Object()); }
    Task<> FadePanelAsync(float targetAlpha, CancellationToken token) const;
};

/// Those that are open. The column has places for one without a faction, and for one usual and one upgrade
/// quest of each faction; where there are more, that is logged, and none is shown.
std::vector<QuestPtr> GetQuestsToShow(const std::vector<QuestPtr>& quests);

void UseSideIcons(Container& scene);

}  // namespace zarn::quests
