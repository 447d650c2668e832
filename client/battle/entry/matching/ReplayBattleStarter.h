#pragma once
#include "client/battle/entry/matching/GoToBattle.h"
#include "client/gui/windows/BlockUIService.h"

namespace zarn {
class IClientEventsService;
class IDialogWindowUIService;
class IReplayEventsService;
class WWWResourceLoader;
}  // namespace zarn

namespace zarn::view {

/// Downloads a battle's replay behind a waiting window, and goes into it if this client can play it.
class ReplayBattleStarter final : public DisposableWithCts {
 public:
    /// The numbers of its dialogs.
    enum class Error : std::uint16_t { Download = 2, Empty, Version, Unreadable };
    struct Needs {
        std::shared_ptr<IGoToBattleConnector> Connector;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
        std::shared_ptr<IBlockUIService> BlockUI;
        std::shared_ptr<IClientEventsService> ClientEvents;
        std::shared_ptr<IReplayEventsService> ReplayEvents;
    };

    explicit ReplayBattleStarter(Needs needs) : m(std::move(needs)) {}

    /// Only the card's first address is tried. The replay is shown from that side.
    void StartBattle(Ref<PublicBattleCard> battleCard,
                     std::map<int, Ref<PublicAccount>> accountsFromBattleCard, int sideId);

 private:
    Task<> Start(GoToReplayInfo info, CancellationToken token);
    std::optional<Error> Open(GoToReplayInfo info, const WWWResourceLoader& loader) const;

    const Needs m;
};

}  // namespace zarn::view
