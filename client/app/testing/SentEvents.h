#pragma once
#include <string>
#include <vector>

#include "core/analytics/ClientEvents.h"

namespace zarn {

/// For tests: keeps what is sent, as "Name key=value,key=value".
class SentEvents : public IClientEventsService {
 public:
    SharedEvent<const EventData&>& OnEventSent() override { return m_onEventSent; }
    void SendCommonEvent(ClientEventName name, ParamsPairList parameters) override {
        std::string line = EnumText(name);
        for (const ParamsPair& pair : parameters) line += " " + pair.Key + "=" + pair.Value;
        Lines.push_back(line);
    }
    void SendStartEvent(ClientEventName, ParamsPairList) override {}
    void SendSocialEvent(ClientEventName, ParamsPairList) override {}
    void SendDisputableEvent(ClientEventName name, ParamsPairList parameters) override {
        SendCommonEvent(name, std::move(parameters));
    }
    void SendBillingEvent(ClientEventBillingName, std::string_view, std::string_view,
                          ParamsPairList) override {}

    std::vector<std::string> Lines;

 private:
    SharedEvent<const EventData&> m_onEventSent;
};

}  // namespace zarn
