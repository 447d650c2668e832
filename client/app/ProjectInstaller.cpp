#include "client/app/ProjectInstaller.h"

#include "client/app/HVSystemInfo.h"
#include "client/app/analytics/FirstMission.h"
#include "client/app/analytics/ReplayEventsService.h"
#include "client/app/analytics/StatisticsCollection.h"
#include "core/analytics/EventSendingSystem.h"
#include "core/app/CommandLine.h"
#include "core/app/FpsLockController.h"
#include "core/logging/FileLoggerComponent.h"
#include "core/logging/PackagesLogger.h"
#include "core/memory/LowMemory.h"
#include "core/reports/LocalWatchDog.h"
#include "core/values/EnumUtils.h"
#include "platform/device/Application.h"
#include "platform/device/Preferences.h"
#include "platform/scene/BuiltInResources.h"

namespace zarn {
namespace {

const BuiltInResources::Registration kSendingErrorsConfig = BuiltInResources::Asset(
    SendingErrorsConfig::NAME, [] { return std::make_shared<SendingErrorsConfig>(); });

/// The event service until a login has named another one: "-eventService host".
ServerAddressWithSecure BuiltInEventService() {
    const Text host = CommandLine::OfProcess().GetArgumentValue("-eventService", "localhost");
    return {ServerAddress("", host.Str(), 20097, 20098), false};
}

class StoredDeviceQuality : public IPersistentDeviceQualityRepository {
 public:
    IReadOnlyReactiveProperty<int>& TargetFrameRate() const override { return m_targetFrameRate; }

 private:
    const ReactiveProperty<int> m_targetFrameRate{Preferences::Current().GetInt("TargetFrameRate", 60)};
};

/// The phone's social platform is not asked yet.
class NoSocialProfile : public IPersistentSocialProfileRepository {
 public:
    bool IsDataReady() const override { return false; }
    HVSocialProfile GetSocialProfile() const override {
        throw InvalidOperationException("The social profile is not loaded");
    }
};

template <NamedEnum E>
std::vector<E> AllOf() {
    std::vector<E> members;
    for (const int value : GetEnumIntValues<E>()) members.push_back(static_cast<E>(value));
    return members;
}

ClientConfigurationFacts ConfigurationFacts() {
    ClientConfigurationFacts facts;
    facts.SystemLanguage = HVSystemInfo::Current().SystemLanguage;
    facts.SupportedCommonFeatures = AllOf<CommonFeature>();
    facts.SupportedBattleLogicFeatures = AllOf<BattleLogicFeature>();
    return facts;
}

void InstallDiagnostics(Container& services) {
    const auto watchDog = std::make_shared<ANRWatchDogController>(std::make_shared<LocalWatchDog>());
    watchDog->Init();
    services.Bind<ANRWatchDogController>().FromInstance(watchDog);

    const auto system = std::make_shared<HVSystemInfo>();
    services.Bind<HVSystemInfo>().FromInstance(system);
    const auto sending = std::make_shared<EventSendingSystem>(
        Application::Current().DataFolder, [system] { return system->Facts(); }, BuiltInEventService());
    services.BindInterfacesAndSelfTo<EventSendingSystem>().FromInstance(sending);
    services.Bind<IClientEventsService>().FromInstance(sending->Events);
    services.BindInterfacesTo<FileLoggerComponent>();
    services.Bind<ILogger>().FromInstance(std::make_shared<HVPackagesLoggerAdapter>());
}

}  // namespace

void InstallProject(Container& services) {
    InstallDiagnostics(services);

    services.Bind<IPersistentDeviceQualityRepository, StoredDeviceQuality>();
    services.Bind<IPersistentSocialProfileRepository, NoSocialProfile>();
    services.BindInterfacesTo<FpsLockController>();
    services.Bind<IMinimumMemoryThreshold>().FromInstance(std::make_shared<MinimumMemoryThresholdSo>());
    services.Bind<MemoryAnalyzeRepository>();

    services.Bind<ITimeSource, ServerTimeSource>();
    services.Bind<StatisticsCollection>().WithArguments(
        std::function<ClientConfigurationFacts()>(&ConfigurationFacts));
    services.Bind<FirstMissionEventSender>();
    services.Bind<IReplayEventsService, ReplayEventsService>();
}

}  // namespace zarn
