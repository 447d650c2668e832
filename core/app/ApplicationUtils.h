#pragma once
#include <string>
#include <string_view>

#include "platform/values/Enum.h"

namespace zarn {

/// What the application runs on, and whether it runs in the editor.
FLAGS(HVRuntimePlatforms, Editor = 1, Player = 2, Standalone = 16, Mobile = 32, Windows = 256, OSX = 512,
      Linux = 1024, Web = 2048, IOS = 4096, Android = 8192)

ENUM(RuntimePlatform, OSXEditor = 0, OSXPlayer = 1, WindowsPlayer = 2, WindowsEditor = 7, IPhonePlayer = 8,
     Android = 11, LinuxPlayer = 13, LinuxEditor = 16, WebGLPlayer = 17, WSAPlayerX86 = 18, WSAPlayerX64 = 19,
     WSAPlayerARM = 20, tvOS = 31)

/// Where the client runs and how it leaves. Main thread only.
class ApplicationUtils {
 public:
#ifdef __ANDROID__
    static constexpr RuntimePlatform ThisPlatform = RuntimePlatform::Android;
#else
    static constexpr RuntimePlatform ThisPlatform = RuntimePlatform::LinuxPlayer;
#endif
    /// The store of the phone's platform, as it names itself where it has installed the application.
    static constexpr std::string_view GOOGLE_PLAY_INSTALLER_NAME = "com.android.vending";

    /// Called at the start; until then the platform is this one. Throws where the client cannot run.
    static void ClassInitiate(RuntimePlatform platform = ThisPlatform);

    static HVRuntimePlatforms RuntimePlatforms() { return s_platforms; }
    static bool IsEditor() { return Has(HVRuntimePlatforms::Editor); }
    static bool IsPlayer() { return Has(HVRuntimePlatforms::Player); }
    static bool IsEditorAndNotPlaying() { return IsEditor() && !IsPlayer(); }
    static bool IsNativePlayer() { return IsPlayer() && !IsEditor(); }
    static bool IsMobile() { return Has(HVRuntimePlatforms::Mobile); }
    static bool IsNativeAndroidOrIOS() { return IsNativeAndroid() || IsNativeIOS(); }
    static bool IsNativeAndroid() { return IsNativePlayer() && IsAndroid(); }
    static bool IsNativeIOS() { return IsNativePlayer() && IsIOS(); }
    static bool IsEditorOrStandalone() { return IsEditor() || IsStandalone(); }
    static bool IsStandalone() { return Has(HVRuntimePlatforms::Standalone); }
    static bool IsAndroid() { return Has(HVRuntimePlatforms::Android); }
    static bool IsIOS() { return Has(HVRuntimePlatforms::IOS); }
    static bool IsWeb() { return Has(HVRuntimePlatforms::Web); }

    static constexpr bool IsProduction() {
#ifdef HV_PRODUCTION
        return true;
#else
        return false;
#endif
    }
    static constexpr bool IsObfuscated() { return false; }

    /// The store or program that installed the application; set at the start.
    static inline std::string InstallerName;
    /// The folder of the application's data; that of the project where it runs in the editor.
    static std::string ProjectPath();

    /// How often the application was paused.
    static inline int PauseCount = 0;

    /// A phone may keep the process of an application that has quit; with this it is ended at once.
    static inline bool IsForceExitOnAndroid = true;
    static void Quit();

    /// Opens the player's mail program.
    static void SendEmail(std::string_view email, std::string_view subject, std::string_view body);
    static std::string EscapeURL(std::string_view url);
    /// 32 random hexadecimal digits.
    static std::string NewGuid();

 private:
    static bool Has(HVRuntimePlatforms flag) { return HasFlag(s_platforms, flag); }

    static HVRuntimePlatforms s_platforms;
};

namespace RuntimePlatformNameUtils {

/// The platform's name in paths: "android".
std::string GetPlatformName(RuntimePlatform platform);

}  // namespace RuntimePlatformNameUtils
}  // namespace zarn
