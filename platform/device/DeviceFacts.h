#pragma once
#include <cstdint>
#include <string>

#include "platform/math/Math.h"

namespace zarn {

/// What there is to know about the device. It is found out where the machine can tell; the rest says what
/// holds for a desktop machine that draws without a graphics chip. A test sets what it needs.
struct DeviceFacts {
    /// Asks the machine. The name of the application keeps the identifier from being that of others.
    static DeviceFacts OfThisMachine(const std::string& application);

    std::string Platform = "Linux";
    std::string Model = "undefined";  // as the maker calls it
    std::string Name = "undefined";   // as the owner calls it
    std::string Type = "Desktop";
    std::string UniqueIdentifier;  // stays the same between runs
    std::string OperatingSystem, OSVersion;
    int SdkLevel = 0;      // of a phone's system; 0 elsewhere
    std::string Language;  // "en"
    std::string Country;   // "GB"
    std::string InstallerName, InstallMode = "DeveloperBuild";
    std::string EngineVersion = "1.0", BuildGuid;

    int ProcessorCount = 1;
    std::string ProcessorType;
    int ProcessorFrequency = 0;  // MHz
    int SystemMemorySize = 0;    // MB

    float ScreenRefreshRate = 60;  // the rest of the screen is known to `Screen`
    bool IsFullScreen = false;
    std::string DeviceOrientation = "Unknown";

    int GraphicsDeviceId = 0, GraphicsDeviceVendorId = 0, GraphicsMemorySize = 1024;  // MB
    std::string GraphicsDeviceName = "Software", GraphicsDeviceType = "Software";
    std::string GraphicsDeviceVendor = "None", GraphicsDeviceVersion = "1";
    bool GraphicsMultiThreaded = false, GraphicsUVStartsAtTop = true;
    int GraphicsShaderLevel = 0, MaxTextureSize = 16384, MaxCubemapSize = 0, SupportedRenderTargetCount = 1;
    int SupportsMultisampledTextures = 0;
    std::string NpotSupport = "Full", CopyTextureSupport = "None";
    bool Supports3DTextures = false, Supports2DArrayTextures = false, Supports3DRenderTextures = false;
    bool SupportsCubemapArrayTextures = false, SupportsComputeShaders = false, SupportsInstancing = false;
    bool SupportsSparseTextures = false, UsesReversedZBuffer = false, SupportsShadows = false;
    bool SupportsRawShadowDepthSampling = false, SupportsMotionVectors = false;
    bool SupportsMultisampleAutoResolve = false, SupportsAsyncCompute = false, SupportsGpuFence = false;
    bool SupportsAsyncGpuReadback = false, SupportsMipStreaming = false;

    bool SupportsAccelerometer = false, SupportsGyroscope = false, SupportsLocationService = false;
    bool SupportsVibration = false, SupportsAudio = true, SupportsCompass = false;
    bool SocketSupportsIPv4 = true, SocketSupportsIPv6 = false;

    bool MultiTouchEnabled = true, TouchSupported = false, TouchPressureSupported = false;
    bool SimulateMouseWithTouches = true, StylusTouchSupported = false, CompensateSensors = true;
    std::string ImeCompositionMode = "Auto";
};

/// From 0 to 1; below 0 where there is no battery.
float BatteryLevel();

}  // namespace zarn
