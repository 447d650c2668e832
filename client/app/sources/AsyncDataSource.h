#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "core/logging/HVException.h"
#include "platform/injection/Container.h"
#include "platform/reactive/ReactiveProperty.h"
#include "platform/tasks/Cancellation.h"

namespace zarn {

HV_EXCEPTION(DataSourceNotReadyException, HVException, "DataSourceNotReadyException");

/// How a source of data begins, and what a new logon does to it.
struct DataSourceBehaviour {
    bool Resettable = true;
    bool EnabledByDefault = false;
    /// Runs after every reset, also when the source was not ready.
    std::function<void()> OnPostReset = nullptr;
};

/// Holds data that arrives later than the holder is made, and says when it is complete. One that is computed
/// from others follows them:
///
///     void Initialize() override {
///         SubscribeToAllDataReady([this] { Rebuild(); SetDataReady(); }, Cts.Token(), m_account, m_rules);
///     }
///
/// Bind it with its interfaces, so that a new logon finds and resets it; a class that lists `Interfaces` of
/// its own names this one among them. Main thread only.
class IAsyncDataSource : public Named {
 public:
    using Interfaces = Types<IAsyncDataSource>;

    bool IsReady() const { return m_dataReady.Value(); }
    IReadOnlyReactiveProperty<bool>& DataReady() const { return m_dataReady; }
    bool IsResettable() const { return m_behaviour.Resettable; }

    /// Tells the subscribers also when the source was ready before: its data is new.
    void SetDataReady() { m_dataReady.SetValueAndForceNotify(true); }
    void Reset();

    void ThrowIfDataNotReady() const;
    void ThrowIfDataNotReady(std::string_view message) const;

 protected:
    explicit IAsyncDataSource(DataSourceBehaviour behaviour = {})
        : m_behaviour(std::move(behaviour)), m_dataReady(m_behaviour.EnabledByDefault) {}

 private:
    const DataSourceBehaviour m_behaviour;
    ReactiveProperty<bool> m_dataReady;
};

/// A pointer of any kind to a source.
template <class T>
concept DataSourcePointer = requires(const T& source) {
    { &*source } -> std::convertible_to<const IAsyncDataSource*>;
};

namespace DataSourcesUtils {

bool AreReady(const DataSourcePointer auto&... sources) { return (sources->IsReady() && ...); }
/// Names the first one that is not.
void ThrowIfDataNotReady(const DataSourcePointer auto&... sources) { (sources->ThrowIfDataNotReady(), ...); }

Subscription SubscribeToAllDataReady(std::function<void()> onNext,
                                     std::vector<const IAsyncDataSource*> sources);
void SubscribeToAllDataReady(std::function<void()> onNext, CancellationToken token,
                             std::vector<const IAsyncDataSource*> sources);

}  // namespace DataSourcesUtils

/// Calls `onNext` now if all sources are ready, and whenever one is set ready while the others are. The calls
/// come at once but never one inside another; a failure is logged.
Subscription SubscribeToAllDataReady(std::function<void()> onNext, const DataSourcePointer auto&... sources) {
    return DataSourcesUtils::SubscribeToAllDataReady(std::move(onNext), {&*sources...});
}
void SubscribeToAllDataReady(std::function<void()> onNext, CancellationToken token,
                             const DataSourcePointer auto&... sources) {
    DataSourcesUtils::SubscribeToAllDataReady(std::move(onNext), std::move(token), {&*sources...});
}

/// Keeps what an earlier session left from passing for data of the new one.
class AsyncDataSourcesResetController {
 public:
    explicit AsyncDataSourcesResetController(std::vector<std::shared_ptr<IAsyncDataSource>> asyncDataSources)
        : m_asyncDataSources(std::move(asyncDataSources)) {}

    void ResetAllAsyncDataSources();

 private:
    const std::vector<std::shared_ptr<IAsyncDataSource>> m_asyncDataSources;
};

}  // namespace zarn
