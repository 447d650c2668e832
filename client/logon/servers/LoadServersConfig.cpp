/*
 * Looks for the server list in several sources, one after another, as substates of a state
 * machine. LoadServersConfigState builds the substates and the permitted transitions, and Start
 * fires the first trigger. CSLoadServersConfig owns that search, receives its result through a
 * callback, closes, and can then describe a failure as dialog content.
 */
#include "client/logon/servers/LoadServersConfig.h"

#include "client/app/config/ClientConfiguration.h"
#include "client/app/config/ClientPrefs.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/logon/servers/ServersConfigSteps.h"
#include "client/texts/LocalizationStringIds.h"

namespace zarn::net {
namespace {

using enum LoadServersConfigTriggers;

// The machine carries triggers as plain ints, so the value is cast back to the enum for the log.
void LogTransition(const StateMachineBase::Transition& transition) {
    HVLogger::DebugFmt("LoadServersConfigState::OnTransitioned {}->{} [{}]",
                       transition.Source.ShortTypeName(), transition.Destination.ShortTypeName(),
                       static_cast<LoadServersConfigTriggers>(transition.Trigger));
}

}  // namespace

// m_substates owns the new state. The returned reference stays valid as the vector grows, because
// the vector moves only the pointers and not the states.
template <class Substate>
IStateMachineState& LoadServersConfigState::AddSubstate() {
    IStateMachineState& state = *m_substates.emplace_back(std::make_unique<Substate>(StateMachine, m_search));
    StateMachine.Configure(state).SubstateOf(*this);
    return state;
}

LoadServersConfigState::LoadServersConfigState(StateMachineBase& stateMachine, ServersConfigSearch search)
    : StateMachineState(stateMachine),
      m_search(std::move(search)),
      m_transitions(stateMachine.OnTransitioned.Subscribe(&LogTransition)) {
    IStateMachineState &once = AddSubstate<LoadMagicalWindowOnceServersConfigState>(),
                       &permanent = AddSubstate<LoadMagicalWindowPermanentServersConfigState>(),
                       &inMemory = AddSubstate<LoadInMemoryServersConfigState>(),
                       &remote = AddSubstate<LoadRemoteServersConfigState>(),
                       &builtIn = AddSubstate<LoadBuildInServersConfigState>(),
                       &failed = AddSubstate<LoadServersConfigFailedState>(),
                       &success = AddSubstate<LoadServersConfigSuccessState>();
    // Wraps Permit so that the table below can use enum triggers; without a guard the transition
    // has no extra condition.
    const auto permit = [this](IStateMachineState& from, LoadServersConfigTriggers trigger,
                               IStateMachineState& to, std::function<bool()> guard = nullptr) {
        StateMachine.Configure(from).Permit(static_cast<int>(trigger), to, std::move(guard));
    };

    StateMachine.Configure(*this).SubstateOf(StateMachineDefaultState::Default());
    // From here the sources form a chain: once, permanent, in memory, remote, built in. With
    // remote config switched off, the step after in memory is built in.
    permit(StateMachineDefaultState::Default(), LoadMagicalWindowOnceServersConfig, once);
    permit(once, LoadMagicalWindowPermanentServersConfig, permanent);
    permit(permanent, LoadInMemoryServersConfig, inMemory);
    permit(inMemory, LoadRemoteServersConfig, remote,
           [] { return ClientConfiguration::Instance().IsUseRemoteConfig; });
    // Two ways into the built-in config: straight from memory, or after the remote step.
    for (IStateMachineState* const from : {&inMemory, &remote})
        permit(*from, LoadBuildInServersConfig, builtIn);
    // The in-memory step is absent here: it can succeed or hand on to another source, but has no
    // transition to failure.
    for (IStateMachineState* const from : {&once, &permanent, &remote, &builtIn})
        permit(*from, LoadServersConfigFailed, failed);
    for (IStateMachineState* const from : {&once, &permanent, &inMemory, &remote, &builtIn})
        permit(*from, LoadServersConfigSuccess, success);
}

// The dataset from the preferences is written into the shared configuration before the trigger is
// fired, so it is in place when the first source is tried. The first trigger is permitted on the
// default state, so the machine is expected to be there.
void LoadServersConfigState::Start() {
    DatasetEnum& dataset = ClientConfiguration::Instance().Dataset;
    dataset = ClientPrefs::Instance().GetKey(PrefKeysI::Dataset, dataset);
    StateMachine.Fire(static_cast<int>(LoadMagicalWindowOnceServersConfig));
}

void CSLoadServersConfig::OnStart() {
    const auto complete = WhileRunning([this](LoadServersConfigResult result) {
        // Stored before Close, so that Failure finds the result once this state has ended.
        m_result = result;
        Close();
    });
    // Here m_search holds the whole LoadServersConfigState, whereas inside that class the same
    // name holds the ServersConfigSearch. It must be a member, as its substates and transition
    // subscription are needed after OnStart returns.
    m_search.emplace(m_stateMachine, ServersConfigSearch{m_repository, m_events, complete}).Start();
}

// The texts are the same for all failures; only the number tells them apart. InternetNotAvailable
// gives 12, and a result without its own case gives 14.
DialogWindowContent CSLoadServersConfig::Failure() const {
    const auto failure = [](std::uint16_t errorId) {
        return DialogWindowContent{
            LocalizationStringIds::INTERNET_CONNECTION_IS_NOT_AVAILABLE_PLEASE_CHECK_INTERNET_SETTINGS,
            LocalizationStringIds::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN, errorId};
    };
    switch (m_result) {
        case LoadServersConfigResult::ConnectionError:
            return failure(11);
        case LoadServersConfigResult::InternetNotAvailable:
            return failure(12);
        case LoadServersConfigResult::RemoteConfigBroken:
            return failure(13);
        default:
            return failure(14);
    }
}

}  // namespace zarn::net
