/*
 * Shows what levels bring, in three views: a window after an upgrade, a popup with the next level,
 * and a small panel that unfolds and later folds up by itself. One controller opens the window
 * when the selected entity has risen, fills it with the difference between the old and the new
 * level, and keeps the overlay buttons away until it closes. The other fills the popup on a press.
 * Rows have to be filled before an animation starts, since the animations go through the rows that
 * are there.
 */
#include "client/meta/entity/upgrade/LevelUp.h"

#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/PersistentEntitiesManipulator.h"
#include "client/gui/elements/CanvasGroupOf.h"
#include "client/gui/lists/FillRow.h"
#include "client/layout/LayoutGroups.h"
#include "client/meta/entity/EntityInfoAbstractController.h"
#include "client/meta/entity/EntityInfoView.h"
#include "client/meta/entity/upgrade/Installer.h"
#include "client/meta/preview/ArmyPreviewView.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/Localizators.h"
#include "core/tasks/TaskUtils.h"
#include "platform/motion/Sequence.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"

namespace zarn::entity {
namespace {

using LineSize = EntityInfoNewDeltaFieldValueSizeType;
using Levels = ClientUpgradesUtils::Levels;

constexpr Seconds kBeforeHeader{0.75}, kHeaderStep{0.3}, kLineRises{0.5}, kNextLineIsLater{0.07},
    kLineFade{0.35}, kContinueFade{0.7};
constexpr const char* NEXT_UPGRADE_HINT_PREFIX =
    R"(<size=45><sprite name="icon_lock" color="#98A8D1"><voffset=5></size>)";
constexpr float kLargeHeader = 1.2f, kLinesRiseBy = 350;

// The small panel
constexpr Seconds kBeforePanel{0.7}, kUnfold{0.333}, kBeforeLines{0.2333}, kLineAppears{0.1}, kLinesGo{0.133},
    kFoldUp{0.2};
constexpr float kLineHeight = 66.7f, kBetweenLines = 7, kAroundLines = 50;

const TemplateClass<EntityInfoNewMajorLvlView> kEntityInfoNewMajorLvlView;
const TemplateClass<EntityInfoNewMinorLvlView> kEntityInfoNewMinorLvlView;
const TemplateClass<EntityInfoUpgradePreviewView> kEntityInfoUpgradePreviewView;

// The views keep their rows from one call to the next and hand them in to be filled again.
void FillLines(const std::vector<DeltaFieldNewData>& lines, auto& rows, Transform& parent) {
    FillRow("Entity/LevelUpRow", lines, rows, parent,
            [](const DeltaFieldNewData& line, ArmyEntityInfoScreenDeltaFieldView& row) {
                row.ConstructDeltaField(line);
            });
}

/// Opens when the entity on the screen has reached a higher level.
class EntityInfoNewMajorLvlController final : public EntityInfoAbstractController, public ILocalizable {
 public:
    using Interfaces = Types<ILocalizable>;
    struct Needs {
        std::shared_ptr<EntityInfoScreenModel> Model;
        std::shared_ptr<EntityInfoView> View;
        std::shared_ptr<PersistentEntitiesManipulator> Manipulator;
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
        std::shared_ptr<DeltaFieldVisualDataConverter> Lines;
        std::shared_ptr<preview::ArmyPreviewView> Stage;
        std::shared_ptr<preview::PreviewTemplateCollection> Previews;
    };

    explicit EntityInfoNewMajorLvlController(Needs needs)
        : EntityInfoAbstractController(needs.Model),
          m(std::move(needs)),
          m_window(&m.View->Element<EntityInfoNewMajorLvlView>()) {}

    void Localize() override {
        // The master is set exactly while the window is open, so a closed window is not filled.
        if (m_master) ShowLines(Model->Selection().Value().Grade);
    }

