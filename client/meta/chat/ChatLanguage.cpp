/*
 * Switches the language of the national chat and translates single messages. A switch asks the
 * server first and touches the selected language and the national room once the answer is
 * confirmed, so a refusal leaves the local state as it was. Translation reads the target language
 * from the same repository at the moment of the call. Both services link the caller's token with
 * their own, so that disposing the service ends a request too.
 */
#include "client/meta/chat/ChatLanguage.h"

#include "client/data/account/ChatLanguageRepository.h"
#include "client/meta/chat/ChatRoomRepository.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "client/texts/Localization.h"
#include "client/texts/TextTranslator.h"
#include "platform/ui/text/ArabicShaping.h"
#include "shared/protocol/chat/ChatMessages.h"

namespace zarn::chat {

ChangeChatLanguageService::ChangeChatLanguageService(std::shared_ptr<net::IServerMessagesService> messages,
                                                     std::shared_ptr<ChatLanguageRepository> languages,
                                                     std::shared_ptr<ChatRoomRepository> rooms)
    : m_messages(std::move(messages)), m_languages(std::move(languages)), m_rooms(std::move(rooms)) {}

Task<> ChangeChatLanguageService::ChangeChatLanguageAsync(LocaleEngineEnum language,
                                                          CancellationToken token) {
    const CancellationTokenSource end = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    const auto request = New<ChangeLanguageChatRequest>();
    request->LanguageId = static_cast<int>(language);
    const auto answer = co_await m_messages->Ask(request, end.Token());
    // Has to stand before the first local change: when it throws, the old language and the
    // messages of its room are still there.
    MessageHelper::ThrowIfNotConfirmed(*answer);
    m_languages->UpdateSelectedChatLanguage(language);
    const ChatRoomData room(ChatTypeEnum::National);
    m_rooms->ClearChatRoom(room);
    // ClearChatRoom drops messages and users but leaves the unread count, so the count needs its
    // own reset.
    m_rooms->SetUnreadMessagesCount(room, 0);  // those were of the other language
}

ChatTextTranslator::ChatTextTranslator(std::shared_ptr<ITextTranslator> translator,
                                       std::shared_ptr<ChatLanguageRepository> languages)
    : m_translator(std::move(translator)), m_languages(std::move(languages)) {}

Task<std::string> ChatTextTranslator::TranslateAsync(std::string text, CancellationToken token) {
    const CancellationTokenSource end = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    const std::string translation = co_await m_translator->TranslateTextAsync(
        m_languages->SelectedTranslationLanguageCode(), std::move(text), end.Token());
    // Shaping works on the finished translation; the text handed to the translator is unshaped.
    co_return Localization::Instance().CurrentLanguage() == LocaleEngineEnum::Arabic
        ? ShapeArabic(translation)
        : translation;
}

}  // namespace zarn::chat
