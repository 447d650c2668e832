#pragma once
#include <memory>

#include "platform/values/Enum.h"

namespace zarn {

class AccountDataSource;
class PersistentPlayerClanRepository;

ENUM(ClanActionEnum, EDIT, EDIT_NAME, EDIT_SETTINGS, EDIT_EMBLEM, DISMISS, KICK_PARTICIPANT)

/// What the player may do to the own clan. Until the clan's settings are loaded nobody knows its leader, and
/// may do nothing.
class ClanPermissionsService {
 public:
    ClanPermissionsService(std::shared_ptr<PersistentPlayerClanRepository> clan,
                           std::shared_ptr<AccountDataSource> account)
        : m_clan(std::move(clan)), m_account(std::move(account)) {}

    bool CanDoClanAction(ClanActionEnum action) const;
    bool IsPlayerIsClanLeader() const;

 private:
    const std::shared_ptr<PersistentPlayerClanRepository> m_clan;
    const std::shared_ptr<AccountDataSource> m_account;
};

}  // namespace zarn
