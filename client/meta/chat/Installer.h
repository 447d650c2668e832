#pragma once

namespace zarn {
class Container;
}

namespace zarn::chat {

/// The chat with its buttons in the top bar.
void UseChat(Container& scene);
void UseChatWindow(Container& scene);

}  // namespace zarn::chat
