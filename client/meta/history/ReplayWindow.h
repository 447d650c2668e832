#pragma once
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/meta/history/ReplaysUtils.h"

namespace zarn::history {

struct ReplayWindowShowData : IDataToGo {
    ReplayWindowShowData(Ref<PublicBattleCard> battleCard, bool isPostCombat)
        : BattleCard(std::move(battleCard)), IsPostCombat(isPostCombat) {}

    const Ref<PublicBattleCard> BattleCard;
    /// The battle is just over: the player goes on, and watches no replay.
    const bool IsPostCombat;
};

/// Shows how a battle went for each of its players.
class ReplayWindowUIService final {
 public:
    struct Needs {
        std::shared_ptr<ReplaysUtils> Replays;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit ReplayWindowUIService(Needs needs) : m(std::move(needs)) {}

    /// Ends when the window has closed.
    Task<> ShowReplayWindow(Ref<PublicBattleCard> card, bool isPostCombat, CancellationToken token) const;
    /// Of a battle in a list. While its card is on the way, others are not asked for.
    Task<> ShowBattleAsync(Ref<PublicBattleHistory> battle, CancellationToken token);

 private:
    const Needs m;
    bool m_isAsking = false;
};

}  // namespace zarn::history
