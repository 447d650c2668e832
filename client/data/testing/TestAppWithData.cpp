/*
 * Builds a client for tests whose data comes from a test server that the session itself holds. The
 * constructors prepare the data and bind the services; LogOn starts the services once and then
 * fills the data sources. Whatever a test wants to bind, or to change in the profile or the
 * dictionaries, belongs between the two.
 */
#include "client/data/testing/TestAppWithData.h"

#include "client/app/assetcatalog/ResourcesLoader.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/DataInstaller.h"
#include "client/gui/GuiInstaller.h"
#include "platform/assets/Assets.h"
#include "platform/device/Files.h"
#include "server/content/DictionaryFiles.h"
#include "server/game/Features.h"
#include "server/game/account/Profile.h"

namespace zarn {
namespace {

template <class T>
Ref<T> Published(DictionaryEnum which) {
    // Makes a new dictionary object from the server's, so that a test can replace its fields
    // without touching that one. The cast is not checked at run time: T must be the type that
    // belongs to the enum value.
    return New<T>(static_cast<const T&>(*server::MakeDictionary(which)));
}

Set<CommonFeature> FeaturesFor(bool isTester) {
    Set<CommonFeature> features = ClientFeatureTogglesConfig().SupportedCommonFeatures;
    if (isTester) return features;
    for (const server::FeatureParts& feature : server::Feature::All()) {
        for (const CommonFeature one : feature.TesterSwitches) features.Remove(one);
    }
    return features;
}

}  // namespace

// Profile is made from MainServer and Player, so these two must stay declared before it in the
// struct.
TestSession::TestSession()
    : Profile(server::ConfigurationOf(MainServer.Game, Player->AccountId)),
      BattleRules(Published<BattleDictionary>(DictionaryEnum::BATTLE_DICTIONARY)),
      Meta(Published<MetaDictionary>(DictionaryEnum::META_DICTIONARY)),
      Equipment(Published<EquipDictionary>(DictionaryEnum::EQUIP_DICTIONARY)),
      Missions(Published<MissionDictionary>(DictionaryEnum::MISSION_DICTIONARY)),
      Shop(Published<ShopDictionary>(DictionaryEnum::SHOP_DICTIONARY)),
      Talents(Published<TalentsDictionary>(DictionaryEnum::TALENTS_DICTIONARY)) {}

void TestSession::Install(Container& services) {
    Assets::Current().AddCatalog(InstallationFolder() / "client/assets/tutorial.json");
    InstallSettings(services);
    services.BindInterfacesAndSelfTo<ResourcesLoader>();
    UseDataSources(services);
    UseProjectCommon(services);
    UseLoadingScreenTips(services);
    services.Bind<AsyncDataSourcesResetController>();
}

void TestSession::FillSources(Container& services) const {
    services.Resolve<AsyncDataSourcesResetController>()->ResetAllAsyncDataSources();
    // The features go in before the dictionaries, since each dictionary's SetData below takes the
    // repository of features along with its data.
    services.Resolve<FeatureToggleDataSource>()->SetCommonFeatures(FeaturesFor(MainServer.Game.HasTesters));
    const auto features = services.Resolve<PersistentFeatureToggleRepository>();
    services.Resolve<BattleDictionaryDataSource>()->SetData(BattleRules, *features);
    services.Resolve<MetaDictionaryDataSource>()->SetData(Meta, *features);
    services.Resolve<EquipDictionaryDataSource>()->SetData(Equipment, *features);
    services.Resolve<MissionDictionaryDataSource>()->SetData(Missions, *features);
    services.Resolve<ShopDictionaryDataSource>()->SetData(Shop, *features);
    services.Resolve<TalentsDataSource>()->SetData(Talents, *features);
    services.Resolve<OnlineProfileDataSources>()->SetData(Profile);
}

TestAppWithData::TestAppWithData() {
    Platform.Resources.AddFolder(InstallationFolder() / "client/resources");
    InstallGui(Services);
    Services.Bind<ITimeSource>().FromInstance(Time);
    Install(Services);
}

void TestAppWithData::LogOn() {
    // A second LogOn finds the flag already true and goes straight to filling, as when a test
    // changes the account and logs on again.
    if (!std::exchange(m_isStarted, true)) Services.Start();
    FillSources(Services);
}

}  // namespace zarn
