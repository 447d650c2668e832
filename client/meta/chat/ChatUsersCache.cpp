#include "client/meta/chat/ChatUsersCache.h"

#include "client/app/sources/SessionDataSources.h"
#include "client/data/account/PersistentAvatarsRepository.h"
#include "client/data/people/AccountRelationsRepository.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/meta/chat/ChatUtils.h"
#include "client/meta/profile/OwnProfile.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/tasks/Waits.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/Avatar.h"
#include "shared/protocol/friends/AccountLookupMessages.h"

namespace zarn::chat {
namespace {

constexpr std::chrono::milliseconds ONLINE_STATUS_UPDATE_DELAY{500};
/// A server that refuses is left alone for a while.
constexpr std::chrono::seconds kPauseAfterFailure{10};
constexpr const char *kSupportFace = "Support", *kSupportFrame = "PlainFrame";

Text SpriteOf(const Ref<AvatarElement>& element) { return element ? element->Sprite : Text(); }

void Describe(ChatUser& user, const PublicAccount& account) {
    user.Name = account.Name;
    user.Order = ChatUtils::GetUserOrder(account);
    user.IsPremium = account.Premium;
    if (const Ref<AccountAvatar>& avatar = account.AccountAvatar) {
        user.FrameSpriteName = SpriteOf(avatar->AvatarFrame);
        user.AvatarSpriteName = SpriteOf(avatar->AvatarImage);
    }
}

}  // namespace

int ChatUsersCache::OwnId() const { return m.OwnAccount->Account()->Id; }

void ChatUsersCache::Initialize() {
    Subscriptions +=
        m.Relations->OnAccountRelationChanged.Subscribe([this](const AccountRelationChangeEvent& change) {
            if (const auto user = m_users.find(change.AccountId); user != m_users.end())
                user->second->IsBanned = change.NewValue == FriendRelationEnum::IGNORE;
        });
    FollowOwnProfile();
    TaskUtils::HVForgetWithCancelling(CyclicUpdateAsync(Cts.Token()));
}

void ChatUsersCache::FollowOwnProfile() {
    const auto whenSeen = [this](auto change) {
        return [this, change](const auto& value) {
            const auto own = m_users.find(OwnId());
            if (value && own != m_users.end()) change(*own->second, value);
        };
    };
    Subscriptions += m.Avatars->Avatar().Changes().Subscribe(whenSeen(
        [](ChatUser& user, const Ref<AvatarElement>& face) { user.AvatarSpriteName = face->Sprite; }));
    Subscriptions += m.Avatars->Frame().Changes().Subscribe(whenSeen(
        [](ChatUser& user, const Ref<AvatarElement>& frame) { user.FrameSpriteName = frame->Sprite; }));
    SubscribeToAllDataReady(
        [this] {
            const auto own = m_users.find(OwnId());
            if (own != m_users.end()) own->second->IsPremium = m.OwnAccount->Account()->Premium;
        },
        Cts.Token(), m.Packs);
    if (m_profile)
        Subscriptions += m_profile->ProfileName().Changes().Subscribe(
            whenSeen([](ChatUser& user, const Text& name) { user.Name = name; }));
}

Task<ChatUserPtr> ChatUsersCache::GetOrCreateChatUserAsync(int accountId, CancellationToken token) {
    ThrowIfDisposed();
    if (const auto known = m_users.find(accountId); known != m_users.end()) co_return known->second;
    const CancellationTokenSource end = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    try {
        const Ref<PublicAccount> account = co_await m.Accounts->GetAsync(accountId, end.Token());
        const bool isOnline =
            accountId == OwnId() ||
            co_await m.OnlineStatuses->GetAsync(accountId, end.Token()) == OnlineFriendsEnum::ONLINE;
        // Somebody else may have asked at the same time.
        const auto known = m_users.find(accountId);
        co_return known != m_users.end() ? known->second : Add(*account, isOnline);
    } catch (const std::exception&) {
        HVLogger::Exception("ChatUsersCache.CreateChatUserAsync::Getting account", std::current_exception());
    }
    const auto unknown = std::make_shared<ChatUser>();
    unknown->Id = accountId;
    unknown->Name = Text(ChatUtils::DEFAULT_NAME);
    unknown->IsOnline = true;
    unknown->IsBanned = m.Relations->GetAccountRelation(accountId) == FriendRelationEnum::IGNORE;
    co_return unknown;
}

ChatUserPtr ChatUsersCache::Add(const PublicAccount& account, bool isOnline) {
    const auto user = m_users[account.Id] = std::make_shared<ChatUser>();
    user->Id = account.Id;
    Describe(*user, account);
    user->IsOnline = isOnline;
    user->IsBanned = m.Relations->GetAccountRelation(account.Id) == FriendRelationEnum::IGNORE;
    return user;
}

ChatUserPtr ChatUsersCache::GetOrCreateFakeChatSupportUser() {
    ChatUserPtr& user = m_users[ChatUser::FAKE_CHAT_SUPPORT_ACCOUNT_ID];
    if (user) return user;
    user = std::make_shared<ChatUser>();
    user->Id = ChatUser::FAKE_CHAT_SUPPORT_ACCOUNT_ID;
    user->Name = Text(Localized(LocalizationStringIds::SUPPORT_CHAT));
    user->IsOnline = true;
    user->AvatarSpriteName = kSupportFace;
    user->FrameSpriteName = kSupportFrame;
    return user;
}

Task<> ChatUsersCache::PrepareAsync(Set<int> accountIds, CancellationToken token) {
    try {
        co_await m.Accounts->GetManyAsync(accountIds, token);
        co_await m.OnlineStatuses->GetManyAsync(accountIds, token);
    } catch (const std::exception&) {  // who is still unknown is asked for once more, and that is logged
    }
}

Task<> ChatUsersCache::CyclicUpdateAsync(CancellationToken token) {
    for (;;) {
        Seconds pause = ONLINE_STATUS_UPDATE_DELAY;
        Set<int> ids{Present};
        for (const auto& [id, user] : m_users) {
            if (id > 0) ids.Add(id);
        }
        try {
            for (const auto& [id, status] : co_await m.OnlineStatuses->GetManyAsync(ids, token)) {
                if (const auto user = m_users.find(id); user != m_users.end())
                    user->second->IsOnline = id == OwnId() || status == OnlineFriendsEnum::ONLINE;
            }
            ids.Remove(OwnId());  // whose changes are known at once
            for (const auto& [id, account] : co_await m.Accounts->GetManyAsync(ids, token)) {
                if (const auto user = m_users.find(id); user != m_users.end())
                    Describe(*user->second, *account);
            }
        } catch (...) {  // the cache has logged it
            token.ThrowIfCancellationRequested();
            pause = kPauseAfterFailure;
        }
        co_await Delay(pause, token, FrameClock::Real);
    }
}

}  // namespace zarn::chat
