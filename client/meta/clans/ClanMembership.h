#pragma once
#include "client/gui/errors/AnswerStatusErrorHandler.h"
#include "client/meta/clans/ClanRequests.h"

namespace zarn {
class Container;
class PublicClanDataSource;
class ScreenDispatcher;
}  // namespace zarn

namespace zarn::clans {

/// The player leaves a clan, or has to. To change PublicClanDataSource is all that it takes at the client.
class ClanExitUIService {
 public:
    struct Needs {
        std::shared_ptr<ClanRequests> Requests;
        std::shared_ptr<PublicClanDataSource> Clan;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit ClanExitUIService(Needs needs);

    /// Asks the player first, and tells of a refusal.
    Task<> ExitClanWithConfirmationAsync(CancellationToken token);
    /// For the leader, who is the last member.
    Task<> TryDismissClanAsync(CancellationToken token);
    /// After the leader has excluded the player.
    Task<> ExcludeSelfFromClanWithNotifyAsync(CancellationToken token);

 private:
    const Needs m;
    const AnswerStatusErrorHandler m_dismissErrors;
};

/// Also what the player is shown when a clan accepts or declines a call, or excludes the player.
void UseClanMembership(Container& scene);

}  // namespace zarn::clans
