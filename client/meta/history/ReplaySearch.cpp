#include "client/data/history/ReplaySearch.h"

#include <charconv>

#include "client/battle/entry/matching/MatchingService.h"
#include "client/gui/elements/UIToggle.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/history/BattleHistoryView.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "core/text/StringUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/controls/Dropdown.h"
#include "platform/ui/controls/InputField.h"
#include "shared/protocol/history/BattleHistoryMessages.h"

namespace zarn::history {
namespace {

using Ids = LocalizationStringIds;

/// A page of the settings on which testers find any battle by its id, and watch it from any side.
class MainSettingsReplaysView final : public UIElement, public EventListener {
 public:
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<ReplaysUtils> Replays;
        std::shared_ptr<BattleHistoryRepository> History;
        std::shared_ptr<PersistentReplaySubReopenData> ReopenData;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    void Construct(Needs needs) { m = std::move(needs); }

 private:
    void OnCreated() override {
        m_findReplayButton->OnSinglePressEvent.Add(this, [this] { Find(); });
        m_runReplayButton->OnSinglePressEvent.Add(this, [this] {
            if (!m.Blocker->CheckIfActionIsBlockedWithFeedback())
                TaskUtils::HVForgetWithCancelling(WatchAsync(m_shown.Token()));
        });
    }
    void OnEnabled() override {
        UIElement::OnEnabled();
        if (!m.Messages) return;  // only the template
        m_shown.BeginAnew();
        m_inputField->SetText("");
        m_spectatorToggle->SetToggle(false);
        ShowBattle(nullptr);
        ShowWarning({});
        if (m.ReopenData->NeedReopen) TaskUtils::HVForgetWithCancelling(RestoreAsync(m_shown.Token()));
    }
    void OnDisabled() override {
        m_shown.End();
        UIElement::OnDisabled();
    }

    void Find() {
        if (Trim(m_inputField->GetText()).empty()) return ShowWarning(Ids::ENTER_BATTLEID);
        HVLogger::Debug(
            "MainSettingsReplaysController.OnFindReplayButtonPressedHandler:: Поиск реплея по battleId");
        ShowBattle(nullptr);
        ShowWarning({});
        TaskUtils::HVForgetWithCancelling(FindAsync(m_inputField->GetText(), m_shown.Token()));
    }
    Task<> FindAsync(std::string battleId, CancellationToken token) {
        const auto answer = co_await m.Messages->Ask(New<BattleHistoryRequest>(battleId), token);
        if (!answer->Confirm()) co_return ShowRefusal(*answer);
        if (!answer->BattleHistory)
            co_return HVLogger::Error(
                "MainSettingsReplaysController.GetReplayModelAsync::Battle history can't be null");
        co_await PresentAsync(answer->BattleHistory, std::move(token));
        m.ReopenData->BattleId = battleId;
    }
    void ShowRefusal(const BattleHistoryAnswer& answer) const {
        switch (answer.Status) {
            case BattleHistoryAnswer::ACCESS_DENIED:
                return ShowWarning(Ids::CANT_LOAD_REPLAY);
            case BattleHistoryAnswer::BATTLE_NOT_FOUND:
                return ShowWarning(Ids::BATTLE_NOT_FOUND);
            case BattleHistoryAnswer::MORE_THAN_ONE_BATTLE_FOUND:
                return ShowWarning(Ids::MORE_THEN_ONE_BATTLE);
            default:
                break;
        }
        const bool isUnavailable = answer.Status == BattleHistoryAnswer::STATUS_SERVICE_UNAVAILABLE;
        HVLogger::Error(isUnavailable ? "Battle history service is unavailable"
                                      : "Exception while getting battle history",
                        {{CEParamNameS::Status, answer.StatusText()}});
        ShowError(isUnavailable ? ReplayError::SearchUnavailable : ReplayError::Search);
    }
    void ShowError(ReplayError error) const {
        m.Dialogs->ShowError(
            Ids::CANT_LOAD_REPLAY, DomainEnum::REPLAY, static_cast<std::uint16_t>(error), nullptr,
            error == ReplayError::SearchUnavailable ? TextOrId(Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN)
                                                    : TextOrId());
    }

