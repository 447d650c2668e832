#include "core/app/PermissionUtils.h"

#include "core/collections/ClientArrayUtils.h"
#include "core/logging/HVLogger.h"
#include "platform/device/Application.h"
#include "platform/device/Phone.h"

namespace zarn::PermissionUtils {
namespace {

bool IsAskedAtRunTime() { return Application::Current().Device.SdkLevel >= MIN_SDK_API; }

}  // namespace

std::string GetPermissionString(AndroidPermission permission) {
    return "android.permission." + EnumText(permission);
}

Task<> RequestPermissions(std::vector<AndroidPermission> permissions) {
    if (!IsAskedAtRunTime()) co_return;
    HVLogger::DebugFmt("Request Android permissions: {}", ClientArrayUtils::ToString(permissions));
    for (const AndroidPermission permission : permissions) {
        co_await Phone::Current().Permissions().Request(GetPermissionString(permission));
    }
}

bool CheckSelfPermission(AndroidPermission permission) {
    if (!IsAskedAtRunTime()) return true;
    HVLogger::DebugFmt("Check Android permission: {}", permission);
    return Phone::Current().Permissions().IsGranted(GetPermissionString(permission));
}

bool ShouldShowRequestPermissionRationale(AndroidPermission permission) {
    if (!IsAskedAtRunTime()) return false;
    HVLogger::DebugFmt("Check should show request permission rationale: {}", permission);
    return Phone::Current().Permissions().ShouldExplain(GetPermissionString(permission));
}

}  // namespace zarn::PermissionUtils
