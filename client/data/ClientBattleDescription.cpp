/*
 * Sorts the players of a battle into alliances, from lobby slots or from the battle's player
 * infos, and can then bring our own player to the front. Both ways of building a list go through
 * Join, which opens an alliance when its first player turns up, so the order of the input decides
 * the order of the result. Putting our player first is a separate step that changes a finished
 * list in place.
 */
#include "client/data/ClientBattleDescription.h"

#include "client/app/config/ClientContext.h"
#include "client/app/utils/EntityUtils.h"
#include "core/collections/DictionaryUtils.h"
#include "core/parameters/ParamNames.h"
#include "shared/battle/rules/Fraction.h"
#include "shared/protocol/account/PublicAccount.h"
#include "shared/protocol/battle/BattleInfo.h"
#include "shared/protocol/lobby/Lobby.h"
#include "shared/utils/ParamNames.h"

namespace zarn::ClientBattleDescriptionFactory {
namespace {

void Join(Alliances& alliances, int allianceId, ClientBattlePlayer player) {
    auto alliance = std::ranges::find(alliances, allianceId, &ClientBattleAllianceDescription::AllianceId);
    // Inserting at end() appends, and taking the returned iterator is needed because the vector
    // may have moved its elements. Team indexes 2, 1, 2 give alliance 2 with two players, then
    // alliance 1 with one.
    if (alliance == alliances.end()) alliance = alliances.insert(alliance, {allianceId, {}});
    alliance->Players.push_back(std::move(player));
}

bool IsOurs(const ClientBattlePlayer& player) {
    // Unknown players have no account, so this test must come before the dereference.
    return player.Account && EntityUtils::IsOurAccount(*player.Account);
}

std::string WhoIsWho(const Alliances& alliances) {
    std::string text = fmt::format("AccountId={0} AccountIdLast={1}", ClientContext::AccountId(),
                                   ClientContext::AccountIdLast());
    for (const ClientBattleAllianceDescription& alliance : alliances) {
        text += " Alliance={";
        for (const ClientBattlePlayer& player : alliance.Players) {
            text += fmt::format("Player={0}", player.Account ? std::to_string(player.Account->Id) : "");
        }
        text += "}";
    }
    return text;
}

}  // namespace

Alliances GetAlliancesInfo(const List<Ref<LobbySlot>>& lobbySlots,
                           const Map<int, Ref<PublicAccount>>& cachedAccounts) {
    Alliances alliances;
    for (const Ref<LobbySlot>& slot : lobbySlots) {
        if (!slot->LobbyPlayerSlotInfo) continue;  // somebody has left at the last moment
        const LobbyPlayerInfo& player = *slot->LobbyPlayerSlotInfo;
        Join(alliances, slot->TeamIndex,
             {false, slot->SlotIndex, GetValueEx(cachedAccounts, player.AccountId), player.SelectedFaction});
    }
    return alliances;
}

Alliances GetAlliancesInfo(const List<Ref<BattlePlayerInfo>>& battlePlayersInfo) {
    Alliances alliances;
    for (const Ref<BattlePlayerInfo>& info : battlePlayersInfo) {
        // An account with id 0 counts as unknown, just like a missing one. Such a player still
        // takes a place in his alliance, and his Faction is not read.
        const bool isKnown = info->Account && info->Account->Id != 0;
        Join(alliances, info->AllianceNumber,
             isKnown ? ClientBattlePlayer{false, info->SideId, info->Account, info->Faction->Type()}
                     : ClientBattlePlayer::GetUnknownBattlePlayer());
    }
    return alliances;
}

void SetPlayerAccountOnFirstPlace(Alliances& alliances) {
    for (auto alliance = alliances.begin(); alliance != alliances.end(); ++alliance) {
        const auto player = std::ranges::find_if(alliance->Players, IsOurs);
        if (player == alliance->Players.end()) continue;
        // Moves one element to the front and keeps the order of the rest: [a, b, us, c] becomes
        // [us, a, b, c].
        std::rotate(alliance->Players.begin(), player, player + 1);
        // Must follow the rotation of the players: afterwards `alliance` points at a different
        // alliance, which is also why the loop returns here.
        std::rotate(alliances.begin(), alliance, alliance + 1);
        return;
    }
    HVLogger::Error("Player is null",
                    {{CEParamNameI::Count, alliances.size()}, {CEParamNameS::Args, WhoIsWho(alliances)}});
}

}  // namespace zarn::ClientBattleDescriptionFactory
