#include "client/gui/players/UIAccountItem.h"

#include "client/app/config/ClientContext.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/gui/players/SelectedFactionViews.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/PressMeaning.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/friends/AccountLookupMessages.h"

namespace zarn {
namespace {

const TemplateClass<PublicAccountSource> kPublicAccountSource;
const TemplateClass<UIAccountItem> kUIAccountItem;

}  // namespace

void UIAccountItem::OnCreated() {
    if (auto* const row = Object().GetComponent<UIButton>())
        row->OnSinglePressEvent.Add(this, &UIAccountItem::ShowProfile);
}

void UIAccountItem::Customize(const AccountItemDataPtr& data) {
    if (!data) throw ArgumentNullException("data");
    UICustomizableItem::Customize(data);
    m_nicknameView->SetNickname(data->Nickname(), data->IsPremium());
    m_avatarView->SetAvatarAndFrame(data->AvatarData);
    if (m_clanNameView) m_clanNameView->SetClanName(data->ClanName());
    if (m_lightInfo) m_lightInfo->SetFactionInfo(data->LightFactionData, 0);
    if (m_darkInfo) m_darkInfo->SetFactionInfo(data->DarkFactionData, 0);
    SetOnlineStatus(data->OnlineStatus);
    AccountSource().PublicAccount.SetValue(data->PublicAccount);
    PressMeaning::Set(*this, data->PublicAccount->Id);
    if (const Ref<Account>& own = ClientContext::Account())
        SetSelectedFrame(own->Id == data->PublicAccount->Id);
}

void UIAccountItem::SetOnlineStatus(OnlineFriendsEnum friendOnlineStatus) {
    if (Data()) Data()->OnlineStatus = friendOnlineStatus;
    AccountSource().OnlineStatus.SetValue(friendOnlineStatus);
    if (m_onlineIndicator) m_onlineIndicator->SetIsOnline(friendOnlineStatus == OnlineFriendsEnum::ONLINE);
}

void UIAccountItem::SelectFaction(FactionEnum faction, std::optional<Color> concreteColor) const {
    for (auto* view : Object().GetComponentsInChildren<UIAbstractSelectedFactionView>(Inactive::Include))
        view->SelectFaction(faction);
    const auto* recolorer =
        Object().GetComponentInChildren<UIAccountFactionConcreteRecolorer>(Inactive::Include);
    if (concreteColor && recolorer) recolorer->SetColor(*concreteColor);
}

void UIAccountItem::SetSelectedFrame(bool isSelected) const {
    if (m_selectedFrame) m_selectedFrame->SetActive(isSelected);
}

void UIAccountItem::SetAttentionIconVisible(bool isVisible) const {
    if (m_attentionIcon) m_attentionIcon->SetActive(isVisible);
}

void UIAccountItem::ShowProfile() {
    const Ref<PublicAccount>& account = AccountSource().PublicAccount.Value();
    if (account && ProfileShowDataService) ProfileShowDataService->ShowProfile(account->Id);
}

}  // namespace zarn
