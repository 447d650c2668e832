#pragma once

#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "client/texts/Localization.h"
#include "platform/scene/DataFields.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::view {

/// Yes or no, without a window; template "Hud/Confirm". It forgets the question when it is hidden.
class UIBattlePanelConfirm final : public UIElement {
 public:
    void Initiate(std::function<void()> okClick, std::function<void()> cancelClick);
    void ShowHeader(StringId titleId) const { m_title->SetText(Localized(titleId)); }

 private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void UpdateCancelButton() const;

    Part<UIButton> m_okButton{this, "Ok"}, m_cancelButton{this, "Cancel"};
    Part<TextLabel> m_title{this, "Title"};
    std::function<void()> m_okClick, m_cancelClick;
};

/// Says how many minutes are left and who is ahead, and fades away. From then on, the feed has one notice at
/// a time.
class UIBattleSoonBattleEndNotification final : public UIElement {
 public:
    static constexpr int FEED_MESSAGES_LIMIT_WHEN_NOTIFICATION_VISIBLE = 1;

    /// The sides by their ids.
    void Initiate(int leftTime, int ownPercent, int enemyPercent, int ownSide, int enemySide);

    void DataParts(DataFields& data);

 private:
    void OnUpdate() override;

    Part<CanvasGroup> m_mainPanel{this, "Notice"};
    Part<TextLabel> m_textSoonEndTime{this, "Minutes"};
    Part<Slider> m_sliderOwn{this, "Own"}, m_sliderEnemy{this, "Enemy"};
    float m_delayBeforeClose = 6, m_panelFadeoutTime = 1, m_shownTime = 0;
};

/// Darkens the whole screen for a mission's script.
class UIBattleScreenDimmer final : public Component {
 public:
    void SetDimEnabled(bool visible) { m_isDimmed = visible; }
    void DataParts(DataFields& data) { data("FadeLength", m_fadeLength); }

 private:
    void OnUpdate() override;

    Seconds m_fadeLength{1};
    bool m_isDimmed = false;
};

}  // namespace zarn::view
