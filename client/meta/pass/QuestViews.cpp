#include "client/meta/pass/QuestViews.h"

#include "platform/scene/TemplateFile.h"

namespace zarn::pass {
namespace {

const TemplateClass<QuestView> kQuestView;
const TemplateClass<QuestsSubTabView> kQuestsSubTabView;
const TemplateClass<QuestsTabView> kQuestsTabView;

}  // namespace

void QuestView::SetProgress(int amountCompleted, int amountTotal) const {
    m_progressText->SetText(fmt::format("{}/{}", amountCompleted, amountTotal));
    m_progress->MaxValue = static_cast<float>(std::max(1, amountTotal));
    m_progress->SetValue(static_cast<float>(amountCompleted));
}

void QuestView::SetPremium(bool isPremium) const { m_premiumFrame->SetActive(isPremium); }

void QuestView::ShowAction(const SceneObject* action) const {
    for (SceneObject* one : {&ButtonGo->Object(), &ButtonGet->Object(), &LockPanel->Object(), &*Completed})
        one->SetActive(one == action);
}

void QuestsSubTabView::SetSelected(bool isSelected) const {
    m_selected->SetActive(isSelected);
    for (TextLabel* label : {&*m_label, &*m_time})
        label->Color.A = isSelected ? m_textVisibleAlpha : m_textShadedAlpha;
}

void QuestsSubTabView::DataParts(DataFields& data) {
    data("Group", Group);
    data("ShadedAlpha", m_textShadedAlpha);
    data("VisibleAlpha", m_textVisibleAlpha);
}

}  // namespace zarn::pass
