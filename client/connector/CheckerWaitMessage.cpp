#include "client/connector/CheckerWaitMessage.h"

#include "core/time/TimeUtils.h"

namespace zarn::net {

TimeoutExpiredReason AbstractCheckerWaitMessage::Check() const {
    if (!m_network.IsConnected()) return TimeoutExpiredReason::NetworkIsDisconnected;
    const std::int64_t now = TimeUtils::GetMilliTicks();
    if (IsHaveTime(now)) return TimeoutExpiredReason::HaveTime;
    const TimeoutExpiredReason socket = CheckSocketIsIdle(now);
    if (socket != TimeoutExpiredReason::HaveTime) return socket;
    const int longest = std::max(GetLongReceiveTimeout(), GetReceiveTimeout());
    return now - GetTimeLastReceivedMessages() > longest ? TimeoutExpiredReason::MessageWasNotReceivedTooLong
                                                         : TimeoutExpiredReason::HaveTime;
}

bool AbstractCheckerWaitMessage::IsHaveTime(std::int64_t nowTime) const {
    return nowTime - GetStartWaitingTime() <= GetReceiveTimeout();
}

TimeoutExpiredReason AbstractCheckerWaitMessage::CheckSocketIsIdle(std::int64_t nowTime) const {
    const std::int64_t lastActivity = m_network.TimeLastReceiverActivity();
    if (lastActivity == 0) return TimeoutExpiredReason::SocketIsDisposed;
    return nowTime - lastActivity > GetReceiveTimeoutInactivity() ? TimeoutExpiredReason::SocketIsIdle
                                                                  : TimeoutExpiredReason::HaveTime;
}

}  // namespace zarn::net
