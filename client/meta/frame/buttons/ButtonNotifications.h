#pragma once
#include "client/gui/elements/UIElement.h"
#include "platform/scene/DataFields.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

// The marks that tell of news behind a button.

namespace zarn::frame {

ENUM(MarkColor, Red = 1, Orange, Yellow)

/// A badge with a count. Its picture is on its own object.
class UINotificationView final : public View {
 public:
    /// It is shown for more than none; without `showValue`, as an exclamation mark.
    void SetValue(int value, bool showValue) const;
    void SetValue(bool value) const { SetValue(value ? 1 : 0, false); }
    void SetColor(MarkColor markColor) const;

 private:
    Part<TextLabel> m_value{this, "Count"};
};

ENUM(NotificationPlateType, New, Ads, Free)

/// A small plate with a word or a sign.
class UIMainButtonNotification final : public UIElement {
 public:
    NotificationPlateType NotificationType{};

    void ShowNotify(Transform& slot);
    void DataParts(DataFields& data) { data("Type", NotificationType); }
};

struct MetaButtonNotificationConfig {
    static constexpr const char* NAME = "module_config_notification_plates";
    /// The lowest comes first, and a plate without one last.
    Map<NotificationPlateType, int> Priorities;

    void DataParts(DataFields& data) { data("Priorities", Priorities); }
};

/// The plates that a button has to show.
class MetaButtonNotificationModel {
 public:
    explicit MetaButtonNotificationModel(std::shared_ptr<MetaButtonNotificationConfig> config)
        : m_config(std::move(config)) {}

    Event<> NotifyChanged;
    /// By priority, and then by age.
    const std::vector<NotificationPlateType>& Notifications() const { return m_currentNotifications; }
    bool HasNotification() const { return !m_currentNotifications.empty(); }

    /// False where it is there already.
    bool TryAddNotifications(NotificationPlateType type);
    void RemoveNotifications(NotificationPlateType type);

    /// Shows as many as there are slots, and hides the other plates. Throws HVException where one of those is
    /// missing.
    void SetNotifySlots(const std::vector<RectTransform*>& slots,
                        const std::vector<UIMainButtonNotification*>& plates) const;

 private:
    int PriorityOf(NotificationPlateType type) const;

    const std::shared_ptr<MetaButtonNotificationConfig> m_config;
    std::vector<NotificationPlateType> m_currentNotifications;
};

void UseNotificationPlates(Container& scene);

}  // namespace zarn::frame
