/*
 * Tells what platform the client runs on, ends it, and makes mail addresses and identifiers. The
 * platform is kept as static flags that ClassInitiate can replace. Quitting has two ways: Quit
 * when the client decides and OnApplicationQuitting when the system does. On a native Android
 * device both lead to ForceQuit if the forced exit is switched on, and a shared mark keeps the
 * second from repeating what the first began.
 */
#include "core/app/ApplicationUtils.h"

#include <openssl/rand.h>

#include <array>

#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "core/text/ConvertUtils.h"
#include "platform/device/Application.h"
#include "platform/device/Phone.h"
#include "platform/http/HttpMessages.h"

namespace zarn {
namespace {

using enum HVRuntimePlatforms;

// Set by Quit and cleared only when that fails or by ClassInitiate, so after a successful Quit
// further calls do nothing.
bool s_isQuitInProgress = false;

// An editor counts as Player and Standalone too, so the Player flag alone does not tell a built
// client from an editor. Platforms without flags, such as tvOS, throw.
HVRuntimePlatforms FlagsOf(RuntimePlatform platform) {
    switch (platform) {
        case RuntimePlatform::OSXEditor:
            return Editor | Player | OSX | Standalone;
        case RuntimePlatform::OSXPlayer:
            return Player | OSX | Standalone;
        case RuntimePlatform::WindowsEditor:
            return Editor | Player | Windows | Standalone;
        case RuntimePlatform::WindowsPlayer:
            return Player | Windows | Standalone;
        case RuntimePlatform::LinuxEditor:
            return Editor | Player | Linux | Standalone;
        case RuntimePlatform::LinuxPlayer:
            return Player | Linux | Standalone;
        case RuntimePlatform::IPhonePlayer:
            return Player | IOS | Mobile;
        case RuntimePlatform::Android:
            return Player | HVRuntimePlatforms::Android | Mobile;
        case RuntimePlatform::WebGLPlayer:
            return Player | Web;
        default:
            throw NotSupportedException("Platform is not supported (" + EnumText(platform) + ")");
    }
}

/// Ends the process without asking the rest of the application; where that fails, the application quits.
void ForceQuit() {
    HVLogger::Info("ApplicationUtils.AndroidQuitForceInternal::Call System.Exit");
    try {
        // Finding the phone is inside the try as well, so a device without one also falls back to
        // the ordinary quit.
        Phone::Current().System().EndProcess();
    } catch (...) {
        HVLogger::Exception("Something went wrong on AndroidQuitForceInternal", std::current_exception());
        Application::Current().Quit();
    }
}

bool ShouldForceQuit() {
    return ApplicationUtils::IsForceExitOnAndroid && ApplicationUtils::IsNativeAndroid();
}

/// The system ends the application.
void OnApplicationQuitting() {
    // A quit begun by Quit has already chosen its way and is not started again from here.
    if (!ShouldForceQuit() || s_isQuitInProgress) return;
    HVLogger::Info("ApplicationUtils.OnApplicationQuitting::Start force quit");
    ForceQuit();
}

}  // namespace

// The flags hold from static initialization on, but the handler for quitting is attached only by
// ClassInitiate.
HVRuntimePlatforms ApplicationUtils::s_platforms = FlagsOf(ThisPlatform);

void ApplicationUtils::ClassInitiate(RuntimePlatform platform) {
    // Comes first because it may throw; the old flags and the quit mark then stay as they were.
    s_platforms = FlagsOf(platform);
    s_isQuitInProgress = false;
    Event<>& quitting = Application::Current().Quitting;
    const Event<>::HandlerType handler(&OnApplicationQuitting);
    // ClassInitiate may be called repeatedly, and a second handler would run the forced exit
    // twice.
    if (!quitting.Contains(handler)) quitting.Add(handler);
}

std::string ApplicationUtils::ProjectPath() {
    constexpr std::string_view kAssets = "/Assets";
    std::string path = Application::Current().DataFolder;
    // "/game/Assets" becomes "/game"; a path with another ending is returned whole.
    if (path.ends_with(kAssets)) path.resize(path.size() - kAssets.size());
    return path;
}

void ApplicationUtils::Quit() {
    if (std::exchange(s_isQuitInProgress, true)) return;
    try {
        HVLogger::InfoFmt("ApplicationUtils.AndroidQuit::Start {}force quit",
                          ShouldForceQuit() ? "" : "not ");
        ShouldForceQuit() ? ForceQuit() : Application::Current().Quit();
    } catch (...) {
        HVLogger::Exception(std::current_exception());
        // Only a failure clears the mark, so that quitting can be tried again. ForceQuit handles a
        // failed process end itself, so what arrives here comes from elsewhere, such as the
        // application's own Quit.
        s_isQuitInProgress = false;
    }
}

// Subject and body are escaped, the address is inserted as it stands, so the caller must pass one
// that is valid in a link.
void ApplicationUtils::SendEmail(std::string_view email, std::string_view subject, std::string_view body) {
    Application::Current().OpenUrl(
        fmt::format("mailto:{}?subject={}&body={}", email, EscapeURL(subject), EscapeURL(body)));
}

std::string ApplicationUtils::EscapeURL(std::string_view url) { return PercentEncoded(url, "-_.~"); }

std::string ApplicationUtils::NewGuid() {
    std::array<std::uint8_t, 16> bytes;
    // RAND_bytes returns 1 only on success; otherwise the array must not be used, as it may hold
    // no random data.
    if (RAND_bytes(bytes.data(), static_cast<int>(bytes.size())) != 1) {
        throw InvalidOperationException("The system gives no random numbers");
    }
    // Four bits here and two in byte 8 are fixed, which leaves 122 random ones. 0xAB becomes 0x4B
    // and 0xFF in byte 8 becomes 0xBF, so the 13th hex digit is 4 and the 17th is 8, 9, a or b.
    bytes[6] = (bytes[6] & 0x0F) | 0x40;  // the marks of a random identifier
    bytes[8] = (bytes[8] & 0x3F) | 0x80;
    return ConvertUtils::ToHexString(bytes);
}

// Player and editor of one system share a name. Unlike FlagsOf, this also names tvOS and the WSA
// platforms, and an unknown value is logged and answered with its enum text instead of an
// exception.
std::string RuntimePlatformNameUtils::GetPlatformName(RuntimePlatform platform) {
    switch (platform) {
        case RuntimePlatform::Android:
            return "android";
        case RuntimePlatform::IPhonePlayer:
            return "iPhonePlayer";
        case RuntimePlatform::WebGLPlayer:
            return "webGL";
        case RuntimePlatform::WindowsPlayer:
        case RuntimePlatform::WindowsEditor:
            return "windows";
        case RuntimePlatform::OSXPlayer:
        case RuntimePlatform::OSXEditor:
            return "osx";
        case RuntimePlatform::LinuxPlayer:
        case RuntimePlatform::LinuxEditor:
            return "linux";
        case RuntimePlatform::WSAPlayerX86:
        case RuntimePlatform::WSAPlayerX64:
        case RuntimePlatform::WSAPlayerARM:
            return "wsa";
        case RuntimePlatform::tvOS:
            return "tvOS";
    }
    HVLogger::Error("Unsupported runtime platform", {{CEParamNameS::Platform, platform}});
    return EnumText(platform);
}

}  // namespace zarn
