#pragma once
#include "core/reports/ContextInfo.h"
#include "shared/utils/AbstractLogicLogger.h"

// What an error report says of the battle. Each collector serves one thread.

namespace zarn::view {

/// For the main thread while the battle loads.
class BattleLoadingInfoLogCollector final : public IContextInfoCollector {
 public:
    void Collect(ParamsPairList& contextInfo) override;
};

/// For the main thread in the battle scene.
class BattleGraphicsInfoLogCollector final : public IContextInfoCollector {
 public:
    void Collect(ParamsPairList& contextInfo) override;
};

/// For the logic thread. What only the main thread may read it notes when it is made, there.
class BattleLogicInfoLogCollector final : public IContextInfoCollector {
 public:
    BattleLogicInfoLogCollector();
    void Collect(ParamsPairList& contextInfo) override;

 private:
    ParamsPairList m_atStart, m_server;
};

/// The session's and the battle's features, as "[CLANS, QUESTS]".
std::string CommonFeaturesText();
std::string BattleLogicFeaturesText();

/// Takes the simulation's log into the client's.
class ClientLogicLogger final : public AbstractLogicLogger {
 public:
    static constexpr std::string_view PREFIX = "Logic::";
    /// It has no state, so all battles share one.
    static ClientLogicLogger& Instance();

    void trace(std::string_view message) override { debug(message); }
    void debug(std::string_view message) override;
    void info(std::string_view message) override;
    void warning(std::string_view message) override;
    void error(std::string_view message) override { error(message, "Error"); }
    void error(std::string_view message, std::string_view messageShort) override;
    void error(std::string_view message, const BattleLogicEvent& battleLogicEvent) override;
};

}  // namespace zarn::view
