/*
 * Keeps the panel of feature hints in step with the selected entity. A new entity runs
 * ChangeEntity, which takes the panel away and brings it back refilled; a change within the same
 * entity only refills it. The upgrade screen runs MakeRoom, which hides the panel while that
 * screen is up. Both moves start with BeginMove, so that the later one cancels the earlier, and
 * both return through ComeBack.
 */
#include "client/meta/entity/info/FeatureHints.h"

#include "client/data/ParamNames.h"
#include "client/data/army/stats/ArmyEntitiesRepository.h"
#include "client/data/army/stats/DeltaFieldValueProvider.h"
#include "client/gui/lists/FillRow.h"
#include "client/meta/entity/EntityInfoAbstractController.h"
#include "client/meta/entity/info/Installer.h"
#include "client/texts/Localization.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::entity {
namespace {

// Stands in for the fade-out when there is no active panel to hide.
constexpr Seconds kPauseWithoutPanel{0.5};

const TemplateClass<EntityInfoFeatureItemView> kEntityInfoFeatureItemView;
const TemplateClass<EntityInfoFeaturesPanelView> kEntityInfoFeaturesPanelView;

class EntityInfoFeatureHintsController final : public EntityInfoAbstractController {
 public:
    struct Needs {
        std::shared_ptr<EntityInfoScreenModel> Model;
        std::shared_ptr<EntityInfoView> View;
        std::shared_ptr<ArmyEntitiesRepository> Army;
        std::shared_ptr<DeltaFieldValueProvider> Values;
    };

    // The base gets its copy of Model before needs is moved from. m_panel reads m.View, so m must
    // stay declared ahead of it.
    explicit EntityInfoFeatureHintsController(Needs needs)
        : EntityInfoAbstractController(needs.Model),
          m(std::move(needs)),
          m_panel(&m.View->Element<EntityInfoFeaturesPanelView>()) {}

 private:
    void Subscribe() override {
        m_isFirstShow = true;
        WhileOnScreen += Model->Selection().Subscribe([this](const EntitySelectionInfo& selection) {
            // exchange stores the new prototype and returns the old one. If they are equal, say
            // when only the grade has changed, the hints are refilled without a fade.
            if (std::exchange(m_shown, selection.Prototype) == selection.Prototype) return ShowHints();
            TaskUtils::HVForgetWithCancelling(ChangeEntity());
        });
        WhileOnScreen += Model->IsOnUpgradeMajorLvlScreenNow().Changes().Subscribe(
            [this](bool isVisible) { TaskUtils::HVForgetWithCancelling(MakeRoom(isVisible)); });
    }
    // Forgetting the entity makes the next one selected after a new Subscribe count as changed,
    // even if it is the same.
    void Unsubscribe() override { m_shown = nullptr; }

    /// A new move brings the one that runs to its end.
    CancellationToken BeginMove() {
        // Must come before Token(), so that the token returned belongs to the new move and not to
        // the one just cancelled.
        Changing.BeginAnew();
        m_panel->AnimationState().SetUIAnimationState(true);
        return Changing.Token();
    }

    Task<> ChangeEntity() {
        const CancellationToken token = BeginMove();
        // The first show after Subscribe has no earlier hints to fade out, so it neither fades nor
        // waits.
        if (std::exchange(m_isFirstShow, false)) {
            m_panel->RestoreTargetVisualState();
        } else if (m_panel->IsActive()) {
            co_await m_panel->HideWithFadeAsync(token);
        } else {
            co_await Delay(kPauseWithoutPanel, token);
        }
        // A cancelled move stops here, without reaching the line that clears the animation state,
        // which the newer move has set for itself.
        token.ThrowIfCancellationRequested();
        // During the upgrade screen the panel stays away; MakeRoom(false) brings it back once that
        // screen closes.
        if (!Model->IsOnUpgradeMajorLvlScreenNow().Value()) co_await ComeBack(token);
        m_panel->AnimationState().SetUIAnimationState(false);
    }

