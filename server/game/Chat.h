#pragma once
#include "server/game/GameServer.h"
#include "shared/protocol/chat/ChatRecords.h"

// The rooms of the chat, and what is written there.

namespace zarn::server {

struct KeptPost {
    int Id = 0;
    std::string Text;
    int By = 0, To = 0;  // accounts; 0 for nobody
    DateTime Date;
    bool IsFromSupport = false;
    std::vector<int> ReportedBy;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptPost, Id, Text, By, To, Date, IsFromSupport, ReportedBy)

/// The latest posts of a room, the oldest first.
struct KeptRoom {
    static constexpr std::string_view kShelf = "chatRooms";

    std::vector<KeptPost> Posts;
    int LastId = 0;

    // What residents have said here by themselves
    int Conversations = 0;
    DateTime LastConversation;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptRoom, Posts, LastId, Conversations, LastConversation)

/// An account's part in the chat.
struct KeptChat {
    static constexpr std::string_view kShelf = "chat";

    DateTime Since;                                         // the account's first day
    LocaleEngineEnum Language = LocaleEngineEnum::English;  // of the national room, and of clans to join
    DateTime BanEnd;                                        // until then it may write only in private
    std::vector<int> Partners;                              // of private rooms, the latest first
    std::map<std::string, int> Read;                        // the last post that it has seen, by the room

    // The room that it is in, if any. It is in one at a time.
    bool IsInRoom = false;
    ChatTypeEnum RoomType{};
    int RoomPartner = 0;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptChat, Since, Language, BanEnd, Partners, Read, IsInRoom,
                                                RoomType, RoomPartner)

/// A room as one of the accounts sees it that may enter it, within a step.
class OpenRoom {
 public:
    /// Absent where that account may not enter. A partner counts only for private rooms.
    static std::optional<OpenRoom> Find(GameServer& server, int accountId, ChatTypeEnum type, int partnerId);
    /// The one that the account is in.
    static std::optional<OpenRoom> Of(GameServer& server, int accountId);

    ChatTypeEnum Type() const { return m_type; }
    const KeptRoom& Room() const;
    /// So many posts before that one, or the latest for 0; and whether there are no older ones.
    std::pair<List<Ref<ChatPost>>, bool> PageBefore(std::int64_t postId) const;

    /// The account leaves any other one.
    void Enter() const;
    int CountUnread() const;
    /// Does nothing for residents, who read nothing.
    void MarkAsRead() const;
    /// Where the account has not read everything, its client is told.
    void TellUnread() const;

    /// Those who are here see it; the others hear that there is one more to read. Gives its id.
    int Post(KeptPost post) const;
    /// Only support does this. A text that is empty deletes the post.
    void Change(int postId, const std::string& text) const;
    /// Null for none.
    KeptPost* PostToEdit(std::int64_t postId) const;

 private:
    OpenRoom(GameServer& server, int accountId, ChatTypeEnum type, int partnerId, std::string name);

    KeptChat& Own() const { return m_server->Kept.Edit<KeptChat>(m_accountId); }
    KeptRoom& Edit() const;
    void LetResidentsTalk() const;
    /// Gives its id.
    int Add(KeptPost post) const;
    /// This room as everybody sees it who may enter it.
    std::vector<OpenRoom> Views() const;
    bool IsAccountHere() const;

    GameServer* m_server;
    int m_accountId;
    ChatTypeEnum m_type;
    int m_partnerId;
    std::string m_name;  // the same for all who are in it
    int m_number;
};

/// For an account that is no more: its rooms go, and so does what it has written in those of others.
void ForgetChatOf(GameServer& server, int accountId);

}  // namespace zarn::server
