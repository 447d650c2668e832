#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "client/meta/clans/ClanRequests.h"
#include "shared/protocol/clans/ClanCalls.h"

namespace zarn {
class IDialogWindowUIService;
class ITimeSource;
class PlayerClanCallBlockedTimeModel;
}  // namespace zarn

namespace zarn::clans {

/// The calls of the player that no clan has answered yet. It is ready once they have been loaded.
class PlayerClanCallsRepository final : public IAsyncDataSource {
 public:
    PlayerClanCallsRepository(std::shared_ptr<ClanRequests> requests, std::shared_ptr<ITimeSource> time)
        : m_requests(std::move(requests)), m_time(std::move(time)) {}

    Event<> CallsUpdated;

    /// Loads them where that has not been done. A failure is logged; then the next question tries again.
    Task<bool> HasCallInClanAsync(int clanId, CancellationToken token);
    void AddClanCall(int clanId, Ref<ClanCall> call);
    void RemoveClanCall(int clanId);
    void ClearCalls();

 private:
    void DropExpiredCalls();
    Task<> RequestClanCallListAsync(CancellationToken token);
    void TellUpdate();

    const std::shared_ptr<ClanRequests> m_requests;
    const std::shared_ptr<ITimeSource> m_time;
    Map<int, Ref<ClanCall>> m_clanCalls{Present};
};

/// Calls at a clan, and withdraws that again. The player is told of whatever fails.
class PlayerClanCallsUIService {
 public:
    struct Needs {
        std::shared_ptr<ClanRequests> Requests;
        std::shared_ptr<PlayerClanCallsRepository> Calls;
        std::shared_ptr<PlayerClanCallBlockedTimeModel> BlockedTime;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit PlayerClanCallsUIService(Needs needs) : m(std::move(needs)) {}

    Task<> RequestClanCallAsync(int clanId, CancellationToken token);
    /// Asks the player first.
    Task<> CancelClanCallWithConfirmed(int clanId, CancellationToken token);

 private:
    Task<Ref<ClanCall>> SendCallAsync(int clanId, CancellationToken token);

    const Needs m;
};

/// How long the player, who has left a clan, has to wait before the next call.
std::string GetLocalizedLeftBlockedTime(const PlayerClanCallBlockedTimeModel& model);

}  // namespace zarn::clans
