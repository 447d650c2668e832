#pragma once
#include <memory>

#include "platform/tasks/Task.h"
#include "platform/values/Containers.h"
#include "shared/protocol/history/BattleHistory.h"

namespace zarn {
class AccountsCacheRepository;
class HVPackagesLoggerAdapter;
struct BattleCardAnswer;
class IDialogWindowUIService;
struct PublicAccount;
namespace net {
class IServerMessagesService;
}
namespace view {
class ReplayBattleStarter;
}
}  // namespace zarn

namespace zarn::history {

/// The numbers of the dialogs that tell of a failure with replays.
enum class ReplayError : std::uint16_t { List = 1, Card = 5, Window = 6, Search = 7, SearchUnavailable = 8 };

std::string GetLocalizedModeName(MultiplayerMissionTypeEnum mode);
/// Whether a player was gone before the end.
inline bool HasLeft(AliveEnum state) { return state == AliveEnum::SURRENDER || state == AliveEnum::FLEE; }
/// What the players of the arena are sorted by: those who have left come last.
inline std::pair<bool, int> OrderInArena(AliveEnum state, int position) {
    return {HasLeft(state), HasLeft(state) ? 0 : position};
}
/// "31.01.2026 23:59", in the player's time zone.
std::string ShortDateText(DateTime date);
/// "31.01.2026 23:59:30"
std::string LongDateText(DateTime date);

/// What the lists of battles, the sheet of a battle and the testers' search have in common.
class ReplaysUtils final {
 public:
    using Accounts = Map<int, Ref<PublicAccount>>;
    /// From whose side a replay is watched, if not from that of a certain one.
    static constexpr int kOwnSide = -1, kSpectator = 0;
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<AccountsCacheRepository> Accounts;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
        std::shared_ptr<view::ReplayBattleStarter> Starter;
        std::shared_ptr<HVPackagesLoggerAdapter> Logger;
    };

    explicit ReplaysUtils(Needs needs) : m(std::move(needs)) {}

    /// Null after a failure, of which a dialog has told.
    Task<Ref<BattleCardAnswer>> GetBattleCardAsync(Text battleId, CancellationToken token) const;
    /// Of all who fought in those battles.
    Task<Accounts> GetAllAccountsInHistory(const List<Ref<PublicBattleHistory>>& battles,
                                           CancellationToken token) const;
    Task<Accounts> GetAllAccountsInBattleCardAsync(const PublicBattleCard& card,
                                                   CancellationToken token) const;
    /// The battle takes the place of the main scene. `caller` is for the log.
    Task<> WatchReplay(Ref<PublicBattleCard> card, int sideId, const char* caller) const;

 private:
    const Needs m;
};

}  // namespace zarn::history
