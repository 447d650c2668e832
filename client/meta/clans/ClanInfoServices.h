#pragma once
#include "client/data/clans/PlayerClanRepository.h"
#include "client/meta/clans/ClanRequests.h"
#include "core/tasks/Disposable.h"

namespace zarn {
class IDialogWindowUIService;
class PersistentFeatureToggleRepository;
class ScreenDispatcher;
namespace view {
class MatchingActionsBlocker;
}
}  // namespace zarn

namespace zarn::clans {

class ClanParticipantsService;

/// The server does not describe that clan.
HV_EXCEPTION(ClanInfoException, ServerNotConfirmedException, "ClanInfoException");

Task<Ref<PublicClanDetailedInfo>> RequestExtendedClanInfo(ClanRequests& requests, int clanId,
                                                          CancellationToken token);

/// Sees to it that all is known of the player's own clan. A failure is logged, and leaves what was known.
class PlayerExtendedPublicClanService {
 public:
    PlayerExtendedPublicClanService(std::shared_ptr<ClanRequests> requests,
                                    std::shared_ptr<PersistentPlayerClanRepository> clan)
        : m_requests(std::move(requests)), m_clan(std::move(clan)) {}

    /// Asks only where something lacks. Null without a clan.
    Task<std::shared_ptr<ClientPublicClan>> RequestPlayerClientPublicClanWithExtendedInfo(
        CancellationToken token);
    Task<> ForceRequestPlayerClientClanWithExtendedInfo(CancellationToken token);

 private:
    const std::shared_ptr<ClanRequests> m_requests;
    const std::shared_ptr<PersistentPlayerClanRepository> m_clan;
};

/// The clan that the window shows. It is ready from the first one on, and set ready again with each.
class ClanInfoModel final : public IAsyncDataSource {
 public:
    void SetClientPublicClan(std::shared_ptr<zarn::ClientPublicClan> clan) {
        m_clan = std::move(clan);
        SetDataReady();
    }
    /// Throws until it is ready.
    const std::shared_ptr<zarn::ClientPublicClan>& ClientPublicClan() const {
        ThrowIfDataNotReady();
        return m_clan;
    }

 private:
    std::shared_ptr<zarn::ClientPublicClan> m_clan;
};

/// Opens the window of any clan.
class ClanInfoUIService final : public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<ClanRequests> Requests;
        std::shared_ptr<ClanInfoModel> Model;
        std::shared_ptr<ClanParticipantsService> Participants;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit ClanInfoUIService(Needs needs) : m(std::move(needs)) {}

    /// Whatever fails is told to the player.
    Task<> TryShowClanInfoWindowAsync(int clanId);

 private:
    const Needs m;
};

}  // namespace zarn::clans
