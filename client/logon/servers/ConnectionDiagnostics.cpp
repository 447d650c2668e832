/*
 * Probes four pages after a failed connection and sends one event with the results and the kind of
 * network. ReportFailedConnect first filters the error through MayBeTheConnection, then awaits
 * TryPages, which drives all loaders side by side, and finally adds the connectivity data to the
 * list it got back.
 */
#include "client/logon/servers/ConnectionDiagnostics.h"

#include "client/app/config/ClientConfigurationStatic.h"
#include "client/connector/ParamNames.h"
#include "client/logon/ParamNames.h"
#include "core/analytics/ClientEvents.h"
#include "core/app/ConnectivityInfo.h"
#include "core/http/WWWResourceLoader.h"

namespace zarn::net {
namespace {

// Shared by all probes, not granted to each in turn.
constexpr Seconds kLongestWait(45);

// Pairs a loader with the parameter name under which its outcome is reported.
struct Probe {
    Probe(CEParamNameS::Name name, std::string url, WWWResourceType type)
        : Name(name), Loader(std::move(url), type) {
        // A page that cannot be loaded is a finding here, not an error to be raised.
        Loader.IgnoreErrors = WWWResourceLoaderIgnoreErrors::All;
    }

    CEParamNameS::Name Name;
    WWWResourceLoader Loader;
};

// Decides whether the probes are worth the wait. TimeoutExpired is listed, so a ping timeout is
// investigated; BadServerAnswer is not, since there the server did reply.
bool MayBeTheConnection(ConnectorStateErrors error) {
    using enum ConnectorStateErrors;
    constexpr std::array kErrors{TimeoutExpired,
                                 InternetTroubles,
                                 InternetProviderTroubles,
                                 ConnectionBroken,
                                 EstablishConnectionTimeoutExpired,
                                 ConnectionNotEstablished,
                                 ViolatedNetworkProtocol,
                                 LoadingResourceTroubles,
                                 InternetProviderReplaceResource};
    return std::ranges::count(kErrors, error) > 0;
}

Task<ParamsPairList> TryPages(CancellationToken token) {
    const auto& pages = ClientConfigurationStatic::DiagnosticPages;
    Probe probes[] = {{CEParamNameS::ComLoader, pages.Blank, WWWResourceType::Unknown},
                      {CEParamNameS::EventDefaultPortLoader, pages.EventHost, WWWResourceType::HtmlText},
                      {CEParamNameS::RuLoader, pages.SearchEngine, WWWResourceType::HtmlText},
                      {CEParamNameS::HttpLoader, pages.Unencrypted, WWWResourceType::HtmlText}};
    const FrameLoop& loop = FrameLoop::Current();
    const auto isDone = [](const Probe& probe) { return probe.Loader.IsDone(); };
    // Updates every loader once per frame and leaves early when all are done. If three pages
    // finish in 2 s and the fourth hangs, the loop still runs to the deadline.
    for (const Seconds end = loop.Now(FrameClock::Game) + kLongestWait; loop.Now(FrameClock::Game) < end;
         co_await NextFrame(token)) {
        for (Probe& probe : probes) probe.Loader.Update();
        if (std::ranges::all_of(probes, isDone)) break;
    }
    ParamsPairList outcomes;
    // Adds a loader that is not done as well, so the event has an entry for all four pages.
    for (const Probe& probe : probes) outcomes.Add(probe.Name, probe.Loader);
    co_return outcomes;
}

}  // namespace

Task<> ReportFailedConnect(ConnectorStateErrors error, IClientEventsService& events,
                           CancellationToken token) {
    if (!MayBeTheConnection(error)) co_return;
    try {
        ParamsPairList parameters = co_await TryPages(token);
        // Put in front, so the error precedes the page outcomes in the event.
        parameters.insert(parameters.begin(), {CEParamNameS::ErrorType, error});
        const ConnectivityInfo connectivity = HVConnectivityInfo::GetConnectivityInfo();
        parameters.Add(CEParamNameS::APN, connectivity.AccessPointName);
        parameters.Add(CEParamNameS::ConnType, connectivity.ConnectivityType);
        // The mobile type is sent for any connection other than WiFi.
        if (connectivity.ConnectivityType != ConnectivityType::WiFi)
            parameters.Add(CEParamNameS::ConnMobileType, connectivity.ConnectivityMobileType);
        events.SendDisputableEvent(ClientEventName::InfoAboutFailedConnect, std::move(parameters));
    } catch (const std::exception&) {
        // Diagnostics must not hide the original error: a failure here is logged and the caller
        // goes on to report its own.
        HVLogger::Exception(std::current_exception());
    }
}

}  // namespace zarn::net
