#include "client/meta/history/ReplaysUtils.h"

#include "client/battle/entry/matching/ReplayBattleStarter.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/net/messages/RequestRejects.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/logging/PackagesLogger.h"
#include "core/parameters/ParamNames.h"
#include "core/time/DateText.h"
#include "core/time/TimeUtils.h"
#include "shared/protocol/history/BattleHistoryMessages.h"

namespace zarn::history {

using Ids = LocalizationStringIds;

std::string GetLocalizedModeName(MultiplayerMissionTypeEnum mode) {
    switch (mode) {
        case MultiplayerMissionTypeEnum::NONE:
            return Localized(Ids::PVE);
        case MultiplayerMissionTypeEnum::PVP:
            return Localized(Ids::MISSION_TYPE_PVP);
        case MultiplayerMissionTypeEnum::ADVENTURE:
            return Localized(Ids::ARENA);
        case MultiplayerMissionTypeEnum::COOP:
            return Localized(Ids::MISSION_TYPE_COOP);
        case MultiplayerMissionTypeEnum::FFA:
            return Localized(Ids::MISSION_TYPE_FFA);
    }
    std::string name = EnumText(mode);
    HVLogger::Error("ProfileLocalizationUtils:: detect unknown type of MultiplayerMissionTypeEnum " + name);
    return name;
}

std::string ShortDateText(DateTime date) {
    return FormatDate(TimeUtils::HVToLocalTime(date), "dd.MM.yyyy HH:mm");
}

std::string LongDateText(DateTime date) {
    return FormatDate(TimeUtils::HVToLocalTime(date), "dd.MM.yyyy HH:mm:ss");
}

Task<Ref<BattleCardAnswer>> ReplaysUtils::GetBattleCardAsync(Text battleId, CancellationToken token) const {
    try {
        const auto answer = co_await m.Messages->Ask(New<BattleCardRequest>(battleId), std::move(token));
        MessageHelper::ThrowIfNotConfirmed<HVBattleCardRequestException>(*answer);
        co_return answer;
    } catch (const std::exception&) {
        m.Logger->Exception(std::current_exception(), {{CEParamNameS::BattleId, battleId}});
        m.Dialogs->ShowError(Ids::CANT_LOAD_REPLAY, DomainEnum::REPLAY,
                             static_cast<std::uint16_t>(ReplayError::Card), nullptr,
                             Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN);
    }
    co_return nullptr;
}

Task<ReplaysUtils::Accounts> ReplaysUtils::GetAllAccountsInHistory(
    const List<Ref<PublicBattleHistory>>& battles, CancellationToken token) const {
    Set<int> ids{Present};
    for (const Ref<PublicBattleHistory>& battle : battles) {
        for (const Ref<PublicBattleSideHistory>& side : battle->Sides) ids.Add(side->AccountId);
    }
    return m.Accounts->GetManyAsync(std::move(ids), std::move(token));
}

Task<ReplaysUtils::Accounts> ReplaysUtils::GetAllAccountsInBattleCardAsync(const PublicBattleCard& card,
                                                                           CancellationToken token) const {
    Set<int> ids{Present};
    for (const Ref<PublicExtendedBattleSideHistory>& side : card.Sides) ids.Add(side->AccountId);
    return m.Accounts->GetManyAsync(std::move(ids), std::move(token));
}

Task<> ReplaysUtils::WatchReplay(Ref<PublicBattleCard> card, int sideId, const char* caller) const {
    const std::shared_ptr<HVPackagesLoggerAdapter> logger = m.Logger;
    try {
        const Accounts accounts = co_await GetAllAccountsInBattleCardAsync(*card, {});
        m.Starter->StartBattle(card, {accounts.begin(), accounts.end()}, sideId);
    } catch (const OperationCanceledException&) {
    } catch (const std::exception&) {
        logger->Exception(fmt::format("{}.WatchReplay::Exception while getting accounts", caller),
                          std::current_exception());
    }
}

}  // namespace zarn::history
