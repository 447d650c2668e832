/*
 * Gathers the loading status, server address, features and build numbers for error reports,
 * leaving out what is not known yet.
 */
#include "client/app/shell/ServerContext.h"

#include "client/app/analytics/LoadingStateAnalyzer.h"
#include "client/app/config/ClientContext.h"
#include "client/app/config/FeatureToggles.h"
#include "shared/protocol/battle/BattleInfo.h"

namespace zarn {

ServerContext DescribeServer(const std::optional<net::NetworkAddress>& address, const ServerInfo* server,
                             const FeatureToggleDataSource& features) {
    ServerContext context{.LoadingStatus = ClientContext::LoadingStatus().CurrentStateFullName()};
    if (address) context.ServerAddress = address->ToString();
    // Two ready features read "[A, B]" and none "[]", whereas an unset field means that the
    // features were not ready.
    if (features.IsReady())
        context.CommonFeatures = fmt::format("[{}]", fmt::join(features.CommonFeatures(), ", "));
    if (server) context.Server = {server->ImageNumber, server->DeployNumber};
    return context;
}

}  // namespace zarn
