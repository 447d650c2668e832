/*
 * Answers whether the player may act on the clan by comparing the ids of its leader and of the own
 * account, afresh on each call.
 */
#include "client/data/clans/ClanPermissionsService.h"

#include "client/app/sources/SessionDataSources.h"
#include "client/data/clans/PlayerClanRepository.h"
#include "shared/protocol/account/Account.h"

namespace zarn {

bool ClanPermissionsService::CanDoClanAction(ClanActionEnum action) const {
    switch (action) {
        case ClanActionEnum::EDIT:
        case ClanActionEnum::EDIT_NAME:
        case ClanActionEnum::EDIT_SETTINGS:
        case ClanActionEnum::EDIT_EMBLEM:
        case ClanActionEnum::DISMISS:
        case ClanActionEnum::KICK_PARTICIPANT:
            return IsPlayerIsClanLeader();
    }
    // An action that is not listed above is refused, so a new one stays forbidden until it gets a
    // case.
    return false;
}

bool ClanPermissionsService::IsPlayerIsClanLeader() const {
    // Must come first, as the clan is dereferenced right below.
    if (!m_clan->IsPlayerInClan()) return false;
    if (const Ref<PublicAccount>& leader = m_clan->GetClientPlayerClan()->Leader)
        return leader->Id == m_account->Account()->Id;
    HVLogger::Error("ClanPermissionsService::IsPlayerIsClanLeader: Leader is null");
    return false;
}

}  // namespace zarn
