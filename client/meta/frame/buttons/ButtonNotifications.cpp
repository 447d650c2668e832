/*
 * Draws badges and plates that announce news, and keeps the sorted list of plates a button should
 * show. Adding or removing a type changes that list and raises NotifyChanged. SetNotifySlots is a
 * separate step that lays the list out on a button's slots, so the caller has to run it again
 * after a change.
 */
#include "client/meta/frame/buttons/ButtonNotifications.h"

#include "client/gui/BindSettings.h"
#include "client/meta/ParamNames.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::frame {
namespace {

constexpr int kHighestCount = 99;

const TemplateClass<UINotificationView> kUINotificationView;
const TemplateClass<UIMainButtonNotification> kUIMainButtonNotification;

Color ColorOf(MarkColor markColor) {
    switch (markColor) {
        case MarkColor::Red:
            return {0.64f, 0.13f, 0.15f};
        case MarkColor::Orange:
            return {1, 0.45f, 0.05f};
        case MarkColor::Yellow:
            return {0.7f, 0.47f, 0.08f};
    }
    throw ArgumentOutOfRangeException("markColor");
}

}  // namespace

void UINotificationView::SetValue(int value, bool showValue) const {
    Object().SetActive(value > 0);
    // With showValue, 150 reads 99 and 5 reads 5; without it any value becomes an exclamation
    // mark.
    m_value->SetText(showValue ? std::to_string(std::min(value, kHighestCount)) : "!");
}

void UINotificationView::SetColor(MarkColor markColor) const {
    Live(Object().GetComponent<Image>())->Color = ColorOf(markColor);
}

void UIMainButtonNotification::ShowNotify(Transform& slot) {
    // The plate gives up its world position and lands on the slot's own origin.
    GetTransform().SetParent(&slot, /*worldPositionStays=*/false);
    GetTransform().SetLocalPosition(Vector3(0));
    Show();
}

bool MetaButtonNotificationModel::TryAddNotifications(NotificationPlateType type) {
    // A type is held at most once, and a refused duplicate raises no event.
    if (std::ranges::count(m_currentNotifications, type) > 0) return false;
    const auto priorityOf = [this](NotificationPlateType plate) { return PriorityOf(plate); };
    // The upper bound puts a newcomer behind its equals: with New at 1 and both Ads and Free at 2,
    // adding Free to New, Ads gives New, Ads, Free. The search needs a sorted list, so priorities
    // must not change while plates are held.
    m_currentNotifications.insert(
        std::ranges::upper_bound(m_currentNotifications, PriorityOf(type), {}, priorityOf), type);
    HVSafeInvoke([this] { NotifyChanged.Raise(); });
    return true;
}

void MetaButtonNotificationModel::RemoveNotifications(NotificationPlateType type) {
    if (std::erase(m_currentNotifications, type) > 0) HVSafeInvoke([this] { NotifyChanged.Raise(); });
}

int MetaButtonNotificationModel::PriorityOf(NotificationPlateType type) const {
    const int* const priority = m_config->Priorities.Find(type);
    // A type without a priority sorts behind those with lower numbers.
    return priority ? *priority : std::numeric_limits<int>::max();
}

void MetaButtonNotificationModel::SetNotifySlots(const std::vector<RectTransform*>& slots,
                                                 const std::vector<UIMainButtonNotification*>& plates) const {
    // Hiding all plates first clears those that no longer have a slot.
    for (UIMainButtonNotification* plate : plates) plate->Hide();
    // Two slots and three types show the first two; the third is not even looked up, so its
    // missing view does not throw.
    for (std::size_t place = 0; place < std::min(slots.size(), m_currentNotifications.size()); ++place) {
        const NotificationPlateType type = m_currentNotifications[place];
        const auto plate = std::ranges::find(plates, type, &UIMainButtonNotification::NotificationType);
        if (plate == plates.end())
            throw HVException("MetaButtonNotificationUtils.SetNotifySlots:: not found view",
                              {{CEParamNameS::BPAndShopButtonNotification, type}});
        (*plate)->ShowNotify(*slots[place]);
    }
}

void UseNotificationPlates(Container& scene) {
    BindSettings<MetaButtonNotificationConfig>(scene);
    scene.Bind<MetaButtonNotificationModel>();
}

}  // namespace zarn::frame
