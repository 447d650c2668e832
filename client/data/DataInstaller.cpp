/*
 * Registers the client's data classes with a container, in three groups that a caller picks one by
 * one: the data sources, the repositories and models shared across the project, and the loading
 * screen tips. None of the three calls another, so a container that needs several groups needs
 * several calls. Two helpers private to this code, for the army and for the clans, are reached
 * through UseProjectCommon. The functions keep no state of their own; all they do is make calls on
 * the container they are given.
 */
#include "client/data/DataInstaller.h"

#include "client/app/assetcatalog/ResourcesLoader.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/app/sources/UpgradesDataSource.h"
#include "client/data/LoadingScreenTips.h"
#include "client/data/PersistentMinimapsRepository.h"
#include "client/data/SmallModels.h"
#include "client/data/account/ChatRepositories.h"
#include "client/data/account/MissionsProgressRepository.h"
#include "client/data/account/PersistentAvatarsRepository.h"
#include "client/data/account/PersistentCardsRepository.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/army/ClientEquipmentUtils.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/EntityInfoUtils.h"
#include "client/data/army/EntityResolver.h"
#include "client/data/army/PersistentAccountScrollsRepository.h"
#include "client/data/army/PersistentArmyNewSystemRepository.h"
#include "client/data/army/PersistentEntitiesLevelModel.h"
#include "client/data/army/PersistentEntitiesManipulator.h"
#include "client/data/army/PersistentEntityStatesModel.h"
#include "client/data/army/PersistentEquipmentSetsData.h"
#include "client/data/army/PersistentUpgradesRepository.h"
#include "client/data/clans/ClanPermissionsService.h"
#include "client/data/clans/ClanRules.h"
#include "client/data/clans/PlayerClanRepository.h"
#include "client/data/daily/EntranceRewardsScales.h"
#include "client/data/history/ReplaySearch.h"
#include "client/data/leagues/ArenaTutorialRepository.h"
#include "client/data/leagues/CompetitionsRepository.h"
#include "client/data/leagues/DivisionInfoExtendedService.h"
#include "client/data/leagues/PersistentRatingRepository.h"
#include "client/data/mail/PersistentInboxModel.h"
#include "client/data/people/AccountRelationsRepository.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/data/shop/OffersData.h"
#include "client/data/shop/PremiumFeaturePacksService.h"
#include "client/data/talents/ResearchedMilestoneElementsRepository.h"
#include "client/data/talents/TalentsRepository.h"
#include "client/data/tutorial/PersistentTutorialDataRepository.h"
#include "client/texts/Localization.h"
#include "client/texts/PersistentLocalizationRepository.h"
#include "shared/protocol/economy/FunctionProcessor.h"

