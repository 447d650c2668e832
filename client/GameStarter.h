#pragma once
#include <memory>

#include "platform/injection/Lifecycle.h"
#include "platform/values/Enum.h"

namespace zarn {

class StatisticsCollection;

/// Prepares the process for the game, and clears in the end what the scenes have shared.
class GameStarter : public IInitializable, public IDisposable {
 public:
    NESTED_ENUM(ThreadNames, Main)

    explicit GameStarter(std::shared_ptr<StatisticsCollection> statisticsCollection)
        : m_statisticsCollection(std::move(statisticsCollection)) {}

    /// What has to hold before any service is made.
    static void PrepareProcess();
    void Initialize() override;
    void Dispose() override;

 private:
    const std::shared_ptr<StatisticsCollection> m_statisticsCollection;
};

}  // namespace zarn
