#include "client/battle/logic/thread/LogicControl.h"

#include "core/time/TimeUtils.h"

namespace zarn::view {
namespace {

std::chrono::milliseconds TimeUntil(std::int64_t time) {
    return std::chrono::milliseconds(time - TimeUtils::GetMilliTicks());
}

}  // namespace

LogicControl::Orders LogicControl::TakeOrders() {
    const std::lock_guard lock(m_lockTransmittedData);
    m_hasNews = false;
    Orders lasting;
    lasting.IsTerminated = m_orders.IsTerminated;
    lasting.IsThreadPaused = m_orders.IsThreadPaused;
    lasting.WaitHandles = m_orders.WaitHandles;
    return std::exchange(m_orders, std::move(lasting));
}

void LogicControl::WaitForNews() {
    std::unique_lock lock(m_lockTransmittedData);
    m_news.wait(lock, [this] { return m_hasNews; });
}

void LogicControl::WaitForNews(std::int64_t until) {
    std::unique_lock lock(m_lockTransmittedData);
    m_news.wait_for(lock, TimeUntil(until), [this] { return m_hasNews; });
}

void LogicControl::Sleep(std::int64_t until) {
    std::unique_lock lock(m_lockTransmittedData);
    m_news.wait_for(lock, TimeUntil(until), [this] { return m_orders.IsTerminated; });
}

}  // namespace zarn::view
