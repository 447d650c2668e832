#include <unicode/uchar.h>

#include "core/text/StringUtils.h"
#include "platform/values/Utf16.h"
#include "server/content/Balance.h"
#include "server/content/DictionaryFiles.h"
#include "server/game/Chat.h"
#include "server/game/GoesWithAccount.h"
#include "server/game/account/Languages.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/chat/ChatMessages.h"
#include "shared/protocol/session/Locale.h"

namespace zarn::server {
namespace {

using namespace std::chrono_literals;

constexpr int kMostLines = 8;

/// What support does next for an account that has written to it.
struct KeptSupport {
    static constexpr std::string_view kShelf = "chatSupport";

    int Step = 0;
    int PostId = 0;  // what was written last
    DateTime Since;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptSupport, Step, PostId, Since)
const GoesWithAccount<KeptSupport> kKeptSupport;

constexpr TimeSpan kBetweenSteps = 3s;

/// The room of a request; its kind must be that of the room in which the player is.
OpenRoom RoomOf(Player& player, ChatTypeEnum type) {
    std::optional<OpenRoom> room = OpenRoom::Of(player.Server, player.AccountId);
    if (!room || room->Type() != type) throw ArgumentException("The player is not in that room");
    return *std::move(room);
}

/// As others are to read it: without control characters, and with no more lines than leave room for others.
std::string Cleaned(std::string_view text) {
    std::string clean;
    for (int lines = 1; !text.empty();) {
        const char32_t character = TakeCodePoint(text);
        if (character == '\n' || character == '\r') {
            if (!clean.empty() && !clean.ends_with(' ') && !clean.ends_with('\n'))
                clean += ++lines > kMostLines ? ' ' : '\n';
        } else if (character == '\t') {
            clean += ' ';
        } else if (u_charType(static_cast<UChar32>(character)) != U_CONTROL_CHAR) {
            AppendCodePoint(clean, character);
        }
    }
    return clean;
}

/// Accounts are made in no time. Only who has been here for some days, or has won something, can have others
/// barred.
bool IsHeard(GameServer& server, int accountId) {
    const Account& account = server.Accounts.Get(accountId);
    const auto hasWon = [](const auto& result) { return result.second > 0; };
    const TimeSpan age = server.Calendar.Now() - server.Kept.Edit<KeptChat>(accountId).Since;
    return age >= server.Rules.Balance().Chat.AgeOfReporter ||
           std::ranges::any_of(account.Missions->PveMissionsResult, hasWon);
}

template <class Answer>
Ref<Answer> AnswerAbout(ChatTypeEnum type) {
    const auto answer = New<Answer>();
    answer->ChatType = type;
    return answer;
}

const AnswerTo<ChatJoinRequest> kJoinRoom([](Player& player, ChatJoinRequest& request) {
    const std::optional<OpenRoom> room =
        OpenRoom::Find(player.Server, player.AccountId, request.ChatType, request.AccountId);
    if (!room) throw ArgumentException("The player may not enter that room");
    room->Enter();
    const auto answer = AnswerAbout<ChatJoinAnswer>(request.ChatType);
    std::tie(answer->Posts, answer->LastPage) = room->PageBefore(0);
    return answer;
});

const AnswerTo<ChatLeaveRequest> kLeaveRoom([](Player& player, ChatLeaveRequest& request) {
    player.Server.Kept.Edit<KeptChat>(player.AccountId).IsInRoom = false;
    return AnswerAbout<ChatLeaveAnswer>(request.ChatType);
});

const AnswerTo<ChatHistoryRequest> kOlderPosts([](Player& player, ChatHistoryRequest& request) {
    const auto answer = AnswerAbout<ChatHistoryAnswer>(request.ChatType);
    std::tie(answer->Posts, answer->LastPage) = RoomOf(player, request.ChatType).PageBefore(request.PostId);
    return answer;
});

const AnswerTo<ChatSendPostRequest> kPost([](Player& player, ChatSendPostRequest& request) {
    GameServer& server = player.Server;
    const OpenRoom room = RoomOf(player, request.ChatType);
    const bool isPublic = room.Type() != ChatTypeEnum::Private && room.Type() != ChatTypeEnum::Support;
    const bool isBanned = server.Kept.Edit<KeptChat>(player.AccountId).BanEnd > server.Calendar.Now();
    if (isPublic && isBanned) throw ArgumentException("The player is barred from the chat");
    const auto answer = AnswerAbout<ChatSendPostAnswer>(request.ChatType);
    const std::string text = Cleaned(request.Text);
    if (StringUtils::IsBlank(text) || Utf16Length(text) > ChatPost::kLongestText) {
        answer->Status = ChatSendPostAnswer::STATUS_INVALID_TEXT;
        return answer;
    }
    room.Post({.Text = text,
               .By = player.AccountId,
               .To = server.Accounts.Exists(request.ReceiverId) ? request.ReceiverId : 0});
    if (room.Type() == ChatTypeEnum::Support && !server.Kept.Find<KeptSupport>(player.AccountId))
        server.Kept.Edit<KeptSupport>(player.AccountId).Since = server.Calendar.Now();
    return answer;
});

const AnswerTo<ChatComplaintRequest> kReport([](Player& player, ChatComplaintRequest& request) {
    GameServer& server = player.Server;
    KeptPost* const post = RoomOf(player, request.ChatType).PostToEdit(request.PostId);
    if (!post || post->By != request.AccountId || post->By == player.AccountId)
        throw ArgumentException("That account has not written that post");
    if (std::ranges::count(post->ReportedBy, player.AccountId) == 0 && IsHeard(server, player.AccountId)) {
        post->ReportedBy.push_back(player.AccountId);
        const Balance::ChatRules& rules = server.Rules.Balance().Chat;
        // The last ban was for all that had been written before.
        const bool isAtoned = post->Date < server.Kept.Edit<KeptChat>(post->By).BanEnd;
        if (std::ssize(post->ReportedBy) == rules.ReportsForBan && !isAtoned) {
            const DateTime end = server.Calendar.Now() + rules.Ban;
            server.Kept.Edit<KeptChat>(post->By).BanEnd = end;
            server.Tell(post->By, New<ChatBanChangeNotification>(end));
        }
    }
    return AnswerAbout<ChatComplaintAnswer>(request.ChatType);
});

const AnswerTo<ChangeLanguageChatRequest> kChooseLanguage([](Player& player,
                                                             ChangeLanguageChatRequest& request) {
    GameServer& server = player.Server;
    const auto language = static_cast<LocaleEngineEnum>(request.LanguageId);
    if (std::ranges::none_of(LocalesOf(server.Rules),
                             [&](const Ref<HolmvikLocale>& locale) { return locale->Language == language; }))
        throw ArgumentException("Nobody chats in that language");
    server.Kept.Edit<KeptChat>(player.AccountId).Language = language;
    OpenRoom::Find(server, player.AccountId, ChatTypeEnum::National, 0)->MarkAsRead();
    return New<ChangeLanguageChatAnswer>();
});

const AnswerTo<ChatPrivateRoomsRequest> kPrivateRooms([](Player& player, ChatPrivateRoomsRequest&) {
    const auto answer = New<ChatPrivateRoomsAnswer>();
    answer->Rooms.Clear();
    for (const int partner : player.Server.Kept.Edit<KeptChat>(player.AccountId).Partners)
        answer->Rooms.Add(partner);
    return answer;
});

/// Says that it has read the letter, answers, takes the first post away, and adds something to the answer.
/// The button comes last, so that no line moves it away from a finger.
void AnswerFromSupport(GameServer& server, int accountId) {
    KeptSupport& work = server.Kept.Edit<KeptSupport>(accountId);
    const std::optional<OpenRoom> room = OpenRoom::Find(server, accountId, ChatTypeEnum::Support, 0);
    const auto text = [&](std::string_view name) { return TextFor(server, accountId, name); };
    work.Since = server.Calendar.Now();
    switch (work.Step++) {
        case 0:
            work.PostId = room->Post({.Text = text("SupportGreeting"), .IsFromSupport = true});
            return;
        case 1:
            room->Change(std::exchange(work.PostId,
                                       room->Post({.Text = text("SupportAnswer"), .IsFromSupport = true})),
                         "");
            return;
        default:
            room->Change(work.PostId,
                         fmt::format("{}\n{}<link=\"button;Shop\">{}</link>", text("SupportAnswer"),
                                     text("SupportFarewell"), text("SupportButton")));
            server.Kept.Remove<KeptSupport>(accountId);
    }
}

/// Nobody has missed what was written before he came.
void BeginToChat(GameServer& server, Account& account) {
    if (server.Kept.Find<KeptChat>(account.Id)) return;
    KeptChat& chat = server.Kept.Edit<KeptChat>(account.Id);
    chat.Since = server.Calendar.Now();
    for (const ChatTypeEnum type : {ChatTypeEnum::Common, ChatTypeEnum::National})
        OpenRoom::Find(server, account.Id, type, 0)->MarkAsRead();
}

void TellAllUnread(Player& player) {
    KeptChat& chat = player.Server.Kept.Edit<KeptChat>(player.AccountId);
    chat.IsInRoom = false;
    for (const ChatTypeEnum type :
         {ChatTypeEnum::Common, ChatTypeEnum::National, ChatTypeEnum::Clan, ChatTypeEnum::Support}) {
        if (const auto room = OpenRoom::Find(player.Server, player.AccountId, type, 0)) room->TellUnread();
    }
    // The latest comes last, as each goes to the top of the client's list.
    for (const int partner : std::vector(chat.Partners.rbegin(), chat.Partners.rend())) {
        if (const auto room = OpenRoom::Find(player.Server, player.AccountId, ChatTypeEnum::Private, partner))
            room->TellUnread();
    }
}

const Feature kChat({
    .Packs = {FeaturePackEffectEnum::Chat},
    .OnLogon = &BeginToChat,
    .Configure =
        [](GameServer& server, UserConfiguration& configuration) {
            const auto settings = configuration.ChatConfiguration = New<ChatConfiguration>();
            const auto* const chat = server.Kept.Find<KeptChat>(configuration.Account->Id);
            if (!chat) return;
            settings->BanEndDate = chat->BanEnd;
            settings->ChatLanguage = static_cast<int>(chat->Language);
            settings->AccountIdsForPrivateRooms.Clear();
            for (const int partner : chat->Partners) settings->AccountIdsForPrivateRooms.Add(partner);
        },
    .OnMainScene = &TellAllUnread,
    .OnLeave =
        [](GameServer& server, int accountId) {
            if (server.Kept.Find<KeptChat>(accountId)) server.Kept.Edit<KeptChat>(accountId).IsInRoom = false;
        },
    .OnDelete = &ForgetChatOf,
    .OnBeat =
        [](GameServer& server) {
            for (const int id : server.Kept.All<KeptSupport>()) {
                if (server.Calendar.Now() - server.Kept.Find<KeptSupport>(id)->Since >= kBetweenSteps)
                    AnswerFromSupport(server, id);
            }
        },
});

}  // namespace
}  // namespace zarn::server
