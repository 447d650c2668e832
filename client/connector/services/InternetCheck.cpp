/*
 * Finds out whether the device is online and publishes the result as a status.
 * InternetConnectionChecker is polled: its request is sent first, and its transfer is then looked
 * at until it is done. The coroutine fetches the blank page by itself and gives one answer.
 * ConnectionMonitorService sends nothing: it follows the active connector, waits for its internet
 * check state to start, and turns that state's verdict into the status.
 */
#include "client/connector/services/InternetCheck.h"

#include "client/connector/CheckInternet.h"
#include "core/text/StringUtils.h"

namespace zarn::net {
namespace {

constexpr Seconds kTimeout{30};
constexpr int kNoContent = 204;
/// Whoever stands in the way, such as a hotspot with its welcome, may send without end.
constexpr std::int64_t kLargestAnswer = 64 << 10;

}  // namespace

InternetConnectionChecker::InternetConnectionChecker(const InternetCheckHosts& hosts, CheckerType type)
    : m_type(type),
      m_request{.Url = type == CheckerType::Blank ? hosts.Blank + "/blank.html"
                                                  : hosts.Generate204 + "/generate_204",
                .LargestAnswer = kLargestAnswer} {}

void InternetConnectionChecker::SendRequest() { m_transfer = Http::Current().Send(m_request); }

bool InternetConnectionChecker::IsConnected() const {
    // IsDone() also covers the time before SendRequest(), when there is no transfer to ask.
    if (!IsDone() || !m_transfer->Response().IsSuccess()) return false;
    const HttpResponse& response = m_transfer->Response();
    // A hotspot that answers with its own page and status 200 fails both ways: the body is not
    // empty, and 200 is not 204.
    return m_type == CheckerType::Blank ? response.Body.empty() : response.Status == kNoContent;
}

Task<bool> InternetAvailabilityChecker::CheckInternetAvailabilityAsync(InternetCheckHosts hosts) {
    const HttpResponse response = co_await Http::Current().Fetch(
        {.Url = hosts.Blank + "/blank.html", .Timeout = kTimeout, .LargestAnswer = kLargestAnswer});
    // More lenient than IsConnected(): a body of nothing but white space still counts as blank
    // here.
    co_return response.IsSuccess() && StringUtils::Trim(response.Body).empty();
}

void ConnectionMonitorService::Initialize() {
    m_connectorChanges = m_connector->Subscribe([this](const auto& connector) { Follow(connector); });
}

void ConnectionMonitorService::Dispose() {
    // The subscriptions go first, so that no change of connector can call Follow() again after the
    // last one has been let go.
    m_connectorChanges = {};
    m_verdict = {};
    Follow(nullptr);
}

void ConnectionMonitorService::Follow(const std::shared_ptr<AbstractClientNetworkConnector>& connector) {
    // The old connector loses the handler before it is replaced; otherwise its states would still
    // change the status.
    if (m_followed) m_followed->OnStateStarted.Remove(this, &ConnectionMonitorService::OnStateStarted);
    m_followed = connector;
    if (m_followed) m_followed->OnStateStarted.Add(this, &ConnectionMonitorService::OnStateStarted);
}

void ConnectionMonitorService::OnStateStarted(AbstractConnectorState& state) {
    auto* const check = dynamic_cast<CSCheckInternetAvailable*>(&state);
    if (!check) return;
    m_status = MonitorConnectionStatus::Verifying;
    m_verdict = check->IsInternetAvailable.Changes().Subscribe([this](bool isAvailable) {
        const Subscription last = std::move(m_verdict);  // only the first verdict counts
        m_status = isAvailable ? MonitorConnectionStatus::Connected : MonitorConnectionStatus::Disconnected;
    });
}

}  // namespace zarn::net
