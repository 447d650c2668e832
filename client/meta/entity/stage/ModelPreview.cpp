/*
 * Shows the selected entity as a model on a stage, whose image appears in the picture of the
 * screen, and lets the player turn it or give it the whole screen. OnSelection picks the kind of
 * change and starts Show with a fresh token, so that a newer selection takes over from a change
 * still under way. The button for the full screen works through state in the screen's model: a
 * press flips a flag, and the change of that flag makes Switch move the views, the top bar and the
 * picture together.
 */
#include "client/meta/entity/stage/ModelPreview.h"

#include "client/data/ParamNames.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/meta/entity/EntityInfoAbstractController.h"
#include "client/meta/frame/TopBar.h"
#include "client/meta/preview/ArmyPreviewView.h"
#include "core/memory/LowMemory.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/Waits.h"
#include "platform/ui/PressMeaning.h"
#include "platform/ui/UiTweens.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn::entity {
namespace {

using preview::ArmyEntityPreviewConfigBase;
using preview::ArmyEnvironmentType;
using preview::ArmyPreviewEntityView;

// The slide is also the least time for which the button for the full screen takes no further
// press, as long as nothing cancels it, because Switch waits for it.
constexpr Seconds kPictureFade{0.375}, kSlideOfPicture{1};

const TemplateClass<EntityInfoModelRendererView> kEntityInfoModelRendererView;

// Ships and shipyards share one environment, though one is a unit and the other a building.
// Whatever is neither unit, building nor scroll gets Empty. ChangeTo compares these values too, so
// a new case here also alters which changes fade the whole picture.
ArmyEnvironmentType GetEnvironmentType(const Prototype& prototype) {
    using enum ArmyEnvironmentType;
    if (const auto* unit = dynamic_cast<const UnitType*>(&prototype))
        return unit->Category == UnitCategoryEnum::SHIP ? Fleet : Units;
    if (const auto* building = dynamic_cast<const BuildingType*>(&prototype))
        return building->Shipyard() ? Fleet : Buildings;
    return dynamic_cast<const ScrollType*>(&prototype) ? Scrolls : Empty;
}

/// Puts what is selected on the stage.
class EntityInfoImageOrModelController final : public EntityInfoAbstractController, public IMemoryCleanable {
 public:
    using Interfaces = Types<IMemoryCleanable>;
    struct Needs {
        std::shared_ptr<EntityInfoScreenModel> Model;
        std::shared_ptr<EntityInfoView> View;
        std::shared_ptr<preview::ArmyPreviewView> Stage;
        std::shared_ptr<preview::PreviewTemplateCollection> Previews;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
    };

    // The base gets a copy of the model before needs is moved from. m_picture then has to read
    // from m, not from needs, and relies on m being declared before it.
    explicit EntityInfoImageOrModelController(Needs needs)
        : EntityInfoAbstractController(needs.Model),
          m(std::move(needs)),
          m_picture(&m.View->Element<EntityInfoModelRendererView>()) {}

    // While the stage is active the player is looking at it, so nothing is cleared. Once the
    // screen has been left, Unsubscribe has already emptied m_shown, and the next visit asks the
    // stage for its model again.
    void FreeMemory() override {
        if (!m.Stage->IsDestroyed() && !m.Stage->Object().IsActive()) m.Stage->Clear();
    }

 private:
    /// How one model takes the place of another.
    enum class Change {
        AtOnce,         // nothing was to be seen before
        OfModels,       // they fade, and the camera flies over
        OfWholePicture  // the same, while the picture is gone
    };

    void Subscribe() override;
    void Unsubscribe() override;

    void Restore();
    void OnSelection(const EntitySelectionInfo& selection);
    Change ChangeTo(const Prototype& next, const ArmyEntityPreviewConfigBase& config) const;
    Task<> Show(EntitySelectionInfo selection, Change change, CancellationToken token);
    Task<> ShowOrReturn(EntitySelectionInfo selection, Change change, CancellationToken token);
    ArmyPreviewEntityView& ModelOf(const Prototype& prototype, GradeIndex grade) const;
    void Turn(Vector2 pixels) const;

