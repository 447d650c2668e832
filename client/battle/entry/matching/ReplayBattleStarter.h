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

    ReplayBattleStarter(std::shared_ptr<IGoToBattleConnector> connector,
                        std::shared_ptr<IDialogWindowUIService> dialogs,
                        std::shared_ptr<IBlockUIService> blockUI,
                        std::shared_ptr<IClientEventsService> clientEvents,
                        std::shared_ptr<IReplayEventsService> replayEvents)
        : m_connector(std::move(connector)),
          m_dialogs(std::move(dialogs)),
          m_blockUI(std::move(blockUI)),
          m_clientEvents(std::move(clientEvents)),
          m_replayEvents(std::move(replayEvents)) {}

    /// Only the card's first address is tried. The replay is shown from that side.
    void StartBattle(Ref<PublicBattleCard> battleCard,
                     std::map<int, Ref<PublicAccount>> accountsFromBattleCard, int sideId);

 private:
    Task<> Start(GoToReplayInfo info, CancellationToken token);
    std::optional<Error> Open(GoToReplayInfo info, const WWWResourceLoader& loader) const;

    const std::shared_ptr<IGoToBattleConnector> m_connector;
    const std::shared_ptr<IDialogWindowUIService> m_dialogs;
    const std::shared_ptr<IBlockUIService> m_blockUI;
    const std::shared_ptr<IClientEventsService> m_clientEvents;
    const std::shared_ptr<IReplayEventsService> m_replayEvents;
};

}  // namespace zarn::view
