#include "client/battle/tutorial/TutorialQuest.h"

#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "core/logging/HVLogger.h"

namespace zarn::view {

bool GUIBattleTutorialQuestItem::CheckCanActivate() const {
    return std::ranges::all_of(Checkers, [](const auto& checker) { return checker.Check(); });
}

bool GUIBattleTutorialQuestItem::IsFinished() const {
    return std::ranges::any_of(FinishConditions, [](const auto& condition) { return condition.Check(); });
}

std::string GUIBattleTutorialQuest::ToString() const {
    return fmt::format("GUIBattleTutorialQuest{{QuestId: {}}}", QuestId());
}

void GUIBattleTutorialQuest::OnActivate() {
    m_isRunning = true;
    m_startTick = ClientBattleContext::CurrentTick();
    Dispatcher().LongTapLocker.Lock(this);
    m_questEffects.emplace_back([this] { Dispatcher().LongTapLocker.Unlock(this); });
    ActivateConditions(Whole, m_questEffects);
    if (Whole.IsFinished()) return DoQuestFinish(m_settings.Gotomark);
    ActivateCommands(Whole, m_questEffects);
}

void GUIBattleTutorialQuest::OnDeactivate() {
    m_isRunning = false;
    m_activeItem = nullptr;
    Deactivate(m_itemEffects);
    Deactivate(m_questEffects);
}

void GUIBattleTutorialQuest::Update() {
    if (Whole.IsFinished()) return DoQuestFinish(m_settings.Gotomark);
    ActivateFittingItem();
    if (IsActiveItemFinished()) return DoQuestFinish(m_settings.Gotomark);
    if (IsTimeUp()) DoQuestFinish(m_settings.GotoTimeoutMark);
}

void GUIBattleTutorialQuest::CheckQuestFinished() {
    if (Whole.IsFinished() || IsActiveItemFinished()) DoQuestFinish(m_settings.Gotomark);
}

void GUIBattleTutorialQuest::DoQuestFinish(int gotomark) {
    // What had been finished before the battle was taken up again is among the orders that are played again.
    if (ClientBattleContext::IsResumptionInProgress()) return;
    // The report is a command too, and a condition that waits for any command would finish the quest again.
    if (!std::exchange(m_isRunning, false)) return;
    const auto self = shared_from_this();
    m_onQuestFinished(*this, gotomark);
}

void GUIBattleTutorialQuest::ActivateConditions(const GUIBattleTutorialQuestItem& item, Effects& effects) {
    for (const auto& condition : item.FinishConditions) {
        if (condition.OnActivate) effects.push_back(condition.OnActivate(*this));
    }
}

void GUIBattleTutorialQuest::ActivateCommands(const GUIBattleTutorialQuestItem& item, Effects& effects) {
    for (const auto& command : item.Commands) effects.push_back(command.OnActivate(*this));
}

void GUIBattleTutorialQuest::Deactivate(Effects& effects) {
    for (; !effects.empty(); effects.pop_back()) effects.back().Dispose();
}

void GUIBattleTutorialQuest::ActivateFittingItem() {
    const UIBattleAbstractLayout* const layout = Dispatcher().ActiveLayout();
    if (!layout) {
        const char* const message =
            "GUIBattleTutorialQuest.Update::ActiveLayout is not UIBattleAbstractLayout";
        return HVLogger::Error(fmt::format("{} (questId={})", message, QuestId()), message);
    }
    // A quest only runs with an item for any layout that has no checkers, so one is found.
    const GUIBattleTutorialQuestItem* item = FindItem(layout->LayoutType());
    if (!item) item = FindItem(GUIBattleLayoutType::Any);
    if (item == m_activeItem) return;

    Deactivate(m_itemEffects);
    m_activeItem = item;
    ActivateConditions(*item, m_itemEffects);
    ActivateCommands(*item, m_itemEffects);
}

const GUIBattleTutorialQuestItem* GUIBattleTutorialQuest::FindItem(GUIBattleLayoutType layout) const {
    const auto items = Items.find(layout);
    if (items == Items.end()) return nullptr;
    const auto found = std::find_if(items->second.rbegin(), items->second.rend(),
                                    std::mem_fn(&GUIBattleTutorialQuestItem::CheckCanActivate));
    return found == items->second.rend() ? nullptr : &*found;
}

bool GUIBattleTutorialQuest::IsTimeUp() const {
    if (Duration() == 0) return false;
    int elapsed = ClientBattleContext::CurrentTick() - m_startTick;
    for (const auto& [layout, items] : Items) {
        for (const GUIBattleTutorialQuestItem& item : items) {
            for (const auto& command : item.Commands)
                elapsed += command.TimeSpentInPause ? command.TimeSpentInPause() : 0;
        }
    }
    return elapsed > Duration();
}

}  // namespace zarn::view
