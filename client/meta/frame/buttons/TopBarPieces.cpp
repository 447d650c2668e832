#include "client/meta/frame/buttons/TopBarPieces.h"

#include "platform/scene/TemplateFile.h"

namespace zarn::frame {
namespace {

const TemplateClass<PremiumMainScreenView> kPremiumMainScreenView;
const TemplateClass<ChatMainButtonView> kChatMainButtonView;
const TemplateClass<ChatSupportSettingsButtonUnreadIndicatorView> kSupportIndicatorView;
const TemplateClass<FriendsNewRequestsIndicatorView> kFriendsIndicatorView;
const TemplateClass<InboxUnreadMessagesIndicatorView> kInboxIndicatorView;

}  // namespace

void PremiumMainScreenView::OnCreated() {
    m_premiumButton->OnSinglePressEvent.Add(this, &PremiumMainScreenView::OnPress);
}

void PremiumMainScreenView::SetPremiumActive(bool isActive) const {
    for (SceneObject* part : PartsNamed<SceneObject>(*this, "Active")) part->SetActive(isActive);
    for (SceneObject* part : PartsNamed<SceneObject>(*this, "Inactive")) part->SetActive(!isActive);
}

void TopBarCountView::SetCount(int count) {
    SetActive(count > 0);
    m_countText->SetText(std::to_string(std::min(count, MAX_COUNT)));
}

}  // namespace zarn::frame
