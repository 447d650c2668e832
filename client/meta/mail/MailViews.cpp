/*
 * Turns the state of a letter into what its views show: the marks of a list row, the icon of a
 * button, the reward block of an open letter. Each setter writes the hidden side as well as the
 * shown one, so a view used again keeps no mark of the letter before. Presses go the other way,
 * from a row's button to the callback its owner has set.
 */
#include "client/meta/mail/MailViews.h"

#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::mail {
namespace {

constexpr float kIconGap = 8;

const TemplateClass<LetterItemView> kLetterItem;
const TemplateClass<InboxListWindowView> kListWindow;
const TemplateClass<LetterButtonView> kLetterButton;
const TemplateClass<InboxLetterWindowView> kLetterWindow;

}  // namespace

void LetterItemView::OnCreated() {
    // OnClick and LetterId are read when the press comes, not here, so the owner may set or change
    // them after the row is created.
    Live(Object().GetComponent<UIButton>())->OnSinglePressEvent.Add(this, [this] {
        HVSafeInvoke(OnClick, LetterId);
    });
}

void LetterItemView::SetStatus(const LetterInfo& letter) const {
    const bool isUnread = letter.ReadStatus == LetterReadStatusEnum::NOT_READ;
    m_unread->SetActive(isUnread);
    m_read->SetActive(!isUnread);
    m_service->SetActive(letter.Category == LetterCategoryEnum::SERVICE);
    m_important->SetActive(letter.Category == LetterCategoryEnum::IMPORTANT);
    m_reward->SetActive(letter.ConsumeStatus == LetterConsumeStatusEnum::NOT_CONSUMED);
    m_takenReward->SetActive(letter.ConsumeStatus == LetterConsumeStatusEnum::CONSUMED);
}

void LetterButtonView::SetIcon(std::shared_ptr<const Sprite> icon) const {
    RectTransform& caption = RectOf(*Button().Caption());
    const Vector2 end = caption.OffsetMax();
    // With an icon whose right edge is at 40 the caption starts at 48. Without one the right
    // margin is mirrored: an end of -12 gives a left of 12.
    const float left = icon ? RectOf(*m_icon).OffsetMax().x + kIconGap : -end.x;
    caption.SetOffsets({left, caption.OffsetMin().y}, end);
    // The null test has to come before the next line, which moves the pointer away.
    m_icon->Object().SetActive(icon != nullptr);
    m_icon->Sprite = std::move(icon);
}

void InboxLetterWindowView::SetConsumeStatus(LetterConsumeStatusEnum status) const {
    // CONSUMED still counts as having a reward: the block stays, but the button takes no press and
    // reads RECEIVED.
    const bool hasReward = status != LetterConsumeStatusEnum::NONE;
    m_rewardRoot->SetActive(hasReward);
    const float space = hasReward ? m_letterWithRewardSpacing : m_letterWithoutRewardSpacing;
    RectTransform& text = RectOf(*Scroll);
    text.SetOffsets({text.OffsetMin().x, space}, text.OffsetMax());
    GetRewardButton->SetInteractive(status == LetterConsumeStatusEnum::NOT_CONSUMED);
    SetLocalizedText(*Live(GetRewardButton->Caption()), status == LetterConsumeStatusEnum::CONSUMED
                                                            ? LocalizationStringIds::RECEIVED
                                                            : LocalizationStringIds::GET);
}

void InboxLetterWindowView::DataParts(DataFields& data) {
    data("SpaceWithReward", m_letterWithRewardSpacing);
    data("SpaceWithoutReward", m_letterWithoutRewardSpacing);
}

}  // namespace zarn::mail
