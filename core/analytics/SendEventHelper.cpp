/*
 * Passes events on to the service last given to Initialize. Only a weak reference is kept, so this
 * code never prolongs the life of the service, and an event sent after its end is dropped without
 * a message.
 */
#include "core/analytics/SendEventHelper.h"

#include <mutex>

namespace zarn::SendEventHelper {
namespace {

std::mutex s_lock;
std::weak_ptr<IClientEventsService> s_service;

// The returned pointer keeps the service alive during the caller's call. The lock is released
// before that call, so a service that sends an event itself does not deadlock here.
std::shared_ptr<IClientEventsService> Service() {
    const std::lock_guard lock(s_lock);
    return s_service.lock();
}

}  // namespace

void Initialize(std::weak_ptr<IClientEventsService> service) {
    const std::lock_guard lock(s_lock);
    s_service = std::move(service);
}

void SendCommonEvent(ClientEventName name, ParamsPairList parameters) {
    if (const auto service = Service()) service->SendCommonEvent(name, std::move(parameters));
}

void SendStartEvent(ClientEventName name, ParamsPairList parameters) {
    if (const auto service = Service()) service->SendStartEvent(name, std::move(parameters));
}

void SendSocialEvent(ClientEventName name, ParamsPairList parameters) {
    if (const auto service = Service()) service->SendSocialEvent(name, std::move(parameters));
}

void SendDisputableEvent(ClientEventName name, ParamsPairList parameters) {
    if (const auto service = Service()) service->SendDisputableEvent(name, std::move(parameters));
}

}  // namespace zarn::SendEventHelper
