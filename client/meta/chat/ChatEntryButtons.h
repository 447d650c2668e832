#pragma once
#include <memory>

#include "core/tasks/Disposable.h"

namespace zarn {
class IChatUIService;
class PersistentFeaturePacksRepository;
namespace frame {
class UIMainDefaultTopBar;
}
}  // namespace zarn

namespace zarn::chat {

class ChatRoomRepository;

/// The button in the top bar, for those who have the chat, with a mark for unread messages.
class ChatTopBarButtonController final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<frame::UIMainDefaultTopBar> TopBar;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<ChatRoomRepository> Rooms;
        std::shared_ptr<IChatUIService> Chat;
    };

    explicit ChatTopBarButtonController(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

 private:
    const Needs m;
};

/// On the button of the settings, which lead to support: how many of its answers are unread.
class ChatSupportSettingsButtonUnreadIndicatorController final : public IInitializable,
                                                                 public DisposableWithCts {
 public:
    ChatSupportSettingsButtonUnreadIndicatorController(std::shared_ptr<frame::UIMainDefaultTopBar> topBar,
                                                       std::shared_ptr<ChatRoomRepository> rooms)
        : m_topBar(std::move(topBar)), m_rooms(std::move(rooms)) {}
    void Initialize() override;

 private:
    const std::shared_ptr<frame::UIMainDefaultTopBar> m_topBar;
    const std::shared_ptr<ChatRoomRepository> m_rooms;
};

}  // namespace zarn::chat
