#include "client/battle/effects/auras/EffectDelayedDestroyer.h"

#include "client/battle/logic/ClientBattleContext.h"
#include "core/pools/SceneObjectPoolController.h"
#include "core/time/TimeUtils.h"
#include "platform/animation/Animator.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {

namespace {

/// Answers the events of an effect's clips that end it.
class AuraAnimationHandler final : public Component, public AnimationEventReceiver, public IReusable {
 public:
    void TransitToEnd() const { Object().GetComponent<Animator>()->SetBool("End", true); }
    void DestroySelf() const { ClientBattleContext::PoolController->Destroy(Object()); }

    void Create() override {}
    /// Its next use must not begin with the end.
    void Destroy() override {
        Animator& animator = *Object().GetComponent<Animator>();
        animator.SetBool("End", false);
        animator.ResetTrigger("End");
        animator.Play(animator.Controller->States.front().Name);
    }

    bool OnAnimationEvent(const AnimationEvent& event) override {
        if (event.Function == "TransitToEnd") TransitToEnd();
        if (event.Function == "DestroySelf") DestroySelf();
        return event.Function == "TransitToEnd" || event.Function == "DestroySelf";
    }
};

const TemplateClass<EffectDelayedDestroyer> kEffectDelayedDestroyer;
const TemplateClass<AuraAnimationHandler> kAuraAnimationHandler;

}  // namespace

Routine EffectDelayedDestroyer::EndAfter(float tickDelay) {
    co_yield RoutineWait::For(Seconds(TimeUtils::ConvertTicksToSeconds(tickDelay)));
    if (auto* const animator = EngineUtils::CheckedGetComponentOnceRequired<Animator>(
            Object(), "EffectDelayedDestroyer.DestroyAsync::"))
        animator->SetTrigger("End");
}

}  // namespace zarn::view
