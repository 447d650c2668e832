#include "client/app/analytics/LoadingStateAnalyzer.h"

#include <mutex>

#include "client/app/ParamNames.h"
#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "core/time/TimeUtils.h"

namespace zarn {

namespace {

std::mutex g_latestLock;
std::string g_latestFullName;

}  // namespace

std::string LoadingStateAnalyzer::LatestStateFullName() {
    const std::lock_guard lock(g_latestLock);
    return g_latestFullName;
}

void LoadingStateAnalyzer::Begin(const LoadingStateType& type, int state, std::string name) {
    m_type = &type;
    m_stateDurations.clear();
    Enter(state, std::move(name));
}

void LoadingStateAnalyzer::Change(int state, std::string name) {
    if (state == m_state) return;
    const int elapsed = static_cast<int>(TimeUtils::GetMilliTicks() - m_time);
    const auto known = std::ranges::find(m_stateDurations, m_state, &Info::State);
    if (known == m_stateDurations.end()) {
        m_stateDurations.push_back({m_state, m_stateName, elapsed});
    } else {
        known->Time += elapsed;
    }
    Enter(state, std::move(name));
}

void LoadingStateAnalyzer::Enter(int state, std::string name) {
    m_state = state;
    m_stateName = std::move(name);
    m_time = TimeUtils::GetMilliTicks();
    {
        const std::lock_guard lock(g_latestLock);
        g_latestFullName = CurrentStateFullName();
    }
    const std::string frame(30, '=');
    HVLogger::Info(fmt::format("{}> LOADING STATUS: {} <{}", frame, m_stateName, frame));
}

std::string LoadingStateAnalyzer::CurrentStateFullName() const {
    return m_type ? m_type->Name + "." + m_stateName : m_stateName;
}

std::optional<int> LoadingStateAnalyzer::CurrentStateLocalization() const {
    if (!m_type) return std::nullopt;
    const auto found = m_type->Localizations.find(m_stateName);
    return found == m_type->Localizations.end() ? std::nullopt : std::optional(found->second);
}

ParamsPairList LoadingStateAnalyzer::GetCurrentStatistics(std::string_view stateNamePrefix) const {
    int duration = 0;
    for (const Info& info : m_stateDurations) duration += info.Time;
    ParamsPairList statistics{{CEParamNameI::Version, StateVersion()}, {CEParamNameI::Duration, duration}};
    for (const Info& info : m_stateDurations) {
        statistics.Add(fmt::format("{}St{}", stateNamePrefix, info.Name), info.Time);
    }
    return statistics;
}

int LoadingStateAnalyzer::GetTimeBetweenStates(int state1) const {
    auto from = std::ranges::find(m_stateDurations, state1, &Info::State);
    if (from == m_stateDurations.end()) from = m_stateDurations.begin();
    int time = 0;
    for (; from != m_stateDurations.end(); ++from) time += from->Time;
    return time;
}

}  // namespace zarn
