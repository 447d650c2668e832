#include "client/battle/tutorial/GUIBattleTutorialController.h"

#include "client/battle/hud/GUIBattleTutorialWidget.h"
#include "client/battle/logic/AICommandHelper.h"
#include "client/battle/logic/BattleStartMode.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/logic/ParamNames.h"
#include "client/battle/tutorial/UIDarkenPanel.h"
#include "client/data/ParamNames.h"
#include "client/gui/elements/UI.h"
#include "core/parameters/ParamNames.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn::view {
namespace {

using Item = GUIBattleTutorialQuestItem;

constexpr const char* kInvalidQuest = "GUIBattleTutorialController::Invalid command quest";

ParamsPairList TypeParameter(std::string_view family, std::string_view kind) {
    return {{CEParamNameS::Type, fmt::format("GUIBattleTutorialQuest{}{}", family, kind)}};
}

bool HasFinishConditions(const Item& item) { return !item.FinishConditions.empty(); }

/// Null for a quest that can be run.
const char* WhatIsMissing(const GUIBattleTutorialQuest& quest) {
    const auto any = quest.Items.find(GUIBattleLayoutType::Any);
    if (any == quest.Items.end()) return "items with layer=Any";
    if (std::ranges::none_of(any->second, [](const Item& item) { return item.Checkers.empty(); }))
        return "any item without checkers";
    const auto canFinish = [](const auto& entry) {
        return std::ranges::any_of(entry.second, HasFinishConditions);
    };
    if (!HasFinishConditions(quest.Whole) && std::ranges::none_of(quest.Items, canFinish))
        return "any finish conditions";
    return nullptr;
}

std::string HierarchyOf(const Transform& node) {
    return node.Parent() ? fmt::format("{}/{}", HierarchyOf(*node.Parent()), node.Object().Name)
                         : node.Object().Name;
}

void ReportWidget(std::string_view message, const GUIBattleTutorialWidget& widget, std::string_view name) {
    HVLogger::Error(fmt::format("{} (widgetName='{}', hierarchy='{}')", message, name,
                                HierarchyOf(widget.GetTransform())),
                    message);
}

}  // namespace

GUIBattleTutorialController::GUIBattleTutorialController() {
    m_frames = FrameLoop::Current().Add(FramePoint::LateUpdate, FrameOrder::Tickables, [this] {
        const auto quest = m_activeQuest;
        if (!quest) return;
        // What it says would lie over the result.
        ClientBattleContext::Run.BattleSideFinishTick >= 0 ? DeactivateQuest() : quest->Update();
    });
}

GUIBattleTutorialController::~GUIBattleTutorialController() {
    DeactivateQuest();
    if (m_darkenPanel) m_darkenPanel->Object().Destroy();
}

void GUIBattleTutorialController::TryRecordBegin(GUIBattleTutorialQuest::Settings settings) {
    if (const auto& other = m_activeQuest ? m_activeQuest : m_currentRecordQuest) {
        return HVLogger::Info(
            m_activeQuest ? "GUIBattleTutorialController.TryRecordBegin::There is already an active quest."
                          : "GUIBattleTutorialController.TryRecordBegin::There is already a recording quest.",
            {{CEParamNameI::ActiveQuestId, other->QuestId()}, {CEParamNameI::QuestId, settings.QuestId}});
    }
    m_currentRecordQuest = std::make_shared<GUIBattleTutorialQuest>(
        settings, std::bind_front(&GUIBattleTutorialController::OnQuestFinished, this));
}

void GUIBattleTutorialController::TryRecordItem(GUIBattleLayoutType layout) {
    if (!m_currentRecordQuest) {
        return HVLogger::Info("GUIBattleTutorialController.TryRecordItem::There is no quest being recorded.",
                              {{CEParamNameS::LayoutType, EnumText(layout)}});
    }
    m_currentRecordItem = &m_currentRecordQuest->Items[layout].emplace_back();
}

void GUIBattleTutorialController::TryRecordFinishCondition(GUIBattleTutorialQuestFinishCondition condition) {
    if (!m_currentRecordQuest) {
        return HVLogger::Info(
            "GUIBattleTutorialController.TryRecordFinishCondition::There is no quest being recorded.",
            TypeParameter("FinishCondition", condition.Kind));
    }
    RecordedItem().FinishConditions.push_back(std::move(condition));
}

void GUIBattleTutorialController::RecordChecker(GUIBattleTutorialQuestItemChecker checker) {
    if (!m_currentRecordItem) {
        return HVLogger::Info("GUIBattleTutorialController.RecordChecker::There is no quest being recorded.",
                              TypeParameter("ItemChecker", checker.Kind));
    }
    m_currentRecordItem->Checkers.push_back(std::move(checker));
}

