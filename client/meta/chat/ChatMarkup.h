#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "client/meta/chat/ChatRecords.h"

// Posts of support may have links, `<link="Shop">the shop</link>`, and buttons below the text,
// `<link="button;Shop">Open the shop</link>`.

namespace zarn::chat {

struct ChatMarkup {
    std::vector<ChatMessageButtonData> Buttons;
    std::string Text;  // without the buttons, and with links that look like some
};
ChatMarkup ReadChatMarkup(std::string_view rawText);

/// The target of a link as the parts of a location: {"EntityInfo", "Unit", "9"}.
std::vector<std::string> LocationOfLink(std::string_view link);

}  // namespace zarn::chat
