#pragma once
#include "client/net/messages/ConnectorStateErrors.h"

// What one kind of failure means as another. A value that has no meaning there is logged.

namespace zarn {

enum class SessionRestoreReason : int;
enum class WWWResourceDownloadingResult : int;

namespace net {

enum class NetworkEventType : int;
enum class TimeoutExpiredReason : int;

namespace ConnectorStateErrorsConverter {

ConnectorStateErrors ConvertToSessionRestoreReason(NetworkEventType eventType);
ConnectorStateErrors Convert(WWWResourceDownloadingResult result);

}  // namespace ConnectorStateErrorsConverter

namespace SessionRestoreStatusConverter {

SessionRestoreReason ConvertToSessionRestoreReason(NetworkEventType eventType);
SessionRestoreReason ConvertToSessionRestoreReason(TimeoutExpiredReason reason);

}  // namespace SessionRestoreStatusConverter
}  // namespace net
}  // namespace zarn
