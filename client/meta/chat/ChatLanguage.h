#pragma once
#include <memory>
#include <string>

#include "core/tasks/Disposable.h"
#include "platform/tasks/Task.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {
class ChatLanguageRepository;
class ITextTranslator;
namespace net {
class IServerMessagesService;
}
}  // namespace zarn

namespace zarn::chat {

class ChatRoomRepository;

/// Moves the player to the national room of another language.
class ChangeChatLanguageService final : public DisposableWithCts {
 public:
    ChangeChatLanguageService(std::shared_ptr<net::IServerMessagesService> messages,
                              std::shared_ptr<ChatLanguageRepository> languages,
                              std::shared_ptr<ChatRoomRepository> rooms);

    /// Throws, and changes nothing, where the server refuses.
    Task<> ChangeChatLanguageAsync(LocaleEngineEnum language, CancellationToken token);

 private:
    const std::shared_ptr<net::IServerMessagesService> m_messages;
    const std::shared_ptr<ChatLanguageRepository> m_languages;
    const std::shared_ptr<ChatRoomRepository> m_rooms;
};

/// Translates messages into the language that the player has chosen for that.
class ChatTextTranslator final : public DisposableWithCts {
 public:
    ChatTextTranslator(std::shared_ptr<ITextTranslator> translator,
                       std::shared_ptr<ChatLanguageRepository> languages);

    Task<std::string> TranslateAsync(std::string text, CancellationToken token);

 private:
    const std::shared_ptr<ITextTranslator> m_translator;
    const std::shared_ptr<ChatLanguageRepository> m_languages;
};

}  // namespace zarn::chat
