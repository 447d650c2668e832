/*
 * Runs a callback when a set of sources is ready as a whole, and lets a new logon mark sources as
 * not ready. The ready flag of each source is subscribed to, and its changes go into one shared
 * AllReady, which decides when to call. The subscriptions keep that state alive, and ending them
 * ends the calls.
 */
#include "client/app/sources/AsyncDataSource.h"

#include "core/tasks/TaskUtils.h"

namespace zarn {
namespace {

/// Follows the readiness of several sources. It keeps its own copy of their flags, so they may end before it.
class AllReady {
 public:
    AllReady(std::function<void()> onNext, std::size_t count) : m_onNext(std::move(onNext)), m_ready(count) {}

    // The flags start as false, so subscribing to two ready sources gives one call, at the second.
    // A Set from inside the callback only raises m_due, and the outer loop makes that call once
    // the present one has returned.
    void Set(std::size_t source, bool isReady) {
        m_ready[source] = isReady;
        if (std::ranges::count(m_ready, false) > 0) return;
        if (++m_due > 1) return;  // the call that is running delivers it
        for (; m_due > 0 && !m_ended; --m_due) HVSafeInvoke(m_onNext);
    }
    void End() { m_ended = true; }

 private:
    const std::function<void()> m_onNext;
    std::vector<bool> m_ready;
    int m_due = 0;
    bool m_ended = false;
};

}  // namespace

void IAsyncDataSource::Reset() {
    m_dataReady = false;
    if (m_behaviour.OnPostReset) m_behaviour.OnPostReset();
}

void IAsyncDataSource::ThrowIfDataNotReady() const {
    if (!IsReady()) ThrowIfDataNotReady(fmt::format("Data source of type {} is not ready", ShortTypeName()));
}

void IAsyncDataSource::ThrowIfDataNotReady(std::string_view message) const {
    if (!IsReady()) throw DataSourceNotReadyException(std::string(message));
}

Subscription DataSourcesUtils::SubscribeToAllDataReady(std::function<void()> onNext,
                                                       std::vector<const IAsyncDataSource*> sources) {
    // A source named twice would pass on each change twice and run the callback twice, so repeats
    // go before the places are counted.
    std::ranges::sort(sources);
    sources.erase(std::ranges::unique(sources).begin(), sources.end());

    const auto all = std::make_shared<AllReady>(std::move(onNext), sources.size());
    CompositeDisposable parts;
    // Drops the calls still due in the loop when the callback ends its own subscription.
    parts += Subscription([all] { all->End(); });
    for (std::size_t place = 0; place < sources.size(); ++place) {
        parts += sources[place]->DataReady().Subscribe([all, place](bool isReady) {
            const auto kept = all;  // the call may end the subscription
            kept->Set(place, isReady);
        });
    }
    return Joined(std::move(parts));
}

void DataSourcesUtils::SubscribeToAllDataReady(std::function<void()> onNext, CancellationToken token,
                                               std::vector<const IAsyncDataSource*> sources) {
    // Subscribing may call onNext at once, so a cancelled token must be noticed first.
    if (token.IsCancellationRequested()) return;
    TaskUtils::KeepUntilCancelled(SubscribeToAllDataReady(std::move(onNext), std::move(sources)), token);
}

void AsyncDataSourcesResetController::ResetAllAsyncDataSources() {
    for (const auto& source : m_asyncDataSources) {
        if (source->IsResettable()) source->Reset();
    }
}

}  // namespace zarn
