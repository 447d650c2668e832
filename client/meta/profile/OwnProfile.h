#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "platform/values/Text.h"

namespace zarn {
class AccountDataSource;
class AccountsCacheRepository;
class AvatarViewDataFactory;
class ClanEmblemViewDataFactory;
class IPersistentPlayerClanRepository;
class Period;
class PersistentAvatarsRepository;
class PersistentClanActualNameRepository;
class PersistentFeaturePacksRepository;
class UIAvatarView;
class UIClanEmblemView;
class UIClanNameView;
class UINicknameView;
}  // namespace zarn

namespace zarn::profile {

/// The player's own name, for whoever shows it or changes it.
class ProfileRepository final : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<PersistentAvatarsRepository> Avatars;
        std::shared_ptr<IPersistentPlayerClanRepository> Clan;
        std::shared_ptr<AccountsCacheRepository> Accounts;
    };

    explicit ProfileRepository(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    /// Absent until the repository is ready.
    IReadOnlyReactiveProperty<Text>& ProfileName() const { return m_profileName; }
    /// The server has said so.
    void SetProfileName(const Text& name);

 private:
    /// Lists of players show the player as well, and ask the server again.
    void ForgetOwnRow() const;

    const Needs m;
    ReactiveProperty<Text> m_profileName;
};

/// Shows the player's own name, avatar and clan, and keeps them current.
class PlayerInfoFiller final : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<ProfileRepository> Profile;
        std::shared_ptr<PersistentAvatarsRepository> Avatars;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<PersistentClanActualNameRepository> ClanName;
        std::shared_ptr<IPersistentPlayerClanRepository> Clan;
        std::shared_ptr<AvatarViewDataFactory> AvatarLooks;
        std::shared_ptr<ClanEmblemViewDataFactory> Emblems;
    };
    struct Views {
        UINicknameView& Nickname;
        UIAvatarView& Avatar;
        UIClanNameView& ClanName;
        UIClanEmblemView* ClanEmblem = nullptr;
    };

    explicit PlayerInfoFiller(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    /// Until these subscriptions end, which is before the views do.
    void SubscribePlayerInfo(Period& whileShown, const Views& views) const;

 private:
    const Needs m;
};

}  // namespace zarn::profile
