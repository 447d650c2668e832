/*
 * Fetches past battles page by page through a query that the caller supplies, and turns them into
 * models for the rows of a list. A load first asks for a page, then learns the accounts of its
 * players, and then adds the battles, with Changed raised when it starts and when it ends. The
 * period m_current ties a load to its query: Begin and End cancel its token, and a cancelled load
 * leaves the loading flag to whoever came after it.
 */
#include "client/meta/history/BattleHistoryRepository.h"

#include "client/data/PersistentMinimapsRepository.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/logging/PackagesLogger.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "shared/protocol/missions/BattleType.h"
#include "shared/protocol/missions/MapDescription.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn::history {
namespace {

using Side = BattleHistoryItemModel::Side;

// The sides keep the order they have in the battle. An empty result is an error, so a model
// outside the arena has at least one player on either side.
std::vector<Side> SidesOf(const PublicBattleHistory& battle, int alliance) {
    std::vector<Side> sides;
    std::ranges::copy_if(battle.Sides, std::back_inserter(sides),
                         [=](const Side& side) { return side->Alliance == alliance; });
    if (sides.empty())
        throw HVException("A battle without an alliance", {{CEParamNameS::BattleId, battle.BattleId}});
    return sides;
}

}  // namespace

BattleHistoryItemModel BattleHistoryItemModel::Of(const Ref<PublicBattleHistory>& battle) {
    BattleHistoryItemModel model{.BattleHistory = battle};
    model.IsArena =
        battle->Description->BattleType->MultiplayerMissionType == MultiplayerMissionTypeEnum::ADVENTURE;
    if (!model.IsArena) {
        model.LeftSideHistory = SidesOf(*battle, 0);
        model.RightSideHistory = SidesOf(*battle, 1);
        return model;
    }
    // The reference is to the model's own left list, so the sorting and the removal below change
    // the model directly. Of three sides two stay on the left and one goes to the right; of two,
    // one each. With fewer than two the left would end up empty, hence the check.
    std::vector<Side>& sides = model.LeftSideHistory = {battle->Sides.begin(), battle->Sides.end()};
    if (sides.size() < 2)
        throw HVException("An arena without rivals", {{CEParamNameS::BattleId, battle->BattleId}});
    // Being stable, the sort leaves sides of equal rank in the battle's order.
    std::ranges::stable_sort(sides, {},
                             [](const Side& side) { return OrderInArena(side->AliveState, side->Position); });
    model.RightSideHistory = {sides.back()};
    sides.pop_back();
    return model;
}

// The pointer belongs to m_players, and learning the same account again may replace what it points
// to, so it should not be kept. Begin does not clear the map: players of earlier queries remain
// known.
const UIAccountItemData* BattleHistoryRepository::FindPlayer(int accountId) const {
    const AccountItemDataPtr* const player = m_players.Find(accountId);
    return player ? player->get() : nullptr;
}

// The old load is cancelled and the list reset before the new load starts, because LoadAsync takes
// the new token and its first Changed should show listeners an empty list.
void BattleHistoryRepository::Begin(Query query) {
    End();
    m_current.BeginAnew();
    m_query = std::move(query);
    m_isComplete = false;
    m_nextPage = 0;
    m_battles.clear();
    TaskUtils::HVForgetWithCancelling(LoadAsync());
}

void BattleHistoryRepository::LoadMore() {
    if (m_current.IsOn() && !m_isLoading && !m_isComplete) TaskUtils::HVForgetWithCancelling(LoadAsync());
}

// The flag is cleared here because a cancelled load returns without touching it; otherwise
// LoadMore would stay blocked.
void BattleHistoryRepository::End() {
    m_current.End();
    m_isLoading = false;
}

Task<> BattleHistoryRepository::LoadAsync() {
    // Taken at the start and kept, so that after the wait the load checks its own query and not
    // the one that may have replaced it.
    const CancellationToken token = m_current.Token();
    m_isLoading = true;
    Changed.Raise();
    try {
        co_await LoadPageAsync(token);
    } catch (const OperationCanceledException&) {
    } catch (const std::exception&) {
        HVLogger::Exception("BattleHistoryRepository.GetBattleHistoriesAsync::", m_query.Parameters,
                            std::current_exception());
        m.Dialogs->ShowError(LocalizationStringIds::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM,
                             DomainEnum::REPLAY, static_cast<std::uint16_t>(ReplayError::List), nullptr,
                             LocalizationStringIds::PLEASE_CONTACT_SUPPORT_TO_RESOLVE_THE_PROBLEM);
    }
    if (token.IsCancellationRequested()) co_return;  // another query has taken its place, or none
    // A failed load comes here too. m_isComplete is still false then, so LoadMore can try again.
    m_isLoading = false;
    Changed.Raise();
}

/// A page that fails is asked for again the next time.
Task<> BattleHistoryRepository::LoadPageAsync(CancellationToken token) {
    const List<Ref<PublicBattleHistory>> battles = co_await m_query.Ask(m_nextPage, token);
    // The players come before the battles, so that a row can find their names as soon as its
    // battle is in the list.
    co_await LearnPlayersAsync(battles, std::move(token));
    for (const Ref<PublicBattleHistory>& battle : battles) Add(battle);
    // The end is known only from an empty page, so the last page with battles is followed by one
    // more request.
    m_isComplete = battles.IsEmpty();
    ++m_nextPage;
}

Task<> BattleHistoryRepository::LearnPlayersAsync(List<Ref<PublicBattleHistory>> battles,
                                                  CancellationToken token) {
    const ReplaysUtils::Accounts accounts =
        co_await m.Replays->GetAllAccountsInHistory(battles, std::move(token));
    for (const auto& [id, account] : accounts) m_players.Set(id, m.Players->GetItemData(account));
}

BattleHistoryItemModel BattleHistoryRepository::Describe(const Ref<PublicBattleHistory>& battle) const {
    BattleHistoryItemModel model = BattleHistoryItemModel::Of(battle);
    model.Minimap = m.Minimaps->GetMinimapAsSprite(battle->Description->Map->Id);
    return model;
}

Task<BattleHistoryItemModel> BattleHistoryRepository::DescribeAsync(Ref<PublicBattleHistory> battle,
                                                                    CancellationToken token) {
    // Puts the players where FindPlayer looks, while the list of battles stays as it is.
    co_await LearnPlayersAsync({battle}, std::move(token));
    co_return Describe(battle);
}

void BattleHistoryRepository::Add(const Ref<PublicBattleHistory>& battle) {
    // While the player was reading, another battle may have come before these.
    if (std::ranges::any_of(m_battles, [&](const BattleHistoryItemModel& known) {
            return known.BattleHistory->BattleId == battle->BattleId;
        }))
        return;
    // A battle that cannot be described, say for want of a side, is logged and left out, and the
    // rest of its page still appears.
    try {
        m_battles.push_back(Describe(battle));
    } catch (const std::exception&) {
        m.Logger->Exception("BattleHistoryController.TryAddItemToAdapter::", std::current_exception());
    }
}

}  // namespace zarn::history
