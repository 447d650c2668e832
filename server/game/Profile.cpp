#include "server/game/Profile.h"

#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/account/Avatar.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/dictionaries/Configurations.h"
#include "shared/protocol/economy/FeaturePacks.h"
#include "shared/protocol/missions/MissionDescription.h"
#include "shared/protocol/session/Locale.h"
#include "shared/wire/records/RecordAccess.h"

namespace zarn::server {
namespace {

/// What every account may use.
constexpr FeaturePackEffectEnum kPacks[] = {FeaturePackEffectEnum::PvPSolo,
                                            FeaturePackEffectEnum::ChangeFaction};
constexpr int kShortestName = 3, kLongestName = 20;
constexpr int kBestResult = 1;
constexpr int kHighQuality = 30;

/// Gives a record and the objects in it an empty container wherever they have none: a client expects all
/// parts of its configuration, also those of features in which the player has done nothing.
void Complete(HolmvikSerializable& record) {
    for (const Row& field : record.recordType().Fields()) {
        if (field.What != Row::Use::Field) continue;
        void* const value = PlaceOf(record, field);
        if (IsContainer(*field.Type) && IsAbsent(*field.Type, value)) field.Type->Container->Make(value, 0);
        if (field.Type->Form == Wire::Object && ReferenceAt(value)) Complete(*ReferenceAt(value));
    }
}

Ref<AccountFactionInfo> Beginner(const Content& content, int divisionId) {
    const Ref<Division> division = content.Find<Division>(divisionId);
    return New<AccountFactionInfo>(0, division->League, division);
}

void Describe(PublicAccount& account, const StoredAccount& stored, const Content& content) {
    account.Name = stored.Name;
    account.Level = 1;
    account.AccountAvatar = New<AccountAvatar>();
    account.AccountAvatar->AvatarImage = content.Find<AvatarElement>(content.IdOf<AvatarElement>("Marshal"));
    account.AccountAvatar->AvatarFrame =
        content.Find<AvatarElement>(content.IdOf<AvatarElement>("PlainFrame"));
    account.PlayerTrigger = PlayerOnlineTriggerEnum::PLAYER_ONLINE;
    account.AccountLightFactionInfo = Beginner(content, Division::START_DIVISION_LIGHT_ID);
    account.AccountDarkFactionInfo = Beginner(content, Division::START_DIVISION_DARK_ID);
}

Ref<Account> AccountOf(const StoredAccount& stored, const Content& content) {
    const Ref<Account> account = New<Account>(stored.Id);
    Describe(*account, stored, content);
    account->AccountTutorial = New<AccountTutorial>();
    for (const FeaturePackEffectEnum effect : kPacks) {
        const Ref<FeaturePackData> pack = account->EnabledFeatures.Add(effect, New<FeaturePackData>());
        pack->EffectType = effect;
        pack->ExpireType = FeaturePackExpireEnum::Infinite;
    }
    for (const Ref<MissionDescription>& mission : content.All<MissionDescription>()) {
        if (IsOpenTo(stored, *mission))
            account->Missions->PveMissionsResult.Add(
                mission, stored.WonMissions.contains(mission->Id) ? kBestResult : 0);
    }
    return account;
}

Ref<HolmvikLocale> English() {
    const Ref<HolmvikLocale> locale = New<HolmvikLocale>();
    locale->Name = "English";
    locale->Language = LocaleEngineEnum::English;
    locale->NameIso639 = "en";
    return locale;
}

}  // namespace

bool IsOpenTo(const StoredAccount& stored, const MissionDescription& mission) {
    const auto isWon = [&](const Ref<MissionDescription>& before) {
        return stored.WonMissions.contains(before->Id);
    };
    return mission.MissionType == MissionTypeEnum::SINGLE_PLAYER &&
           std::ranges::all_of(mission.ReqMission, isWon);
}

Ref<PublicAccount> PublicAccountOf(const StoredAccount& stored, const Content& content) {
    const Ref<PublicAccount> account = New<PublicAccount>(stored.Id);
    Describe(*account, stored, content);
    Complete(*account);
    return account;
}

Ref<UserConfiguration> ConfigurationOf(const StoredAccount& stored, const Content& content) {
    const Ref<UserConfiguration> configuration = New<UserConfiguration>();
    configuration->Account = AccountOf(stored, content);
    configuration->Locale = English();
    configuration->DeviceQualityConfiguration = New<DeviceQualityConfiguration>();
    configuration->DeviceQualityConfiguration->QualityLevel = kHighQuality;
    configuration->MetaConfiguration = New<MetaConfiguration>();
    configuration->MetaConfiguration->NameMinLength = kShortestName;
    configuration->MetaConfiguration->NameMaxLength = kLongestName;
    configuration->EquipmentConfiguration = New<EquipmentConfiguration>();
    configuration->BillingConfiguration = New<BillingConfiguration>();
    configuration->AdsConfiguration = New<AdsConfiguration>();
    configuration->FriendsConfiguration = New<FriendsConfiguration>();
    configuration->ClanConfiguration = New<ClanConfiguration>();
    configuration->GroupMatchingConfiguration = New<GroupMatchingConfiguration>();
    Complete(*configuration);
    return configuration;
}

}  // namespace zarn::server
