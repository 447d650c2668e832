#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/parameters/ParamsPairList.h"

namespace zarn {

/// What an enum of loading states says of itself, in a function beside it:
///
///     ENUM(ClientLogonLoadingStatus, Login = 10, Completed = 100)
///     inline const LoadingStateType& LoadingStateTypeOf(ClientLogonLoadingStatus) {
///         static const LoadingStateType type{"ClientLogonLoadingStatus", 3};
///         return type;
///     }
struct LoadingStateType {
    std::string Name;
    int Version;  // goes up when the states mean something else, so that measurements stay comparable
    /// The id of the text that a loading screen shows, by the name of the state.
    std::map<std::string, int> Localizations = {};
};

/// Follows how the client loads: writes every state to the log and measures how long it lasts. States are
/// told apart by their numbers, also those of different enums. Main thread only, but for what other threads
/// report.
class LoadingStateAnalyzer {
 public:
    static constexpr int LOADING_STATUS_COMPLETED = 100;

    /// Forgets all measurements.
    template <NamedEnum E>
    void Start(E state) {
        Begin(LoadingStateTypeOf(state), static_cast<int>(state), EnumText(state));
    }
    template <NamedEnum E>
    void SetState(E state) {
        Change(static_cast<int>(state), EnumText(state));
    }

    int StateVersion() const { return m_type ? m_type->Version : 0; }
    int CurrentState() const { return m_state; }
    const std::string& CurrentStateName() const { return m_stateName; }
    /// "ClientLogonLoadingStatus.Login"
    std::string CurrentStateFullName() const;
    /// The same for any thread: of the state that was entered last.
    static std::string LatestStateFullName();
    std::optional<int> CurrentStateLocalization() const;

    /// The milliseconds in each state that was left, for an event: "Version=3, Duration=180, StLogin=180".
    ParamsPairList GetCurrentStatistics(std::string_view stateNamePrefix = "") const;
    /// From the first stay in the state on; everything where it was never left.
    int GetTimeBetweenStates(int state1) const;

    /// "Login (10)"
    std::string ToString() const { return fmt::format("{} ({})", m_stateName, m_state); }

 private:
    struct Info {
        int State;
        std::string Name;
        int Time;
    };

    void Begin(const LoadingStateType& type, int state, std::string name);
    void Change(int state, std::string name);
    void Enter(int state, std::string name);

    std::vector<Info> m_stateDurations;  // in the order in which the states were first left
    const LoadingStateType* m_type = nullptr;
    int m_state = 0;
    std::string m_stateName;
    std::int64_t m_time = 0;  // of the last change
};

}  // namespace zarn
