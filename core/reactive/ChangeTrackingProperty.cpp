/*
 * Joins the changed flags of several properties into one callback that hears whether at least one
 * is set.
 */
#include "core/reactive/ChangeTrackingProperty.h"

#include "core/collections/ListUtils.h"
#include "core/tasks/TaskUtils.h"
#include "platform/reactive/Operators.h"

namespace zarn {

void ChangeTrackingPropertyUtils::SubscribeOnAnyChangedState(
    std::function<void(bool)> onNext, const CancellationToken& token,
    std::vector<std::shared_ptr<IChangeTrackingProperty>> properties) {
    if (token.IsCancellationRequested()) return;
    // A property listed twice would otherwise feed two inputs and report each of its changes
    // twice.
    properties = DistinctBy(properties, std::identity());
    std::vector<Observable<bool>> states;
    for (const auto& property : properties) {
        property->EnsureSubscribed(token);
        states.push_back(property->HasChanged().AsObservable());
    }
    // The callback owns the properties, since their own subscriptions capture a bare this.
    const auto tell = [onNext, kept = std::move(properties)](const std::vector<bool>& changed) {
        onNext(std::ranges::any_of(changed, std::identity()));
    };
    TaskUtils::HVSubscribe(CombineLatest(std::move(states)), tell, token);
}

}  // namespace zarn
