#pragma once
#include <memory>
#include <string>

#include "platform/values/Text.h"

namespace zarn {

enum class ChatTypeEnum : int;

/// Opens the chat for other features.
class IChatUIService {
 public:
    virtual ~IChatUIService() = default;

    /// The account is the other player of a private room. The text is put into the input.
    virtual void OpenChat(ChatTypeEnum chatType, int accountId = -1, Text textToAutofill = {}) = 0;
    virtual void OpenChatAndSendMessage(ChatTypeEnum chatType, std::string textToSend,
                                        int accountId = -1) = 0;
};

}  // namespace zarn
