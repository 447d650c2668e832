/*
 * Measures the ping and the difference between the local and the server's clock. OnStart
 * subscribes to the answers, sends a batch of requests and starts a watch for timeouts; each
 * answer becomes a sample, and the last one due triggers the evaluation. Too few usable samples
 * lead to another batch, otherwise the averages go to TimeUtils, if the caller wants them applied,
 * and to the analytics. Answers are matched to requests by their order, so m_answerIndex has to
 * move in step with m_timeSyncInfos.
 */
#include "client/connector/TimeSynchronizer.h"

#include <numeric>

#include "client/app/HVSystemInfo.h"
#include "client/app/config/ClientConfigurationStatic.h"
#include "client/connector/ParamNames.h"
#include "core/analytics/ClientEvents.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "core/time/TimeUtils.h"
#include "platform/tasks/FrameTime.h"
#include "shared/protocol/session/PingMessages.h"

namespace zarn::net {
namespace {

using enum ConnectorStateErrors;
using SendStatus = SendMessageAsyncResultStatus;

constexpr int kMostBatches = 3;
// Samples of all batches count together towards this number.
constexpr std::size_t kFewestSamples = 2;
// A higher ping is only logged as a warning; the measurement is still used.
constexpr int kLargestGoodPing = 249;
/// A line that takes as long stood still, most likely only one way. The measurement may be wrong by all of
/// it.
constexpr int kPingOfStandstill = 1000;

// Of the whole process.
int lastRequestId = 0;
int discrepancyCount = 0;
// Empty until the first measurement, which therefore cannot be taken for a change of time zone.
std::optional<int> lastUtcOffset;

bool HasGoneOut(SendStatus status) { return status == SendStatus::Delivered || status == SendStatus::Sent; }

// The list must not be empty, since its size is the divisor. The signed size matters because clock
// differences can be negative. The division drops the fraction: 10 and 11 give 10.
std::int64_t Average(const std::vector<std::int64_t>& values) {
    return std::accumulate(values.begin(), values.end(), std::int64_t{0}) / std::ssize(values);
}

void WatchTimeZone(int utcOffset) {
    const std::optional<int> previous = std::exchange(lastUtcOffset, utcOffset);
    if (!previous || *previous == utcOffset) return;
    HVLogger::Critical("Time zone change detected",
                       {{CEParamNameI::UtcOffset, utcOffset},
                        {CEParamNameI::UtcOffsetPrev, *previous},
                        {CEParamNameI::UtcOffsetDiff, std::abs(utcOffset - *previous)}});
}

// The bounds are inclusive and have to stay in ascending order, because the first that fits wins:
// 200 gives 0.2s, 201 gives 1s and 60001 gives >60s.
std::string_view MagnitudeOf(std::int64_t discrepancy) {
    constexpr std::pair<int, std::string_view> kMagnitudes[] = {
        {200, "0.2s"}, {1000, "1s"}, {5000, "5s"}, {60'000, "60s"}};
    for (const auto& [most, name] : kMagnitudes) {
        if (discrepancy <= most) return name;
    }
    return ">60s";
}

/// By how many milliseconds the clocks have drifted apart since they were last compared.
std::int64_t CheckDiscrepancy(const TimeUtils::ServerTime& measured) {
    constexpr int kLeastTolerance = 100, kLargestHarmless = 300'000;
    const TimeUtils::ServerTime previous = TimeUtils::GetServerTime();
    // A difference of 0 stands for a server time that has not been set yet, so there is nothing to
    // compare with.
    if (previous.DiffTime == 0) return 0;
    const std::int64_t discrepancy = std::abs(measured.DiffTime - previous.DiffTime);
    // A measurement is no more exact than its ping, so the larger of the two pings is tolerated,
    // and at least 100 ms. With pings of 40 and 150, a discrepancy of 150 passes quietly and 151
    // is logged.
    if (discrepancy <= std::max({previous.Ping, measured.Ping, kLeastTolerance})) return discrepancy;

    constexpr std::string_view kMessage = "Detected a discrepancy of system time";
    // DiffTime here is the time that passed between the two synchronizations, not a difference of
    // clocks. The count rises only for discrepancies beyond the tolerance.
    const ParamsPairList parameters{
        {CEParamNameS::Magnitude, MagnitudeOf(discrepancy)},
        {CEParamNameI::MsecDiscrepancy, discrepancy},
        {CEParamNameI::DiffTime,
         TimeUtils::TickToMilliseconds((measured.SyncSystemTime - previous.SyncSystemTime).count())},
        {CEParamNameI::PingPrev, previous.Ping},
        {CEParamNameI::PingNew, measured.Ping},
        {CEParamNameI::DiffTimePrev, previous.DiffTime},
        {CEParamNameI::DiffTimeNew, measured.DiffTime},
        {CEParamNameI::Count, ++discrepancyCount}};
    if (discrepancy <= kLargestHarmless) {
        HVLogger::Warning(kMessage, parameters);
    } else {
        HVLogger::Error(kMessage, parameters, DebugOptions::IsExpected);
    }
    return discrepancy;
}

std::string SecondsSinceStart() {
    constexpr double kThousandths = 1000;
    // Rounds to three decimals: 12.34567 becomes 12346 thousandths and then 12.346.
    return fmt::to_string(std::round(RealTime().count() * kThousandths) / kThousandths);
}

}  // namespace

CSTimeSynchronizer::CSTimeSynchronizer(std::shared_ptr<RequestIds> timeSyncRequestIds,
                                       bool isApplySynchronization,
                                       std::shared_ptr<IClientEventsService> clientEventsService,
                                       Completed onCompleted, TimeSynchronizerFailedDelegate onFailed)
    : m_timeSyncRequestIds(std::move(timeSyncRequestIds)),
      m_isApplySynchronization(isApplySynchronization),
      m_clientEventsService(std::move(clientEventsService)),
      m_onCompleted(std::move(onCompleted)),
      m_onFailed(std::move(onFailed)) {}

void CSTimeSynchronizer::OnStart() {
    // Subscribed before anything is sent, so that no answer can arrive unheard.
    m_listening =
        Network().Dispatcher().Subscribe<TimeSyncAnswer>(WhileRunning(&CSTimeSynchronizer::OnAnswer));
    // On false, SendBatch has already failed the state, and there is nothing left to watch.
    if (SendBatch()) TaskUtils::HVForgetWithCancelling(Watch(EndToken()), shared_from_this());
}

bool CSTimeSynchronizer::SendBatch() {
    if (Network().State() != NetworkState::Worked) {
        ToFailed(InternetTroubles);
        return false;
    }
    // Restarts the timeout for the new batch. Answers do not move it, so the whole batch has to be
    // answered within one RESPONSE_TIMEOUT.
    m_waitingPointTime = TimeUtils::GetMilliTicks();
    ++m_repeatCount;
    for (int i = 0; i < ClientConfigurationStatic::TIME_SYNC_REQUEST_COUNT; ++i) {
        // The sending callback holds its own share of the entry, so it can still write the
        // timestamp after the list has grown or this state has ended.
        const auto info = m_timeSyncInfos.emplace_back(std::make_shared<TimeSyncInfo>());
        const auto request = New<TimeSyncRequest>();
        // Ids go on counting across all synchronizers of the process, so an answer to an older
        // request cannot be mistaken for one to this batch.
        request->RequestId = info->RequestId = ++lastRequestId;
        const Network::SendResult sending =
            Network().SendMessageAsync(request, [info](const SendMessageAsyncResult& result) {
                // The time is taken when the message has gone out, not when it was handed over, so
                // that waiting in a queue does not count as ping.
                if (HasGoneOut(result.ResultStatus()))
                    info->SendRequestTimestamp = TimeUtils::GetMilliTicks();
            });
        // Catches only a sending that has already failed by now. One still under way is left to
        // the checks in Watch.
        if (sending->IsCompleted() && !HasGoneOut(sending->ResultStatus())) {
            ToFailed(sending->ResultStatus() == SendStatus::SerializationError ? SerializationError
                                                                               : InternetTroubles);
            return false;
        }
    }
    return true;
}

// One watch serves all batches, since it reads m_waitingPointTime afresh in each frame. Apply can
// therefore send another batch without starting a second watch.
Task<> CSTimeSynchronizer::Watch(CancellationToken token) {
    for (;; co_await NextFrame(token)) {
        if (Network().State() != NetworkState::Worked) co_return ToFailed(InternetTroubles);
        if (TimeUtils::GetMilliTicks() - m_waitingPointTime > ClientConfigurationStatic::RESPONSE_TIMEOUT) {
            HVLogger::WarningFmt("{}::Server did not send TimeSyncAnswer", ShortTypeName());
            co_return ToFailed(ExpectedServerMessageWasNotReceived);
        }
    }
}

void CSTimeSynchronizer::OnAnswer(TimeSyncAnswer& answer) {
    // An id found in the shared set is taken out and its answer dropped before it can shift
    // m_answerIndex. The set may be absent.
    if (m_timeSyncRequestIds && m_timeSyncRequestIds->erase(answer.RequestId) > 0) return;
    if (m_answerIndex == m_timeSyncInfos.size()) {
        HVLogger::Error(fmt::format("Unexpected message TimeSyncAnswer (answerIndex={}, count={})",
                                    m_answerIndex, m_timeSyncInfos.size()),
                        "Unexpected message TimeSyncAnswer");
        return ToFailed(Failed);
    }
    try {
        TakeSample(answer);
    } catch (...) {
        HVLogger::Exception(std::current_exception());
        // The last sample also runs the owner's completion callback, after Close. An exception
        // from there must not report a failure on top.
        if (IsRunning()) ToFailed(Failed);
    }
}

void CSTimeSynchronizer::TakeSample(const TimeSyncAnswer& answer) {
    // The index moves on even if the id turns out wrong below. Such an entry stays unanswered, and
    // Apply leaves it out.
    TimeSyncInfo& info = *m_timeSyncInfos[m_answerIndex++];
    if (info.RequestId != answer.RequestId) {
        return HVLogger::Error(
            fmt::format("Inconsistent sequence number TimeSyncAnswer.RequestId (expectedInfo.RequestId={}, "
                        "answer.RequestId={}, answerIndex={}, count={})",
                        info.RequestId, answer.RequestId, m_answerIndex, m_timeSyncInfos.size()),
            "Inconsistent sequence number TimeSyncAnswer.RequestId");
    }
    const std::int64_t sent = info.SendRequestTimestamp,
                       received = answer.Meta.value().StartReceivingTimestamp;
    // Half the round trip without the server's own working time, taking both ways as equally long.
    // Sent at 1000, received by the server at 5030, answered at 5040 and back at 1070 gives (70 -
    // 10) / 2 = 30. Each subtraction stays within one clock, so their offset does not matter.
    info.T = ((received - sent) - (answer.SendTimestamp - answer.ReceiveTimestamp)) / 2;
    if (info.T < 0) {
        HVLogger::Error(fmt::format("TimeSync::t < 0 (T1={}, T2={}, T3={}, T4={})", sent,
                                    answer.ReceiveTimestamp, answer.SendTimestamp, received),
                        "TimeSync::t < 0");
    }
    info.IsAnswered = true;
    // Local time minus server time. In the example above, 1070 - 5040 - 30 = -4000: the local
    // clock is 4000 ms behind.
    info.DiffTime = received - answer.SendTimestamp - info.T;
    if (m_answerIndex == m_timeSyncInfos.size()) Apply();
}

void CSTimeSynchronizer::Apply() {
    std::vector<std::int64_t> pings, diffTimes;
    for (const auto& info : m_timeSyncInfos) {
        if (!info->IsAnswered) continue;
        pings.push_back(info->T);
        diffTimes.push_back(info->DiffTime);
    }
    if (pings.size() < kFewestSamples) {
        if (m_repeatCount >= kMostBatches) return ToFailed(Failed);
        // The earlier entries are kept, so a single sample from the first batch needs only one
        // more from the second. If the sending fails, SendBatch reports it itself.
        SendBatch();
        return;
    }

    // SetServerTime refuses a ping below 1, so an average of 0, as from 0 and 1, is raised to 1.
    const int average = static_cast<int>(Average(pings)), ping = average == 0 ? 1 : average;
    const std::int64_t diffTime = Average(diffTimes);
    const int utcOffset = TimeUtils::GetCurrentTimeZoneToUtcOffset();
    const TimeUtils::ServerTime current = TimeUtils::GetServerTime();
    HVLogger::Info(
        fmt::format("currentPing={}, newPing={}, nowTime={}, currentDiffTime={}, newDiffTime={}, count={}, "
                    "pings=[{}], diffTimes=[{}], utcOffset={}",
                    current.Ping, ping, TimeUtils::GetMilliTicks(), current.DiffTime, diffTime, pings.size(),
                    fmt::join(pings, ", "), fmt::join(diffTimes, ", "), utcOffset));
    WatchTimeZone(utcOffset);
    SetServerTime(ping, diffTime, utcOffset);
    // The server time has been set by now, so the owner's callback can already rely on it.
    Close();
    m_onCompleted();
}

void CSTimeSynchronizer::SetServerTime(int ping, std::int64_t diffTime, int utcOffset) {
    if (ping < 1) return HVLogger::Error("SetServerTime::Ping is too small", {{CEParamNameI::Ping, ping}});
    if (ping > kLargestGoodPing) HVLogger::WarningFmt("SetServerTime::Ping is too big (ping={})", ping);
    const DateTime syncSystemTime = DateTime::UtcNow();
    // Has to run before the new time is set, because it compares the measurement with the time
    // still stored in TimeUtils.
    const std::int64_t discrepancy = CheckDiscrepancy({ping, diffTime, syncSystemTime});
    const TimeUtils::ServerTime known = TimeUtils::GetServerTime();
    // A slow measurement that the two pings can explain does not replace the known difference.
    // With a ping of 1200 and a known one of 50, a discrepancy of up to 1250 keeps the old
    // difference; the new ping and time are stored all the same.
    const bool saysNothingNew =
        known.DiffTime != 0 && ping >= kPingOfStandstill && discrepancy <= ping + known.Ping;
    // Without this flag the measurement is only compared, logged and reported.
    if (m_isApplySynchronization)
        TimeUtils::SetServerTime(ping, saysNothingNew ? known.DiffTime : diffTime, syncSystemTime);

    const std::optional<NetworkAddress> address = Network().Address();
    // Reports the measured difference even where the known one was kept. An absent address is sent
    // as an empty text.
    m_clientEventsService->SendCommonEvent(
        ClientEventName::TimeSync,
        {{CEParamNameS::ServerType, NetworkConnector().ServerType()},
         {CEParamNameI::DiffTime, diffTime},
         {CEParamNameS::GameSessionId, HVSystemInfo::Current().GameSessionId},
         {CEParamNameI::MsecDiscrepancy, discrepancy},
         {CEParamNameI::PauseCount, ApplicationUtils::PauseCount},
         {CEParamNameS::ServerAddress, address ? Text(address->ToString()) : Text()},
         {CEParamNameD::ServerSyncTime, TimeUtils::ServerDateTimeNow()},
         {CEParamNameD::SystemTime, syncSystemTime},
         {CEParamNameS::EngineTime, SecondsSinceStart()},
         {CEParamNameI::UtcOffset, utcOffset},
         {CEParamNameI::Ping, ping}});
}

void CSTimeSynchronizer::ToFailed(ConnectorStateErrors error) {
    LogFailure(error);
    Close();
    RequestIds outstanding;
    // Hands over the ids whose answers may still arrive: with 5 requests and 2 answers taken, the
    // last 3. A synchronizer given them as its set drops those answers. m_answerIndex never passes
    // the size of the list, so the subspan is valid, and empty when nothing is open.
    for (const auto& info : std::span(m_timeSyncInfos).subspan(m_answerIndex))
        outstanding.insert(info->RequestId);
    m_onFailed(error, outstanding);
}

}  // namespace zarn::net