namespace zarn {
namespace {

// The fold over the comma operator makes one BindInterfacesAndSelfTo call for each listed type,
// from left to right. BindAll<A, B>(services) thus does the same as two separate lines, first for
// A and then for B. The types have to be written out, because the argument tells the compiler only
// the container.
template <class... Services>
void BindAll(Container& services) {
    (services.BindInterfacesAndSelfTo<Services>(), ...);
}

/// What the player has reached with the army.
void UsePersistentUpgradesSystem(Container& services) {
    // Everything in a BindAll list is bound by its interfaces as well as by its own type. A class
    // that others ask for through an interface belongs in such a list or in a direct
    // BindInterfacesAndSelfTo call.
    BindAll<PersistentEntitiesManipulator, PersistentEntitiesLevelModel, PersistentUpgradesRepository,
            PersistentEquipmentData, PersistentEquipmentSetsData>(services);
    // These go through plain Bind, unlike the list above. Moving one of them into a BindAll list
    // changes how it is registered, not just how the code is laid out.
    services.Bind<FunctionProcessor>();
    services.Bind<ClientUpgradesUtils>();
    services.Bind<ClientEquipmentUtils>();
    services.Bind<EntityInfoUtils>();
    services.Bind<PersistentEntityStatesModel>();
    services.BindInterfacesAndSelfTo<EntityResolver>();
    services.BindInterfacesAndSelfTo<PersistentAccountScrollsRepository>();
    services.BindInterfacesAndSelfTo<PersistentArmyNewSystemRepository>();
}

// Runs as a part of UseProjectCommon. As the function is local to this code, a scene cannot bind
// the clan data alone, and new clan classes added here reach each container that gets the common
// group.
void UseClanData(Container& services) {
    BindAll<PersistentClanActualNameRepository, PersistentPlayerClanRepository,
            PersistentClanConfigurationModel, PersistentClansAvailableRepository>(services);
    services.Bind<PlayerClanCallBlockedTimeModel>();
    services.Bind<ClanPermissionsService>();
}

}  // namespace

// Binding only registers the classes; no data is loaded by these lines. A new source needs its
// header included above and its name in the list, or a Bind line of its own if it is to be
// registered without interfaces.
void UseDataSources(Container& services) {
    BindAll<QuestsDataSource, SalesDataSource, AccountDataSource, UserConfigurationDataSource,
            ChatConfigurationDataSource, UpgradesDataSource, EquipDictionaryDataSource,
            BattleDictionaryDataSource, MetaDictionaryDataSource, MissionDictionaryDataSource,
            ShopDictionaryDataSource, BillingConfigurationDataSource, EquipmentConfigurationDataSource,
            MapDictionaryDataSource, PublicClanDataSource, ClanConfigurationDataSource, TalentsDataSource,
            AdsConfigurationDataSource, CompetitionConfigurationDataSource>(services);
    // Stands outside the list because it is registered with Bind and not with its interfaces.
    services.Bind<OnlineProfileDataSources>();
}

// Nothing here checks whether a class is already bound, so a second call on the same container
// would repeat each registration, those of the army and clan helpers included. Before adding a
// class, look through the two helpers as well, since they work on the same container.
void UseProjectCommon(Container& services) {
    UsePersistentUpgradesSystem(services);
    BindAll<PersistentChatBanRepository, PersistentPrivateChatRoomsRepository, PersistentLeaguesRepository,
            PersistentLocalizationRepository, PersistentDailyOffersModel, PersistentCurrencyRepository,
            PersistentCardsRepository, PersistentAvatarsRepository, ResearchedMilestoneElementsRepository,
            MilestonesRepository, TalentsRepository>(services);
    // The classes for feature packs are bound in two ways: only the repository is registered with
    // its interfaces, while the update service and the premium service are registered with Bind.
    services.Bind<FeaturePackUpdateService>();
    services.BindInterfacesAndSelfTo<PersistentFeaturePacksRepository>();
    services.Bind<PremiumFeaturePacksService>();
    services.Bind<PersistentSelectedFactionRepository>();
    services.BindInterfacesAndSelfTo<PersistentMissionsProgressRepository>();
    services.Bind<NewFriendRequestsRepository>();
    BindAll<PersistentAccountRelationsRepository, PersistentInboxModel>(services);
    UseClanData(services);
    BindAll<PersistentRatingRepository, PersistentCompetitionsRepository, ArenaTutorialRepository>(services);
    services.Bind<DivisionInfoExtendedService>();
    services.Bind<PersistentShownOfferSessionsRepository>();

    BindAll<TutorialClientDataSource, PersistentTutorialDataRepository>(services);

    BindAll<PersistentMinimapsRepository, PersistentOffersCatalogDataSource, PersistentOffersDataSource>(
        services);
    services.Bind<PersistentDebugButtonsModel>();
    services.Bind<PersistentReplaySubReopenData>();
    services.Bind<PersistentBattleHistoryModel>();
    services.Bind<PersistentBattleMapModel>();
    services.BindInterfacesAndSelfTo<PersistentAcademyNewSystemRepository>();
    services.Bind<SingleUseActivityRepository>();
    services.BindInterfacesAndSelfTo<PersistentEntranceRewardsScalesRepository>();
    services.Bind<PersistentEntranceRewardsShownModel>();
}

void UseLoadingScreenTips(Container& services) {
    // NonLazy is asked for on this binding alone; the others in these functions stay with the
    // container's default. Keep it when regrouping the lines, because BindAll has no way to pass
    // it on.
    services.Bind<PersistentTipModel>().NonLazy();
    services.BindInterfacesAndSelfTo<TipLoader>();
}

}  // namespace zarn
