#pragma once
#include "core/parameters/ParamName.h"

// The names of parameters of the way into the game, and of the device.

namespace zarn {

// clang-format off
PARAM_NAMES(CEParamNameB,
    Debug, SocketSupportsIPv4, SocketSupportsIPv6, HasProLicense, GraphicsMultiThreaded,
    GraphicsUVStartsAtTop, Supports3DTextures, Supports2DArrayTextures, Supports3DRenderTextures,
    SupportsCubemapArrayTextures, SupportsAccelerometer, SupportsComputeShaders, SupportsGyroscope,
    SupportsInstancing, SupportsLocationService, SupportsSparseTextures, UsesReversedZBuffer,
    SupportsShadows, SupportsRawShadowDepthSampling, SupportsMotionVectors, SupportsVibration,
    SupportsAudio, SupportsMultisampleAutoResolve, SupportsAsyncCompute, SupportsGpuFence,
    SupportsAsyncGpuReadback, SupportsMipStreaming, IsAdvertisingInfoReady, AdvertisingTrackingEnabled,
    IOSAdvertisingTrackingEnabled, CompensateSensors, MultiTouchEnabled, TouchSupported,
    TouchPressureSupported, SimulateMouseWithTouches, StylusTouchSupported, CompassEnabled,
    GyroscopeEnabled, SocialIsOnceAuthAllowed, SocialIsWasAuth, SocialLoadedFromCache, SocialIsAuth,
    IsPlayGamesServicesEnabled)
PARAM_NAMES(CEParamNameF,
    AudioDspTime, GyroscopeUpdateInterval)
PARAM_NAMES(CEParamNameI,
    Width, Height, HttpCode, ScreenSleepTimeout, ProcessorCount, ProcessorFrequency, SystemMemorySize,
    RuntimeMaxMemory, DisplaySystemWidth, DisplaySystemHeight, DisplayRenderingWidth,
    DisplayRenderingHeight, GraphicsDeviceId, GraphicsDeviceVendorId, GraphicsMemorySize,
    GraphicsShaderLevel, MaxTextureSize, MaxCubemapSize, AudioOutputSampleRate,
    SupportedRenderTargetCount, SupportsMultisampledTextures, AndroidSdkLevel, MicrophoneDevices,
    BattleLogicVersion, MemoryUsed, MemoryReserved, PlayGamesServicesStatus)
PARAM_NAMES(CEParamNameS,
    ErrorType, LastModifiedData, ETag, ClientBuildVersion, VcsNumber, CCDirectives, RuntimePlatforms,
    BuildGuid, EngineVersion, ApplicationVersion, InstallMode, InstallerName, InternetReachability,
    DataPath, PersistentDataPath, TemporaryCachePath, StreamingAssetsPath, DeviceName, DeviceType,
    DeviceOrientation, OperatingSystem, ProcessorType, GraphicsDeviceType, GraphicsDeviceVendor,
    GraphicsDeviceVersion, NpotSupport, CopyTextureSupport, AudioDriverCaps, AudioSpeakerMode,
    IOSAdvertisingIdentifier, IOSVendorIdentifier, IOSSystemVersion, IOSGeneration,
    NotificationServicesDeviceToken, NotificationServicesEnabledTypes, ImeCompositionMode,
    GyroscopeUserAcceleration, MicrophoneDeviceList, SocialPlatformType, SocialSignInEvent,
    SocialSignInScope, SocialUserId, SocialUserName, SocialUserAvatar, SocialProfile, SocialAuthResult,
    SupportedCommonFeatures, SupportedBattleLogicFeatures, Region, RuLoader, ComLoader,
    EventDefaultPortLoader, HttpLoader, RemoteAssetCatalogStage)
// clang-format on

}  // namespace zarn
