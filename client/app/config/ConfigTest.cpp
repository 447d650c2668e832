#include <gmock/gmock.h>

#include "client/app/config/ClientConfigAndPrefsLoader.h"
#include "client/app/config/ClientConfigurationStatic.h"
#include "client/app/config/ClientContext.h"
#include "client/app/config/DeviceQuality.h"
#include "client/app/config/DeviceSound.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/config/ServerConfigStorage.h"
#include "client/app/shell/ApplicationEventDispatcher.h"
#include "client/app/testing/TestApp.h"
#include "core/testing/TestLog.h"
#include "platform/device/Files.h"
#include "platform/render/Graphics.h"

namespace zarn {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;
using testing::ThrowsMessage;

class ConfigTest : public testing::Test {
 protected:
    void Start() {
        InstallSettings(m_app.Services);
        m_app.Services.Start();
    }
    static std::shared_ptr<ClientConfiguration> FromXml(const std::string& settings) {
        const Subscription reset([] { ClientConfigAndPrefsLoader::SetDynamicConfig({}); });
        ClientConfigAndPrefsLoader::SetDynamicConfig("<config>" + settings + "</config>");
        return ClientConfigAndPrefsLoader::LoadFromFile();
    }

    TestLog m_log;
    TestApp m_app;
    Preferences& m_store = m_app.Platform.Preferences;
    DeviceFacts& m_device = m_app.Platform.Application.Device;
    ClientPrefs m_prefs;
};

TEST_F(ConfigTest, StoredChoicesWinOverTheDefaults) {
    m_device.Language = "ru";
    m_prefs.SetKey(PrefKeysS::ClientPrefix, "qa");
    m_prefs.SetKey(PrefKeysI::AssetCatalogStage, StageEnum::CBT);
    m_store.SetInt("AssetCatalogVersion", 7);  // of another kind
    const auto config = ClientConfigAndPrefsLoader::Load();
    EXPECT_EQ(config->ClientPrefix, "qa");
    EXPECT_EQ(config->RemoteAssetCatalogStage, StageEnum::CBT);
    EXPECT_EQ(config->AssetCatalogVersion, "105");
    EXPECT_EQ(config->SystemLanguage, SystemLanguage::Russian);
    EXPECT_EQ(ClientPrefs::Instance().GetKeyName(PrefKeysS::LoginToken), "LoginToken");
}

TEST_F(ConfigTest, AFileIsReadValueByValue) {
    const auto config = FromXml(R"(<clientPrefix> ../a.b/&#x200B;</clientPrefix><dataset>balance</dataset>
        <mapRotation>x</mapRotation><graphic>1</graphic><logicVersion>+130</logicVersion>
        <stageByDictionary>
          <stageByDictionaryRaw><dictionary>meta_dictionary</dictionary><stage>CBT</stage></stageByDictionaryRaw>
          <stageByDictionaryRaw><dictionary>META_DICTIONARY</dictionary><stage>OBT</stage></stageByDictionaryRaw>
        </stageByDictionary>
        <clientFeatureToggle>
          <clientFeatureToggleRaw><clientFeatureType>FastUIMode</clientFeatureType><state> TRUE </state></clientFeatureToggleRaw>
          <clientFeatureToggleRaw><clientFeatureType>Fly</clientFeatureType><state>true</state></clientFeatureToggleRaw>
        </clientFeatureToggle>)");
    EXPECT_EQ(config->ClientPrefix, "a.b");
    EXPECT_EQ(config->Dataset, DatasetEnum::BALANCE);
    EXPECT_EQ(config->GraphicPreset, GraphicPresetEnum::Medium);
    EXPECT_EQ(config->LogicVersion, 130);
    EXPECT_FALSE(config->IsUseRemoteConfig);
    EXPECT_THAT(*config->StageByDictionary,
                ElementsAre(std::pair(DictionaryEnum::META_DICTIONARY, StageEnum::OBT)));
    EXPECT_THAT(config->ConfigClientFeatureTogglesMap,
                ElementsAre(std::pair(ClientFeatureToggleTypes::FastUIMode, true)));
    EXPECT_THAT(m_log.Entries,
                ElementsAre("E ClientConfiguration.Load::Invalid value mapRotation=x",
                            "E ClientConfiguration.Load::Invalid value clientFeatureType=Fly"));

    EXPECT_THAT([] { FromXml("<logicVersion>999</logicVersion>"); },
                ThrowsMessage<HVException>(HasSubstr("= 999: MinValue 130, MaxValue 1")));
    EXPECT_THROW(FromXml("<logicVersion>abc</logicVersion>"), HVException);
    EXPECT_EQ(FromXml("<broken"), nullptr);
}

TEST_F(ConfigTest, DeletingPreferencesSparesTheNamedOnesAndThoseOfAccounts) {
    m_prefs.SetKey(PrefKeysS::LoginToken, "kept");
    m_prefs.SetKey(PrefKeysF::MusicVolume, 0.5f);
    m_prefs.SetKey(7, PrefKeysB::TermsAccepted, true);
    m_prefs.DeletePreferences({"LoginToken"});
    EXPECT_TRUE(m_store.Has("LoginToken"));
    EXPECT_TRUE(m_store.Has("7TermsAccepted"));
    EXPECT_FALSE(m_store.Has("MusicVolume"));
}

TEST_F(ConfigTest, TheLoginTokenNeverStandsOnTheDiskInTheClear) {
    m_prefs.SetKey(PrefKeysS::LoginToken, "sesame");  // from an older build
    ClientContext::Initialize();
    EXPECT_EQ(ClientContext::LoginToken(), "sesame");
    EXPECT_THAT(*ReadFile(m_app.Folder.Path / "preferences"), Not(HasSubstr("sesame")));
    using std::filesystem::perms;
    EXPECT_EQ(status(m_app.Folder.Path / "key").permissions(), perms::owner_read | perms::owner_write);

    ClientContext::Clear();
    EXPECT_EQ(ClientContext::LoginToken(), "");
    ClientContext::Initialize();
    EXPECT_EQ(ClientContext::LoginToken(), "sesame");

    std::string stored = m_prefs.GetKey(PrefKeysS::LoginToken);
    stored.back() = stored.back() == '0' ? '1' : '0';
    m_prefs.SetKey(PrefKeysS::LoginToken, stored);
    ClientContext::Initialize();
    EXPECT_EQ(ClientContext::LoginToken(), "");
    EXPECT_THAT(m_log.Entries, Contains("E The stored login token cannot be read"));
}

TEST_F(ConfigTest, ALoginTokenIsNotWrittenOverWhileItCannotBeRead) {
    ClientContext::SetLoginToken("sesame");
    const std::filesystem::path key = m_app.Folder.Path / "key", aside = m_app.Folder.Path / "aside";
    std::filesystem::rename(key, aside);
    std::filesystem::create_symlink("key", key);  // it leads to itself
    ClientContext::Initialize();
    std::filesystem::rename(aside, key);
    ClientContext::SetLoginToken("that of a new account");
    ClientContext::Initialize();
    EXPECT_EQ(ClientContext::LoginToken(), "sesame");
}

TEST_F(ConfigTest, WhatAnAccountHasSeenIsNewToTheNextOne) {
    ClientContext::SetLoginToken("sesame");
    m_prefs.SetKey(PrefKeysS::ShownOffers, "[57]");
    m_prefs.SetKey(PrefKeysF::MusicVolume, 0.3f);
    ClientContext::SetLoginToken("another one of the same account");
    EXPECT_TRUE(m_prefs.HasKey(PrefKeysS::ShownOffers));
    ClientContext::SetLoginToken("");
    EXPECT_FALSE(m_prefs.HasKey(PrefKeysS::ShownOffers));
    EXPECT_TRUE(m_prefs.HasKey(PrefKeysF::MusicVolume));

    ClientContext::SetLoginToken("sesame");
    m_prefs.SetKey(PrefKeysS::ShownOffers, "[57]");
    std::filesystem::remove(m_app.Folder.Path / "key");  // now the account is out of reach
    ClientContext::Initialize();
    EXPECT_FALSE(m_prefs.HasKey(PrefKeysS::ShownOffers));
}

TEST_F(ConfigTest, EachServerHasALoginTokenOfItsOwn) {
    ClientContext::SetLoginToken("at home");
    ClientConfigurationStatic::AccountServer = "http://10.0.0.7:4000";
    ClientContext::Initialize();
    EXPECT_EQ(ClientContext::LoginToken(), "");
    ClientContext::SetLoginToken("abroad");
    for (const char* const spelling : {"http://10.0.0.7:4000/", "10.0.0.7:4000", "http://10.0.0.7:4001"}) {
        ClientConfigurationStatic::AccountServer = spelling;
        ClientContext::ClassInitiate();
        ClientContext::Initialize();
        const bool isAnotherServer = std::string_view(spelling).ends_with("4001");
        EXPECT_EQ(ClientContext::LoginToken(), isAnotherServer ? "" : "abroad") << spelling;
    }
    ClientConfigurationStatic::AccountServer = "localhost:4000";
    ClientContext::SetLoginToken("on this machine");
    ClientConfigurationStatic::AccountServer = "http://127.0.0.1:4000";
    ClientContext::ClassInitiate();
    ClientContext::Initialize();
    EXPECT_EQ(ClientContext::LoginToken(), "on this machine");
    ClientConfigurationStatic::AccountServer.clear();
    ClientContext::Initialize();
    EXPECT_EQ(ClientContext::LoginToken(), "at home");
}

TEST_F(ConfigTest, AScheduledResetTakesATokenThatNobodyHasReadYet) {
    ClientContext::SetLoginToken("sesame");
    ClientContext::Clear();
    const auto events = std::make_shared<ApplicationEventDispatcher>();
    RemoveLoginTokenScheduler scheduler(ClientPrefs::SharedInstance(), events);
    scheduler.ScheduleResetLoginTokenOnNextAppStart();
    m_app.Platform.Loop.RunFrame();
    EXPECT_FALSE(m_prefs.HasKey(PrefKeysS::LoginToken));
    EXPECT_FALSE(scheduler.NeedToResetClientToken());
}

TEST_F(ConfigTest, TheContextFollowsScenesAndTellsReports) {
    using enum ZarnScene;
    const std::pair<ZarnScene, ZarnScene> steps[] = {
        {Logon, None}, {Logon, Logon}, {Main, Logon}, {Main, Logon}};
    for (const auto& [scene, previous] : steps) {
        ClientContext::SetActiveScene(scene);
        EXPECT_EQ(ClientContext::PrevScene(), previous);
    }
    EXPECT_THROW(ClientContext::SetActiveScene(None), ArgumentException);

    ClientContext::SetAccountId(12);
    ClientContext::Clear();
    m_device.UniqueIdentifier = "phone";
    ClientConfiguration::Instance().ClientPrefix = "qa";
    EXPECT_EQ(HVSystemInfo::Current().Duid(), "phone_qa");
    const ClientFacts facts = HVSystemInfo::Current().Facts();
    EXPECT_EQ(std::tie(facts.CurrentScene, facts.AccountId, facts.AccountIdLast, facts.Duid),
              std::tuple("Main", 0, 12, "phone_qa"));

    m_store.SetInt("ABTest1", 7);
    ClientConfiguration::Instance().SystemLanguage = SystemLanguage::Thai;
    ClientContext::ClassInitiate();
    EXPECT_EQ(m_store.GetInt("ABTest1"), 1);
}

TEST(SystemInfoTest, VersionsOfSystems) {
    const std::pair<const char*, const char*> cases[] = {
        {" 8.1.0 ", "8.1.0"}, {"REL_9", "9"}, {"7.0 7.1", "7.0 7.1"}, {" Pie ", "Pie"}, {"", ""}};
    for (const auto& [text, version] : cases) EXPECT_EQ(HVSystemInfo::NormalizeOSVersion(text), version);
}

TEST_F(ConfigTest, FeaturesAreKnownFromTheLoginToTheNextLogon) {
    Start();
    const auto& features = m_app.Get<PersistentFeatureToggleRepository>();
    EXPECT_THROW(features.AreFeaturesEnabled({}), DataSourceNotReadyException);
    m_app.Get<FeatureToggleDataSource>().SetCommonFeatures({CommonFeature::CHEATS});
    EXPECT_TRUE(features.IsFeatureEnabled(CommonFeature::CHEATS));
    EXPECT_FALSE(features.AreFeaturesEnabled({CommonFeature::CHEATS, CommonFeature::RANKED_BATTLES}));

    m_app.Services.Instantiate<AsyncDataSourcesResetController>()->ResetAllAsyncDataSources();
    EXPECT_FALSE(features.IsReady());
    EXPECT_FALSE(features.IsFeatureEnabledUnsafe(CommonFeature::CHEATS));
    EXPECT_TRUE(m_app.Get<PersistentClientFeatureToggleRepository>().IsReady());
}

TEST_F(ConfigTest, ATestersTogglesWinUnlessTheyAreDamaged) {
    constexpr auto kFast = ClientFeatureToggleTypes::FastUIMode;
    ClientConfiguration::Instance().ConfigClientFeatureTogglesMap[kFast] = true;
    const std::pair<const char*, bool> cases[] = {
        {R"([{"Item1":4,"Item2":true},{"Item1":4,"Item2":false}])", false}, {"", true}, {"[7]", true}};
    for (const auto& [stored, isOn] : cases) {
        m_prefs.SetKey(PrefKeysS::ClientFeatureToggleTypes, stored);
        const PersistentClientFeatureToggleRepository toggles(ClientConfiguration::SharedInstance());
        EXPECT_EQ(toggles.IsFeatureEnabled(kFast), isOn) << stored;
    }
}

TEST_F(ConfigTest, QualitySuitsTheDevice) {
    Start();
    auto& quality = m_app.Get<PersistentDeviceQualityRepository>();
    const std::pair<float, std::vector<int>> screens[] = {
        {120, {30, 40, 60, 120}}, {90, {30, 45, 90}},       {29.5f, {30}},  {NAN, {30}}, {59.9f, {30, 60}},
        {59, {30, 60}},           {143, {36, 48, 72, 144}}, {75, {25, 75}}, {29, {30}}};
    for (const auto& [hertz, rates] : screens) {
        m_device.ScreenRefreshRate = hertz;
        quality.ResetToDefault();
        EXPECT_EQ(quality.DeviceAvailableTargetFrameRates(), rates);
    }

    m_device.SystemMemorySize = 8000;
    m_store.Delete("TargetFrameRate");
    m_store.SetInt("LockFps", 1);
    m_store.SetInt("BattleGraphicsLevel", 19);
    quality.ResetToDefault();
    EXPECT_EQ(quality.TargetFrameRate().Value(), 30);
    EXPECT_FALSE(m_store.Has("LockFps"));
    EXPECT_EQ(quality.BattleGraphicsLevel.Value(), ClientGraphicsQualityLevel::Low);
    EXPECT_FALSE(quality.Weather.Value());

    quality.ZoomMax = 55;
    ClientConfiguration::Instance().GraphicPreset = GraphicPresetEnum::High;
    quality.ResetToDefault();
    EXPECT_EQ(quality.ZoomMax.Value(), 55);
    EXPECT_EQ(QualitySettingsHelper::CalculateGraphicsQualityLevelIndex(quality.BattleGraphicsLevel.Value()),
              3);
}

TEST_F(ConfigTest, TheMenusAreDrawnTheSameBeforeAndAfterABattle) {
    Start();
    QualitySettingsHelper::SetQualityLevel(0);
    const DrawingQuality before = DrawingQuality::Current();
    for (const auto level : {ClientGraphicsQualityLevel::Low, ClientGraphicsQualityLevel::High}) {
        QualitySettingsHelper::SetQualityLevel(
            QualitySettingsHelper::CalculateGraphicsQualityLevelIndex(level), level);
        EXPECT_NE(DrawingQuality::Current().ShadowMapSize, before.ShadowMapSize);
        EXPECT_GT(DrawingQuality::Current().ShadowMapSize, 0) << "the player switches shadows off, or on";
        QualitySettingsHelper::SetQualityLevel(0);
        EXPECT_EQ(DrawingQuality::Current().ShadowMapSize, before.ShadowMapSize);
        EXPECT_EQ(DrawingQuality::Current().Samples, before.Samples);
    }
}

TEST_F(ConfigTest, ADamagedVolumeGivesTheDefault) {
    m_store.SetFloat("MusicVolume", 1e9f);
    m_store.SetFloat("SoundVolume", 0);
    Start();
    EXPECT_EQ(m_app.Get<PersistentDeviceSoundRepository>().MusicVolume.Value(), 0.8f);
    EXPECT_FALSE(m_app.Get<PersistentDeviceSoundRepository>().IsSoundEnabled());
}

TEST_F(ConfigTest, ListsOfServersAreKept) {
    const ServerConfig config{true, {{"eu", {ServerAddress("d", "a", 443, 80)}, {}}}, {"http://cdn"}};
    ServerConfigHelper::StoreLastLoadedServerConfigs({config, "tag", {}});
    EXPECT_THAT(m_store.GetText("LastLoadedServerConfig"),
                StartsWith("<ServerConfigWithMetaData><ServerConfig><IsSecure>true</IsSecure><Regions>"
                           "<ServerRegion><Name>eu</Name><Logins><ServerAddress><Domain>d</Domain>"));
    EXPECT_EQ(ServerConfigHelper::LoadLastLoadedServerConfigs()->ServerConfig, config);

    m_store.SetText("LastSuccessServerConfig", "<ServerConfig><IsSecure>perhaps");
    EXPECT_FALSE(ServerConfigHelper::LoadLastSuccessServerConfig());
    EXPECT_THAT(m_log.Entries, ElementsAre(StartsWith("E ")));
}

}  // namespace
}  // namespace zarn
