#include "client/battle/dialogs/ScriptLayouts.h"

#include "client/battle/dialogs/DialogTiming.h"
#include "client/battle/dialogs/UIBattleTalkingHeadWide.h"
#include "client/battle/hud/UIBattle.h"
#include "client/battle/input/gestures/GestureManager.h"
#include "client/battle/input/handlers/UIBattleGestureHandlers.h"
#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/selection/UnitSelection.h"
#include "client/battle/stage/BattleStage.h"
#include "client/gui/ParamNames.h"
#include "client/gui/elements/UI.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/layout/ManualLayout.h"
#include "client/texts/Localization.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {
namespace {

using Context = ClientBattleContext;
using StopStyle = BattlefieldCameraStopMovementStyle;

/// Template "Dialogs/General".
class UIBattleGeneralDialog final : public UIElement {
 public:
    void Initiate(StringId stringId) const {
        m_labelContent->SetText(Localized(stringId));
        RecalculateLayoutsAround(m_labelContent->Object());
    }

 private:
    void OnCreated() override {
        m_close->OnSinglePressEvent.Add(this, [] { ScriptLayouts().GeneralDialog.CloseIfActive(); });
    }

    Part<TextLabel> m_labelContent{this, "Message"};
    Part<UIButton> m_close{this, "Continue"};
};

const TemplateClass<UIBattleGeneralDialog> kGeneralDialog;

UIBattleGeneralDialog& Dialog() { return Hud().Widget<UIBattleGeneralDialog>(); }
UIBattleTalkingHeadWide& Head() { return Hud().Widget<UIBattleTalkingHeadWide>(); }

LayoutList WithoutHud(std::string_view name, GUIBattleLayoutType type) {
    return {.Name = name, .Type = type, .Handler = &GestureHandlers().Empty};
}

bool HasCome(std::optional<int> tick) { return tick && Context::CurrentTick() >= *tick; }

/// A line is worth more than its portrait, and is said without one.
std::shared_ptr<const Sprite> LoadAvatar(const std::string& name) {
    const std::shared_ptr<const Sprite> sprite = Sprite::Named(name);
    if (!sprite)
        HVLogger::Error("The portrait of a talking head is not found", {{CEParamNameS::SpriteName, name}});
    return sprite;
}

}  // namespace

UIBattleLayoutCameraPositioning::UIBattleLayoutCameraPositioning()
    : ListedLayout(WithoutHud("UIBattleLayoutCameraPositioning", GUIBattleLayoutType::CameraPositioning)) {}

void UIBattleLayoutCameraPositioning::ScrollTo(CameraFlight flight) {
    BattlefieldCamera& camera = Stage().Camera;
    if (std::abs(flight.Target.Distance) < BattlefieldCamera::FLOAT_EPSILON)
        flight.Target.Distance = camera.DistanceDefault;
    if (flight.Duration == 0) {
        Dispatcher().DeactivateLayout(*this);
        return camera.TranslateTo(flight.Target);
    }
    // A camera that is held goes nowhere, and would never tell of its arrival.
    if (camera.TranslateDisableLocker.IsLocked()) return;
    Dispatcher().ActivateLayout(this);
    camera.StartMovement(flight.Target, flight.Duration, BattlefieldCameraMovementMeasure::ByLogicTick,
                         flight.IsShortestRotation, StopStyle::MoveToTarget);
    const auto arrive = [this, uiDelay = flight.UiDelay] {
        m_deactivationTick = Context::CurrentTick() + uiDelay + 1;
    };
    m_arrival = camera.OnMovementFinished.Subscribe(arrive);
    if (!camera.IsCameraMoved()) arrive();  // its only tick was over already
}

void UIBattleLayoutCameraPositioning::OnActivate(HudElements& activateElements, const std::any& argument) {
    if (PlayerSelection().SelectedBuilding()) PlayerSelection().ClearSelection();
    ListedLayout::OnActivate(activateElements, argument);
}

void UIBattleLayoutCameraPositioning::OnDeactivate(HudElements& deactivateElements) {
    m_arrival.Dispose();
    m_deactivationTick.reset();
    Stage().Camera.StopMovement(StopStyle::MoveToTarget);
    ListedLayout::OnDeactivate(deactivateElements);
}

void UIBattleLayoutCameraPositioning::UpdateLayout() {
    if (HasCome(m_deactivationTick)) Dispatcher().DeactivateLayout(*this);
}

ReadingLayout::ReadingLayout(std::string_view name, GUIBattleLayoutType type)
    : ListedLayout(WithoutHud(name, type)) {}

bool ReadingLayout::IsActive() const { return Dispatcher().ActiveLayout() == this; }

void ReadingLayout::Enter() {
    if (!IsActive()) Dispatcher().ActivateLayout(this);
    KeepBattleHeld();
}

void ReadingLayout::Leave() {
    if (!m_buildingSetArgs) return Dispatcher().DeactivateLayout(*this);
    Dispatcher().ActivateLayout(BattleLayout::BuildingSet, *m_buildingSetArgs);
}

