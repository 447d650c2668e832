#pragma once
#include "client/gui/lists/UIItemsCollection.h"
#include "client/gui/players/AccountViewData.h"
#include "client/gui/players/PlayerWidgets.h"

namespace zarn {

class IProfileShowDataService;

/// Whom a row shows, for other widgets on it.
class PublicAccountSource final : public Component {
 public:
    NotCopied<ReactiveProperty<Ref<zarn::PublicAccount>>> PublicAccount;
    NotCopied<ReactiveProperty<OnlineFriendsEnum>> OnlineStatus;
};

/// A player in a list. Template "Players/Row"; it needs only an avatar, a nickname and a PublicAccountSource.
/// A row that is a button opens the player's profile.
class UIAccountItem : public UICustomizableItem<AccountItemDataPtr> {
 public:
    class Pool;

    void Construct(Optional<IProfileShowDataService> profiles) {
        ProfileShowDataService = std::move(profiles);
    }
    std::shared_ptr<IProfileShowDataService> ProfileShowDataService;

    void Customize(const AccountItemDataPtr& data) override;
    /// Also writes it into the data.
    virtual void SetOnlineStatus(OnlineFriendsEnum friendOnlineStatus);
    void SelectFaction(FactionEnum faction, std::optional<Color> concreteColor = {}) const;
    void SetSelectedFrame(bool isSelected) const;
    void SetAttentionIconVisible(bool isVisible) const;

 protected:
    void OnCreated() override;
    PublicAccountSource& AccountSource() const { return *Live(Object().GetComponent<PublicAccountSource>()); }

 private:
    void ShowProfile();

    Part<UINicknameView> m_nicknameView{this, "Nickname"};
    Part<UIAvatarView> m_avatarView{this, "Avatar"};
    OptionalPart<UIClanNameView> m_clanNameView{this, "ClanName"};
    OptionalPart<UIAccountFactionInfoView> m_lightInfo{this, "LightLeague"}, m_darkInfo{this, "DarkLeague"};
    OptionalPart<UIAccountOnlineIndicator> m_onlineIndicator{this, "Online"};
    OptionalPart<SceneObject> m_attentionIcon{this, "Attention"}, m_selectedFrame{this, "SelectedFrame"};
};

class UIAccountItem::Pool : public GoPoolWithParentTransform<UIAccountItem> {};

}  // namespace zarn
