/*
 * Measures how quickly the battle hosts answer and reports the times to the server.
 * CheckPingsAsync returns a remembered success or starts a round: the hosts are pinged side by
 * side, each giving a time or -1, and the list is sent with the login ping. The outcome is kept in
 * the shared model, so a success ends further rounds until the model is reset.
 */
#include "client/connector/services/PingHostsRepository.h"

#include "core/logging/HVLogger.h"
#include "core/time/TimeUtils.h"
#include "platform/device/EchoRequest.h"
#include "platform/tasks/Waits.h"

namespace zarn::net {
namespace {

struct DevicePing : IClientPing {
    explicit DevicePing(const std::string& host) : Device(host) {}
    bool IsDone() const override { return Device.IsDone(); }
    int TimeInMs() const override { return Device.TimeInMs(); }
    EchoRequest Device;
};

}  // namespace

std::unique_ptr<IClientPing> ClientPingFactory::CreatePingImpl(const std::string& host) {
    return std::make_unique<DevicePing>(host);
}

Task<bool> PingHostsRepository::CheckPingsAsync() {
    if (m_model->IsLastPingWasSuccess) co_return true;
    if (!m_model->BattleHosts || !m_model->LoginPing) {
        HVLogger::Error(
            "PingHostsRepository::CheckPingsAsync :: IPersistentPingHostsModel dont contains necessary data "
            "for pings");
        co_return false;
    }
    // After the wait this copy is used and no member, so the outcome can be stored without
    // touching the repository again.
    const std::shared_ptr<PersistentPingHostsModel> model = m_model;
    bool isAnyAvailable = false;
    try {
        isAnyAvailable = co_await PingAll(Cts.Token());
    } catch (const OperationCanceledException&) {
    } catch (...) {
        HVLogger::Exception("PingHostsRepository.CheckPingsAsync::", std::current_exception());
    }
    // A false is stored as well, so the next call tries again.
    model->IsLastPingWasSuccess = isAnyAvailable;
    co_return isAnyAvailable;
}

Task<std::vector<Ref<PingHost>>> PingHostsRepository::TryPingHostsAsync(CancellationToken token) {
    try {
        std::vector<Task<Ref<PingHost>>> pings;
        // The tasks are collected first and awaited together. One after the other, three silent
        // hosts would take three times PingTimeout.
        for (const Text& host : m_model->BattleHosts) pings.push_back(PingHostAsync(host.Str(), token));
        co_return co_await WhenAll(std::move(pings));
    } catch (const std::exception&) {
        throw HVException("PingHostsRepository::TryPingHostsAsync error=", std::current_exception());
    }
}

Task<bool> PingHostsRepository::PingAll(CancellationToken token) {
    const auto result = New<PingHostResult>();
    result->LoginPing = m_model->LoginPing;
    result->Pings = {Present};
    for (const Ref<PingHost>& ping : co_await TryPingHostsAsync(token)) result->Pings.Add(ping);
    // A report that cannot be sent throws before the verdict, so the check counts as failed even
    // if hosts have answered.
    co_await m_messages->SendAsync(result, token, GUIWaitingWindowOptions::Hidden);
    // Times of -1 and 40 give true; -1 alone, or no hosts, gives false.
    co_return std::ranges::any_of(result->Pings, [](const Ref<PingHost>& ping) {
        return ping->Ping != DEFAULT_UNAVAILABLE_SERVER_PING;
    });
}

// What goes wrong with one host, even a cancelled wait, becomes a result of -1, so that it does
// not spoil the results of the others.
Task<Ref<PingHost>> PingHostsRepository::PingHostAsync(std::string host, CancellationToken token) {
    try {
        const std::unique_ptr<IClientPing> ping = m_pings->CreatePingImpl(host);
        const std::int64_t end = TimeUtils::GetMilliTicks() + PersistentPingHostsModel::PingTimeout.count();
        co_await WaitUntil([&] { return ping->IsDone() || TimeUtils::GetMilliTicks() > end; }, token);
        // Asked again because the wait also ends when the time is up.
        if (ping->IsDone()) {
            HVLogger::InfoFmt("PingHostsRepository::PingHostAsync::ping to host {}, ping time={}", host,
                              ping->TimeInMs());
            co_return New<PingHost>(host, ping->TimeInMs());
        }
        HVLogger::WarningFmt("PingHostsRepository::PingHostAsync::failed to ping host {} by timeout", host);
    } catch (...) {
        HVLogger::Exception("PingHostsRepository::PingHostAsync error=", std::current_exception());
    }
    co_return New<PingHost>(host, DEFAULT_UNAVAILABLE_SERVER_PING);
}

}  // namespace zarn::net
