#pragma once
#include <string>
#include <string_view>
#include <variant>

#include "platform/values/Containers.h"
#include "platform/values/Enum.h"
#include "platform/values/Text.h"

namespace zarn {

ENUM(EventBattleLogicIntegerParam, SideId, Tick, MissionId, LogicVersion, AccountId, UnitId, X, Y, TickFrom,
     TickTo, BattleVersion, DynamicId, DynamicCategory, DynamicId2, DynamicCategory2, TickFrom2, TickTo2,
     SideId2)
ENUM(EventBattleLogicStringParam, FullMessage, Difficulty, Session, BattleId)

/// The facts behind an inconsistency that the simulation has found. Calls chain:
/// `BattleLogicEvent().addParam(EventBattleLogicIntegerParam::Tick, battle.GlobalTick)`
class BattleLogicEvent {
 public:
    using Value = std::variant<int, std::string>;

    BattleLogicEvent& addParam(EventBattleLogicIntegerParam param, int value) { return Put(param, value); }
    BattleLogicEvent& addParam(EventBattleLogicStringParam param, std::string value) {
        return Put(param, std::move(value));
    }

    const Map<Text, Value>& BattleLogicParams() const { return m_params; }
    std::string ToString() const;

 private:
    template <NamedEnum Param>
    BattleLogicEvent& Put(Param param, Value value) {
        const std::string_view name = EnumNames(param).NameOf(static_cast<int>(param));
        m_params.Set(name.empty() ? "Unknown" : name, std::move(value));
        return *this;
    }

    Map<Text, Value> m_params{Present};
};

/// Where the simulation logs to: it runs on the client and on the battle server, and each brings its own. It
/// is called on the thread of the battle's logic.
class AbstractLogicLogger {
 public:
    virtual ~AbstractLogicLogger() = default;
    virtual void trace(std::string_view message) = 0;
    virtual void debug(std::string_view message) = 0;
    virtual void info(std::string_view message) = 0;
    virtual void warning(std::string_view message) = 0;
    virtual void error(std::string_view message) = 0;
    /// `messageShort` groups errors of a kind.
    virtual void error(std::string_view message, std::string_view messageShort) = 0;
    virtual void error(std::string_view message, const BattleLogicEvent& battleLogicEvent) = 0;
};

}  // namespace zarn
