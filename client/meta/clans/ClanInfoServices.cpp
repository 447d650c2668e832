#include "client/meta/clans/ClanInfoServices.h"

#include "client/app/config/FeatureToggles.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/ParamNames.h"
#include "client/meta/clans/ClanParticipants.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "shared/protocol/clans/ClanMessages.h"

namespace zarn::clans {
namespace {

using Ids = LocalizationStringIds;

enum : std::uint16_t { kNotLoaded = 1, kNotFound = 2 };

}  // namespace

Task<Ref<PublicClanDetailedInfo>> RequestExtendedClanInfo(ClanRequests& requests, int clanId,
                                                          CancellationToken token) {
    const auto request = New<ClanInfoRequest>();
    request->ClanId = clanId;
    const auto answer = co_await requests.Ask<ClanInfoException>(request, std::move(token));
    co_return answer->ClanDetailedInfo;
}

Task<std::shared_ptr<ClientPublicClan>>
PlayerExtendedPublicClanService::RequestPlayerClientPublicClanWithExtendedInfo(CancellationToken token) {
    if (!m_clan->IsPlayerInClan()) {
        HVLogger::Warning("Player is not in clan, but try to get extended clan info");
        co_return nullptr;
    }
    if (!m_clan->IsClientClanContainsExtendedInfo())
        co_await ForceRequestPlayerClientClanWithExtendedInfo(std::move(token));
    co_return m_clan->GetClientPlayerClan();
}

Task<> PlayerExtendedPublicClanService::ForceRequestPlayerClientClanWithExtendedInfo(
    CancellationToken token) {
    try {
        const auto clan = m_clan->GetClientPlayerClan();
        if (!clan) co_return;
        const auto info = co_await RequestExtendedClanInfo(*m_requests, clan->Id, std::move(token));
        // The player may have left it meanwhile, and even be in another one.
        const auto now = m_clan->GetClientPlayerClanSafe();
        if (now && now->Id == clan->Id) m_clan->UpdatePlayerClan(*info);
    } catch (const std::exception&) {
        HVLogger::Exception(
            "PlayerExtendedPublicClanService.RequestPlayerClientPublicClanWithExtendedInfo Failed to load "
            "clan info",
            std::current_exception());
    }
}

Task<> ClanInfoUIService::TryShowClanInfoWindowAsync(int clanId) {
    if (!m.Features->IsFeatureEnabled(CommonFeature::CLAN_CORE) ||
        m.Blocker->CheckIfActionIsBlockedWhenBattleStarting())
        co_return;
    const auto showNotLoaded = [dialogs = m.Dialogs] {
        dialogs->ShowError(Ids::FAILED_TO_GET_CLAN_INFO, DomainEnum::CLANS, kNotLoaded);
    };
    try {
        const CancellationToken token = Cts.Token();
        const auto info = co_await RequestExtendedClanInfo(*m.Requests, clanId, token);
        co_await m.Participants->UpdateClanParticipantsInModelAsync(clanId, token);
        m.Model->SetClientPublicClan(std::make_shared<ClientPublicClan>(*info));
        TaskUtils::HVForgetWithCancelling(
            m.Screens->GoToAsync({LocationType::ClanInfoWindow}, {.OnFailed = showNotLoaded}));
    } catch (const ClanInfoException&) {
        HVLogger::Error("ClanInfoUIService::TryShowClanInfoWindowAsync failed to get clan",
                        {{CEParamNameI::ClanId, clanId}});
        m.Dialogs->ShowError(Ids::ClAN_NOT_FOUND, DomainEnum::CLANS, kNotFound);
    } catch (const std::exception&) {
        HVLogger::Exception("ClanInfoUIService::TryShowClanInfoWindowAsync", std::current_exception());
        showNotLoaded();
    }
}

}  // namespace zarn::clans
