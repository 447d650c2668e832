#pragma once
#include <variant>

#include "client/app/config/ClientPrefs.h"
#include "client/app/sources/AsyncDataSource.h"
#include "client/data/ModeInfo.h"
#include "core/tasks/Disposable.h"
#include "core/time/TimeSource.h"
#include "platform/reactive/ReactiveCollection.h"

namespace zarn::lobby {

/// What finds opponents at certain moments: a mode, or the competition of that id.
using MatchingTarget = std::variant<ModeInfo, int>;

/// The player wants to be told at that time that opponents will be found soon.
struct ScheduledMatchingNotifyData {
    MatchingTarget Target;
    DateTime Time;

    friend bool operator==(const ScheduledMatchingNotifyData&, const ScheduledMatchingNotifyData&) = default;
};

/// The reminders that the player has asked for, one for each mode and competition. The device keeps those
/// that are still to come.
class MatchingNotifyRepository final : public IAsyncDataSource,
                                       public IInitializable,
                                       public DisposableWithCts {
 public:
    MatchingNotifyRepository(std::shared_ptr<ClientPrefs> prefs, std::shared_ptr<ITimeSource> time)
        : m_prefs(std::move(prefs)), m_time(std::move(time)) {}
    void Initialize() override;

    ReactiveCollection<ScheduledMatchingNotifyData> ScheduledMatchingNotifyDatas;

    /// A second one for the same target is logged and left out.
    void Schedule(MatchingTarget target, DateTime time);
    void CancelSchedule(const MatchingTarget& target);
    bool IsModeScheduled(const MatchingTarget& target) const { return IndexOf(target) >= 0; }

 private:
    void DisposeInternal() override { Store(); }
    int IndexOf(const MatchingTarget& target) const;
    void Load();
    void Store() const;

    const std::shared_ptr<ClientPrefs> m_prefs;
    const std::shared_ptr<ITimeSource> m_time;
};

}  // namespace zarn::lobby
