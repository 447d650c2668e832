#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "client/connector/ConnectorState.h"
#include "client/logon/servers/LoginServiceResult.h"
#include "core/tasks/Disposable.h"

namespace zarn::net {

/// Where the player gets a newer client, as the login service has said.
class AppUpdateLinksRepository : public IAsyncDataSource {
 public:
    static constexpr const char* DEFAULT_URL = "https://www.zarn.invalid/";

    /// None makes it forget them.
    void SetLinks(std::optional<UpdateLinks> clientUpdateLinks);
    /// The game's own site where there is no other.
    Text GetAppUpdateLink(std::string_view appType = GetAppTypeString()) const;
    /// The kind of store that this client is from.
    static std::string_view GetAppTypeString();

 private:
    UpdateLinks m_clientUpdateLinks;
};

ENUM(AppUpdateErrorCode, NoError, NoErrorPartiallyAllowed, ErrorUnknown, ErrorApiNotAvailable,
     ErrorInvalidRequest, ErrorUpdateUnavailable, ErrorUpdateNotAllowed, ErrorDownloadNotPresent,
     ErrorUpdateInProgress, ErrorInternalError, ErrorUserCanceled, ErrorUpdateFailed, ErrorPlayStoreNotFound,
     ErrorAppNotOwned)

class AppUpdateService : public DisposableWithCts {
 public:
    explicit AppUpdateService(std::shared_ptr<AppUpdateLinksRepository> linksRepository)
        : m_linksRepository(std::move(linksRepository)) {}

    /// Has the store update the client where it has a newer one. Nobody waits for that.
    void CheckForUpdate();
    /// Says whether there was a page to open.
    bool TryOpenStoreAppUrl() const;

 private:
    const std::shared_ptr<AppUpdateLinksRepository> m_linksRepository;
};

/// Drops the message with which older servers sent the client to the store.
class CSGoToUpdateClient : public CSAbstractBackground {
 private:
    void OnStart() override;
    void OnEnd() override { m_listening = {}; }

    Subscription m_listening;
};

}  // namespace zarn::net
