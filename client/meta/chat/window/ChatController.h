#pragma once
#include "client/gui/layers/UILayer.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/meta/chat/window/ChatWindowView.h"

namespace zarn::chat {

using ChatViewLoader = std::shared_ptr<ViewLoader<ChatWindowView>>;

/// Looks after one part of the chat's window while that is open.
class ChatController : public IController, public DisposableWithCts {
 public:
    LocationType Location() const final { return LocationType::Chat; }
    void Open() final {
        m_view = &m_loader->GetOrLoadWindow();
        CtsUtils::CancelDisposeAndSetAsNew(m_opening);
        OnOpen();
    }
    void Close() final {
        CtsUtils::CancelDisposeAndSetAsNull(m_opening);
        WhileOpen.Clear();
        if (m_view) OnClose();
    }

 protected:
    explicit ChatController(ChatViewLoader loader) : m_loader(std::move(loader)) {}

    virtual void OnOpen() = 0;
    virtual void OnClose() {}
    ChatWindowView& View() const { return *m_view; }
    bool IsOpen() const { return m_opening.has_value(); }

    CompositeDisposable WhileOpen;
    /// Cancelled when the window closes.
    CancellationToken OpenToken() const { return m_opening->Token(); }

 private:
    void DisposeInternal() final {
        CtsUtils::CancelDisposeAndSetAsNull(m_opening);
        WhileOpen.Clear();
    }

    const ChatViewLoader m_loader;
    Live<ChatWindowView> m_view;
    OptionalCts m_opening;
};

}  // namespace zarn::chat
