/*
 * Shows one player in the invite lists, with a button by which the leader acts on him. Customize
 * and SetOnlineStatus both let the base class take the new value first and then run
 * ConfigureButton, which works out visibility, icon and hint from the row's data. A press goes to
 * the OnPressed of whatever data the row holds at that moment.
 */
#include "client/meta/lobby/invite/InviteRow.h"

#include "client/gui/players/ProfileShowDataService.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/PressMeaning.h"
#include "shared/protocol/friends/AccountLookupMessages.h"

namespace zarn::lobby {
namespace {

using Ids = LocalizationStringIds;
using InviteStatus = LobbyPlayerInviteStatusEnum;

const TemplateClass<UIMainPlayersListsInviteSlotItem> kInviteRow;

struct Look {
    const char* Icon;
    Ids Hint;
};

Look LookOf(std::optional<InviteStatus> status) {
    if (!status) return {"icon:account-plus", kNoTextId};
    switch (*status) {
        case InviteStatus::ACCEPTED:
            return {"icon_close", Ids::STATUS_IN_TEAM};
        case InviteStatus::PENDING:
            return {"icon_hourglass", Ids::STATUS_PENDING};
        case InviteStatus::DECLINED:
            return {"icon:exit-to-app", Ids::STATUS_DECLINED};
        case InviteStatus::LEFT:
            return {"icon:exit-to-app", Ids::STATUS_LEFT};
        case InviteStatus::EXCLUDED:
            return {"icon:exit-to-app", Ids::STATUS_EXCLUDED};
    }
    return {"icon:account-plus", kNoTextId};
}

}  // namespace

// Whoever has no status counts as -1, as does a row of another type, so two of these compare as
// equal. The sign of the difference gives the order.
int PlayersListsInviteSlotItemData::CompareByInviteStatus(const UIAccountItemData& other) const {
    const auto order = [](const PlayersListsInviteSlotItemData* player) {
        return player && player->PlayerData ? static_cast<int>(player->PlayerData->InviteStatus) : -1;
    };
    return order(this) - order(dynamic_cast<const PlayersListsInviteSlotItemData*>(&other));
}

void UIMainPlayersListsInviteSlotItem::OnCreated() {
    UIAccountItem::OnCreated();
    m_button->OnSinglePressEvent.Add(this, [this] {
        if (const auto* const player = Invited(); player && player->OnPressed) player->OnPressed();
    });
}

void UIMainPlayersListsInviteSlotItem::Customize(const AccountItemDataPtr& data) {
    UIAccountItem::Customize(data);
    const auto* const player = Invited();
    // The faction is known only with PlayerData. NONE is set otherwise, so that a reused row does
    // not keep the former player's faction.
    SelectFaction(player && player->PlayerData ? player->PlayerData->SelectedFaction : FactionEnum::NONE);
    ConfigureButton();
}

void UIMainPlayersListsInviteSlotItem::SetOnlineStatus(OnlineFriendsEnum status) {
    UIAccountItem::SetOnlineStatus(status);
    ConfigureButton();
}

void UIMainPlayersListsInviteSlotItem::ConfigureButton() const {
    const auto* const player = Invited();
    if (!player) return;
    const auto status = player->PlayerData.transform([](const auto& data) { return data.InviteStatus; });
    // Pending, declined, left or excluded. Outside a lobby slot such a row keeps its button as a
    // sign, but a locked one: an offline player with PENDING still shows the hourglass, while an
    // offline one with ACCEPTED shows no button.
    const bool hasGone = status && *status != InviteStatus::ACCEPTED;
    const bool canAct =
        player->IsInLeaderMode && player->OnlineStatus == OnlineFriendsEnum::ONLINE && !player->IsSelf;
    m_button->Object().SetActive(!player->IsInLobbySlot && (canAct || hasGone));
    const Look look = LookOf(status);
    m_icon->Sprite = Sprite::Named(look.Icon);
    PressMeaning::Set(*m_button, static_cast<int>(look.Hint));
    GUIUtils::SetButtonInteractive(*m_button, player->IsInLeaderMode && !hasGone, look.Hint);
}

}  // namespace zarn::lobby