    /// While the player reads what a new level has brought, the panel is away.
    Task<> MakeRoom(bool isNeeded) {
        const CancellationToken token = BeginMove();
        co_await (isNeeded ? m_panel->HideWithFadeAsync(token) : ComeBack(token));
        token.ThrowIfCancellationRequested();
        m_panel->AnimationState().SetUIAnimationState(false);
    }

    /// With the hints of the present selection.
    Task<> ComeBack(CancellationToken token) {
        // Goes first, since it sets m_hasHints, which decides between fading in and hiding at
        // once.
        ShowHints();
        if (m_hasHints) {
            co_await m_panel->ShowWithFadeAsync(token);
            token.ThrowIfCancellationRequested();
        } else {
            m_panel->Hide();
            m_panel->RestoreTargetVisualState();
        }
    }

    void ShowHints() {
        // Read from the model and not passed in, so a move that has waited still shows what is
        // selected now.
        const auto& [prototype, grade, change] = Model->Selection().Value();
        if (!prototype) return;
        const std::vector<const ArmyFeatureHint*> hints = m.Army->GetArmyEntity(*prototype).HintsOf(grade);
        m_hasHints = !hints.empty();
        FillRow("Entity/Hint", hints, m_items, *m_panel->ItemsLocation,
                [this](const ArmyFeatureHint* hint, EntityInfoFeatureItemView& item) {
                    // The explanation is built only when asked for, and reads the hint through the
                    // captured pointer. The hints must therefore outlive the items that show them.
                    item.Fill(*hint, [this, hint] { return Explain(*hint); });
                });
        // Names follow the order of the hints: three of them give skill_0, skill_1 and skill_2.
        for (int index = 0; const Live<EntityInfoFeatureItemView>& item : m_items)
            item->Object().Name = fmt::format("skill_{}", index++);
    }

    RichHintData Explain(const ArmyFeatureHint& hint) const {
        std::vector<FormatArgument> values;
        // Arguments follow the order of Fields. A field that fails still adds its error text, so
        // the ones after it keep their places in the description.
        for (const ArmyField& field : hint.Fields) values.push_back(ValueOf(field));
        return {.UseRichHint = true,
                .ShowNeutralRarity = true,
                .TitleText = Localized(hint.Title),
                .SubtitleText = Localized(hint.Subtitle),
                .DescriptionText = Localization::Instance().Format(hint.Description, values)};
    }

    std::string ValueOf(const ArmyField& field) const {
        try {
            return fmt::format("<b>{}</b>", m.Values->GetStringForField(field));
        } catch (const DeltaFieldFormulaException&) {
            return Failed("Can not evaluate formula! You may forgot to provide arguments", field);
        } catch (const Exception&) {
            return Failed("Can not get value from DeltaFieldValue", field);
        }
    }
    // Call it only from inside a catch block, as ValueOf does: elsewhere current_exception() is
    // null and the log would lose the cause.
    static std::string Failed(std::string_view reason, const ArmyField& field) {
        HVLogger::Exception(fmt::format("EntityInfoFeatureHintsController.ConvertHintParameters::{}", reason),
                            {{CEParamNameS::ArmyFieldFormula, field.Formula.ToString()}},
                            std::current_exception());
        return "<b><color=red>Error</color></b>";
    }

    const Needs m;
    const Live<EntityInfoFeaturesPanelView> m_panel;
    std::vector<Live<EntityInfoFeatureItemView>> m_items;
    Ref<Prototype> m_shown;
    bool m_isFirstShow = true, m_hasHints = false;
};

}  // namespace

void EntityInfoFeatureItemView::Fill(const ArmyFeatureHint& hint, OnHintBuildDelegate explain) const {
    m_icon->Sprite = hint.Sprite;
    // The hint's type is the index into m_frames, so a new type needs a frame of its own there.
    m_frame->Sprite = m_frames[hint.Type];
    Object().GetComponent<UIButton>()->HintBuilder = std::move(explain);
}

void UseFeatureHints(Container& scene) { scene.BindInterfacesTo<EntityInfoFeatureHintsController>(); }

}  // namespace zarn::entity
