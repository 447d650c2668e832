#pragma once
#include <memory>

#include "core/analytics/ClientEvents.h"

/// Sends events from code that has no services at hand, on any thread. While event sending is off they are
/// dropped.
namespace zarn::SendEventHelper {

void Initialize(std::weak_ptr<IClientEventsService> service);

void SendCommonEvent(ClientEventName name, ParamsPairList parameters = {});
void SendStartEvent(ClientEventName name, ParamsPairList parameters = {});
void SendSocialEvent(ClientEventName name, ParamsPairList parameters = {});
void SendDisputableEvent(ClientEventName name, ParamsPairList parameters = {});

}  // namespace zarn::SendEventHelper
