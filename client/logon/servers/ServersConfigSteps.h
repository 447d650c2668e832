#pragma once
#include "client/app/config/ServerConfigStorage.h"
#include "client/logon/servers/LoadServersConfig.h"

// The substates of LoadServersConfigState.

namespace zarn::net {

/// The head of the list could not be had.
HV_EXCEPTION(HVRequestMetaDataException, HVException,
             "Holmvik.Zarn.ZarnCommon.StateMachines.LoadServerConfig.Exceptions.HVRequestMetaDataException");

class ServersConfigStep : public StateMachineState {
 public:
    ServersConfigStep(StateMachineBase& stateMachine, const ServersConfigSearch& search,
                      bool skipConfiguration = false)
        : StateMachineState(stateMachine, skipConfiguration), m_search(search) {}

 protected:
    void Fire(LoadServersConfigTriggers trigger) { StateMachine.Fire(static_cast<int>(trigger)); }
    void Fail(LoadServersConfigResult reason);
    void Succeed(ServerConfig config);
    /// Goes on with `otherwise` where the tester has made no choice.
    Task<> FollowChoice(std::optional<MagicWindowServerDescription> choice,
                        LoadServersConfigTriggers otherwise, CancellationToken token);
    /// Loads the document; where that fails, logs it with the details and gives the reason.
    Task<LoadServersConfigResult> TryLoad(std::string url, ParamsPairList details, CancellationToken token);
    static Task<bool> IsInternetAvailable(CancellationToken token);

    const ServersConfigSearch& m_search;
};

class LoadMagicalWindowOnceServersConfigState : public ServersConfigStep {
 public:
    using ServersConfigStep::ServersConfigStep;
    Task<> ExecuteAsync(CancellationToken token) override;
};

class LoadMagicalWindowPermanentServersConfigState : public ServersConfigStep {
 public:
    using ServersConfigStep::ServersConfigStep;
    Task<> ExecuteAsync(CancellationToken token) override;
};

class LoadInMemoryServersConfigState : public ServersConfigStep {
 public:
    using ServersConfigStep::ServersConfigStep;
    Task<> ExecuteAsync(CancellationToken token) override;
};

/// Asks one content host after the other, and downloads only a list that has changed. Where none has it, the
/// list of the last successful logon serves.
class LoadRemoteServersConfigState : public ServersConfigStep {
 public:
    using ServersConfigStep::ServersConfigStep;
    Task<> ExecuteAsync(CancellationToken token) override;

 private:
    Task<ServerConfig> LoadFrom(std::string url, CancellationToken token);
};

class LoadBuildInServersConfigState : public ServersConfigStep {
 public:
    using ServersConfigStep::ServersConfigStep;
    Task<> ExecuteAsync(CancellationToken token) override;
};

class LoadServersConfigFailedState : public ServersConfigStep {
 public:
    LoadServersConfigFailedState(StateMachineBase& stateMachine, const ServersConfigSearch& search);
    Task<> ExecuteAsync(CancellationToken token) override;

 private:
    LoadServersConfigResult m_failReason = LoadServersConfigResult::NotLoadedYet;
};

class LoadServersConfigSuccessState : public ServersConfigStep {
 public:
    using ServersConfigStep::ServersConfigStep;
    Task<> ExecuteAsync(CancellationToken token) override;
};

}  // namespace zarn::net
