/*
 * Turns posts of the server into chat messages, files them in the rooms and sends what the player
 * writes. New posts and support updates are tied on arrival to the current visit of a room and
 * queued; they are applied once that visit has its first page, or dropped if it is over. Unread
 * counts skip the queue. Sending does not add a message to a room itself.
 */
#include "client/meta/chat/ChatPosts.h"

#include "client/app/sources/SessionDataSources.h"
#include "client/meta/ParamNames.h"
#include "client/meta/chat/ChatMarkup.h"
#include "client/meta/chat/ChatRoomRepository.h"
#include "client/meta/chat/ChatUsersCache.h"
#include "client/meta/chat/ChatUtils.h"
#include "client/net/messages/IServerMessagesService.h"
#include "core/analytics/ClientEvents.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "core/time/TimeUtils.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/chat/ChatMessages.h"

namespace zarn::chat {

Task<ChatMessagePtr> ChatPostFactory::GetChatMessageFromChatPostAsync(Ref<ChatPost> post,
                                                                      CancellationToken token,
                                                                      bool isMessageIsPrevious) const {
    const auto message = std::make_shared<ChatMessage>();
    message->Id = post->Id;
    message->Date = TimeUtils::HVToLocalTime(post->Date);
    message->IsPrev = isMessageIsPrevious;
    // Markup is read in support posts alone. What a player types stays plain text here, even if it
    // looks like a button.
    if (post->FromSupport) {
        message->Sender = m_users->GetOrCreateFakeChatSupportUser();
        ChatMarkup markup = ReadChatMarkup(post->Text);
        message->Text = std::move(markup.Text);
        message->Buttons = std::move(markup.Buttons);
    } else {
        message->Sender = co_await m_users->GetOrCreateChatUserAsync(post->SenderAccountId, token);
        message->Text = post->Text.Str();
    }
    // Ids of 0 or less mean that the post addresses nobody, and Receiver stays null, which is what
    // IsDirect tests.
    if (post->ReceiverAccountId > 0)
        message->Receiver = co_await m_users->GetOrCreateChatUserAsync(post->ReceiverAccountId, token);
    co_return message;
}

Task<std::vector<ChatMessagePtr>> ChatPostFactory::GetChatMessagesFromChatPostsAsync(
    List<Ref<ChatPost>> posts, CancellationToken token, bool isMessageIsPrevious) const {
    // Senders and receivers are gathered first, each id once, so that the cache can prepare them
    // in a single call. The messages are then built one after another, which keeps the order of
    // the posts.
    Set<int> ids{Present};
    for (const Ref<ChatPost>& post : posts) {
        for (const int id : {post->ReceiverAccountId, post->SenderAccountId}) {
            if (id > 0) ids.Add(id);
        }
    }
    co_await m_users->PrepareAsync(ids, token);
    std::vector<ChatMessagePtr> messages;
    for (const Ref<ChatPost>& post : posts)
        messages.push_back(co_await GetChatMessageFromChatPostAsync(post, token, isMessageIsPrevious));
    co_return messages;
}

void ChatNotificationsHandler::Initialize() {
    const CancellationToken token = Cts.Token();
    m.Messages->Subscribe<ChatPostNotification>([this](ChatPostNotification& news) { Take(news); }, token);
    m.Messages->Subscribe<ChatPostUpdateNotification>(
        [this](ChatPostUpdateNotification& news) {
            if (news.ChatType == ChatTypeEnum::Support) return Take(news);
            // Updates for other rooms are logged and dropped, so each update in the queue belongs
            // to the support room.
            HVLogger::Error("Post update is available only in support chat",
                            {{CEParamNameS::RoomType, news.ChatType}});
        },
        token);
    m.Messages->Subscribe<ChatUnreadCountNotification>(
        [this](const ChatUnreadCountNotification& news) {
            m.Rooms->SetUnreadMessagesCount(ChatRoomData(news.ChatType, news.AccountId), news.Count);
        },
        token);
    // The loop runs until the handler's token is cancelled; nobody waits for it.
    TaskUtils::HVForgetWithCancelling(
        ForEach(m_news.ReadAll(token), [this](News news) { return HandleAsync(std::move(news)); }));
}

/// The room is that in which the player is now, whatever he does until the message can be shown.
void ChatNotificationsHandler::Take(Message& message) {
    // The visit is stored with the message because the player may change rooms before the queue
    // gets to it. Without a visit the news is dropped.
    if (const auto& visit = m.Visits->Visit()) {
        m_news.Write({visit, &message});
    } else {
        HVLogger::Info(
            "ChatNotificationsHandler.OnChatPostNotificationAsync::No chat room is active. Ignoring "
            "notification...");
    }
}

Task<> ChatNotificationsHandler::HandleAsync(News news) {
    const CancellationToken token = Cts.Token();
    // This reference stays valid across the waits, since the coroutine holds its own copy of the
    // news and with it a share of the visit.
    const ChatVisit& visit = *news.Visit;
    try {
        // The posts that were there before come first.
        co_await WaitUntil([&visit] { return visit.HasFirstPage || visit.IsOver; }, token);
        // The wait also ends when the visit does, perhaps without a first page. The post would
        // then have no room to go to.
        if (visit.IsOver) co_return;
        if (const auto* const post = dynamic_cast<const ChatPostNotification*>(news.What.get())) {
            co_await OnChatPostNotificationAsync(visit, *post);
        } else {
            // The cast needs no check: Take is called for these two types of message and no
            // others.
            OnChatPostUpdateNotification(static_cast<const ChatPostUpdateNotification&>(*news.What));
        }
    } catch (...) {
        // Cancellation goes on to the loop and ends it. Other failures are logged here, so one bad
        // post does not stop those behind it.
        token.ThrowIfCancellationRequested();
        HVLogger::Exception("ChatNotificationsHandler.OnChatPostNotificationAsync", std::current_exception());
    }
}

Task<> ChatNotificationsHandler::OnChatPostNotificationAsync(const ChatVisit& visit,
                                                             const ChatPostNotification& news) {
    const ChatMessagePtr message =
        co_await m.Posts->GetChatMessageFromChatPostAsync(news.Post, Cts.Token(), false);
    // Looking up the author may take a while, in which the player can leave the room, so the visit
    // is checked a second time.
    if (!visit.IsOver) m.Rooms->AddChatMessage(visit.Room, message);
}

void ChatNotificationsHandler::OnChatPostUpdateNotification(const ChatPostUpdateNotification& news) const {
    const ChatRoomData support(ChatTypeEnum::Support);
    try {
        // A deletion carries no text to read, so it is handled first. Both calls throw
        // ChatPostNotFoundException if the support room does not hold the post.
        if (news.Delete) return m.Rooms->DeleteChatMessage(support, news.PostId);
        ChatMarkup markup = ReadChatMarkup(news.NewText);
        m.Rooms->UpdateChatMessage(support, news.PostId, std::move(markup.Text), std::move(markup.Buttons));
    } catch (const std::exception&) {
        HVLogger::Exception("ChatNotificationsHandler.OnChatPostUpdateNotification:: Exception",
                            std::current_exception());
    }
}

Task<SendMessageStatus> ChatSendMessageService::SendChatMessageAsync(std::optional<ChatRoomData> room,
                                                                     std::string input,
                                                                     CancellationToken token,
                                                                     int receiverAccountId) {
    if (!room) co_return SendMessageStatus::IncorrectRoom;
    ChatUserPtr receiver;
    if (receiverAccountId > 0)
        receiver = co_await m.Users->GetOrCreateChatUserAsync(receiverAccountId, token);
    std::string_view text = input;
    // An appeal means that the text still begins with the receiver's name. That beginning is cut
    // off, and the receiver's id travels in the request instead. If the player has removed the
    // name, the post goes out unaddressed.
    const bool isAppeal = receiver && ChatUtils::IsAppealMessage(receiver->Name.Value(), text);
    if (isAppeal) text.remove_prefix(ChatUtils::GetAppealStr(receiver->Name.Value()).size());
    std::string message = ChatUtils::NormalizeMessage(text);
    // The check comes after the cut and the normalizing, so an appeal with nothing behind it is
    // judged by the rest alone.
    if (!ChatUtils::CheckMessage(message)) co_return SendMessageStatus::IncorrectMessage;
    // SendAsync runs on the token of the service. If the caller gives up, the request goes on and
    // may still be confirmed and reported.
    co_return co_await WithCancellation(SendAsync(*room, std::move(message), receiver, isAppeal), token);
}

Task<SendMessageStatus> ChatSendMessageService::SendAsync(ChatRoomData room, std::string text,
                                                          ChatUserPtr receiver, bool isAppeal) {
    const auto request = New<ChatSendPostRequest>();
    request->ChatType = room.ChatType;
    request->Text = text;
    // Reading the receiver is allowed here because isAppeal is true only where there is one.
    request->ReceiverId = isAppeal ? receiver->Id : 0;
    const auto answer = co_await m.Messages->Ask(request, Cts.Token());
    // A refused message leaves before the event, so analytics counts just those that the server
    // took.
    if (!answer->Confirm()) co_return SendMessageStatus::Refused;

    ParamsPairList parameters{{CEParamNameS::Message, text},
                              {CEParamNameS::Type, "Text"},
                              {CEParamNameS::RoomType, room.ChatType},
                              {CEParamNameS::PlayerName, m.OwnAccount->Account()->Name},
                              {CEParamNameI::RoomId, room.ReceiverAccountId}};
    // The event names the receiver even if the post did not address him, as it goes by whom the
    // player was answering.
    if (receiver) {
        parameters.Add(CEParamNameI::ReceiverId, receiver->Id);
        parameters.Add(CEParamNameS::ReceiverName, receiver->Name.Value());
    }
    m.Events->SendSocialEvent(ClientEventName::ChatMessage, std::move(parameters));
    co_return SendMessageStatus::Correct;
}

}  // namespace zarn::chat
