#pragma once
#include <span>
#include <vector>

#include "core/tasks/Period.h"
#include "platform/reactive/ReactiveProperty.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/View.h"
#include "platform/ui/graphics/Image.h"

namespace zarn {

class UIToggle;
class UIToggleGroup;

ENUM(UIMainAccountsTabName, Default, Friends, Requests, BlackList, FreeSearch, Recent, Lobby, LookingForGroup,
     Clan, FreeSearchPlayerLists, Settings, AboutGame, ChatNational, ChatCommon, ChatPrivate, ClanInfo,
     ClanParticipants, PlayerAvatarTab, PlayerFrameTab)

/// The backgrounds of tabs, by their place in the strip and on which side of the selected one they are.
struct DynamicTabSettings {
    using SpritePtr = std::shared_ptr<const Sprite>;
    SpritePtr SelectedLeft, SelectedMid, SelectedRight;
    SpritePtr UnselectedMiddleLeft, UnselectedMiddleRight, UnselectedRight;
    /// Of the filler.
    SpritePtr LastRight;

    /// "Selected" and "Unselected" stand for all three of their kind.
    void DataParts(DataFields& data);
};

/// The look of a tab: the image on its object, its part "Text" or "Icon", and the part "BackLight".
class DynamicTabView : public View {
 public:
    using SpritePtr = std::shared_ptr<const Sprite>;

    virtual void SetTabSelected(bool isSelected, bool isLeft);
    /// From the upper left corner of the strip.
    void SetTabRect(Vector2 position, Vector2 size) const;
    void SetTabSprite(SpritePtr selected, SpritePtr unselectedLeft, SpritePtr unselectedRight);
    void DataParts(DataFields& data);

 private:
    void ShowBackground() const;

    OptionalPart<Graphic> m_label{this, "Text"}, m_icon{this, "Icon"}, m_imageBackTabLight{this, "BackLight"};
    Color m_buttonIconSelectedColor, m_buttonIconUnselectedColor;
    Vector2 m_buttonIconSelectedSize{64}, m_buttonIconUnselectedSize{52};
    bool m_isSelectedTabHeaderBold = true;
    SpritePtr m_selectedSprite, m_unselectedLeftSprite, m_unselectedRightSprite;
    bool m_isSelected = false, m_isLeft = false;
};

/// One tab of a strip, on the object of its view: `"DynamicTab": {"Content": "FriendsPage"}` names the
/// object, somewhere around, that is shown while it is selected.
class DynamicTab final : public Component {
 public:
    UIMainAccountsTabName TabName = UIMainAccountsTabName::Default;
    bool IsTabActive = true, IsLastTab = false;

    /// Its place in the strip, unless the template gives another.
    int Id() const;
    DynamicTabView& TabView() const { return *Live(Object().GetComponent<DynamicTabView>()); }
    /// Null for a tab without one.
    SceneObject* TabContent() const;

    void SetTabSelected(bool isSelected, bool isLeft) const;
    /// The content alone.
    void SetTabSelected(bool isSelected) const;
    /// Ends when a content that goes has faded; one that comes goes on fading in.
    Task<> SetAnimatedTabSelectedAsync(bool isSelected, bool isLeft, Seconds fadeDuration,
                                       CancellationToken token) const;

    void DataParts(DataFields& data);

 private:
    std::optional<int> m_id;
    std::string m_contentName;
};

/// A strip that shares its width among those of its tabs that are active; a press selects a tab. The tabs are
/// its children. It may have a filler at the right, "EmptyTab". Where a single tab is left it can show the
/// part "OneTabHeader" in the place of that tab and of the part "RowBackground".
class DynamicTabLayout final : public View {
 public:
    /// Only while one of the toggles is on.
    Event<DynamicTab&> TabChanged;
    /// Null for none.
    IReadOnlyReactiveProperty<DynamicTab*>& ActiveTab() const { return m_activeTab; }
    int DefaultTab() const { return m_defaultTab; }
    std::vector<DynamicTab*> AllTabs() const;
    UIToggleGroup& ToggleGroup() const;

    /// Shows nothing before the first call.
    void BuildTabs(bool selectDefaultTab, std::span<DynamicTab* const> tabsForAdditionalLayoutSettings = {});
    /// Throws InvalidOperationException where no tab has the id.
    void SetTabActive(int tabId, bool isActive, bool selectDefaultTab);

    // By the place in AllTabs. A selection ends one that is still fading.
    void SelectTab(int index, bool withAnimation);
    void SelectTab(int index, UIToggle* uiToggle, bool withAnimation);
    void SelectTabOnlyByIndex(int index) { SelectTab(index, true); }
    void ResetSelectedTab();

    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override { m_fade.End(); }

 private:
    std::vector<DynamicTab*> ActiveTabs() const;
    void PlaceTabs();
    void OneTabWindowSetUp(bool isShownOneTab) const;
    Task<> SelectTabInternalAsync(int index, bool withAnimation, std::optional<Live<UIToggle>> toggle);

    OptionalPart<Image> m_emptyTab{this, "EmptyTab"}, m_oneTabBackgroundImage{this, "RowBackground"};
    OptionalPart<SceneObject> m_oneTabWindowHeader{this, "OneTabHeader"};
    OptionalPart<Image> m_oneTabPanelBackgroundImage{this, "PanelBackground"};
    Color m_oneTabDefaultBackgroundColor, m_oneTabBackGroundColor;
    bool m_isOneTabWindowPossible = false, m_isLastTabSaved = false, m_isContentFadeEnabled = false;
    int m_defaultTab = 0;
    float m_slashDelta = 0, m_emptyTabWidth = 0;
    Seconds m_hideDuration{0.4}, m_showDuration{1.2};
    DynamicTabSettings m_dynamicTabSettings;
    std::optional<DynamicTabSettings> m_additionalTabSettings;

    NotCopied<ReactiveProperty<DynamicTab*>> m_activeTab;
    NotCopied<Period> m_fade;
    std::optional<Vector2> m_builtSize;
    int m_wantedTab = -1;  // ahead of the active one while the contents fade
};

}  // namespace zarn
