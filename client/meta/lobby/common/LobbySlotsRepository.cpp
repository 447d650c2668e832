/*
 * Keeps the seats of the present lobby in two forms, as received and grouped by team, and fetches
 * the accounts of those who sit there. SetSlotsAsync feeds all of it, and the queries read the
 * grouped form.
 */
#include "client/meta/lobby/common/LobbySlotsRepository.h"

#include "client/data/people/AccountsRepositories.h"

namespace zarn::lobby {

// Observers are told of the new seats before the accounts are fetched, so until the await ends the
// cached accounts may still belong to the previous seats. Either this repository's disposal or the
// caller's token ends the fetch.
Task<> LobbySlotsRepository::SetSlotsAsync(Slots slots, CancellationToken token) {
    const auto end = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    m_lobbySlotsUnsorted = std::move(slots);
    m_lobbySlots = std::optional(SortSlotsListByCommands(m_lobbySlotsUnsorted));
    co_await CacheAllAccountsInSlots(end.Token());
}

Task<> LobbySlotsRepository::CacheAllAccountsInSlots(CancellationToken token) {
    Set<int> ids{Present};
    for (const int id : GetAllAccountsIds()) ids.Add(id);
    m_accountsInSlotsCached = co_await m_accountsCacheRepository->GetManyAsync(std::move(ids), token);
}

void LobbySlotsRepository::AnalyzeByCommandsConsistence(const Teams& teams) {
    const auto hasPlayers = [](const auto& team) {
        return std::ranges::any_of(
            team, [](const Ref<LobbySlot>& slot) { return slot->LobbyPlayerSlotInfo != nullptr; });
    };
    // Empty teams do not count: with teams of 3 and 0 players the count is 1, so a second team is
    // still needed.
    SlotsAnalysisCanGoToBattle = std::ranges::count_if(teams, hasPlayers) < 2
                                     ? LobbyCanGoToBattleStatus::NeedAtLeastTwoCommands
                                     : LobbyCanGoToBattleStatus::Ok;
}

std::vector<int> LobbySlotsRepository::GetAllAccountsIds() const {
    std::vector<int> ids;
    // Before a lobby is entered there are no teams, and the result is an empty list.
    for (const auto& team : m_lobbySlots.Value().value_or(Teams())) {
        for (const Ref<LobbySlot>& slot : team) {
            if (slot->LobbyPlayerSlotInfo) ids.push_back(slot->LobbyPlayerSlotInfo->AccountId);
        }
    }
    return ids;
}

bool LobbySlotsRepository::IsPlayerInLobbySlots(int accountId) const {
    const std::vector<int> ids = GetAllAccountsIds();
    return std::ranges::count(ids, accountId) > 0;
}

LobbySlotsRepository::Teams LobbySlotsRepository::SortSlotsListByCommands(const Slots& slots) {
    Teams teams;
    for (const Ref<LobbySlot>& slot : slots) {
        // Seats with team indices 1, 0, 1 give two teams, first that of 1, then that of 0. A new
        // team gets its first seat in the same statement, so front() never meets an empty one.
        const auto mates = std::ranges::find(teams, slot->TeamIndex,
                                             [](const auto& team) { return team.front()->TeamIndex; });
        (mates == teams.end() ? teams.emplace_back() : *mates).push_back(slot);
    }
    for (auto& team : teams) std::ranges::stable_sort(team, {}, &LobbySlot::SlotIndex);
    return teams;
}

void LobbySlotsRepository::DisposeInternal() {
    m_lobbySlotsUnsorted.Clear();
    m_lobbySlots = std::optional<Teams>();
}

}  // namespace zarn::lobby
