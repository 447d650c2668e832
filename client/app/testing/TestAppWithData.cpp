#include "client/app/testing/TestAppWithData.h"

#include "client/app/assetcatalog/ResourcesLoader.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/data/DataInstaller.h"
#include "client/app/data/sources/DictionaryDataSources.h"
#include "client/app/data/sources/SessionDataSources.h"
#include "client/gui/GuiInstaller.h"
#include "platform/device/Files.h"
#include "server/content/DictionaryFiles.h"
#include "server/game/Profile.h"

namespace zarn {
namespace {

template <class T>
Ref<T> Published(DictionaryEnum which) {
    return New<T>(static_cast<const T&>(*server::MakeDictionary(which)));
}

}  // namespace

TestAppWithData::TestAppWithData()
    : Profile(server::ConfigurationOf({.Id = 7, .Name = "Seven"}, server::Content::Standard())),
      BattleRules(Published<BattleDictionary>(DictionaryEnum::BATTLE_DICTIONARY)),
      Meta(Published<MetaDictionary>(DictionaryEnum::META_DICTIONARY)),
      Equipment(Published<EquipDictionary>(DictionaryEnum::EQUIP_DICTIONARY)),
      Missions(Published<MissionDictionary>(DictionaryEnum::MISSION_DICTIONARY)),
      Shop(Published<ShopDictionary>(DictionaryEnum::SHOP_DICTIONARY)),
      Talents(Published<TalentsDictionary>(DictionaryEnum::TALENTS_DICTIONARY)) {
    Platform.Resources.AddFolder(InstallationFolder() / "client/resources");
    InstallSettings(Services);
    InstallGui(Services);
    Services.Bind<ITimeSource>().FromInstance(Time);
    Services.BindInterfacesAndSelfTo<ResourcesLoader>();
    UseDataSources(Services);
    UseProjectCommon(Services);
    UseLoadingScreenTips(Services);
    Services.Bind<AsyncDataSourcesResetController>();
}

void TestAppWithData::LogOn() {
    if (!std::exchange(m_isStarted, true)) Services.Start();
    Get<AsyncDataSourcesResetController>().ResetAllAsyncDataSources();
    Get<FeatureToggleDataSource>().SetCommonFeatures(ClientFeatureTogglesConfig().SupportedCommonFeatures);
    const auto& features = Get<PersistentFeatureToggleRepository>();
    Get<BattleDictionaryDataSource>().SetData(BattleRules, features);
    Get<MetaDictionaryDataSource>().SetData(Meta, features);
    Get<EquipDictionaryDataSource>().SetData(Equipment, features);
    Get<MissionDictionaryDataSource>().SetData(Missions, features);
    Get<ShopDictionaryDataSource>().SetData(Shop, features);
    Get<TalentsDataSource>().SetData(Talents, features);
    Get<OnlineProfileDataSources>().SetData(Profile);
}

}  // namespace zarn
