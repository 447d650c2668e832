/*
 * Creates accounts, fills what they lack, and builds the views of them that leave the server.
 * Complete works on the account itself, while PublicAccountOf, LoadoutOf and ConfigurationOf hand
 * out deep copies, so that what is added for a reader does not get into the stored account.
 * ConfigurationOf starts from a loadout, adds packs, open missions and locale, lets the features
 * configure their parts, and fills empty containers last.
 */
#include "server/game/account/Profile.h"

#include "core/tasks/SafeInvoke.h"
#include "server/content/Balance.h"
#include "server/game/GameServer.h"
#include "server/game/Ladder.h"
#include "server/game/account/Campaign.h"
#include "server/game/account/Languages.h"
#include "server/game/account/Packs.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/account/Avatar.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/dictionaries/Configurations.h"
#include "shared/protocol/economy/FeaturePacks.h"
#include "shared/protocol/missions/MissionDescription.h"
#include "shared/protocol/session/Locale.h"
#include "shared/wire/records/RecordAccess.h"
#include "shared/wire/records/RecordGraph.h"

namespace zarn::server {
namespace {

constexpr int kHighQuality = 30;

/// Gives a record and the objects in it an empty container wherever they have none: a client expects all
/// parts of its configuration, also those of features in which the player has done nothing.
void FillContainers(HolmvikSerializable& record) {
    // Only absent containers are made, so those with contents stay as they are. The walk goes down
    // through fields of the form Wire::Object and keeps no list of visited records, so these
    // objects must not lead back to themselves.
    for (const Row& field : record.recordType().Fields()) {
        if (field.What != Row::Use::Field) continue;
        void* const value = PlaceOf(record, field);
        if (IsContainer(*field.Type) && IsAbsent(*field.Type, value)) field.Type->Container->Make(value, 0);
        if (field.Type->Form == Wire::Object && ReferenceAt(value)) FillContainers(*ReferenceAt(value));
    }
}

void CompleteLadder(AccountFactionInfo& standing, int startDivision, const Content& rules) {
    // If either part is missing, the standing goes back to the start division before Place is
    // called with the rating it already has. A complete standing is left alone.
    if (standing.Division && standing.League) return;
    standing.Division = rules.Find<Division>(startDivision);
    Place(standing, standing.Rating, rules);
}

bool IsNoEntity(const HolmvikSerializable& record) { return record.recordType().Form != Wire::Entity; }

}  // namespace

Ref<Account> NewAccount(int id, std::string name, const Content& rules) {
    const Ref<Account> account = New<Account>(id);
    account->Name = std::move(name);
    account->Level = 1;
    Complete(*account, rules);
    return account;
}

// Sets only what is missing, so it can be called again on an account that is already complete.
// Both faction standings must exist beforehand, because they are dereferenced here and not
// created.
void Complete(Account& account, const Content& rules) {
    // The avatar has to exist before the next lines take references to its image and frame.
    if (!account.AccountAvatar) account.AccountAvatar = New<AccountAvatar>();
    Ref<AvatarElement>& image = account.AccountAvatar->AvatarImage;
    Ref<AvatarElement>& frame = account.AccountAvatar->AvatarFrame;
    if (!image) image = rules.Find<AvatarElement>(rules.Balance().Beginning.Face);
    if (!frame) frame = rules.Find<AvatarElement>(rules.Balance().Beginning.Frame);
    if (!account.AccountTutorial) account.AccountTutorial = New<AccountTutorial>();
    CompleteLadder(*account.AccountLightFactionInfo, Division::START_DIVISION_LIGHT_ID, rules);
    CompleteLadder(*account.AccountDarkFactionInfo, Division::START_DIVISION_DARK_ID, rules);
    // Comes last so that it also reaches the avatar and the tutorial made above.
    FillContainers(account);
}

Ref<PublicAccount> PublicAccountOf(GameServer& server, int accountId) {
    const Account& account = server.Accounts.Get(accountId);
    // This first copy still shares the objects it refers to with the stored account, so only its
    // own plain fields are set before the deep copy.
    const Ref<PublicAccount> shown = New<PublicAccount>(account);
    shown->Premium = PackOf(server, account, FeaturePackEffectEnum::Premium) != nullptr;
    shown->PlayerTrigger = server.IsOnline(accountId) ? PlayerOnlineTriggerEnum::PLAYER_ONLINE
                                                      : PlayerOnlineTriggerEnum::PLAYER_OFFLINE;
    const Ref<PublicAccount> copy = DeepCopy(shown, IsNoEntity);
    // The victories are written to the standings of the deep copy; on those of the first copy they
    // would land in the stored account. They are worked out from the full account, which has the
    // mission results.
    for (const auto& [info, faction] : {std::pair(copy->AccountLightFactionInfo, FactionEnum::LIGHT),
                                        {copy->AccountDarkFactionInfo, FactionEnum::DARK}})
        info->CompletedCampaignMissionsIdsByChapterIds = LastVictoriesOf(account, faction, server.Rules);
    return copy;
}

Ref<Account> LoadoutOf(const Account& account) {
    // The cast holds because the copied record is an Account.
    return boost::static_pointer_cast<Account>(DeepCopy(account, IsNoEntity));
}

Ref<UserConfiguration> ConfigurationOf(GameServer& server, int accountId) {
    const Ref<UserConfiguration> configuration = New<UserConfiguration>();
    // Everything below changes this copy and not the stored account.
    const Ref<Account> account = LoadoutOf(server.Accounts.Get(accountId));
    account->PlayerTrigger = PlayerOnlineTriggerEnum::PLAYER_ONLINE;
    account->EnabledFeatures = PacksOf(server, *account)->EnabledFeatures;
    // An open mission without a result is listed with 0. As HasWon does not count 0, entries added
    // on the way open nothing further: if A is won, B after A gets 0, but C after B stays closed.
    for (const Ref<MissionDescription>& mission : server.Rules.All<MissionDescription>()) {
        // A client takes the arena's tutorial for done as soon as it is on this list.
        if (IsOpenTo(*account, *mission) && !IsArenaTutorial(*mission) &&
            !account->Missions->PveMissionsResult.Contains(mission))
            account->Missions->PveMissionsResult.Add(mission, 0);
    }
    if (server.HasTesters) account->Tester = AccountTesterEnum::TESTER;
    configuration->Account = account;
    configuration->Locale = LocaleOf(server, accountId);
    // The parts are created before the features run, so that each Configure finds them in place.
    configuration->DeviceQualityConfiguration = New<DeviceQualityConfiguration>();
    configuration->DeviceQualityConfiguration->QualityLevel = kHighQuality;
    configuration->MetaConfiguration = New<MetaConfiguration>();
    configuration->EquipmentConfiguration = New<EquipmentConfiguration>();
    configuration->BillingConfiguration = New<BillingConfiguration>();
    configuration->AdsConfiguration = New<AdsConfiguration>();
    configuration->FriendsConfiguration = New<FriendsConfiguration>();
    configuration->ClanConfiguration = New<ClanConfiguration>();
    configuration->GroupMatchingConfiguration = New<GroupMatchingConfiguration>();
    for (const FeatureParts& feature : Feature::All()) {
        if (feature.Configure)
            HVSafeInvoke([&] { feature.Configure(server, *configuration); }, feature.Place);
    }
    // Has to follow the features, since it fills whatever containers they have left absent.
    FillContainers(*configuration);
    return configuration;
}

}  // namespace zarn::server
