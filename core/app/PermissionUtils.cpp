#include "core/app/PermissionUtils.h"

#include "core/collections/ClientArrayUtils.h"
#include "core/logging/HVLogger.h"
#include "platform/device/Phone.h"

namespace zarn::PermissionUtils {

std::string GetPermissionString(AndroidPermission permission) {
    return "android.permission." + EnumText(permission);
}

Task<> RequestPermissions(std::vector<AndroidPermission> permissions) {
    HVLogger::DebugFmt("Request Android permissions: {}", ClientArrayUtils::ToString(permissions));
    for (const AndroidPermission permission : permissions) {
        co_await Phone::Current().Permissions().Request(GetPermissionString(permission));
    }
}

bool CheckSelfPermission(AndroidPermission permission) {
    HVLogger::DebugFmt("Check Android permission: {}", permission);
    return Phone::Current().Permissions().IsGranted(GetPermissionString(permission));
}

bool ShouldShowRequestPermissionRationale(AndroidPermission permission) {
    HVLogger::DebugFmt("Check should show request permission rationale: {}", permission);
    return Phone::Current().Permissions().ShouldExplain(GetPermissionString(permission));
}

}  // namespace zarn::PermissionUtils
