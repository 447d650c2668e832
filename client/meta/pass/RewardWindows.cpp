/*
 * Runs the windows that ask the player about prize steps: one lists what waits and asks for a yes,
 * the other gathers one choice per step. Both start in OnAsking, where cards from the shared pool
 * are put into the view, and end in OnAnswered, where the cards go back. The choice window keeps
 * its progress in m_selected: its size tells which step is on show, and the window may accept once
 * it holds an entry for each step. A third window explains the battle pass and needs no answer.
 */
#include "client/meta/pass/RewardWindows.h"

#include "client/gui/elements/UIHintRich.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/rewards/CommonRewardsPool.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/quests/QuestTypes.h"

namespace zarn::pass {
namespace {

using rewards::CommonRewardFlags;
using rewards::CommonRewardSource;
using rewards::RewardSize;

class BattlePassHelpWindowView final : public OrderedWindowAbstract {};

const TemplateClass<BattlePassHelpWindowView> kBattlePassHelpWindowView;
const TemplateClass<BPCollectAllConfirmationWindowView> kBPCollectAllConfirmationWindowView;
const TemplateClass<BPRewardSelectionView> kBPRewardSelectionView;

class BattlePassHelpWindowUILayer final : public ViewWindowLayer<BattlePassHelpWindowView> {
 public:
    explicit BattlePassHelpWindowUILayer(const Needs& needs)
        : ViewWindowLayer(needs, {.Location = LocationType::BattlePassHelp,
                                  .Depth = GUIManagedWindowDepth::ImportantWindow,
                                  .CanBeDiscarded = true,
                                  .BlurBackground = true}) {}
};

}  // namespace

// Neither PrizeReward nor its ProductsReward is checked for null here, so a step must have both.
// The list belongs to the step; keep the step alive while the reference is in use.
const List<Ref<ProductItem>>& ItemsOf(const AccountPrizeStep& step) {
    return step.PrizeReward->ProductsReward->ProductItems;
}

BPCollectAllConfirmationWindowUILayer::BPCollectAllConfirmationWindowUILayer(const Needs& needs,
                                                                             Services services)
    : AskingWindowLayer(needs, {.Location = LocationType::BattlePassCollectAll,
                                .Depth = GUIManagedWindowDepth::ImportantWindow,
                                .CanBeDiscarded = true,
                                .BlurBackground = true}),
      m(std::move(services)) {}

Task<bool> BPCollectAllConfirmationWindowUILayer::GetConfirmationAsync(List<PrizeStep> steps,
                                                                       CancellationToken token) {
    // An answer other than Ok counts as a no, so closing the window collects nothing.
    co_return co_await AskAsync(std::move(steps), std::move(token)) == UIDialogWindowResult::Ok;
}

void BPCollectAllConfirmationWindowUILayer::OnAsking(BPCollectAllConfirmationWindowView& view,
                                                     const List<PrizeStep>& steps) {
    for (const PrizeStep& step : steps) {
        auto& set = m.Sets->Spawn<rewards::CommonRewardSetViewPopUp>(view.Rewards->Content());
        // Remembered so that OnAnswered can give the set back to its pool.
        m_sets.push_back(&set);
        set.SetIsChoiceReward(step->PrizeReward->RewardOnChoice);
        set.SetView().RewardViews = m.Rewards->SpawnRewards(
            set.SetView().RewardSpawnLocation(), ItemsOf(*step), CommonRewardSource::Other,
            {RewardSize::Big, CommonRewardFlags::ShowHintOnSingleTap});
        // The size of the set depends on the cards in it, so the layout is worked out after they
        // have been spawned.
        RecalculateLayoutsAround(set.SetView().RewardSpawnLocation().Object());
    }
    // The list starts at its beginning, wherever an earlier showing was left.
    view.Rewards->SetScrolled({0, 0});
    WhileOpen += view.GetButton->OnSinglePressEvent.Subscribe([this] { Accept(); });
}

void BPCollectAllConfirmationWindowUILayer::OnAnswered(BPCollectAllConfirmationWindowView&) {
    // The exchange leaves m_sets empty for the next question. A set that is gone by now is
    // skipped.
    for (const auto& set : std::exchange(m_sets, {})) {
        if (!set) continue;
        // Cards sit inside the set, so they leave first; otherwise the set would go back to its
        // pool with old cards in it.
        m.Rewards->DeSpawnRewards(set->SetView().RewardViews);
        m.Sets->Return(*set);
    }
}

BPRewardSelectionWindowUILayer::BPRewardSelectionWindowUILayer(const Needs& needs, Services services)
    : AskingWindowLayer(needs, {.Location = LocationType::BattlePassRewardSelection,
                                .Depth = GUIManagedWindowDepth::ImportantWindow,
                                .CanBeDiscarded = true,
                                .BlurBackground = true}),
      m(std::move(services)) {}

Task<std::optional<std::vector<int>>> BPRewardSelectionWindowUILayer::SelectRewardsAsync(
    RewardChoice choice, CancellationToken token) {
    if (co_await AskAsync(std::move(choice), std::move(token)) != UIDialogWindowResult::Ok)
        co_return std::nullopt;
    // Accept comes only after the last step, so here there is one zero-based place per step, in
    // the order of the steps.
    co_return m_selected;
}

void BPRewardSelectionWindowUILayer::OnAsking(BPRewardSelectionView& view, const RewardChoice& choice) {
    m_choice = choice;
    // Has to be empty before ShowNextStep, which takes its size as the index of the step to show.
    m_selected.clear();
    view.CloseButton->Object().SetActive(choice.IsClosingAllowed);
    WhileOpen += view.GetButton->OnSinglePressEvent.Subscribe([this, &view] { OnGet(view); });
    ShowNextStep(view);
}

// Replaces the cards on show with those of the first step without a choice. With three steps and
// m_selected = {2}, the size is 1 and Steps[1] is shown. There must be such a step, so a choice
// without steps must not be asked.
void BPRewardSelectionWindowUILayer::ShowNextStep(BPRewardSelectionView& view) {
    Clear(view);
    const auto& items = ItemsOf(*m_choice.Steps[static_cast<int>(m_selected.size())]);
    m_cards = m.Rewards->SpawnRewards(
        *view.Rewards, items, CommonRewardSource::Other,
        {RewardSize::Big, CommonRewardFlags::SelectionComponents | CommonRewardFlags::ShowHintOnLongTap});
    // Card i is taken to show item i. OnGet relies on the same order when it turns a card into a
    // place.
    for (int i = 0; i < items.Count(); ++i) {
        UIToggle& toggle = m_cards[i]->SelectionView->Toggle();
        view.ToggleGroup->RegisterToggle(toggle);
        ExplainAtPress(toggle, items[i]);
    }
    RecalculateLayoutsAround(view.Rewards->Object());
}

/// The toggle lies over the card and takes its presses. What is in a chest would be too much for a hint.
void BPRewardSelectionWindowUILayer::ExplainAtPress(UIToggle& toggle, const Ref<ProductItem>& item) const {
    if (item->Type == ProductItemTypeEnum::CHEST || item->Type == ProductItemTypeEnum::UNIVERSAL_REWARD)
        return;
    const rewards::RewardItemData data = m.Data->GetRewardDataByProductItem(item);
    RichHintData hint{
        .UseRichHint = true, .TitleText = data.TextTitle, .DescriptionText = data.TextDescription};
    // The subtitle joins two texts, so it is set only where both are there; half of it would make
    // no sense alone.
    if (!data.TextHasOrAvailableFor.empty() && !data.TextAvailableForValue.empty())
        hint.SubtitleText = fmt::format("{} {}", data.TextHasOrAvailableFor, data.TextAvailableForValue);
    toggle.HintEnable = toggle.ShowHintIfInteractive = true;
    // The builder keeps its own hint and returns a copy, so it can be called many times and after
    // this method has ended.
    toggle.HintBuilder = [hint = std::move(hint)] { return hint; };
}

// Without a chosen card the step stays and a hint asks for one. Otherwise the place is stored, and
// the next step or the end follows. With two steps, the first press makes the size 1 and shows
// Steps[1]; the second makes it 2 and accepts.
void BPRewardSelectionWindowUILayer::OnGet(BPRewardSelectionView& view) {
    const UIToggle* const chosen = view.ToggleGroup->SelectedToggle().Value();
    if (!chosen)
        return m.Hints->ShowHint({.DescriptionText = Localized(LocalizationStringIds::CHOOSE_REWARD)});
    // The group knows only the toggle, so its card is found by comparing addresses. The third card
    // gives place 2.
    const auto place = std::ranges::find_if(
        m_cards, [chosen](const auto& card) { return &card->SelectionView->Toggle() == chosen; });
    m_selected.push_back(static_cast<int>(place - m_cards.begin()));
    if (std::ssize(m_selected) < m_choice.Steps.Count()) return ShowNextStep(view);
    Accept();
}

// Keeps the window open while a choice that must be made is unfinished, and shows a hint instead.
// A finished choice passes even where closing is not allowed, or the window could not be left
// after the last step.
void BPRewardSelectionWindowUILayer::CloseWindow() {
    const bool isDone = std::ssize(m_selected) == m_choice.Steps.Count();
    if (isDone || m_choice.IsClosingAllowed || !IsShown()) return AskingWindowLayer::CloseWindow();
    m.Hints->ShowHint({.DescriptionText = Localized(LocalizationStringIds::CHOOSE_REWARD)});
}

// The toggles belong to the cards, so the group lets go of them before the cards return to the
// pool. Otherwise it would still hold toggles of cards in use elsewhere.
void BPRewardSelectionWindowUILayer::Clear(BPRewardSelectionView& view) {
    view.ToggleGroup->DeselectAll();
    view.ToggleGroup->ClearToggles();
    m.Rewards->DeSpawnRewards(m_cards);
}

void BPRewardSelectionWindowUILayer::OnAnswered(BPRewardSelectionView& view) { Clear(view); }

void UsePassWindows(Container& scene) {
    BindWindow<BattlePassHelpWindowUILayer>(scene, "Pass/Help");
    BindWindow<BPCollectAllConfirmationWindowUILayer>(scene, "Pass/CollectAll");
    BindWindow<BPRewardSelectionWindowUILayer>(scene, "Pass/Selection");
}

}  // namespace zarn::pass
