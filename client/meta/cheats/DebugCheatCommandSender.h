#pragma once
#include "client/net/messages/IServerMessagesService.h"
#include "core/tasks/Disposable.h"
#include "platform/values/Enum.h"

namespace zarn {
struct UniversalDebugAnswer;
}

namespace zarn::cheats {

/// By which the servers know whose command it is.
ENUM(DebugCheatCommandType, Debug, Billing, Action)

/// Asks the main server for something that only testers may.
class DebugCheatCommandSender : public DisposableWithCts {
 public:
    using Options = GUIWaitingWindowOptions;

    explicit DebugCheatCommandSender(std::shared_ptr<net::IServerMessagesService> messages)
        : m_sms(std::move(messages)) {}

    /// The command is its name in quotes, and then its parameters as further members of a JSON object:
    /// `"completeQuest", "accountId": 7, "questId": 12`. Throws ServerNotConfirmedException where it is
    /// refused.
    Task<Ref<UniversalDebugAnswer>> SendCheatCommandAsync(DebugCheatCommandType commandType,
                                                          std::string command,
                                                          Options options = Options::Unostentatious,
                                                          CancellationToken token = {});

 private:
    const std::shared_ptr<net::IServerMessagesService> m_sms;
};

}  // namespace zarn::cheats
