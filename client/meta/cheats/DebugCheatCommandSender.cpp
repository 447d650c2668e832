#include "client/meta/cheats/DebugCheatCommandSender.h"

#include "client/net/messages/RequestRejects.h"
#include "shared/protocol/session/DebugMessages.h"

namespace zarn::cheats {

Task<Ref<UniversalDebugAnswer>> DebugCheatCommandSender::SendCheatCommandAsync(
    DebugCheatCommandType commandType, std::string command, Options options, CancellationToken token) {
    const CancellationTokenSource linked = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    const auto request = New<UniversalDebugRequest>();
    request->Command = fmt::format(R"({{"type": "{}", "command": {}}})", commandType, command);
    const auto answer = co_await m_sms->Ask(request, linked.Token(), options);
    MessageHelper::ThrowIfNotConfirmed(*answer);
    co_return answer;
}

}  // namespace zarn::cheats
