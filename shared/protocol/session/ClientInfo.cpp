/*
 * Registers two descriptions of a client, the wide ClientInfo and the short DeviceInfo, each with
 * numbered fields and a template for its text. A name in angle brackets in a template stands for
 * the field of that name, while the label before it and the quotes around it are plain text. If a
 * field is renamed, its bracketed name has to follow, but the label can stay. DeviceInfo shares
 * the field names CountryCode, DeviceModel, Language and Platform with ClientInfo, but under
 * numbers of its own: CountryCode is 5 in ClientInfo and 1 in DeviceInfo.
 */
#include "shared/protocol/session/ClientInfo.h"

namespace zarn {

// The numbers run from 1 to 42 without a gap and cover each field that the header declares. The
// header groups the fields by build, device, person and connection, so its order says nothing
// about the numbers: BundleVersion is declared first and has number 33. A new field needs a
// member, a FIELD line with a number not yet taken, and a place in the template if it is to be
// printed. The template has a third order and names all 42 fields. PushToken alone carries the
// :secret mark there, which has to be kept when the template is edited.
RECORD(ClientInfo, PlayerMessages, "com.holmvik.zarn.entities.device", 8019,
       {
           FIELD(1, Adid),
           FIELD(2, AppInstallMode),
           FIELD(3, AnalyticsDuid),
           FIELD(4, BuildNumber),
           FIELD(5, CountryCode),
           FIELD(6, DeviceModel),
           FIELD(7, DeviceName),
           FIELD(8, Duid),
           FIELD(9, GameSessionId),
           FIELD(10, GraphicsDeviceName),
           FIELD(11, GraphicsMemorySize),
           FIELD(12, Language),
           FIELD(13, LogicVersion),
           FIELD(14, OldDuid),
           FIELD(15, OperatingSystem),
           FIELD(16, Platform),
           FIELD(17, ProcessorCount),
           FIELD(18, ProcessorType),
           FIELD(19, CompatibilityVersion),
           FIELD(20, PushToken),
           FIELD(21, ScreenDpi),
           FIELD(22, ScreenHeight),
           FIELD(23, ScreenWidth),
           FIELD(24, SocketAddressFamily),
           FIELD(25, SocketLocalIp),
           FIELD(26, SocketLocalPort),
           FIELD(27, SocketRemoteIp),
           FIELD(28, SocketRemotePort),
           FIELD(29, SystemLanguage),
           FIELD(30, SystemMemorySize),
           FIELD(31, EngineVersion),
           FIELD(32, UtcOffset),
           FIELD(33, BundleVersion),
           FIELD(34, FpsOn),
           FIELD(35, MemoryReserved),
           FIELD(36, MemoryTotal),
           FIELD(37, MemoryUsed),
           FIELD(38, RemoteAssetCatalogStage),
           FIELD(39, RemoteCatalogHash),
           FIELD(40, RemoteCatalogVersion),
           FIELD(41, InstallerName),
           FIELD(42, SharedBuild),
           TEXT("ClientInfo{graphicsDeviceName='<GraphicsDeviceName>', deviceName='<DeviceName>', "
                "operatingSystem='<OperatingSystem>', processorCount=<ProcessorCount>, "
                "processorType='<ProcessorType>', systemLanguage='<SystemLanguage>', "
                "screenWidth=<ScreenWidth>, screenHeight=<ScreenHeight>, screenDpi=<ScreenDpi>, "
                "engineVersion='<EngineVersion>', appInstallMode='<AppInstallMode>', "
                "systemMemorySize=<SystemMemorySize>, graphicsMemorySize=<GraphicsMemorySize>, "
                "utcOffset=<UtcOffset>, socketLocalIp='<SocketLocalIp>', "
                "socketLocalPort=<SocketLocalPort>, socketRemoteIp='<SocketRemoteIp>', "
                "socketRemotePort=<SocketRemotePort>, socketAddressFamily=<SocketAddressFamily>, "
                "adid='<Adid>', pushToken='<PushToken:secret>', analyticsDuid='<AnalyticsDuid>', "
                "compatibilityVersion=<CompatibilityVersion>, logicVersion=<LogicVersion>, "
                "bundleVersion='<BundleVersion>', buildNumber=<BuildNumber>, duid='<Duid>', "
                "oldDuid='<OldDuid>', language=<Language>, countryCode='<CountryCode>', "
                "deviceModel='<DeviceModel>', platform='<Platform>', "
                "gameSessionId='<GameSessionId>', memoryUsed='<MemoryUsed>', "
                "memoryReserved='<MemoryReserved>', memoryTotal='<MemoryTotal>', fpsOn='<FpsOn>', "
                "remoteAssetCatalogStage=<RemoteAssetCatalogStage>, "
                "remoteCatalogVersion='<RemoteCatalogVersion>', "
                "remoteCatalogHash='<RemoteCatalogHash>', installerName='<InstallerName>', "
                "sharedBuild=<SharedBuild>}"),
       })

RECORD(DeviceInfo, PlayerMessages, "com.holmvik.zarn.entities.device", 8020,
       {
           FIELD(1, CountryCode),
           FIELD(2, DeviceModel),
           FIELD(3, DeviceUID),
           FIELD(4, Language),
           FIELD(5, Platform),
           TEXT("Device{deviceUID='<DeviceUID>', countryCode='<CountryCode>', "
                "deviceModel='<DeviceModel>', platform='<Platform>', language=<Language>}"),
       })

}  // namespace zarn
