#pragma once
#include "core/reports/ContextInfo.h"
#include "platform/injection/Lifecycle.h"
#include "shared/wire/frames/NetworkAddress.h"

// What the error reports of a scene tell of its server.

namespace zarn {

class FeatureToggleDataSource;
struct ServerInfo;

/// Main thread only.
ServerContext DescribeServer(const std::optional<net::NetworkAddress>& address, const ServerInfo* server,
                             const FeatureToggleDataSource& features);

/// Adds what the collector knows to the reports of the main thread, for as long as the scene lasts.
class SceneLoggerStartup : public IInitializable, public IDisposable {
 public:
    explicit SceneLoggerStartup(std::shared_ptr<IContextInfoCollector> collector)
        : m_collector(std::move(collector)) {}

    void Initialize() override { SetThreadInfoCollector(m_collector); }
    void Dispose() override { SetThreadInfoCollector(nullptr); }

 private:
    const std::shared_ptr<IContextInfoCollector> m_collector;
};

}  // namespace zarn
