/*
 * Keeps the chat's rooms and posts in the store and brings new posts to the players who may see
 * them. NameOf turns an account, a type and a partner into a room's name, NumberOf turns that name
 * into the number under which the room is stored, and an OpenRoom joins the room with one
 * account's view of it. Post adds to the room and then goes through Views: who is in the room gets
 * the post, the others a count of unread ones. Making an OpenRoom may itself add posts, since its
 * constructor lets residents talk.
 */
#include "server/game/Chat.h"

#include "server/content/Conversation.h"
#include "server/content/DictionaryFiles.h"
#include "server/game/Relations.h"
#include "server/game/Residents.h"
#include "shared/protocol/account/PublicAccount.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/chat/ChatMessages.h"
#include "shared/protocol/clans/Clan.h"
#include "shared/protocol/session/Locale.h"

namespace zarn::server {
namespace {

constexpr int kPostsOnAPage = 30;
constexpr std::size_t kPostsKept = 200;
constexpr TimeSpan kBetweenPhrases = std::chrono::minutes(17), kQuietBefore = std::chrono::hours(2);

/// The numbers of the rooms, by their names; there is one such list.
struct KeptRoomNumbers {
    static constexpr std::string_view kShelf = "chatRoomNumbers";
    std::map<std::string, int> Numbers;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptRoomNumbers, Numbers)

std::string PrivateRoomOf(int accountId, int partnerId) {
    // The smaller id comes first so that both sides get one room: 12 with 7 and 7 with 12 both
    // give "Private 7 12".
    return fmt::format("Private {} {}", std::min(accountId, partnerId), std::max(accountId, partnerId));
}
std::string SupportRoomOf(int accountId) { return fmt::format("Support {}", accountId); }

/// Empty where the account may not enter.
std::string NameOf(GameServer& server, int accountId, ChatTypeEnum type, int partnerId) {
    switch (type) {
        case ChatTypeEnum::Common:
            return "Common";
        case ChatTypeEnum::National: {
            const auto* const chat = server.Kept.Find<KeptChat>(accountId);
            return fmt::format("National {}", static_cast<int>(chat ? chat->Language : KeptChat().Language));
        }
        case ChatTypeEnum::Clan: {
            if (!server.Accounts.Exists(accountId)) return "";  // deleted, but its part in the chat is kept
            const Ref<PublicClanInfo>& clan = server.Accounts.Get(accountId).Clan;
            return clan ? fmt::format("Clan {}", clan->Id) : "";
        }
        case ChatTypeEnum::Private:
            if (partnerId == accountId || !server.Accounts.Exists(partnerId)) return "";
            return PrivateRoomOf(accountId, partnerId);
        case ChatTypeEnum::Support:
            return SupportRoomOf(accountId);
        case ChatTypeEnum::Lobby:
            break;
    }
    return "";
}

int NumberOf(GameServer& server, const std::string& room) {
    if (const auto* const known = server.Kept.Find<KeptRoomNumbers>(1)) {
        if (const auto found = known->Numbers.find(room); found != known->Numbers.end()) return found->second;
    }
    return server.Kept.Edit<KeptRoomNumbers>(1).Numbers[room] = server.Kept.NextNumber<KeptRoom>();
}

Ref<ChatPost> Described(const KeptPost& post) {
    const auto described = New<ChatPost>(post.Id, post.Text, post.Date);
    described->SenderAccountId = post.By;
    described->ReceiverAccountId = post.To;
    described->FromSupport = post.IsFromSupport;
    return described;
}

}  // namespace

// m_number is worked out from m_name, so m_name must stay declared before it. A new room is stored
// before LetResidentsTalk, because Room() dereferences what Find gives. Outside private rooms the
// partner is -1, whatever the caller gave.
OpenRoom::OpenRoom(GameServer& server, int accountId, ChatTypeEnum type, int partnerId, std::string name)
    : m_server(&server),
      m_accountId(accountId),
      m_type(type),
      m_partnerId(type == ChatTypeEnum::Private ? partnerId : -1),
      m_name(std::move(name)),
      m_number(NumberOf(server, m_name)) {
    if (!server.Kept.Find<KeptRoom>(m_number)) Edit();
    LetResidentsTalk();
}

std::optional<OpenRoom> OpenRoom::Find(GameServer& server, int accountId, ChatTypeEnum type, int partnerId) {
    std::string name = NameOf(server, accountId, type, partnerId);
    if (name.empty()) return std::nullopt;
    return OpenRoom(server, accountId, type, partnerId, std::move(name));
}

// Only the type and the partner are stored, so the name is worked out anew: who entered the room
// of clan 3 and now belongs to clan 5 is in "Clan 5", and who has no clan any more is in none.
std::optional<OpenRoom> OpenRoom::Of(GameServer& server, int accountId) {
    const auto* const chat = server.Kept.Find<KeptChat>(accountId);
    if (!chat || !chat->IsInRoom) return std::nullopt;
    return Find(server, accountId, chat->RoomType, chat->RoomPartner);
}

const KeptRoom& OpenRoom::Room() const { return *m_server->Kept.Find<KeptRoom>(m_number); }
KeptRoom& OpenRoom::Edit() const { return m_server->Kept.Edit<KeptRoom>(m_number); }

/// Rooms that are open to everybody have seen some talk before the first player comes, and see more each day.
/// It interrupts nobody, and is no news for who has read all that was there.
void OpenRoom::LetResidentsTalk() const {
    if (m_type != ChatTypeEnum::Common && m_type != ChatTypeEnum::National) return;
    const DateTime now = m_server->Calendar.Now();
    // Left as it is, a time later than now would give a negative difference below, which is less
    // than a day, and the residents would stay silent until the clock had caught up.
    if (Room().LastConversation > now) m_server->Calendar.CorrectStart(Edit().LastConversation);
    if (now - Room().LastConversation < Calendar::kDay) return;
    const DateTime lastPost = Room().Posts.empty() ? DateTime() : Room().Posts.back().Date;
    if (lastPost <= now && now - lastPost < kQuietBefore) return;

    const std::vector<Conversation> conversations = ReadConversations(m_server->Rules);
    if (conversations.empty()) return;
    KeptRoom& room = Edit();
    const int lastBefore = room.LastId;
    // The room's own counter goes round: with three conversations, the counts 0, 1, 2, 3 choose 0,
    // 1, 2, 0.
    const Conversation& phrases = conversations.at(room.Conversations++ % conversations.size());
    // Must be set before Views() below: that makes further OpenRooms of this room, whose
    // constructors come here again and stop at the check for a day.
    room.LastConversation = now;
    const List<Ref<HolmvikLocale>> locales = LocalesOf(m_server->Rules);
    for (int i = 0; i < std::ssize(phrases); ++i) {
        const Phrase& phrase = phrases[i];
        // In the room of all languages each speaks the own one.
        Text language = locales[i % locales.Count()]->NameIso639;
        for (const Ref<HolmvikLocale>& locale : locales) {
            if (m_type == ChatTypeEnum::National &&
                fmt::format("National {}", static_cast<int>(locale->Language)) == m_name)
                language = locale->NameIso639;
        }
        const auto text = phrase.Texts.find(language.Str());
        const int author = ResidentNamed(*m_server, phrase.By);
        if (text == phrase.Texts.end() || !author) continue;
        // After some days they say it again, and nobody is to read it twice.
        std::erase_if(room.Posts,
                      [&](const KeptPost& post) { return post.By == author && post.Text == text->second; });
        // The oldest comes first: four phrases are dated 68, 51, 34 and 17 minutes ago. Seven
        // reach back 119 minutes, which still fits into the two quiet hours.
        const auto age = kBetweenPhrases * (std::ssize(phrases) - i);
        Add({.Text = text->second, .By = author, .Date = now - age});
    }
    for (const OpenRoom& view : Views()) {
        // Who has no mark for this room counts as 0, which equals lastBefore where nothing was
        // ever posted.
        if (view.Own().Read[m_name] == lastBefore) view.MarkAsRead();
    }
}

int OpenRoom::Add(KeptPost post) const {
    // Ids go up by one and posts are added at the end, so Posts stays sorted by Id, as the binary
    // search in PageBefore needs. LastId does not go down when posts are deleted, so a room gives
    // no id twice. The 201st post pushes out the oldest.
    KeptRoom& room = Edit();
    post.Id = ++room.LastId;
    room.Posts.push_back(std::move(post));
    if (room.Posts.size() > kPostsKept) room.Posts.erase(room.Posts.begin());
    return room.LastId;
}

std::pair<List<Ref<ChatPost>>, bool> OpenRoom::PageBefore(std::int64_t postId) const {
    const std::vector<KeptPost>& posts = Room().Posts;
    // This finds the first post with that id or a later one, so it works even where the post
    // itself is gone. With ids 1 to 50, before 41 come 11 to 40 and older ones remain; before 11
    // come 1 to 10, and the flag is true.
    const auto end = postId > 0 ? std::ranges::lower_bound(posts, postId, {}, &KeptPost::Id) : posts.end();
    const auto begin = end - std::min<std::ptrdiff_t>(end - posts.begin(), kPostsOnAPage);
    List<Ref<ChatPost>> page{Present};
    for (auto post = begin; post != end; ++post) page.Add(Described(*post));
    return {page, begin == posts.begin()};
}

void OpenRoom::Enter() const {
    KeptChat& chat = Own();
    chat.IsInRoom = true;
    chat.RoomType = m_type;
    chat.RoomPartner = m_partnerId;
    MarkAsRead();
}

int OpenRoom::CountUnread() const {
    // Ids start at 1, so 0 means that nothing is read yet. Posts that Add has pushed out of the
    // room count no longer.
    int last = 0;
    if (const auto* const chat = m_server->Kept.Find<KeptChat>(m_accountId)) {
        if (const auto read = chat->Read.find(m_name); read != chat->Read.end()) last = read->second;
    }
    return static_cast<int>(std::ranges::count_if(Room().Posts, [&](const KeptPost& post) {
        return post.Id > last && post.By != m_accountId &&
               RelationOf(*m_server, m_accountId, post.By) != FriendRelationEnum::IGNORE;
    }));
}

void OpenRoom::MarkAsRead() const {
    // The check keeps residents without a record: Own() would make one, and Views() takes accounts
    // with a record for readers.
    if (m_server->Kept.Find<KeptChat>(m_accountId)) Own().Read[m_name] = Room().LastId;
}

void OpenRoom::TellUnread() const {
    Player* const player = m_server->PlayerOf(m_accountId);
    const int count = CountUnread();
    if (!player || count == 0) return;
    const auto news = New<ChatUnreadCountNotification>(count);
    news->ChatType = m_type;
    news->AccountId = m_partnerId;
    player->TellIfThere(news);
}

bool OpenRoom::IsAccountHere() const {
    const Player* const player = m_server->PlayerOf(m_accountId);
    const auto* const chat = m_server->Kept.Find<KeptChat>(m_accountId);
    // For the other types the account and the type settle the room, so only a private one needs
    // its partner compared.
    return player && player->IsInMainScene && chat && chat->IsInRoom && chat->RoomType == m_type &&
           (m_type != ChatTypeEnum::Private || chat->RoomPartner == m_partnerId);
}

std::vector<OpenRoom> OpenRoom::Views() const {
    std::vector<OpenRoom> views;
    if (m_type == ChatTypeEnum::Private) {
        views = {*this, OpenRoom(*m_server, m_partnerId, m_type, m_accountId, m_name)};
    } else {
        for (const int id : m_server->Kept.All<KeptChat>()) {
            if (NameOf(*m_server, id, m_type, 0) == m_name)
                views.push_back(OpenRoom(*m_server, id, m_type, 0, m_name));
        }
    }
    // A resident reads nothing.
    std::erase_if(views,
                  [this](const OpenRoom& view) { return !m_server->Kept.Find<KeptChat>(view.m_accountId); });
    return views;
}

int OpenRoom::Post(KeptPost post) const {
    post.Date = m_server->Calendar.Now();
    // Add takes a copy, so post stays whole for the news below. The id and the date that the
    // caller gave are replaced.
    post.Id = Add(post);
    for (const OpenRoom& view : Views()) {
        if (m_type == ChatTypeEnum::Private) {
            std::vector<int>& partners = view.Own().Partners;
            // Moves the partner to the front without a duplicate: 5, 9, 7 becomes 7, 5, 9 after a
            // post with 7.
            std::erase(partners, view.m_partnerId);
            partners.insert(partners.begin(), view.m_partnerId);
        }
        if (!view.IsAccountHere()) {
            view.TellUnread();
            continue;
        }
        view.MarkAsRead();
        const auto news = New<ChatPostNotification>(Described(post), m_type);
        news->SenderAccountId = post.By;
        m_server->PlayerOf(view.m_accountId)->TellIfThere(news);
    }
    return post.Id;
}

KeptPost* OpenRoom::PostToEdit(std::int64_t postId) const {
    // The pointer given leads into Posts, and holds only until posts are added to that room or
    // removed from it.
    std::vector<KeptPost>& posts = Edit().Posts;
    const auto found = std::ranges::find(posts, postId, &KeptPost::Id);
    return found == posts.end() ? nullptr : &*found;
}

void OpenRoom::Change(int postId, const std::string& text) const {
    KeptPost* const post = PostToEdit(postId);
    if (!post) return;
    post->Text = text;
    // After this erasure the pointer post must not be used, so the news below is made from the
    // arguments.
    if (text.empty()) std::erase_if(Edit().Posts, [&](const KeptPost& one) { return one.Id == postId; });
    if (!IsAccountHere()) return;
    const auto news = New<ChatPostUpdateNotification>();
    news->ChatType = m_type;
    news->PostId = postId;
    news->Delete = text.empty();
    news->NewText = text;
    m_server->PlayerOf(m_accountId)->TellIfThere(news);
}

void ForgetChatOf(GameServer& server, int accountId) {
    Store& kept = server.Kept;
    std::vector<std::string> ownRooms{SupportRoomOf(accountId)};
    for (const int id : kept.All<KeptChat>()) {
        if (std::ranges::count(kept.Find<KeptChat>(id)->Partners, accountId) == 0) continue;
        std::erase(kept.Edit<KeptChat>(id).Partners, accountId);
    }
    // Its partners must be read before its record goes, as the names of its private rooms come
    // from them.
    if (const auto* const chat = kept.Find<KeptChat>(accountId)) {
        for (const int partner : chat->Partners) ownRooms.push_back(PrivateRoomOf(accountId, partner));
    }
    kept.Remove<KeptChat>(accountId);

    auto& numbers = kept.Edit<KeptRoomNumbers>(1).Numbers;
    for (const std::string& room : ownRooms) {
        // extract takes the name out of the list and gives its number, or nothing where there was
        // no such room. A later room of that name gets a new number.
        if (const auto number = numbers.extract(room)) kept.Remove<KeptRoom>(number.mapped());
    }
    const auto isConcerned = [accountId](const KeptPost& post) {
        return post.By == accountId || post.To == accountId;
    };
    for (const int number : kept.All<KeptRoom>()) {
        if (std::ranges::none_of(kept.Find<KeptRoom>(number)->Posts, isConcerned)) continue;
        std::vector<KeptPost>& posts = kept.Edit<KeptRoom>(number).Posts;
        std::erase_if(posts, [accountId](const KeptPost& post) { return post.By == accountId; });
        for (KeptPost& post : posts) {
            if (post.To == accountId) post.To = 0;
        }
    }
}

}  // namespace zarn::server
