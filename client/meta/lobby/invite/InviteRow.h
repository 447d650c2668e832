#pragma once
#include "client/gui/players/UIAccountItem.h"
#include "client/meta/lobby/common/PlayersListsRepository.h"

namespace zarn::lobby {

/// A player who can be invited, or who has been.
struct PlayersListsInviteSlotItemData final : UIAccountItemData {
    explicit PlayersListsInviteSlotItemData(const UIAccountItemData& player) : UIAccountItemData(player) {}

    std::optional<PlayersListsLobbyTabPlayerData> PlayerData;
    bool IsInLobbySlot = false, IsInLeaderMode = false, IsSelf = false;
    /// Only for the leader: invites who has no invitation, and excludes who has come.
    std::function<void()> OnPressed;

    int CompareByInviteStatus(const UIAccountItemData& other) const override;
};

class UIMainPlayersListsInviteSlotItem final : public UIAccountItem {
 public:
    void Customize(const AccountItemDataPtr& data) override;
    void SetOnlineStatus(OnlineFriendsEnum status) override;

 protected:
    void OnCreated() override;

 private:
    const PlayersListsInviteSlotItemData* Invited() const {
        return dynamic_cast<const PlayersListsInviteSlotItemData*>(Data().get());
    }
    void ConfigureButton() const;

    Part<UIButton> m_button{this, "Action"};
    Part<Image> m_icon{this, "ActionIcon"};
};

}  // namespace zarn::lobby