    const Needs m;
    const Live<EntityInfoModelRendererView> m_picture;
    // Set when a change begins, not when it ends, so it can be ahead of what is on the stage.
    // Empty means that the next selection is shown AtOnce and is never skipped as a repetition.
    EntitySelectionInfo m_shown;
    const ArmyEntityPreviewConfigBase* m_config = nullptr;  // of what is shown
    // The model last put on the stage. It is replaced only after the one before has been hidden,
    // so a change that breaks off earlier leaves the old model here for the next change to hide.
    Live<ArmyPreviewEntityView> m_entity;
};

void EntityInfoImageOrModelController::Subscribe() {
    // The picture starts out transparent, so that the first model comes in with the fade at the
    // end of Show.
    m_picture->SetPreviewInvisible();
    m_picture->Picture->Show(m.Stage->Object());
    m.Stage->SetLight(preview::UnitPreviewLightEnum::Army);
    WhileOnScreen += m_picture->Picture->StageReturned.Subscribe([this] { Restore(); });
    WhileOnScreen += m.Factions->SelectedFaction().Subscribe(
        [this](FactionEnum faction) { m.Stage->SetEnvironmentFaction(faction); });
    WhileOnScreen += m_picture->Drag.Subscribe([this](Vector2 pixels) { Turn(pixels); });
    WhileOnScreen += Model->Selection().Subscribe(
        [this](const EntitySelectionInfo& selection) { OnSelection(selection); });
}

/// A window has shown something else on the stage.
void EntityInfoImageOrModelController::Restore() {
    m.Stage->SetLight(preview::UnitPreviewLightEnum::Army);
    m.Stage->SetEnvironmentFaction(m.Factions->SelectedFaction().Value());
    // The selection itself has not changed, so OnSelection would return at once if m_shown still
    // held it.
    m_shown = {};
    OnSelection(Model->Selection().Value());
}

void EntityInfoImageOrModelController::Unsubscribe() {
    // Without this, coming back to the same entity and grade would count as no change, and the
    // picture would stay transparent.
    m_shown = {};
    // The view can be gone before the controller is, hence the check.
    if (m_picture) m_picture->SetPreviewInvisible();
}

void EntityInfoImageOrModelController::OnSelection(const EntitySelectionInfo& selection) {
    // The grade counts as well, since another grade of the same prototype can have another model.
    if (selection.Prototype == m_shown.Prototype && selection.Grade == m_shown.Grade) return;
    const ArmyEntityPreviewConfigBase& config = m.Previews->GetConfig(selection.Prototype.get());
    // ChangeTo compares the new selection with m_shown and m_config, so it has to run before both
    // are overwritten. They are set together, which is why m_config can be relied on whenever
    // m_shown has a prototype.
    const Change change = ChangeTo(*selection.Prototype, config);
    m_shown = selection;
    m_config = &config;
    TaskUtils::HVForgetWithCancelling(ShowOrReturn(selection, change, Changing.BeginAnew()));
}

auto EntityInfoImageOrModelController::ChangeTo(const Prototype& next,
                                                const ArmyEntityPreviewConfigBase& config) const -> Change {
    if (!m_shown.Prototype) return Change::AtOnce;
    // The models alone change only if environment and group are the same and neither side asks for
    // fading. From a soldier to a ship, for example, Units meets Fleet, so the whole picture fades
    // and the new environment is set while it is gone.
    const bool areAlike = GetEnvironmentType(*m_shown.Prototype) == GetEnvironmentType(next) &&
                          m_config->Group == config.Group && !m_config->SwitchWithFading &&
                          !config.SwitchWithFading;
    return areAlike ? Change::OfModels : Change::OfWholePicture;
}

/// After a failure the picture comes back, and the same entity can be chosen again.
Task<> EntityInfoImageOrModelController::ShowOrReturn(EntitySelectionInfo selection, Change change,
                                                      CancellationToken token) {
    try {
        co_return co_await Show(selection, change, token);
    } catch (const OperationCanceledException&) {
        // A cancelled change must leave m_shown alone, because by now it can hold the newer
        // selection.
        co_return;
    } catch (...) {
        HVLogger::Exception(std::current_exception());
    }
    // Emptying m_shown keeps OnSelection from skipping a second attempt. The fade is needed
    // because the change may have failed after the picture was hidden. Both stand after the
    // handlers because C++ allows no co_await inside a catch block.
    m_shown = {};
    co_await m_picture->ShowPreviewWithFadeAsync(token);
}

Task<> EntityInfoImageOrModelController::Show(EntitySelectionInfo selection, Change change,
                                              CancellationToken token) {
    preview::ArmyPreviewView& stage = *m.Stage;
    // Taken before the first wait: a later selection points m_config at another configuration,
    // while this change has to go on with its own.
    const ArmyEntityPreviewConfigBase& config = *m_config;
    if (change == Change::AtOnce) {
        stage.SetCameraPositionAndRotation(config.CameraPosition, config.CameraAngles);
    } else {
        // The flight of the camera is not awaited, so the models change while it is under way. It
        // has the same token, so it is cancelled along with the rest of the change.
        TaskUtils::HVForgetWithCancelling(
            stage.SetCameraPositionAndRotationAsync(config.CameraPosition, config.CameraAngles, token));
        if (change == Change::OfWholePicture) co_await m_picture->HidePreviewWithFadeAsync(token);
        if (m_entity) co_await WhenAll({m_entity->HideAsync(token), stage.HideShadowsAsync(token)});
        // Up to here the old model still stands in m_entity. A change that has been replaced must
        // stop before it puts its own model on the stage, or it would get in the way of the newer
        // one.
        token.ThrowIfCancellationRequested();
    }

    // The model is fetched before anything is set for it, so if ModelOf throws, m_entity and the
    // environment are still those of the model before.
    ArmyPreviewEntityView& next = ModelOf(*selection.Prototype, selection.Grade);
    m_entity = &next;
    stage.KeepOnly(next);
    stage.SetEnvironmentType(GetEnvironmentType(*selection.Prototype));
    stage.SetSpawnPointPosition(config.ModelPosition);
    stage.ModelParentTransform().SetLocalEulerAngles(config.ModelAngles);
    if (change != Change::AtOnce) {
        co_await WhenAll({next.ShowAsync(token), stage.ShowShadowsAsync(token)});
        token.ThrowIfCancellationRequested();
    } else {
        // No fade of its own is needed for the model here: on arrival the picture is still
        // transparent, and its fade below brings in model and shadows together.
        next.SetActive(true);
        stage.SetShadowsTransparency(1);
    }
    // Every kind of change ends with this, even OfModels, which does not hide the picture itself.
    // It may have cut off an OfWholePicture change that had already faded the picture out, for
    // instance when a new grade is chosen just after a new building.
    co_await m_picture->ShowPreviewWithFadeAsync(token);
}

// Wraps whatever the stage throws in an exception that names the prototype and carries the first
// one along. ShowOrReturn logs it.
ArmyPreviewEntityView& EntityInfoImageOrModelController::ModelOf(const Prototype& prototype,
                                                                 GradeIndex grade) const {
    try {
        return m.Stage->GetEntity(prototype, grade);
    } catch (...) {
        throw HVException("Model not found in the pool",
                          {{CEParamNameS::Type, prototype.recordType().Name},
                           {CEParamNameI::PrototypeId, prototype.Id},
                           {CEParamNameS::Class, "ArmyPreviewView"}},
                          std::current_exception());
    }
}

/// About the upright axis, between the entity's limits.
void EntityInfoImageOrModelController::Turn(Vector2 pixels) const {
    Transform& model = m.Stage->ModelParentTransform();
    // Each pixel turns the model by ModelRotationSpeed degrees, whose sign sets the direction: 20
    // pixels at a speed of -0.5 give -10 degrees.
    model.SetLocalRotation(model.LocalRotation() *
                           FromEuler({0, pixels.x * m_config->ModelRotationSpeed, 0}));
    // The angle is read back between 0 and 360, while the lower limit is negative, so the upper
    // half is first brought below zero. With limits of -30 and 30, an angle of 350 becomes -10 and
    // stays, 320 becomes -40 and is held at -30, and 50 is held at 30.
    Vector3 angles = model.LocalEulerAngles();
    angles.y = angles.y < 180 ? std::min(angles.y, m_config->ModelMaxRotationAngle)
                              : std::max(angles.y - 360, m_config->ModelMinRotationAngle);
    model.SetLocalEulerAngles(angles);
}

/// The screen has the colours of the selected faction.
class EntityInfoEnvironmentController final : public EntityInfoAbstractController {
 public:
    EntityInfoEnvironmentController(std::shared_ptr<EntityInfoScreenModel> model,
                                    std::shared_ptr<EntityInfoView> view,
                                    std::shared_ptr<PersistentSelectedFactionRepository> factions)
        : EntityInfoAbstractController(std::move(model)),
          m_view(std::move(view)),
          m_factions(std::move(factions)) {}