void GUIBattleTutorialController::RecordCommand(GUIBattleTutorialQuestItemCommand command) {
    using Scope = GUIBattleTutorialQuestItemCommandScope;
    if (!m_currentRecordQuest) {
        return HVLogger::Info("GUIBattleTutorialController.RecordCommand::There is no quest being recorded",
                              TypeParameter("ItemCommand", command.Kind));
    }
    if (!HasFlag(command.Scope, m_currentRecordItem ? Scope::QuestItem : Scope::Quest)) {
        return HVLogger::Error(
            fmt::format(
                "GUIBattleTutorialController.RecordCommand::Command can not be used {} the quest item "
                "(questId={}, command=GUIBattleTutorialQuestItemCommand{})",
                m_currentRecordItem ? "within" : "outside", m_currentRecordQuest->QuestId(), command.Kind),
            kInvalidQuest);
    }
    RecordedItem().Commands.push_back(std::move(command));
}

void GUIBattleTutorialController::TryRecordEnd() {
    if (!m_currentRecordQuest)
        return HVLogger::Info("GUIBattleTutorialController.TryRecordEnd::There is no quest being recorded.");
    const auto quest = std::exchange(m_currentRecordQuest, nullptr);
    m_currentRecordItem = nullptr;
    if (const char* const missing = WhatIsMissing(*quest)) {
        return HVLogger::Error(
            fmt::format(
                "GUIBattleTutorialController.CheckQuest::Recorded quest does not contain {} (questId={})",
                missing, quest->QuestId()),
            kInvalidQuest);
    }
    // A replay has no pupil, nor the buttons that a lesson points at. Its record says when the lesson ends.
    if (BattleStartModeHelper::IsReplay()) return;
    m_activeQuest = quest;
    quest->OnActivate();
}

void GUIBattleTutorialController::TutorialFinished(int tutorialId) {
    if (m_activeQuest && m_activeQuest->QuestId() == tutorialId) DeactivateQuest();
}

void GUIBattleTutorialController::ForceFinishAndGoToMarkup(int markupId, int tutorialId) {
    if (m_activeQuest && m_activeQuest->QuestId() == tutorialId)
        return m_activeQuest->DoQuestFinish(markupId);
    HVLogger::WarningFmt(
        "GUIBattleTutorialController.ForceFinishAndGoToMarkup:: Active tutorial with specified id not found "
        "(Id = {})",
        tutorialId);
}

void GUIBattleTutorialController::OnQuestFinished(GUIBattleTutorialQuest& quest, int gotomark) {
    AICommandHelper::SendTutorialFinished(quest.QuestId(), gotomark);
    DeactivateQuest();
}

void GUIBattleTutorialController::DeactivateQuest() {
    if (const auto quest = std::exchange(m_activeQuest, nullptr)) quest->OnDeactivate();
}

GUIBattleTutorialWidget* GUIBattleTutorialController::GetTutorialWidget(const std::string& widgetName,
                                                                        bool errorIfNotFound) {
    if (GUIBattleTutorialWidget* const widget = GUIBattleTutorialWidget::Find(widgetName)) return widget;
    if (errorIfNotFound && m_missedWidgets.insert(widgetName).second) {
        const char* const message = "GUIBattleTutorialController::Widget is not found by name";
        HVLogger::Error(
            fmt::format("{} (questId={}, widgetName='{}')", message,
                        m_activeQuest ? std::to_string(m_activeQuest->QuestId()) : "null", widgetName),
            message);
    }
    return nullptr;
}

void GUIBattleTutorialController::CheckTutorialWidgetDuplicates() {
    std::set<std::string> seen;
    for (const auto* widget :
         UI::Root().Object().GetComponentsInChildren<GUIBattleTutorialWidget>(Inactive::Include)) {
        for (const std::string& name : widget->Names) {
            const bool isPattern = name.contains('{');  // it gets an id later
            if (name.empty()) {
                ReportWidget("GUIBattleTutorialController::Tutorial widget with invalid name", *widget, name);
            } else if (!seen.insert(name).second && !isPattern) {
                ReportWidget("GUIBattleTutorialController::Duplicate tutorial widget name", *widget, name);
            }
        }
    }
}

UIDarkenPanel& GUIBattleTutorialController::DarkenPanel() {
    if (!m_darkenPanel) m_darkenPanel = &UIDarkenPanel::Create();
    return *m_darkenPanel;
}

}  // namespace zarn::view
