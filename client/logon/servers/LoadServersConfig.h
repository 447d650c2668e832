#pragma once
#include "client/connector/ConnectorState.h"
#include "client/logon/servers/StateMachine.h"

namespace zarn {
struct DialogWindowContent;
class IClientEventsService;
class PersistentServerConfigRepository;
}  // namespace zarn

namespace zarn::net {

ENUM(LoadServersConfigTriggers, LoadMagicalWindowOnceServersConfig = 1000,
     LoadMagicalWindowPermanentServersConfig, LoadInMemoryServersConfig, LoadRemoteServersConfig,
     LoadBuildInServersConfig, LoadServersConfigFailed = 1998, LoadServersConfigSuccess)
ENUM(LoadServersConfigResult, NotLoadedYet, Success, ConnectionError, InternetNotAvailable,
     BuildInConfigBroken, RemoteConfigBroken, MagicalWindowWrongUrl)

/// What the steps of the search share.
struct ServersConfigSearch {
    std::shared_ptr<PersistentServerConfigRepository> Repository;
    std::shared_ptr<IClientEventsService> Events;
    /// Called once, unless the machine is disposed of before.
    std::function<void(LoadServersConfigResult)> Complete;
};

/// Finds the list of servers: a tester's choice for this run, a tester's stored choice, the list that this
/// run has loaded before, that of the content hosts, and last the built-in one.
class LoadServersConfigState : public StateMachineState {
 public:
    LoadServersConfigState(StateMachineBase& stateMachine, ServersConfigSearch search);

    void Start();

 private:
    Task<> ExecuteAsync(CancellationToken) override { co_return; }
    template <class Substate>
    IStateMachineState& AddSubstate();

    const ServersConfigSearch m_search;
    std::vector<std::unique_ptr<IStateMachineState>> m_substates;
    Subscription m_transitions;
};

/// Runs that search beside the logon, which looks at the result once this state has ended.
class CSLoadServersConfig : public CSAbstractBackground {
 public:
    CSLoadServersConfig(std::shared_ptr<PersistentServerConfigRepository> repository,
                        std::shared_ptr<IClientEventsService> events)
        : m_repository(std::move(repository)), m_events(std::move(events)) {}

    LoadServersConfigResult Result() const { return m_result; }
    /// What the player is told of a result other than Success.
    DialogWindowContent Failure() const;

 private:
    void OnStart() override;
    void OnEnd() override { m_stateMachine.Dispose(); }

    const std::shared_ptr<PersistentServerConfigRepository> m_repository;
    const std::shared_ptr<IClientEventsService> m_events;
    StateMachineBase m_stateMachine;
    std::optional<LoadServersConfigState> m_search;
    LoadServersConfigResult m_result = LoadServersConfigResult::NotLoadedYet;
};

}  // namespace zarn::net