 private:
    void Subscribe() override {
        WhileOnScreen += m_factions->SelectedFaction().Subscribe(
            [this](FactionEnum faction) { m_view->SetBackgroundFaction(faction); });
    }

    const std::shared_ptr<EntityInfoView> m_view;
    const std::shared_ptr<PersistentSelectedFactionRepository> m_factions;
};

/// The button over the model sends everything else away, and brings it back.
class EntityInfoModelPreviewSwitchButtonController final : public EntityInfoAbstractController {
 public:
    EntityInfoModelPreviewSwitchButtonController(std::shared_ptr<EntityInfoScreenModel> model,
                                                 std::shared_ptr<EntityInfoView> view,
                                                 std::shared_ptr<frame::UIMainDefaultTopBar> topBar)
        : EntityInfoAbstractController(std::move(model)),
          m_view(std::move(view)),
          m_topBar(std::move(topBar)) {}

 private:
    using HidableView = EntityInfoHidableViewAbstract;

    void Subscribe() override {
        m_switching.BeginAnew();
        const std::vector<HidableView*> active = m_view->Object().GetComponentsInChildren<HidableView>();
        // Holds the views that belong to the current prototype, kept up to date by the two events
        // below. Switch moves just these, so the way back does not bring up a view that the
        // prototype has no use for.
        Model->ActiveViews = {active.begin(), active.end()};
        WhileOnScreen += HidableView::ShownForPrototype.Subscribe(
            [this](HidableView& view) { Model->ActiveViews.insert(&view); });
        WhileOnScreen += HidableView::HiddenForPrototype.Subscribe(
            [this](HidableView& view) { Model->ActiveViews.erase(&view); });
        const auto& buttons = m_view->Element<EntityInfoScreenOverlayButtonsView>();
        WhileOnScreen +=
            Model->IsUnitPreviewFullscreenModeEnabled.Changes().Subscribe([this, &buttons](bool isOn) {
                PressMeaning::Set(*buttons.ModelPreviewButton, isOn);
                TaskUtils::HVForgetWithCancelling(Switch(isOn, m_switching.Token()));
            });
        // Presses during a switch are dropped, not queued. This keeps two switches from pulling
        // the same views in opposite directions, as they would share one token.
        WhileOnScreen += buttons.ModelPreviewButton->OnSinglePressEvent.Subscribe([this] {
            if (!Model->IsUnitPreviewModeSwitching)
                Model->IsUnitPreviewFullscreenModeEnabled =
                    !Model->IsUnitPreviewFullscreenModeEnabled.Value();
        });
    }

