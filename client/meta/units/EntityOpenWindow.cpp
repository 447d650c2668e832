/*
 * Runs the window for a newly unlocked entity: the model keeps which prototype and grade are
 * shown, and the layer turns each change of that into texts, facts, grades and a model on the
 * stage. Presses on the grades or on the switch button go to the model and come back through its
 * selection, so the layer does not redraw from the handlers. Continue plays the hide animation and
 * then raises EntityDone. The show and hide animations share one period, whose token tells a
 * running one that it has been replaced.
 */
#include "client/meta/units/EntityOpenWindow.h"

#include "client/app/utils/EntityUtils.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/meta/preview/ArmyPreviewView.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/ui/PressMeaning.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn::units {
namespace {

using entity::EntitySelectionInfoChangeType;
using Ids = LocalizationStringIds;

constexpr entity::EntityFacts::Fading kOpponentFading{.Out = Seconds(0.4), .In = Seconds(1.2)};

// The unlocked grade matters only for buildings: one unlocked at its first grade is a new
// building, at a higher one a new level. Another kind of prototype throws, and Show calls this
// before it changes the view.
Ids HeaderOf(const Prototype& prototype, GradeIndex unlocked) {
    if (dynamic_cast<const BuildingType*>(&prototype))
        return unlocked > GradeIndex::_1 ? Ids::NEW_BUILDING_LEVEL_IS_AVAILABLE
                                         : Ids::NEW_BUILDING_IS_AVAILABLE;
    if (dynamic_cast<const ScrollType*>(&prototype)) return Ids::NEW_SCROLL_IS_AVAILABLE;
    if (const auto* unit = dynamic_cast<const UnitType*>(&prototype))
        return unit->Hero() ? Ids::NEW_HERO_IS_AVAILABLE : Ids::NEW_UNIT_IS_AVAILABLE;
    throw ArgumentOutOfRangeException(
        fmt::format("prototype: Unsupported entity type: {}", prototype.EntityType()));
}

}  // namespace

void EntityOpenWindowModel::SelectPrototype(Ref<Prototype> prototype, std::optional<GradeIndex> grade) {
    // Worked out before the prototype is moved away below. A building without a given grade is
    // shown at its first, while the unlocked grade stays WithoutGrade.
    const GradeIndex first =
        dynamic_cast<const BuildingType*>(prototype.get()) ? GradeIndex::_1 : GradeIndex::WithoutGrade;
    // Must be set before the selection is announced, because Show reads it for the header.
    m_unlockedGradeIndex = grade.value_or(GradeIndex::WithoutGrade);
    // Announces even an equal value, so introducing the same thing again still redraws the window.
    m_selection.SetValueAndForceNotify({std::move(prototype), grade.value_or(first)});
}

void EntityOpenWindowModel::SelectGrade(GradeIndex grade) {
    // Pressing the grade already shown changes nothing. Otherwise only the grade shown changes;
    // the unlocked one stays, and with it the header.
    if (grade == m_selection.Value().Grade) return;
    m_selection.SetValue({m_selection.Value().Prototype, grade, EntitySelectionInfoChangeType::GradeChanged});
}

EntityOpenWindowUILayer::EntityOpenWindowUILayer(const Needs& needs, Services services)
    : ViewWindowLayer(needs, {.Location = LocationType::EntityOpen,
                              .Depth = GUIManagedWindowDepth::ImportantNotification,
                              .DeactivateOtherWindows = true,
                              .CanBeCancelled = false}),
      m(std::move(services)) {}

void EntityOpenWindowUILayer::OnOpening(EntityOpenView& view) {
    if (!m.Window->Selection().Value().Prototype) return CloseWindow();  // somebody went there without one
    view.Stage->Show(m.Stage->Object());
    // Made at the first opening and kept for later ones. It must exist before the selection is
    // followed, since Show uses it.
    if (!m_facts) m_facts.emplace(m.Facts, *view.Info->Facts, kOpponentFading);
    WhileOpen += m.Window->Selection().Subscribe([this](const Selection& selection) { Show(selection); });
    // Another newcomer can arrive while the window is open, and it gets the whole entrance again.
    WhileOpen += m.Window->EntityChanged.Subscribe([this] { Begin(); });
    WhileOpen += view.Info->GradePanel->OnItemToggled.Subscribe(
        [this](int index) { m.Window->SelectGrade(static_cast<GradeIndex>(index)); });
    // Switching to the relative only redraws. The entrance is not played again, because that hangs
    // on EntityChanged.
    WhileOpen += view.Info->SwitchPrototypeButton->OnSinglePressEvent.Subscribe(
        [this] { m.Window->SelectPrototype(Related()); });
    // The hide gets a period of its own, so it does not run under the token of a show that may
    // still be playing.
    WhileOpen += view.ContinueButton->OnSinglePressEvent.Subscribe(
        [this] { TaskUtils::HVForgetWithCancelling(ContinueAsync(m_animation.BeginAnew())); });
    Begin();
}

void EntityOpenWindowUILayer::Localize() {
    const Selection& selection = m.Window->Selection().Value();
    // The facts exist only after the first opening, so the check also guards the empty optional.
    if (IsShown()) m_facts->Show(selection.Prototype, selection.Grade);
}

