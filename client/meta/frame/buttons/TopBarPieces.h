#pragma once
#include "client/gui/widgets/ValueViews.h"
#include "client/meta/frame/buttons/ButtonNotifications.h"

// What the top bar holds for other features. Each piece is hidden until its feature shows it.

namespace zarn::frame {

/// Tells how long premium lasts, or offers it. Its parts "Active" and "Inactive" show in turn.
class PremiumMainScreenView final : public UIElement {
 public:
    Event<> OnPremiumButtonClick;

    void SetTime(std::string_view text) const { m_timer->SetSeconds(text); }
    void SetPremiumActive(bool isActive) const;

 private:
    void OnCreated() override;
    void OnPress() { OnPremiumButtonClick.Raise(); }

    Part<UIButton> m_premiumButton{this, "PremiumButton"};
    Part<UITimerView> m_timer{this, "Timer"};
};

/// The button is on its own object.
class ChatMainButtonView final : public View {
 public:
    Part<UINotificationView> Notification{this, "Unread"};

    UIButton& Button() const { return *Live(Object().GetComponent<UIButton>()); }
};

/// On the button of the settings: how many answers of the support wait.
class ChatSupportSettingsButtonUnreadIndicatorView final : public UIElement {
 public:
    void SetValue(int value) const { m_notificationView->SetValue(value, /*showValue=*/true); }

 private:
    Part<UINotificationView> m_notificationView{this, "Unread"};
};

/// A number on a button; it is hidden at 0.
class TopBarCountView : public UIElement {
 public:
    static constexpr int MAX_COUNT = 999;

    void SetCount(int count);

 private:
    Part<TextLabel> m_countText{this, "Count"};
};

/// How many requests for the player's friendship are new.
class FriendsNewRequestsIndicatorView final : public TopBarCountView {};

/// How many letters are unread.
class InboxUnreadMessagesIndicatorView final : public TopBarCountView {};

}  // namespace zarn::frame