    /// The next visit finds everything in its place.
    void Unsubscribe() override {
        if (Model->IsUnitPreviewFullscreenModeEnabled.Value()) {
            Model->IsUnitPreviewFullscreenModeEnabled = false;
            // The way back is started and then cancelled by End right below, which takes the slide
            // of the picture to its end at once instead of leaving it halfway. ActiveViews is
            // emptied only afterwards, since Switch reads from it what to bring back.
            TaskUtils::HVForgetWithCancelling(Switch(false, m_switching.BeginAnew()));
        }
        m_switching.End();
        Model->ActiveViews.clear();
    }
    void DisposeInternal() override {
        EntityInfoAbstractController::DisposeInternal();
        m_switching.End();
    }

    Task<> Switch(bool toFullScreen, CancellationToken token) {
        Model->IsUnitPreviewModeSwitching = true;
        // Clears the flag however the coroutine ends, also by cancellation or an exception;
        // otherwise the button would stay dead. It holds the model itself and not this, so it does
        // not depend on the controller still being there.
        const Subscription end([model = Model] { model->IsUnitPreviewModeSwitching = false; });
        std::vector<Task<>> moves;
        // The loop runs over a copy, because a view that reports itself shown or hidden meanwhile
        // would change ActiveViews and could invalidate its iterators.
        for (HidableView* view : std::vector(Model->ActiveViews.begin(), Model->ActiveViews.end()))
            moves.push_back(toFullScreen ? view->HideWithFadeByUser(token) : view->ShowWithFadeByUser(token));
        moves.push_back(toFullScreen ? m_topBar->MoveUpAndHideWithFadeAsync(token)
                                     : m_topBar->MoveDownAndShowWithFadeAsync(token));
        const auto& picture = m_view->Element<EntityInfoModelRendererView>();
        moves.push_back(toFullScreen ? picture.SwitchToFullscreenMode(token)
                                     : picture.SwitchToMinimizedMode(token));
        co_await WhenAll(std::move(moves));
    }

