#include "client/logon/steps/ClientInfoFactory.h"

#include "client/app/HVSystemInfo.h"
#include "client/app/config/ClientConfiguration.h"
#include "client/app/config/ClientPrefs.h"
#include "client/app/shell/BuildUtils.h"
#include "client/texts/PersistentLocalizationRepository.h"
#include "core/app/CurrentBundleVersion.h"
#include "core/memory/ProcessMemory.h"
#include "core/time/TimeUtils.h"
#include "platform/device/Application.h"
#include "platform/window/Screen.h"
#include "shared/protocol/session/ClientInfo.h"
#include "shared/wire/frames/NetworkSocket.h"

namespace zarn::net {
namespace {

std::int16_t Megabytes(std::int64_t bytes) { return static_cast<std::int16_t>(bytes >> 20); }

void DescribeBuild(ClientInfo& info) {
    const ClientConfiguration& configuration = ClientConfiguration::Instance();
    const DeviceFacts& device = Application::Current().Device;
    info.BundleVersion = CurrentBundleVersion::BUNDLE_VERSION;
    info.BuildNumber = CurrentBundleVersion::BUILD_NUMBER;
    info.CompatibilityVersion = CurrentBundleVersion::COMPATIBILITY_VERSION;
    info.LogicVersion = configuration.LogicVersion;
    info.EngineVersion = device.EngineVersion;
    info.SharedBuild = BuildUtils::IsSharedBuild;
    info.AppInstallMode = device.InstallMode;
    info.InstallerName = ApplicationUtils::InstallerName;
    info.RemoteAssetCatalogStage = configuration.RemoteAssetCatalogStage;
    info.RemoteCatalogVersion = CurrentBundleVersion::REMOTE_CATALOG_VERSION;
}

void DescribeDevice(ClientInfo& info) {
    const DeviceFacts& device = Application::Current().Device;
    info.Platform = HVSystemInfo::Current().Platform;
    info.OperatingSystem = device.OperatingSystem;
    info.DeviceModel = HVSystemInfo::Current().DeviceModel;
    info.DeviceName = device.Name;
    info.ProcessorCount = device.ProcessorCount;
    info.ProcessorType = device.ProcessorType;
    info.GraphicsDeviceName = device.GraphicsDeviceName;
    info.ScreenWidth = Screen::Current().Width();
    info.ScreenHeight = Screen::Current().Height();
    info.ScreenDpi = Screen::Current().Density;
    info.SystemMemorySize = device.SystemMemorySize;
    info.GraphicsMemorySize = device.GraphicsMemorySize;

    const ProcessMemory memory = ProcessMemory::Now();
    info.MemoryUsed = Megabytes(memory.Heap);
    info.MemoryReserved = Megabytes(memory.Reserved - memory.Allocated);
    info.MemoryTotal = Megabytes(memory.Reserved);
}

void DescribePlayer(ClientInfo& info, SystemLanguage language) {
    const HVSystemInfo& system = HVSystemInfo::Current();
    info.Duid = system.Duid();
    info.OldDuid = ClientPrefs::Instance().GetKey(PrefKeysS::Duid);
    info.Adid = system.Advertising().value_or(AdvertisingInfo()).Identifier;
    info.AnalyticsDuid = system.Facts().AnalyticsDuid;
    info.GameSessionId = system.GameSessionId;
    info.Language = static_cast<int>(language);
    info.SystemLanguage = EnumText(ClientConfiguration::Instance().SystemLanguage);
    info.CountryCode = system.Country;
    info.UtcOffset = TimeUtils::GetCurrentTimeZoneToUtcOffset();
}

void DescribeConnection(ClientInfo& info, const NetworkInfo& connection) {
    info.SocketLocalIp = connection.LocalEndPoint.Host.Str();
    info.SocketLocalPort = connection.LocalEndPoint.Port;
    info.SocketRemoteIp = connection.RemoteEndPoint.Host.Str();
    info.SocketRemotePort = connection.RemoteEndPoint.Port;
    info.SocketAddressFamily = static_cast<int>(connection.AddressFamily);
}

}  // namespace

Ref<ClientInfo> ClientInfoFactory::GetClientInfo(const NetworkInfo& networkInfo) const {
    const auto info = New<ClientInfo>();
    DescribeBuild(*info);
    DescribeDevice(*info);
    DescribePlayer(*info, m_persistentLocalizationRepository->CurrentLanguage().Value());
    DescribeConnection(*info, networkInfo);
    return info;
}

}  // namespace zarn::net
