#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "client/gui/widgets/Switches.h"
#include "client/meta/main_screen/tiles/TileMarks.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::main_screen {

/// What becomes of a part of a tile when its mode is open to the player, and when it is not.
struct UIMainAvailableDependentObject {
    /// The part is shown or hidden, its grey effect is switched, or it is coloured.
    NESTED_ENUM(ObjectType, SceneObject, Component, Graphic)

    ObjectType Type = ObjectType::SceneObject;
    std::string PartName;
    bool ActiveOnAvailable = false, ActiveOnUnAvailable = false;
    Color ColorOnAvailable, ColorOnUnAvailable;

    /// A part that is missing is logged.
    void SetAvailable(const zarn::Component& tile, bool isAvailable) const;
    void DataParts(DataFields& data);
};

/// A text whose closing dots come one after the other. The label is on its own object.
class UIMainModeMatchingTitleView final : public UIElement {
 public:
    void SetText(std::string text);
    void DataParts(DataFields& data);

 private:
    void OnEnabled() override;
    void OnDisabled() override;
    TextLabel& Label() const { return *Live(Object().GetComponent<TextLabel>()); }
    void Restart();
    void ShowDots(int count) const;

    Seconds m_animationSecondsDelay{0.5};
    int m_maxTextDotsAmount = 3;
    std::string m_referenceText;
    NotCopied<Subscription> m_animation;
};

/// The tile of a kind of battle. The button and the group that fades are on its own object.
class UIMainModeViewBase final : public UIElement {
 public:
    OptionalPart<UIMainModeNotifiersView> NotifiersView{this, "Notifiers"};

    UIButton& Button() const { return *Live(Object().GetComponent<UIButton>()); }
    void SetFaction(FactionEnum faction) const;
    void SetAvailable(bool isAvailable) const;
    void SetDisabledOverlayVisible(bool visible) const { m_overlayObject->SetActive(visible); }
    /// The frame and the title of a matching take the place of the name.
    void SetMatchingPanelVisible(bool visible) const;
    void SetMatchingTitleText(std::string text) const { m_matchingTitleView->SetText(std::move(text)); }
    Task<> DoModePanelFadeAsync(float endValue, CancellationToken token) const;
    void DataParts(DataFields& data);

 private:
    Part<SceneObject> m_nameTextObject{this, "Name"}, m_overlayObject{this, "Overlay"};
    UIFactionSpecificColor m_ground{this, "Ground"}, m_matchingFrame{this, "MatchingFrame"},
        m_matchingTitle{this, "MatchingTitle"};
    UIFactionSpecificImage m_art{this, "Art"};
    Part<UIMainModeMatchingTitleView> m_matchingTitleView{this, "MatchingTitle"};
    std::vector<UIMainAvailableDependentObject> m_availableDependentObjects;
};
/// Every tile can show a matching; its controller knows whether it does.
using UIMainModeViewMatchingMode = UIMainModeViewBase;

}  // namespace zarn::main_screen
