#include "client/phone/analytics/AttributionData.h"

#include "client/phone/ParamNames.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/SafeInvoke.h"

namespace zarn {
namespace {

using Info = IAttribution::Info;

// Bad answers that are put up with before the next one ends the wait. The count starts at 0 and
// reaches 5 after five bad answers, so the sixth gives up.
constexpr int kMostFailedAnswers = 5;

Text Member(const Info& info, const char* name) { return info.contains(name) ? Text(info.at(name)) : Text(); }

// Each pair leaves a trailing comma and space, which the last line cuts off: "a: 1, b: 2, "
// becomes "a: 1, b: 2". For empty info find_last_not_of returns npos, which wraps to 0 when 1 is
// added, and the text stays empty.
std::string TextOf(const Info& info) {
    std::string text;
    for (const auto& [name, value] : info) text += fmt::format("{}: {}, ", name, value);
    return text.substr(0, text.find_last_not_of(", ") + 1);
}

// True only for an answer without an error that has both the campaign's id and its name; the other
// members may be absent. Empty info is complained of on the last attempt only, while the other
// faults are logged each time.
bool Check(const Info& info, const Text& installationId, bool isLastAttempt) {
    const auto complain = [&installationId](const char* message, const Text& detail) {
        ParamsPairList parameters{{CEParamNameS::AttributionId, installationId}};
        parameters.AddOnlyNotNull(CEParamNameS::ErrorMessage, detail);
        HVLogger::Error(message, parameters, DebugOptions::DoNotStore);
    };
    if (info.empty()) {
        if (isLastAttempt) complain("AttributionDataRequestService: The info is empty", {});
    } else if (info.contains("error")) {
        complain("AttributionDataRequestService: The info holds an error", info.at("error"));
    } else if (!info.contains("campaign_id") || !info.contains("campaign_name")) {
        complain("AttributionDataRequestService: The campaign's id or name is missing", TextOf(info));
    } else {
        return true;
    }
    return false;
}

}  // namespace

const Text& AttributionDataSource::InstallationId() const {
    ThrowIfDataNotReady();
    return m_installationId;
}

const std::optional<AttributionData>& AttributionDataSource::AttributionData() const {
    ThrowIfDataNotReady();
    return m_attributionData;
}

void AttributionDataSource::SetData(Text installationId,
                                    std::optional<zarn::AttributionData> attributionData) {
    // Both fields are filled before readiness is announced, since readers may use them from then
    // on.
    m_installationId = std::move(installationId);
    m_attributionData = std::move(attributionData);
    SetDataReady();
}

void AttributionDataRequestService::Initialize() {
    SubscribeToAllDataReady([this] { Request(); }, Cts.Token(), m_account);
}

void AttributionDataRequestService::Request() {
    const Text id = m_adapter->InstallationId();
    // Without an id nothing is asked, and the source stays as it is.
    if (id.IsEmpty()) return m_logger->Debug("AttributionDataRequestService: The installation id is empty");
    m_logger->Info("AttributionDataRequestService: Asking",
                   {{CEParamNameS::AttributionId, id}, {CEParamNameI::AttemptsCount, 0}});
    HVSafeInvoke([&] {
        // The callback may run many times and long after this method has returned, so it holds the
        // id and the token by value. The counter is shared, so copies of the callback count
        // together, and it starts at 0 for each request. The token is tested before this object is
        // touched.
        m_adapter->GetAttributionInfo(
            [this, id, attempts = std::make_shared<int>(), end = Cts.Token()](const Info& info) {
                if (!end.IsCancellationRequested()) OnAnswer(info, id, *attempts);
            });
    });
}

void AttributionDataRequestService::OnAnswer(const Info& info, const Text& installationId, int& attempts) {
    const bool isLastAttempt = attempts >= kMostFailedAnswers;
    if (Check(info, installationId, isLastAttempt)) {
        m_logger->Info("AttributionDataRequestService: received", {{CEParamNameS::Message, TextOf(info)}});
        m_source->SetData(installationId,
                          AttributionData{Member(info, "campaign_id"), Member(info, "campaign_name"),
                                          Member(info, "ad_network"), Member(info, "advertising_id")});
    } else if (isLastAttempt) {
        m_logger->Info(
            "AttributionDataRequestService: Giving up, the result is null",
            {{CEParamNameS::AttributionId, installationId}, {CEParamNameI::AttemptsCount, attempts}});
        m_source->SetData(installationId, std::nullopt);
    } else {
        // Nothing is asked again here; the same callback waits for the service's next answer.
        ++attempts;
        m_logger->Warning("AttributionDataRequestService: The data is empty or holds an error",
                          {{CEParamNameS::AttributionId, installationId},
                           {CEParamNameI::AttemptsCount, attempts},
                           {CEParamNameS::Message, TextOf(info)}});
    }
}

void PersistentAttributionDataRepository::Initialize() {
    // Waits for the source as well as the account, because the getters used for the event throw
    // before the source is ready.
    SubscribeToAllDataReady([this] { SendAttributionDataEvent(); }, Cts.Token(), m_account, m_source);
}

void PersistentAttributionDataRepository::SendAttributionDataEvent() {
    if (m_eventSended) return;
    // The campaign's fallbacks are parameters because the log shows empty values where the event
    // carries the unknown_ names.
    const auto parametersOr = [this](const Text& unknownId, const Text& unknownName) {
        const auto& data = m_source->AttributionData();
        return ParamsPairList{
            {CEParamNameS::AttributionId, m_source->InstallationId()},
            {CEParamNameS::AttributionCampaignId, data ? data->CampaignId : unknownId},
            {CEParamNameS::AttributionCampaignName, data ? data->CampaignName : unknownName}};
    };
    m_logger->Info("PersistentAttributionDataRepository: Sending the campaign", parametersOr({}, {}));
    m_events->SendCommonEvent(ClientEventName::AttributionInfo,
                              parametersOr("unknown_campaign_id", "unknown_campaign_name"));
    // Set after the sending, so that a send that throws does not count as done.
    m_eventSended = true;
}

}  // namespace zarn
