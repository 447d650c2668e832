#include "shared/protocol/chat/ChatMessages.h"

namespace zarn {

RECORD(ChatJoinRequest, PlayerMessages, "com.holmvik.zarn.messages.chat.chatnew", 2021,
       {
           FIELD(1, ChatType),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, AccountId),
           TEXT("ChatJoinRequest{chatType=<ChatType>, accountId=<AccountId>} <Message>"),
       })

RECORD(ChatJoinAnswer, PlayerMessages, "com.holmvik.zarn.messages.chat.chatnew", 2022,
       {
           FIELD(1, ChatType),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, LastPage),
           FIELD(4, Posts),
           FIELD(5, ServerSequenceNumber),
           FIELD(6, Status),
           ANSWERS(ChatJoinRequest),
           TEXT("ChatJoinAnswer{chatType=<ChatType>, posts=<Posts>, lastPage=<LastPage>} "
                "<ConfirmationMessage>"),
       })

RECORD(ChatLeaveRequest, PlayerMessages, "com.holmvik.zarn.messages.chat.chatnew", 2023,
       {
           FIELD(1, ChatType),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           TEXT("ChatLeaveRequest{chatType=<ChatType>} <Message>"),
       })

RECORD(ChatLeaveAnswer, PlayerMessages, "com.holmvik.zarn.messages.chat.chatnew", 2024,
       {
           FIELD(1, ChatType),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(ChatLeaveRequest),
           TEXT("ChatLeaveAnswer{chatType=<ChatType>} <ConfirmationMessage>"),
       })

RECORD(ChatHistoryRequest, PlayerMessages, "com.holmvik.zarn.messages.chat.chatnew", 2019,
       {
           FIELD(1, ChatType),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, PostId),
           FIELD(4, ServerSequenceNumber),
           TEXT("ChatHistoryRequest{chatType=<ChatType>, postId=<PostId>} <Message>"),
       })

RECORD(ChatHistoryAnswer, PlayerMessages, "com.holmvik.zarn.messages.chat.chatnew", 2020,
       {
           FIELD(1, ChatType),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, LastPage),
           FIELD(4, Posts),
           FIELD(5, ServerSequenceNumber),
           FIELD(6, Status),
           ANSWERS(ChatHistoryRequest),
           TEXT("ChatHistoryAnswer{chatType=<ChatType>, posts=<Posts>, lastPage=<LastPage>} "
                "<ConfirmationMessage>"),
       })

RECORD(ChatSendPostRequest, PlayerMessages, "com.holmvik.zarn.messages.chat.chatnew", 2025,
       {
           FIELD(1, ChatType),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Text),
           FIELD(5, ReceiverId),
           TEXT("ChatSendPostRequest{chatType=<ChatType>, text=<Text>, receiverId=<ReceiverId>} "
                "<Message>"),
       })

RECORD(ChatSendPostAnswer, PlayerMessages, "com.holmvik.zarn.messages.chat.chatnew", 2026,
       {
           FIELD(1, ChatType),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(ChatSendPostRequest),
           TEXT("ChatSendPostAnswer{chatType=<ChatType>} <ConfirmationMessage>"),
       })

RECORD(ChatPostNotification, PlayerMessages, "com.holmvik.zarn.messages.chat.chatnew", 2027,
       {
           FIELD(1, ChatType),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, Post),
           FIELD(4, ServerSequenceNumber),
           FIELD(5, Status),
           FIELD(6, SenderAccountId),
           TEXT("ChatPostNotification{chatType=<ChatType>, senderAccountId=<SenderAccountId>, "
                "post=<Post>} <ConfirmationMessage>"),
       })

RECORD(ChatPostUpdateNotification, PlayerMessages, "com.holmvik.zarn.messages.chat.chatnew", 2030,
       {
           FIELD(1, ChatType),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, Delete),
           FIELD(4, NewText),
           FIELD(5, PostId),
           FIELD(6, ServerSequenceNumber),
           FIELD(7, Status),
           TEXT("ChatPostUpdateNotification{chatType=<ChatType>, postId=<PostId>, delete=<Delete>, "
                "newText=<NewText>} <ConfirmationMessage>"),
       })

RECORD(ChatUnreadCountNotification, PlayerMessages, "com.holmvik.zarn.messages.chat.chatnew", 2029,
       {
           FIELD(1, ChatType),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, Count),
           FIELD(4, ServerSequenceNumber),
           FIELD(5, Status),
           FIELD(6, AccountId),
           TEXT("ChatUnreadCountNotification{chatType=<ChatType>, count=<Count>, "
                "accountId=<AccountId>} <ConfirmationMessage>"),
       })

RECORD(ChatComplaintRequest, PlayerMessages, "com.holmvik.zarn.messages.chat.chatnew", 2031,
       {
           FIELD(1, ChatType),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, PostId),
           FIELD(4, ServerSequenceNumber),
           FIELD(5, AccountId),
           TEXT("ChatComplaintRequest{chatType=<ChatType>, postId=<PostId>, accountId=<AccountId>} "
                "<Message>"),
       })

RECORD(ChatComplaintAnswer, PlayerMessages, "com.holmvik.zarn.messages.chat.chatnew", 2032,
       {
           FIELD(1, ChatType),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(ChatComplaintRequest),
           TEXT("ChatComplaintAnswer{chatType=<ChatType>} <ConfirmationMessage>"),
       })

RECORD(ChatBanChangeNotification, PlayerMessages, "com.holmvik.zarn.messages.chat", 2018,
       {
           FIELD(1, BanEndDate),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           TEXT("ChatBanChangeNotification{banEndDate=<BanEndDate>} <Message>"),
       })

RECORD(ChangeLanguageChatRequest, PlayerMessages, "com.holmvik.zarn.messages.chat.chatnew", 2033,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, LanguageId),
           FIELD(3, ServerSequenceNumber),
           TEXT("ChangeLanguageChatRequest{languageId=<LanguageId>} <Message>"),
       })

RECORD(ChangeLanguageChatAnswer, PlayerMessages, "com.holmvik.zarn.messages.chat.chatnew", 2034,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(ChangeLanguageChatRequest),
           TEXT("ChangeLanguageChatAnswer{} <ConfirmationMessage>"),
       })

RECORD(ChatPrivateRoomsRequest, PlayerMessages, "com.holmvik.zarn.messages.chat.chatnew", 2035,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           TEXT("ChatPrivateRoomsRequest{} <Message>"),
       })

RECORD(ChatPrivateRoomsAnswer, PlayerMessages, "com.holmvik.zarn.messages.chat.chatnew", 2036,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Rooms),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(ChatPrivateRoomsRequest),
           TEXT("ChatPrivateRoomsAnswer{rooms=<Rooms>} <ConfirmationMessage>"),
       })

}  // namespace zarn