void ReadingLayout::OnActivate(HudElements& activateElements, const std::any& argument) {
    const UIBattleAbstractLayout* const previous = Dispatcher().PrevActiveLayout();
    GHBuildingSet& placement = GestureHandlers().BuildingSet;
    m_buildingSetArgs.reset();
    if (previous && previous->LayoutType() == GUIBattleLayoutType::BuildingSet &&
        Gestures().ActiveGestureHandler() == &placement)
        m_buildingSetArgs = placement.SaveLayout();
    ListedLayout::OnActivate(activateElements, argument);
}

UIBattleLayoutGeneralDialog::UIBattleLayoutGeneralDialog()
    : ReadingLayout("UIBattleLayoutGeneralDialog", GUIBattleLayoutType::GeneralDialog) {}

void UIBattleLayoutGeneralDialog::ShowDialog(int stringId) {
    m_deactivationTick.reset();
    Enter();
    Dialog().Show();
    Dialog().Initiate(stringId);
}

void UIBattleLayoutGeneralDialog::CloseIfActive() {
    if (!IsActive() || m_deactivationTick) return;
    LetBattleGoOn();
    m_deactivationTick = Context::CurrentTick() + 1;
}

void UIBattleLayoutGeneralDialog::OnDeactivate(HudElements& deactivateElements) {
    CloseIfActive();
    m_deactivationTick.reset();
    Dialog().Hide();
    ReadingLayout::OnDeactivate(deactivateElements);
}

void UIBattleLayoutGeneralDialog::UpdateLayout() {
    if (HasCome(m_deactivationTick)) Leave();
}

UIBattleLayoutTalkingHead::UIBattleLayoutTalkingHead()
    : ReadingLayout("UIBattleLayoutTalkingHead", GUIBattleLayoutType::TalkingHead) {}

void UIBattleLayoutTalkingHead::ShowTalkingHead(ClientDialogueSet line) {
    m_nextLines.clear();
    m_doNotDeactivateLayout = false;
    Enter();
    Say(line);
}

void UIBattleLayoutTalkingHead::ShowChainedDialogue(const std::vector<ClientDialogueSet>& lines,
                                                    bool doNotDeactivateLayout) {
    m_nextLines.insert(m_nextLines.end(), lines.begin(), lines.end());
    m_doNotDeactivateLayout = doNotDeactivateLayout;
    if (m_closeClicks || m_nextLines.empty()) return;
    if (!IsActive()) Dispatcher().ActivateLayout(this);
    SayNextOfChain();
}

void UIBattleLayoutTalkingHead::SayNextOfChain() {
    const ClientDialogueSet line = std::move(m_nextLines.front());
    m_nextLines.pop_front();
    if (line.DurationTicks >= 1) {
        // Also where the script holds it for the line before: ticks have to pass for this one to end.
        ClearLogic();
    } else if (!m_pause) {
        m_pause.emplace();
    }
    Say(line);
}

void UIBattleLayoutTalkingHead::Say(const ClientDialogueSet& line) {
    if (UIHintRich* const hint = UI::HintRich()) hint->Hide();
    m_closeClicks = Head().OnCloseClick.Subscribe(this, &UIBattleLayoutTalkingHead::OnCloseClick);
    Head().CloseTicks = line.DurationTicks < 1 ? UIBattleTalkingHeadWide::kNever
                                               : Context::CurrentTick() + line.DurationTicks;
    TaskUtils::HVForgetWithCancelling(
        Head().ShowAsync({line.SpeakerFaction, LoadAvatar(line.SpeakerAvatarSpriteName),
                          Localized(line.SpeakerNameStringId), Localized(line.MessageStringId)}));
}

void UIBattleLayoutTalkingHead::OnCloseClick() {
    if (Head().IsTypingAnimationPlayed()) return Head().CancelTypingAnimation();
    if (!m_nextLines.empty()) return SayNextOfChain();
    m_closeClicks.Dispose();
    TaskUtils::HVForgetWithCancelling(HideAndClose());
}

/// A new line cancels it, and so does the end of the HUD.
Task<> UIBattleLayoutTalkingHead::HideAndClose() {
    co_await Head().HideAsync();
    m_doNotDeactivateLayout ? ClearLogic() : CloseIfActiveWithDeactivation();
}

void UIBattleLayoutTalkingHead::CloseIfActiveWithDeactivation() {
    if (IsActive()) Leave();
}

void UIBattleLayoutTalkingHead::OnDeactivate(HudElements& deactivateElements) {
    m_closeClicks.Dispose();
    m_nextLines.clear();
    Head().Hide();
    ClearLogic();
    ReadingLayout::OnDeactivate(deactivateElements);
}

void UIBattleLayoutTalkingHead::ClearLogic() {
    m_pause.reset();
    LetBattleGoOn();
}

}  // namespace zarn::view