    /// Of a battle without sides nothing is known but its replay.
    Task<> PresentAsync(Ref<PublicBattleHistory> battle, CancellationToken token) {
        if (battle->Sides.IsEmpty()) {
            ShowWarning(Ids::BATTLE_CARD_NOT_FOUND);
            co_return ShowBattle(std::move(battle));
        }
        const BattleHistoryItemModel row = co_await m.History->DescribeAsync(battle, std::move(token));
        m_replayItemView->UpdateView(row, *m.History);
        std::vector<std::string> sides;
        for (int side = 1; side <= battle->Sides.Count(); ++side) sides.push_back(std::to_string(side));
        m_sideSelectionDropdown->SetOptions(std::move(sides));
        ShowBattle(std::move(battle));
    }
    void ShowBattle(Ref<PublicBattleHistory> battle) {
        m_battleHistory = std::move(battle);
        const bool hasCard = m_battleHistory && !m_battleHistory->Sides.IsEmpty();
        m_runReplayButton->Object().SetActive(m_battleHistory != nullptr);
        m_spectator->SetActive(m_battleHistory != nullptr);
        m_sideSelectionDropdown->Object().SetActive(hasCard);
        m_replayItemView->Object().SetActive(hasCard);
        m_sideInputField->Object().SetActive(m_battleHistory && !hasCard);
    }
    void ShowWarning(Ids text) const {
        m_warningText->Object().SetActive(text != Ids{});
        if (text != Ids{}) SetLocalizedText(*m_warningText, text);
    }

    Task<> RestoreAsync(CancellationToken token) {
        co_await NextFrame(token);  // a window that was only made is hidden again by then
        m.ReopenData->NeedReopen = false;
        m_inputField->SetText(m.ReopenData->BattleId);
        m_spectatorToggle->SetToggle(m.ReopenData->IsSpectator);
        co_await PresentAsync(m.ReopenData->BattleHistory, std::move(token));
        m_sideSelectionDropdown->SetValue(m.ReopenData->BattleSide);
        m_sideInputField->SetText(std::to_string(m.ReopenData->BattleSide + 1));
    }

    /// From 0. What is no number stands for the first side; none for one that no battle has.
    std::optional<int> ChosenSide() const {
        if (!m_battleHistory->Sides.IsEmpty()) return m_sideSelectionDropdown->Value();
        constexpr int kMostSides = 16;
        const std::string& text = m_sideInputField->GetText();
        int side = 1;
        std::from_chars(text.data(), text.data() + text.size(), side);
        if (side < 1 || side > kMostSides) return std::nullopt;
        return side - 1;
    }
    Task<> WatchAsync(CancellationToken token) {
        const std::optional<int> side = ChosenSide();
        if (!side) co_return ShowWarning(Ids::CANT_LOAD_REPLAY);
        const bool isSpectator = m_spectatorToggle->IsToggled();
        const Ref<PublicBattleHistory> battle = m_battleHistory;
        const auto answer = co_await m.Replays->GetBattleCardAsync(battle->BattleId, token);
        if (!answer) co_return;
        const Ref<PublicBattleCard> card = answer->BattleCard ? answer->BattleCard : CardOf(*battle);
        *m.ReopenData = {.NeedReopen = true,
                         .BattleId = m.ReopenData->BattleId,
                         .BattleHistory = battle,
                         .BattleSide = *side,
                         .IsSpectator = isSpectator};
        co_await m.Replays->WatchReplay(card, isSpectator ? ReplaysUtils::kSpectator : *side + 1,
                                        "MainSettingsReplaysController");
    }
    /// As much as a replay takes.
    static Ref<PublicBattleCard> CardOf(const PublicBattleHistory& battle) {
        const auto card = New<PublicBattleCard>();
        card->BattleId = battle.BattleId;
        card->ReplayUrls = battle.ReplayUrls;
        card->Sides.Clear();
        return card;
    }

    Part<InputField> m_inputField{this, "BattleId"}, m_sideInputField{this, "SideNumber"};
    Part<UIButton> m_findReplayButton{this, "Find"}, m_runReplayButton{this, "Run"};
    Part<Dropdown> m_sideSelectionDropdown{this, "Side"};
    Part<SceneObject> m_spectator{this, "Spectator"};
    Part<UIToggle> m_spectatorToggle{this, "SpectatorBox"};
    Part<TextLabel> m_warningText{this, "Warning"};
    Part<BattleRowView> m_replayItemView{this, "Battle"};

    Needs m;
    Ref<PublicBattleHistory> m_battleHistory;
    NotCopied<Period> m_shown;
};

const TemplateClass<MainSettingsReplaysView> kMainSettingsReplaysView;

}  // namespace
}  // namespace zarn::history
