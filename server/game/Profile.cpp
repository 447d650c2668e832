#include "server/game/Profile.h"

#include "server/content/DictionaryFiles.h"
#include "server/game/GoesWithAccount.h"
#include "server/game/Ladder.h"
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
    for (const Row& field : record.recordType().Fields()) {
        if (field.What != Row::Use::Field) continue;
        void* const value = PlaceOf(record, field);
        if (IsContainer(*field.Type) && IsAbsent(*field.Type, value)) field.Type->Container->Make(value, 0);
        if (field.Type->Form == Wire::Object && ReferenceAt(value)) FillContainers(*ReferenceAt(value));
    }
}

void CompleteLadder(AccountFactionInfo& place, int startDivision, const Content& rules) {
    if (!place.Division) place.Division = rules.Find<Division>(startDivision);
    if (!place.League) place.League = place.Division->League;
}

/// The last mission that was won in each chapter, for others to see.
Map<int, int> CampaignOf(const Account& account, FactionEnum faction, const Content& rules) {
    std::vector<Ref<Chapter>> chapters = rules.All<Chapter>();
    std::ranges::stable_sort(chapters, {}, &Chapter::Order);
    Map<int, int> won{Present};
    for (const Ref<Chapter>& chapter : chapters) {
        for (const Ref<MissionDescription>& mission : chapter->Missions) {
            if (chapter->FactionEnum == faction && HasWon(account, *mission))
                won.Set(chapter->Id, mission->Id);
        }
    }
    return won;
}

bool IsNoEntity(const HolmvikSerializable& record) { return record.recordType().Form != Wire::Entity; }

/// In which the player reads the game.
struct KeptLanguage {
    static constexpr std::string_view kShelf = "languages";
    LocaleEngineEnum Language = LocaleEngineEnum::English;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptLanguage, Language)
const GoesWithAccount<KeptLanguage> kKeptLanguage;

Ref<HolmvikLocale> LocaleFor(GameServer& server, int accountId) {
    const auto* const kept = server.Kept.Find<KeptLanguage>(accountId);
    const LocaleEngineEnum language = kept ? kept->Language : LocaleEngineEnum::English;
    const List<Ref<HolmvikLocale>> locales = LocalesOf(server.Rules);
    const auto found = std::ranges::find(locales, language, &HolmvikLocale::Language);
    return found != locales.end() && HasTexts(language, server.Rules) ? *found : locales[0];
}

}  // namespace

LocaleEngineEnum LanguageOf(GameServer& server, int accountId) {
    return LocaleFor(server, accountId)->Language;
}

void RememberLanguage(GameServer& server, int accountId, LocaleEngineEnum language) {
    const auto* const kept = server.Kept.Find<KeptLanguage>(accountId);
    if (kept ? kept->Language != language : language != LocaleEngineEnum::English)
        server.Step([&] { server.Kept.Edit<KeptLanguage>(accountId).Language = language; });
}

bool HasWon(const Account& account, const MissionDescription& mission) {
    const int* const result =
        account.Missions->PveMissionsResult.Find(&const_cast<MissionDescription&>(mission));
    return result && *result > 0;
}

bool IsOpenTo(const Account& account, const MissionDescription& mission) {
    return mission.MissionType == MissionTypeEnum::SINGLE_PLAYER &&
           std::ranges::all_of(mission.ReqMission, [&](const Ref<MissionDescription>& before) {
               return HasWon(account, *before);
           });
}

bool IsArenaTutorial(const MissionDescription& mission) {
    return mission.BattleType && mission.BattleType->Id == BattleType::ARENA_TUTORIAL;
}

bool HasFinishedArenaTutorial(const Account& account, const Content& rules) {
    std::vector<Ref<MissionDescription>> tutorials = rules.All<MissionDescription>();
    std::erase_if(tutorials, [](const auto& mission) { return !IsArenaTutorial(*mission); });
    return tutorials.empty() ||
           std::ranges::any_of(tutorials, [&](const auto& mission) { return HasWon(account, *mission); });
}

Ref<Account> NewAccount(int id, std::string name, const Content& rules) {
    const Ref<Account> account = New<Account>(id);
    account->Name = std::move(name);
    account->Level = 1;
    Complete(*account, rules);
    return account;
}

