#include "client/app/analytics/FirstMission.h"

#include "client/app/ParamNames.h"
#include "core/logging/HVLogger.h"
#include "core/text/ConvertUtils.h"
#include "core/time/TimeUtils.h"
#include "platform/compression/Deflate.h"
#include "platform/device/Preferences.h"
#include "platform/scene/BuiltInResources.h"

namespace zarn {
namespace {

constexpr std::size_t kMaxMissionSize = 64 << 20;

constexpr const char* kState = "FirstMissionState";
constexpr const char* kMissionId = "FirstMissionId";
constexpr const char* kResult = "FirstMissionResult";

bool CanReadMission(int factionId, bool isSecondTestGroup) {
    const std::string name = fmt::format("FirstMission/fmc{}{}", factionId, isSecondTestGroup ? "a" : "");
    const auto asset = BuiltInResources::Current().Load<std::string>(name);
    if (!asset) {
        HVLogger::Error("FirstMissionUtils.PrepareFirstMissionPlaying::Asset is not found",
                        {{CEParamNameS::AssetName, name}});
        return false;
    }
    std::vector<std::uint8_t> mission;
    Inflate(ConvertUtils::BytesOf(*asset), mission, kMaxMissionSize);
    return true;
}

}  // namespace

bool FirstMissionUtils::IsFirstGameRun() {
    const Preferences& preferences = Preferences::Current();
    return !s_firstMissionState && !preferences.Has(kState) && !preferences.Has("AccountIdLast") &&
           !preferences.Has("LoginToken");
}

bool FirstMissionUtils::PrepareFirstMissionPlaying(bool isSecondTestGroup) {
    if (!IsFirstGameRun()) return false;
    const int factionId = Preferences::Current().GetInt("FractionId");
    if (factionId < 1) {
        HVLogger::Error("FirstMissionUtils.PrepareFirstMissionPlaying::Illegal fractionId");
        return false;
    }
    s_firstMissionState = true;
    try {
        return CanReadMission(factionId, isSecondTestGroup);
    } catch (...) {
        HVLogger::Exception(std::current_exception());
        return false;
    }
}

void FirstMissionUtils::TrySetFinishedState(int missionId, bool isWin) {
    if (!TrySetState(FirstMissionPlayingState::Finished)) return;
    Preferences& preferences = Preferences::Current();
    preferences.SetInt(kMissionId, missionId);
    preferences.SetInt(kResult, static_cast<int>(isWin ? BattleFinishResult::Win : BattleFinishResult::Lose));
    preferences.Save();
}

bool FirstMissionUtils::TrySetState(FirstMissionPlayingState state) {
    Preferences& preferences = Preferences::Current();
    const int before = preferences.GetInt(kState), next = static_cast<int>(state);
    if (next == before || (next != before + 1 && state != FirstMissionPlayingState::Completed)) return false;
    preferences.SetInt(kState, next);
    preferences.Delete(kMissionId);
    preferences.Delete(kResult);
    preferences.Save();
    return true;
}

void FirstMissionEventSender::LoadingStarted() {
    if (!FirstMissionUtils::IsFirstGameRun()) return;
    m_startLoadingTime = TimeUtils::GetMilliTicks();
    m_isFirstMission = true;
}

void FirstMissionEventSender::TermDialogWindowsOpened() {
    m_showAgreeDialogWindowsTime = TimeUtils::GetMilliTicks();
}

void FirstMissionEventSender::TermDialogWindowsClosed() {
    m_closeAgreeDialogWindowsTime = TimeUtils::GetMilliTicks();
}

void FirstMissionEventSender::FirstMissionStarted() {
    if (!std::exchange(m_isFirstMission, false)) return;
    const std::int64_t reading = m_closeAgreeDialogWindowsTime - m_showAgreeDialogWindowsTime;
    const std::int64_t loading = TimeUtils::GetMilliTicks() - m_startLoadingTime - reading;
    m_clientEventsService->SendCommonEvent(ClientEventName::FirstMissionStarted,
                                           {{CEParamNameI::FirstLoadingTime, loading}});
}

}  // namespace zarn
