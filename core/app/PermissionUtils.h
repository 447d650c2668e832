// Ready, but the game does not use it yet.
#pragma once
#include <string>
#include <vector>

#include "platform/tasks/Task.h"
#include "platform/values/Enum.h"

namespace zarn {

/// What the player can allow at run time, by the names of the phone's system.
ENUM(AndroidPermission, ACCESS_COARSE_LOCATION, ACCESS_FINE_LOCATION, ADD_VOICEMAIL, BODY_SENSORS, CALL_PHONE,
     CAMERA, GET_ACCOUNTS, PROCESS_OUTGOING_CALLS, READ_CALENDAR, READ_CALL_LOG, READ_CONTACTS,
     READ_EXTERNAL_STORAGE, READ_PHONE_STATE, READ_SMS, RECEIVE_MMS, RECEIVE_SMS, RECEIVE_WAP_PUSH,
     RECORD_AUDIO, SEND_SMS, USE_SIP, WRITE_CALENDAR, WRITE_CALL_LOG, WRITE_CONTACTS, WRITE_EXTERNAL_STORAGE)

/// Systems before this level grant everything when the application is installed, and are not asked.
namespace PermissionUtils {

inline constexpr int MIN_SDK_API = 23;

/// "android.permission.CAMERA"
std::string GetPermissionString(AndroidPermission permission);
/// Asks the player for one after the other.
Task<> RequestPermissions(std::vector<AndroidPermission> permissions);
bool CheckSelfPermission(AndroidPermission permission);
bool ShouldShowRequestPermissionRationale(AndroidPermission permission);

}  // namespace PermissionUtils
}  // namespace zarn