 private:
    void Subscribe() override {
        WhileOnScreen += m.Manipulator->OnUpgradeChanged.Subscribe(
            [this](const UpgradeChangedData& change) { OnUpgradeChanged(change); });
        WhileOnScreen += m_window->ContinueButton->OnSinglePressEvent.Subscribe([this] { Close(); });
    }
    // Leaving the screen closes the window too. If it is closed already, nothing happens.
    void Unsubscribe() override { Close(); }
    void DisposeInternal() override {
        EntityInfoAbstractController::DisposeInternal();
        // Not ended with the visit to the screen, because Close has just begun a new period in
        // which the buttons fade in.
        m_opening.End();
    }

    void OnUpgradeChanged(const UpgradeChangedData& change) {
        // Only a rise opens the window: from 3 to 4 does, from 3 to 3 or 2 does not. A missing old
        // level counts as lower than any new one.
        if (!change.NewUpgradeLvl || (change.OldUpgradeLvl && *change.OldUpgradeLvl >= *change.NewUpgradeLvl))
            return;
        const Ref<Prototype>& selected = Model->Selection().Value().Prototype;
        const Ref<Entity> master = m.Upgrades->GetMasterPrototype(change.Entity);
        // Both sides are taken to their masters, so the window also opens if the puppet of the
        // upgraded entity is on the screen.
        if (!selected || master != m.Upgrades->GetMasterPrototype(selected)) return;
        // Without data for the new level there would be nothing to compare, so the window stays
        // closed and the case is logged.
        if (!m.Upgrades->GetUpgrade(*master, change.NewUpgradeLvl))
            return HVLogger::Error(
                "EntityInfoNewMajorLvlController.OnUpgradeChanged::window should not open");
        Open(boost::dynamic_pointer_cast<Prototype>(master), change);
    }

    void Open(Ref<Prototype> master, const UpgradeChangedData& change) {
        // The master and both lists of levels have to be set before the subscription below, as
        // ShowLines reads all three.
        m_master = std::move(master);
        m_before = m.Upgrades->GetAllUpgradesToLevel(*m_master, change.OldUpgradeLvl);
        m_now = m.Upgrades->GetAllUpgradesToLevel(*m_master, change.NewUpgradeLvl);
        Model->SetUpgradeMajorLvlScreenVisibleStatus(true);
        // Begins ahead of the fade, the subscription and the animation, as all three are tied to
        // this period.
        m_opening.BeginAnew();
        TaskUtils::HVForgetWithCancelling(
            m.View->Element<EntityInfoScreenOverlayButtonsView>().HideWithFade(m_opening.Token()));

        m_window->Show();
        // Another level of a building has other numbers.
        m_opening += Model->Selection().Subscribe(
            [this](const EntitySelectionInfo& selection) { ShowLines(selection.Grade); });
        // Comes after the subscription, as the animation works on the rows that ShowLines fills.
        TaskUtils::HVForgetWithCancelling(m_window->AnimatePanelAsync(m_opening.Token()));
        m.Stage->PlayBigVfx(m.Previews->GetConfig(m_master.get()).UpgradeEffectScale);
    }

    // The two levels stay fixed while the window is open. Only the grade varies.
    void ShowLines(GradeIndex grade) const {
        m_window->ConstructWindow(
            m.Lines->GetDeltaFieldVisualDataNew(*m_master, grade, m_before, m_now, LineSize::Big));
    }

    void Close() {
        // The button and the end of the visit can both lead here. The first call empties the
        // master, and a second one returns at once.
        if (!std::exchange(m_master, nullptr)) return;
        // Also ends the window's subscription to the selection. ShowLines dereferences the master,
        // which is null from now on.
        m_opening.BeginAnew();
        m_window->Hide();
        TaskUtils::HVForgetWithCancelling(
            m.View->Element<EntityInfoScreenOverlayButtonsView>().ShowWithFade(m_opening.Token()));
        Model->SetUpgradeMajorLvlScreenVisibleStatus(false);
    }

