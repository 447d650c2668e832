/*
 * Gathers what a player's row shows from the account that the server describes.
 * AccountsDataFactory makes one item for an account and leaves avatar, faction and clan emblem to
 * a factory each, while UIAccountDataLocalizeService later renews the texts in an item that
 * exists. Sprites come from shared collections by their keys.
 */
#include "client/gui/players/AccountsDataFactory.h"

#include "client/texts/Localization.h"
#include "shared/protocol/account/Avatar.h"
#include "shared/protocol/clans/Clan.h"
#include "shared/protocol/friends/AccountLookupMessages.h"

namespace zarn {

Text UIAccountItemData::ClanName() const { return PublicAccount->Clan ? PublicAccount->Clan->Name : Text(); }

AvatarViewData AvatarViewDataFactory::CreateAvatarViewData(const AccountAvatar* accountAvatar) const {
    if (!accountAvatar) return {};
    // An avatar without an image or a frame gives an empty key, for which the overload below looks
    // up no sprite.
    const auto keyOf = [](const Ref<AvatarElement>& element) { return element ? element->Sprite : Text(); };
    return CreateAvatarViewData(keyOf(accountAvatar->AvatarImage), keyOf(accountAvatar->AvatarFrame));
}

AvatarViewData AvatarViewDataFactory::CreateAvatarViewData(const Text& avatarKey,
                                                           const Text& frameKey) const {
    AvatarViewData data;
    if (avatarKey) data.AvatarIcon = m_config->GetAvatarElementSprite(avatarKey);
    if (frameKey) data.AvatarFrame = m_config->GetAvatarElementSprite(frameKey);
    // The top part belongs to the frame and is looked up by the same key, but only once the frame
    // itself has been found.
    if (data.AvatarFrame) data.AvatarFrameTop = m_config->GetAvatarElementAdditionalSprite(frameKey);
    return data;
}

// The division and its league are read without a check, so both must be there; only the rating may
// be absent. Without a localization the name stays empty while the icons are still filled in.
FactionViewData FactionInfoViewDataFactory::CreateFactionViewData(const Ref<Division>& division,
                                                                  std::optional<int> rating) const {
    return {.Division = division,
            .DivisionLocalizedName =
                m_localization ? Text(m_localization->ParseLocalizationString(division->Name)) : Text(),
            .Rating = rating,
            .LeagueIconBig = m_leaguesSprites->GetSprite(division->League->IconBig),
            .LeagueIconSmall = m_leaguesSprites->GetSprite(division->League->IconSmall)};
}

// The account and both of its faction infos must be present, whereas the avatar may be null. The
// online status is the one that the account carried when it was fetched, so whoever keeps the item
// has to renew it.
AccountItemDataPtr AccountsDataFactory::GetItemData(const Ref<PublicAccount>& account) const {
    const auto data = std::make_shared<UIAccountItemData>();
    data->PublicAccount = account;
    data->OnlineStatus = GetOnlineStatus(account->PlayerTrigger);
    data->AvatarData = m_avatars->CreateAvatarViewData(account->AccountAvatar.get());
    data->LightFactionData = m_factions->CreateFactionViewData(*account->AccountLightFactionInfo);
    data->DarkFactionData = m_factions->CreateFactionViewData(*account->AccountDarkFactionInfo);
    data->ClanEmblemData = m_emblems->CreateClanEmblemViewData(*account);
    return data;
}

// Keeps the order of the list, and an account that occurs twice gets two separate items.
std::vector<AccountItemDataPtr> AccountsDataFactory::GetItemsData(
    const List<Ref<PublicAccount>>& accountsList) const {
    std::vector<AccountItemDataPtr> items;
    for (const Ref<PublicAccount>& account : accountsList) items.push_back(GetItemData(account));
    return items;
}

// Every trigger other than PLAYER_ONLINE counts as offline.
OnlineFriendsEnum AccountsDataFactory::GetOnlineStatus(PlayerOnlineTriggerEnum onlineTriggerEnum) {
    return onlineTriggerEnum == PlayerOnlineTriggerEnum::PLAYER_ONLINE ? OnlineFriendsEnum::ONLINE
                                                                       : OnlineFriendsEnum::OFFLINE;
}

// Changes the item in place and tells nobody, so a row that shows it has to be refreshed by the
// caller. Both divisions must be set, as they are in items from GetItemData.
void UIAccountDataLocalizeService::Localize(UIAccountItemData& accountItemData) const {
    for (FactionViewData* faction : {&accountItemData.DarkFactionData, &accountItemData.LightFactionData}) {
        faction->DivisionLocalizedName = m_localization->ParseLocalizationString(faction->Division->Name);
    }
}

}  // namespace zarn
