#pragma once
#include "client/net/messages/ConnectorStateErrors.h"
#include "platform/tasks/Task.h"

namespace zarn {
class IClientEventsService;
}

namespace zarn::net {

/// Where the player's own connection may be the cause of the error: tries four pages, for 45 seconds at most,
/// and tells the event service which of them could be reached. Only a cancellation is thrown.
Task<> ReportFailedConnect(ConnectorStateErrors error, IClientEventsService& events, CancellationToken token);

}  // namespace zarn::net