    const Needs m;
    const Live<EntityInfoNewMajorLvlView> m_window;
    Ref<Prototype> m_master;  // null while the window is closed
    Levels m_before, m_now;
    Period m_opening;  // from one to the next, as the buttons come back when the window has closed
};

// Shows what the next level would bring, before it is bought. The controller opens and fills the
// popup, and the popup closes by itself.
class EntityInfoUpgradePreviewInfoController final : public EntityInfoAbstractController,
                                                     public ILocalizable {
 public:
    using Interfaces = Types<ILocalizable>;
    EntityInfoUpgradePreviewInfoController(std::shared_ptr<EntityInfoScreenModel> model,
                                           const std::shared_ptr<EntityInfoView>& view,
                                           std::shared_ptr<ClientUpgradesUtils> upgrades,
                                           std::shared_ptr<DeltaFieldVisualDataConverter> lines)
        : EntityInfoAbstractController(std::move(model)),
          m_view(view),
          m_popup(&view->Element<EntityInfoUpgradePreviewView>()),
          m_upgrades(std::move(upgrades)),
          m_lines(std::move(lines)) {}

    void Localize() override {
        // A hidden popup needs no new texts, as each press fills it from the start.
        if (m_popup->IsActive()) ShowPreview();
    }

 private:
    void Subscribe() override {
        m_popup->Hide();
        WhileOnScreen += Model->Selection().Subscribe([this](const EntitySelectionInfo& selection) {
            const Ref<Prototype>& shown = selection.Prototype;
            // A puppet has another entity as its master, so it gets no button, and neither does an
            // empty selection. ShowPreview relies on this: it dereferences the selection and takes
            // it for the master.
            m_view->UpgradePreviewButton->Object().SetActive(shown &&
                                                             m_upgrades->GetMasterPrototype(shown) == shown);
        });
        WhileOnScreen +=
            m_view->UpgradePreviewButton->OnSinglePressEvent.Subscribe([this] { ShowPreview(); });
    }

    void ShowPreview() const {
        const EntitySelectionInfo& selection = Model->Selection().Value();
        const Prototype& shown = *selection.Prototype;
        m_popup->SetY(dynamic_cast<const ScrollType*>(&shown) != nullptr);
        // With level 4 applied and 5 the next one, the lines show the difference between all
        // upgrades up to 4 and all up to 5.
        if (const Ref<UpgradeLevel> next = m_upgrades->GetNextUpgrade(shown)) {
            m_popup->ConstructPreview(m_lines->GetDeltaFieldVisualDataNew(
                shown, selection.Grade,
                m_upgrades->GetAllUpgradesToLevel(shown, m_upgrades->GetLastAppliedUpgradeLevel(shown)),
                m_upgrades->GetAllUpgradesToLevel(shown, next->Level), LineSize::Small));
        } else {
            m_popup->ConstructEmptyPreview();
        }
        m_popup->Show();
        // Done last, when the lines are filled and the popup is active.
        RecalculateLayoutsAround(m_popup->Object());
    }

    const std::shared_ptr<EntityInfoView> m_view;
    const Live<EntityInfoUpgradePreviewView> m_popup;
    const std::shared_ptr<ClientUpgradesUtils> m_upgrades;
    const std::shared_ptr<DeltaFieldVisualDataConverter> m_lines;
};

}  // namespace

void EntityInfoNewMajorLvlView::ConstructWindow(std::vector<DeltaFieldNewData> lines) {
    // Framed lines go to the top, and the order within both groups stays: a, F1, b, F2 becomes F1,
    // F2, a, b. The list is taken by value because it is reordered here.
    std::ranges::stable_partition(lines, &DeltaFieldNewData::IsFramed);
    FillLines(lines, m_rows, *m_lines);
    RecalculateLayoutsAround(m_lines->Object());
}

Task<> EntityInfoNewMajorLvlView::AnimatePanelAsync(CancellationToken token) {
    // The header, the button and the rows turn transparent before the first wait, so that no frame
    // shows the finished window.
    m_header->Alpha = m_button->Alpha = 0;
    for (const auto& row : m_rows) CanvasGroupOf(*row).Alpha = 0;
    RectTransform& header = RectOf(*m_header);
    header.SetLocalScale(Vector3(kLargeHeader));
    co_await EndOfFrame(token);  // only then do the lines stand in their places for good

    const Ref<Sequence> entrance = NewSequence({.Owner = &Object()});
    entrance->AppendInterval(kBeforeHeader);
    entrance->Append(FadeTo(*m_header, 1, kHeaderStep));
    // Appended and not joined: the header first fades in at 1.2 times its size, and then shrinks
    // to its normal one.
    entrance->Append(ScaleTo(header, Vector3(1), kHeaderStep));
    entrance->AppendInterval(kHeaderStep);
    Seconds rising = kLineRises;
    for (const auto& row : m_rows) {
        // Rows that are not in use at the moment have no place to rise to.
        if (!row->IsActive()) continue;
        RectTransform& line = RectOf(*row);
        // The place has to be read before the line is moved, as it is where the line returns to.
        // The line then starts 350 below it.
        const Vector2 place = line.AnchoredPosition();
        line.SetAnchoredPosition({place.x, place.y - kLinesRiseBy});
        entrance->Join(MoveAnchoredTo(line, Axis::Y, place.y, rising));
        entrance->Join(FadeTo(CanvasGroupOf(*row), 1, kLineFade));
        // The lines set off together, but each takes longer than the one above: 0.5, 0.57, 0.64
        // seconds. So they arrive one after another.
        rising += kNextLineIsLater;
    }
    // Appended after the joined lines, so the button appears when the slowest of them has arrived.
    entrance->Append(FadeTo(*m_button, 1, kContinueFade));
    co_await entrance->Ended(std::move(token), TweenCancel::CompleteQuietly);
}

void EntityInfoNewMinorLvlView::ConstructPanel(const std::vector<DeltaFieldNewData>& lines) {
    FillLines(lines, m_rows, *m_lines);
    RecalculateLayoutsAround(m_lines->Object());
}

// The pointers belong to the rows and are not to be kept longer than those. A row counts by its
// own active state.
std::vector<CanvasGroup*> EntityInfoNewMinorLvlView::Lines() const {
    std::vector<CanvasGroup*> lines;
    for (const auto& row : m_rows) {
        if (row->Object().IsActiveSelf()) lines.push_back(&CanvasGroupOf(*row));
    }
    return lines;
}

// Changes the height and keeps the width. The tween is returned, so that it can run alone when the
// panel opens and as part of a sequence when it closes.
Ref<Tween> EntityInfoNewMinorLvlView::Unfold(float height, Seconds duration) const {
    RectTransform& panel = RectOf(*m_panel);
    return ResizeTo(panel, {panel.SizeDelta().x, height}, duration, {.Owner = &Object()});
}

// Sets the state from which AnimatePanelAsync starts, which does not set it itself. It has to come
// after ConstructPanel, or new lines would be visible from the beginning.
void EntityInfoNewMinorLvlView::PrepareToAnimate() const {
    RectOf(*m_panel).SetSizeDelta({RectOf(*m_panel).SizeDelta().x, 0});
    for (CanvasGroup* line : Lines()) line->Alpha = 0;
}

Task<> EntityInfoNewMinorLvlView::AnimatePanelAsync(CancellationToken token) const {
    const std::vector<CanvasGroup*> lines = Lines();
    const auto count = static_cast<float>(lines.size());
    // Hiding the panel leaves it transparent, so it has to be made visible again for the next
    // time.
    m_panel->Alpha = 1;
    co_await Delay(kBeforePanel, token);
    // Three lines need 3 * 66.7 + 2 * 7 + 50 = 264.1. The unfolding is not awaited: the first line
    // begins to appear after 0.2333 seconds, while the panel still grows until 0.333.
    Unfold(count * kLineHeight + (count - 1) * kBetweenLines + kAroundLines, kUnfold);
    PlaySound(SoundEventType::UIMetaArmyMinorUpgradePanelShow);
    const Ref<Sequence> appearing = NewSequence({.Owner = &Object()});
    appearing->AppendInterval(kBeforeLines);
    // Appended, so the lines appear one by one.
    for (CanvasGroup* line : lines) appearing->Append(FadeTo(*line, 1, kLineAppears));
    co_await appearing->Ended(std::move(token));
}

Task<> EntityInfoNewMinorLvlView::HidePanelDelayedAsync(CancellationToken token) {
    const Live self(this);
    co_await Delay(m_hideDelay, token);
    PlaySound(SoundEventType::UIMetaArmyMinorUpgradePanelHide);
    const Ref<Sequence> going = NewSequence({.Owner = &Object()}), lines = NewSequence();
    // Joined, so here all lines go at once, within 0.133 seconds.
    for (CanvasGroup* line : Lines()) lines->Join(FadeTo(*line, 0, kLinesGo));
    // The panel folds up and fades at the same time, but only when its lines have gone: 0.133 +
    // 0.2 = 0.333 seconds in all.
    going->Append(lines).Append(Unfold(0, kFoldUp)).Join(FadeTo(*m_panel, 0, kFoldUp));
    co_await going->Ended(std::move(token));
    if (self) Hide();
}

void EntityInfoNewMinorLvlView::AnimateAndHidePanelAsync(CancellationToken token) {
    // The lambda captures nothing, because its closure is gone by the time the coroutine resumes.
    // The panel comes as a plain reference, which is why shared ownership of it is handed over
    // with the task below.
    const auto play = [](EntityInfoNewMinorLvlView& panel, CancellationToken token) -> Task<> {
        co_await panel.AnimatePanelAsync(token);
        co_await panel.HidePanelDelayedAsync(token);
    };
    TaskUtils::HVForgetWithCancelling(play(*this, std::move(token)), shared_from_this());
}

void EntityInfoUpgradePreviewView::DataParts(DataFields& data) {
    data("YForScroll", m_yForScroll);
    data("YForOther", m_yForOther);
}

void EntityInfoUpgradePreviewView::SetY(bool forScroll) const {
    RectTransform& rect = RectOf(*this);
    rect.SetAnchoredPosition({rect.AnchoredPosition().x, forScroll ? m_yForScroll : m_yForOther});
}

void EntityInfoUpgradePreviewView::ConstructPreview(const std::vector<DeltaFieldNewData>& lines) {
    // The lines and the message exclude each other. Both ways of filling the popup set the
    // message, as the popup is used again and again.
    m_noMore->Object().SetActive(false);
    FillLines(lines, m_rows, GetTransform());
}

void EntityInfoUpgradePreviewView::ConstructEmptyPreview() {
    m_noMore->Object().SetActive(true);
    m_noMore->SetText(NEXT_UPGRADE_HINT_PREFIX +
                      Localized(LocalizationStringIds::UPGRADES_WILL_BE_ADDED_IN_NEXT_UPDATE));
    // An empty list takes away the lines of an earlier preview.
    FillLines({}, m_rows, GetTransform());
}

void EntityInfoUpgradePreviewView::OnEnabled() {
    UIElement::OnEnabled();
    // Starts to wait when the popup opens, so that the press which opened it does not close it
    // again.
    m_nextPress.AwaitFromNow();
}

void EntityInfoUpgradePreviewView::OnLateUpdate() {
    if (m_nextPress.HasCome()) Hide();
}

// Binds the controllers of the window and the popup. The small panel has none here and is played
// through its own methods.
void UseLevelUp(Container& scene) {
    scene.BindInterfacesTo<EntityInfoNewMajorLvlController>();
    scene.BindInterfacesTo<EntityInfoUpgradePreviewInfoController>();
}

}  // namespace zarn::entity