void EntityOpenWindowUILayer::Begin() {
    // The period is renewed before the parts are reset, so an earlier animation is told to stop
    // before the new one starts from the hidden state.
    m_animation.BeginAnew();
    WindowView().PrepareWindow();
    PlaySound(SoundEventType::UIMetaNewEntityOpen);
    const Ref<Prototype>& newcomer = m.Window->Selection().Value().Prototype;
    const bool isScroll = dynamic_cast<const ScrollType*>(newcomer.get());
    if (!isScroll) {
        // A scroll has its own sparks in the window, so only other kinds get the effect on the
        // stage. A failure here must not keep the entrance below from playing.
        HVSafeInvoke([&] { m.Stage->PlayBigVfx(m.Previews->GetConfig(newcomer.get()).UpgradeEffectScale); });
    }
    TaskUtils::HVForgetWithCancelling(WindowView().AnimateWindowShowAsync(isScroll, m_animation.Token()));
}

Task<> EntityOpenWindowUILayer::ContinueAsync(CancellationToken token) {
    co_await WindowView().AnimateWindowHideAsync(token);
    // The window may have begun anew during the wait. Then EntityDone must not be raised, or the
    // next newcomer would be passed over.
    token.ThrowIfCancellationRequested();
    m.Window->EntityDone.Raise();
}

void EntityOpenWindowUILayer::Show(const Selection& selection) {
    const EntityOpenView& view = WindowView();
    const Prototype& prototype = *selection.Prototype;
    view.SetCommonInformation(EntityUtils::GetFactionByPrototype(prototype),
                              HeaderOf(prototype, m.Window->UnlockedGradeIndex()));
    // Hands over a function in place of a finished text, so the name can be made again for another
    // language. It holds its own copies, as the selection passed in may be gone by then.
    SetLocalizedText(*view.Info->Name, [upgrades = m.Upgrades, shown = selection.Prototype] {
        return upgrades->GetPrototypeName(*shown);
    });
    m_facts->Show(selection.Prototype, selection.Grade);
    view.Info->SwitchPrototypeButton->Object().SetActive(Related() != nullptr);
    PressMeaning::Set(*view.Info->SwitchPrototypeButton, prototype.Id);
    ShowGrades(selection);
    // Who has no model is introduced all the same.
    HVSafeInvoke([&] { PutOnStage(selection); });
}

void EntityOpenWindowUILayer::ShowGrades(const Selection& selection) {
    std::vector<entity::EntityInfoGradePanelView::Grade> grades;
    const auto* const building = dynamic_cast<const BuildingType*>(selection.Prototype.get());
    // Anything but a building with a grade leaves the list empty, and the panel gets no grades to
    // show.
    if (building && selection.Grade != GradeIndex::WithoutGrade) {
        // One entry for each level in its order: with three levels of which two are opened, the
        // locks are false, false, true. The position is also what a press sends back as a
        // GradeIndex, so list and enum must count alike.
        for (const Ref<BuildingLevelType>& level : building->Levels)
            grades.push_back({.IsLocked = !m.Upgrades->IsEntityOpened(*level)});
    }
    WindowView().Info->GradePanel->ShowGrades(grades, static_cast<int>(selection.Grade));
}

void EntityOpenWindowUILayer::PutOnStage(const Selection& selection) const {
    using enum preview::UnitPreviewLightEnum;
    const Prototype* const prototype = selection.Prototype.get();
    preview::ArmyPreviewView& stage = *m.Stage;
    preview::ArmyPreviewEntityView& entity = stage.GetEntity(*prototype, selection.Grade);
    // The last case stands for buildings alone, since HeaderOf has already thrown for unsupported
    // kinds.
    stage.SetLight(dynamic_cast<const ScrollType*>(prototype) ? None
                   : dynamic_cast<const UnitType*>(prototype) ? EntityOpenUnit
                                                              : EntityOpenBuilding);
    stage.KeepOnly(entity);
    entity.SetActive(true);
    // A change of grade exchanges only the model, and camera and surroundings stay as they are.
    if (!selection.IsNewPrototype()) return;

    const preview::ArmyEntityPreviewConfigBase& place = m.Previews->GetConfig(prototype);
    // Everything below is set again for each new prototype, so nothing is left over from the one
    // before. The surroundings are LIGHT for any faction; only the flag in the window tells them
    // apart.
    stage.SetEnvironmentFaction(FactionEnum::LIGHT);
    stage.SetEnvironmentType(preview::ArmyEnvironmentType::Empty);
    stage.SetEmptySpotScale(place.EmptySpotScale);
    stage.SetSpawnPointPosition(place.ModelPosition);
    stage.ModelParentTransform().SetLocalEulerAngles(place.ModelAngles);
    stage.SetCameraPositionAndRotation(place.CameraPosition, place.CameraAngles);
    stage.SetShadowsTransparency(1);
}

Ref<Prototype> EntityOpenWindowUILayer::Related() const {
    // Gives null when there is no relative or it is not a Prototype. Show then hides the switch
    // button, so its handler does not select null. There must be a selected prototype, which
    // OnOpening checks.
    return boost::dynamic_pointer_cast<Prototype>(
        m.Upgrades->GetRelatedPrototype(*m.Window->Selection().Value().Prototype));
}

}  // namespace zarn::units
