#pragma once
#include "client/app/shell/LocationType.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/players/PlayerWidgets.h"
#include "client/gui/widgets/Switches.h"
#include "client/meta/ads/AdsButtons.h"
#include "client/meta/frame/buttons/ButtonNotifications.h"

namespace zarn::frame {

/// A button of a bar that stands for a place. The UIButton is on its own object. Its parts "Notifier" show
/// while there is news, and the parts "Icon" and "Text" fade while it is locked.
class UIMainLayoutButton : public UIElement {
 public:
    LocationType Location = LocationType::Any;
    Event<LocationType> OnCenterButtonClick;

    void SetButtonInteractive(bool isInteractive,
                              LocalizationStringIds hintOnNonInteractive = kNoTextId) const;
    virtual void SetNotify(bool value);
    void DataParts(DataFields& data);

 protected:
    void OnCreated() override { Button().OnSinglePressEvent.Add(this, &UIMainLayoutButton::OnPress); }
    UIButton& Button() const { return *Live(Object().GetComponent<UIButton>()); }

 private:
    void OnPress() { OnCenterButtonClick.Raise(Location); }

    float m_interactiveAlpha = 1, m_notInteractiveAlpha = 0.5f;
};

/// Its icon is that of the faction, or one that tells of news.
class UIMainFactionDependentButton : public UIMainLayoutButton {
 public:
    void SetNotify(bool value) override;
    /// NONE changes nothing.
    void SetFactionSprite(FactionEnum faction);
    void DataParts(DataFields& data);

 private:
    void ShowSprite() const;

    UIFactionSpecificImage m_icon{this, "Icon"};
    std::shared_ptr<const Sprite> m_activeSprite;  // may be left out
    FactionEnum m_faction = FactionEnum::LIGHT;
    bool m_notificationIsActive = false;
};

class UIMainShopButton final : public UIMainFactionDependentButton {
 public:
    /// Whether it looks as if the shop were open. A closed one shows no plates.
    void SetActiveVisual(bool value) const;
    void SetNotifyFree(bool value) { SetSlotNotify(*m_free, value); }
    void SetNotifyNew(bool value) { SetSlotNotify(*m_new, value); }
    void DataParts(DataFields& data);

 private:
    void SetSlotNotify(UIMainButtonNotification& plate, bool value);

    Part<UIMainButtonNotification> m_free{this, "Free"}, m_new{this, "New"};
    Part<SceneObject> m_imageDisabledFunctionality{this, "Lock"}, m_plates{this, "Plates"};
    Part<TextLabel> m_text{this, "Text"};
    Color m_colorMarkingEnabledFunctionality, m_colorMarkingDisabledFunctionality;
};

class UIMainBattlePassButton final : public UIMainFactionDependentButton {
 public:
    Part<ads::AdsButtonView> AdsButtonView{this, "WatchAd"};

    std::vector<RectTransform*> NotificationSlots() const { return PartsNamed<RectTransform>(*this, "Slot"); }
    std::vector<UIMainButtonNotification*> NotificationPlates() const {
        return Object().GetComponentsInChildren<UIMainButtonNotification>(Inactive::Include);
    }
    void UpdateBattlePointsText(int currentPlayerPoint, int battlePassLimit) const;
    void SetAvailable(bool value);

 private:
    Part<SceneObject> m_unavailablePanel{this, "Lock"};
    Part<TextLabel> m_currentBattlePassPoints{this, "Points"};
};

/// Shows the player's rank in the selected faction. The button is on its own object.
class UIMainLeaguesButton final : public UIElement {
 public:
    /// The badge of the rank.
    Part<UIAccountFactionInfoView> RatingView{this, "Badge"};

    UIButton& Button() const { return *Live(Object().GetComponent<UIButton>()); }
    /// NONE stands for leagues that are still locked.
    void ChangeFaction(FactionEnum faction) const;
    /// Where there is no badge to be seen, the button says what it is for.
    void UpdateTitle() const {
        m_title->SetActive(!m_ratingViewLocation->IsActiveSelf() || !RatingView->Object().IsActiveSelf());
    }
    void DataParts(DataFields& data);

 private:
    Part<Image> m_background{this, "Banner"};
    Part<SceneObject> m_ratingViewLocation{this, "Rating"}, m_title{this, "Title"};
    SpriteByFaction m_backgrounds;
};

}  // namespace zarn::frame
