#include "client/meta/pass/PassSection.h"

#include "client/data/SmallModels.h"
#include "client/data/pass/BPQuestsRepository.h"
#include "client/data/pass/BattlePassRepository.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/motion/Sequence.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::pass {
namespace {

using Tab = BattlePassTabEnum;

const TemplateClass<BattlePassView> kBattlePassView;

constexpr Seconds kArrowMoveDuration{1}, kQuickArrowMoveDuration{0.5};

}  // namespace

void BattlePassView::SetEnableAdsButton(bool isEnabling) const {
    ButtonWatchAds->SetActive(isEnabling);
    const RectTransform& button = RectOf(*ButtonWatchAds);
    const float right = button.AnchoredPosition().x - (isEnabling ? button.Size().x : 0);
    m_progressRow->SetOffsets(m_progressRow->OffsetMin(), {right, m_progressRow->OffsetMax().y});
}

Task<> BattlePassView::AnimateAsync(CancellationToken token) const {
    const Ref<Sequence> sequence = NewSequence({.Owner = &Object()});
    const auto comeFrom = [&sequence](RectTransform& part, Vector2 offset, Seconds time) {
        const Vector2 place = part.AnchoredPosition();
        part.SetAnchoredPosition(place + offset);
        sequence->Join(MoveAnchoredTo(part, place, time));
    };
    comeFrom(*m_progressView, {0, 250}, Seconds(0.5));
    comeFrom(*m_panelCover, {-500, 0}, Seconds(0.5));
    comeFrom(*m_levels, {250, 0}, Seconds(0.35));
    m_levelsCanvasGroup->Alpha = 0.25f;
    sequence->Join(FadeTo(*m_levelsCanvasGroup, 1, Seconds(0.75)));
    return sequence->Ended(std::move(token), TweenCancel::Complete);
}

BattlePassSectionUILayer::BattlePassSectionUILayer(std::shared_ptr<frame::SectionFrame> frame, Needs needs)
    : MainSubSectionUILayer(
          std::move(frame), LocationType::BattlePass,
          {frame::MainSubSectionViewElements::BackButton, frame::ScreenBackground::BattlePass}),
      m(std::move(needs)) {}

void BattlePassSectionUILayer::SetDataToGo(const std::shared_ptr<const IDataToGo>& data) {
    if (!data) return;
    const auto& place = dynamic_cast<const BattlePassDataToGo&>(*data);
    m.Tabs->RequestedQuestGroup = place.HasQuestsGroup ? std::optional(place.QuestGroup) : std::nullopt;
    const Tab tab = place.BattlePassTab == Tab::Quests ? Tab::Quests : Tab::Rewards;
    m.Tabs->ActiveBattlePassTab = tab;
    if (!m_highlight) return;
    // The section is open already.
    if (place.HasQuestsGroup) m.Tabs->ActiveQuestGroup = place.QuestGroup;
    m_highlight->ActiveEffectForce(tab == Tab::Quests);
}

void BattlePassSectionUILayer::OpenInternal() {
    BattlePassView& view = m.Screen->GetOrLoadWindow();
    view.Show();
    TaskUtils::HVForgetWithCancelling(view.AnimateAsync(WhileOpen.Token()));
    OpenTabs(view);
    WhileOpen += SubscribeToAllDataReady(
        [this, &view] {
            GUIUtils::SetButtonInteractive(view.QuestsToggle->Button(),
                                           m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::QuestInBP),
                                           LocalizationStringIds::QUEST_IN_BP_NOT_AVAILABLE_HINT);
        },
        m.Packs);
    WhileOpen += m.Quests->HasAvailableQuestsRewards().Subscribe(
        [&view](bool has) { view.QuestsToggle->SetNewState(has); });
    WhileOpen += m.Pass->AvailableRewardsCount().Subscribe(
        [&view](int count) { view.RewardsToggle->SetNewState(count > 0); });
    view.BriefGlow->SetActive(!m.UsedOnce->IsActivityUsed(SingleUseActivityType::BPInfoButtonPressed));
    WhileOpen += view.BriefButton->OnSinglePressEvent.Subscribe([this, &view] { OnBriefButton(view); });
}

void BattlePassSectionUILayer::OpenTabs(BattlePassView& view) {
    const std::vector<frame::BottomToggleView*> toggles{&*view.RewardsToggle, &*view.QuestsToggle};
    m_highlight = std::make_unique<frame::UIButtonDynamicEffector>(
        toggles, *view.Arrow, nullptr, kArrowMoveDuration, kQuickArrowMoveDuration);
    if (m.Tabs->ActiveBattlePassTab.Value() == Tab::Quests) {
        m_highlight->ActiveEffectForce(1);
    } else {
        m.Tabs->ActiveBattlePassTab = Tab::Rewards;
    }
    for (const auto& [toggle, tab] :
         {std::pair(toggles[0], Tab::Rewards), std::pair(toggles[1], Tab::Quests)})
        WhileOpen +=
            toggle->Button().OnSinglePressEvent.Subscribe([this, tab] { m.Tabs->ActiveBattlePassTab = tab; });
    WhileOpen += m.Tabs->ActiveBattlePassTab.Subscribe([this, &view](Tab tab) {
        view.QuestsTab->SetActive(tab == Tab::Quests);
        view.PrizeStepsPanel->SetActive(tab == Tab::Rewards);
        const std::map<std::string, int> place{{EnumText(tab), 0}};
        SubLocationDatas = std::make_shared<const std::map<std::string, int>>(place);
    });
}

void BattlePassSectionUILayer::CloseInternal() {
    m_highlight.reset();
    m.Screen->GetOrLoadWindow().Hide();
    m.Tabs->ActiveBattlePassTab = Tab::None;
    m.Tabs->ActiveQuestGroup = QuestGroupEnum::NONE;
    m.Tabs->RequestedQuestGroup.reset();
}

void BattlePassSectionUILayer::OnBriefButton(const BattlePassView& view) {
    view.BriefGlow->SetActive(false);
    m.UsedOnce->SetActivityUsed(SingleUseActivityType::BPInfoButtonPressed);
    std::shared_ptr(Frame->Screens)->GoTo({LocationType::BattlePassHelp});
}

}  // namespace zarn::pass
