#pragma once

namespace zarn {
class Container;
}

namespace zarn::chat {

void UseChat(Container& scene);

}  // namespace zarn::chat