    const std::shared_ptr<EntityInfoView> m_view;
    const std::shared_ptr<frame::UIMainDefaultTopBar> m_topBar;
    Period m_switching;
};

}  // namespace

Task<> EntityInfoModelRendererView::Fade(float alpha, CancellationToken token) const {
    return FadeTo(*Picture, alpha, kPictureFade)->Ended(std::move(token));
}

Task<> EntityInfoModelRendererView::SwitchToFullscreenMode(CancellationToken token) const {
    // The anchored and the local position differ by a fixed offset, so this difference is the
    // anchored x at which the local x is 0. With 300 anchored and -500 local it is 800: a move by
    // 500 takes the local x from -500 to 0.
    const float toMiddle = RectOf(*this).AnchoredPosition().x - RectOf(*this).LocalPosition().x;
    return MoveAnchoredTo(RectOf(*this), Axis::X, toMiddle, kSlideOfPicture)
        ->Ended(std::move(token), TweenCancel::CompleteQuietly);
}

Task<> EntityInfoModelRendererView::SwitchToMinimizedMode(CancellationToken token) const {
    // Goes back to the x noted when the view was created, not to where the last slide set out
    // from, so repeated switches cannot make the picture drift.
    return MoveAnchoredTo(RectOf(*this), Axis::X, m_minimizedX, kSlideOfPicture)
        ->Ended(std::move(token), TweenCancel::CompleteQuietly);
}

void UseModelPreview(Container& scene) {
    scene.BindInterfacesTo<EntityInfoImageOrModelController>();
    scene.BindInterfacesTo<EntityInfoEnvironmentController>();
    scene.BindInterfacesTo<EntityInfoModelPreviewSwitchButtonController>();
}

}  // namespace zarn::entity
