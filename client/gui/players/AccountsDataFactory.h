/*
 * Declares the factories that turn protocol accounts into data for rows, and the service that
 * translates such data again. They hold only shared, constant pointers to their sources and keep
 * no items, so each call builds new data that belongs to the caller.
 */
#pragma once
#include <vector>

#include "client/gui/players/AccountViewData.h"

namespace zarn {

class Localization;

class AvatarViewDataFactory {
 public:
    explicit AvatarViewDataFactory(std::shared_ptr<AvatarElementVisualDataConfig> config)
        : m_config(std::move(config)) {}

    /// What is missing gives no sprite.
    AvatarViewData CreateAvatarViewData(const AccountAvatar* accountAvatar) const;
    // The two keys are independent: an empty one leaves out its own sprite and not the other.
    AvatarViewData CreateAvatarViewData(const Text& avatarKey, const Text& frameKey) const;

 private:
    const std::shared_ptr<AvatarElementVisualDataConfig> m_config;
};

// Describes a division with its rating, either from an account's faction info or from the two
// values directly.
class FactionInfoViewDataFactory {
 public:
    FactionInfoViewDataFactory(std::shared_ptr<LeaguesSpritesCollection> leaguesSprites,
                               Optional<Localization> localization)
        : m_leaguesSprites(std::move(leaguesSprites)), m_localization(std::move(localization)) {}

    // Unpacks the info for the overload below, so that both ways give the same result.
    FactionViewData CreateFactionViewData(const AccountFactionInfo& info) const {
        return CreateFactionViewData(info.Division, info.Rating);
    }
    FactionViewData CreateFactionViewData(const Ref<Division>& division, std::optional<int> rating) const;

 private:
    const std::shared_ptr<LeaguesSpritesCollection> m_leaguesSprites;
    // May be null, and division names are then left empty.
    const std::shared_ptr<Localization> m_localization;
};

class AccountsDataFactory {
 public:
    AccountsDataFactory(std::shared_ptr<AvatarViewDataFactory> avatars,
                        std::shared_ptr<FactionInfoViewDataFactory> factions,
                        std::shared_ptr<ClanEmblemViewDataFactory> emblems)
        : m_avatars(std::move(avatars)), m_factions(std::move(factions)), m_emblems(std::move(emblems)) {}

    // The item keeps a reference to the account instead of copying its fields, so Nickname and
    // IsPremium read from the account itself.
    AccountItemDataPtr GetItemData(const Ref<PublicAccount>& account) const;
    std::vector<AccountItemDataPtr> GetItemsData(const List<Ref<PublicAccount>>& accountsList) const;
    // Needs no factory, so other code can translate a trigger without building one.
    static OnlineFriendsEnum GetOnlineStatus(PlayerOnlineTriggerEnum onlineTriggerEnum);

 private:
    const std::shared_ptr<AvatarViewDataFactory> m_avatars;
    const std::shared_ptr<FactionInfoViewDataFactory> m_factions;
    const std::shared_ptr<ClanEmblemViewDataFactory> m_emblems;
};

// Only the division names of both factions are renewed; icons, ratings and the rest of the item
// stay as they are.
class UIAccountDataLocalizeService {
 public:
    explicit UIAccountDataLocalizeService(std::shared_ptr<Localization> localization)
        : m_localization(std::move(localization)) {}

    /// After the language has changed.
    void Localize(UIAccountItemData& accountItemData) const;

 private:
    const std::shared_ptr<Localization> m_localization;
};

}  // namespace zarn
