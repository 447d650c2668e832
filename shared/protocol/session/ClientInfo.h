#pragma once
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

/// The build, the device and the connection of a client that registers or logs in.
struct ClientInfo : IObject {
    RECORD_CLASS(ClientInfo)
    static constexpr const char* ANDROID = "Android";
    static constexpr const char* IPHONE_PLAYER = "IPhonePlayer";
    static constexpr const char* ANDROID_GOOGLEPLAY = "ANDROID_GOOGLEPLAY";
    static constexpr const char* IOS_APPSTORE = "IOS_APPSTORE";

    // The build
    Text BundleVersion;
    int BuildNumber{};
    int CompatibilityVersion{};  // of the protocol
    int LogicVersion{};          // of the simulation
    Text EngineVersion;
    bool SharedBuild{};
    Text AppInstallMode;
    Text InstallerName;  // the package of the store
    StageEnum RemoteAssetCatalogStage{};
    Text RemoteCatalogVersion;
    Text RemoteCatalogHash;

    // The device
    Text Platform;
    Text OperatingSystem;
    Text DeviceModel;
    Text DeviceName;
    int ProcessorCount{};
    Text ProcessorType;
    Text GraphicsDeviceName;
    int ScreenWidth{};
    int ScreenHeight{};
    double ScreenDpi{};
    int SystemMemorySize{};  // in megabytes, like all that follow
    int GraphicsMemorySize{};
    std::int16_t MemoryUsed{};
    std::int16_t MemoryReserved{};
    std::int16_t MemoryTotal{};
    bool FpsOn{};

    // Who and where
    Text Duid;  // identifies the device
    Text OldDuid;
    Text Adid;  // the advertising id
    Text AnalyticsDuid;
    Text PushToken;
    Text GameSessionId;
    int Language{};  // of the game, as in LocaleEngineEnum
    Text SystemLanguage;
    Text CountryCode;
    int UtcOffset{};  // in minutes

    // The connection
    Text SocketLocalIp;
    int SocketLocalPort{};
    Text SocketRemoteIp;
    int SocketRemotePort{};
    int SocketAddressFamily{};  // 2 for IPv4, 23 for IPv6
};

struct DeviceInfo : IObject {
    RECORD_CLASS(DeviceInfo)
    Text DeviceUID;
    Text CountryCode;
    Text DeviceModel;
    Text Platform;
    int Language{};
};

}  // namespace zarn