void Complete(Account& account, const Content& rules) {
    if (!account.AccountAvatar) account.AccountAvatar = New<AccountAvatar>();
    Ref<AvatarElement>& image = account.AccountAvatar->AvatarImage;
    Ref<AvatarElement>& frame = account.AccountAvatar->AvatarFrame;
    if (!image) image = rules.Find<AvatarElement>(rules.IdOf<AvatarElement>("Marshal"));
    if (!frame) frame = rules.Find<AvatarElement>(rules.IdOf<AvatarElement>("PlainFrame"));
    if (!account.AccountTutorial) account.AccountTutorial = New<AccountTutorial>();
    CompleteLadder(*account.AccountLightFactionInfo, Division::START_DIVISION_LIGHT_ID, rules);
    CompleteLadder(*account.AccountDarkFactionInfo, Division::START_DIVISION_DARK_ID, rules);
    FillContainers(account);
}

Ref<PublicAccount> PublicAccountOf(GameServer& server, int accountId) {
    const Account& account = server.Accounts.Get(accountId);
    const Ref<PublicAccount> shown = New<PublicAccount>(account);
    shown->Premium = PackOf(server, account, FeaturePackEffectEnum::Premium) != nullptr;
    shown->PlayerTrigger = server.IsOnline(accountId) ? PlayerOnlineTriggerEnum::PLAYER_ONLINE
                                                      : PlayerOnlineTriggerEnum::PLAYER_OFFLINE;
    const Ref<PublicAccount> copy = DeepCopy(shown, IsNoEntity);
    for (const auto& [info, faction] : {std::pair(copy->AccountLightFactionInfo, FactionEnum::LIGHT),
                                        {copy->AccountDarkFactionInfo, FactionEnum::DARK}})
        info->CompletedCampaignMissionsIdsByChapterIds = CampaignOf(account, faction, server.Rules);
    return copy;
}

Ref<SetAccountFeatures> PacksOf(GameServer& server, const Account& account) {
    const Ref<SetAccountFeatures> packs = New<SetAccountFeatures>();
    packs->EnabledFeatures = account.EnabledFeatures;
    for (const FeatureParts& feature : Feature::All()) {
        for (const FeaturePackEffectEnum effect : feature.Packs) {
            if (packs->EnabledFeatures.Contains(effect) || IsAheadOnTrack(server, account, effect)) continue;
            const Ref<FeaturePackData> pack = packs->EnabledFeatures.Add(effect, New<FeaturePackData>());
            pack->EffectType = effect;
            pack->ExpireType = FeaturePackExpireEnum::Infinite;
            FillContainers(*pack);
        }
    }
    return packs;
}

const FeaturePackData* PackOf(const GameServer& server, const Account& account,
                              FeaturePackEffectEnum effect) {
    const Ref<FeaturePackData>* const pack = account.EnabledFeatures.Find(effect);
    if (!pack) return nullptr;
    const bool isValid = (*pack)->ExpireType != FeaturePackExpireEnum::ByDays ||
                         (*pack)->ExpireDate > server.Calendar.Now().ToUnixMilliseconds() / 1000;
    return isValid ? pack->get() : nullptr;
}

bool MayLead(const GameServer& server, const Account& account, FactionEnum army) {
    return army == FactionEnum::LIGHT ||
           (army == FactionEnum::DARK && PackOf(server, account, FeaturePackEffectEnum::ChangeFaction));
}

Ref<Account> LoadoutOf(const Account& account) {
    return boost::static_pointer_cast<Account>(DeepCopy(account, IsNoEntity));
}

Ref<UserConfiguration> ConfigurationOf(GameServer& server, int accountId) {
    const Ref<UserConfiguration> configuration = New<UserConfiguration>();
    const Ref<Account> account = LoadoutOf(server.Accounts.Get(accountId));
    account->PlayerTrigger = PlayerOnlineTriggerEnum::PLAYER_ONLINE;
    account->EnabledFeatures = PacksOf(server, *account)->EnabledFeatures;
    for (const Ref<MissionDescription>& mission : server.Rules.All<MissionDescription>()) {
        // A client takes the arena's tutorial for done as soon as it is on this list.
        if (IsOpenTo(*account, *mission) && !IsArenaTutorial(*mission) &&
            !account->Missions->PveMissionsResult.Contains(mission))
            account->Missions->PveMissionsResult.Add(mission, 0);
    }
    if (server.HasTesters) account->Tester = AccountTesterEnum::TESTER;
    configuration->Account = account;
    configuration->Locale = LocaleFor(server, accountId);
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
        if (feature.Configure) feature.Configure(server, *configuration);
    }
    FillContainers(*configuration);
    return configuration;
}

}  // namespace zarn::server
