#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::view {
namespace {

/// Swings its element sideways and in size, also while the battle is held.
class GUIBattleTutorialArrowAnimation final : public Component {
 public:
    void DataParts(DataFields& data) {
        data("TargetPosition", m_targetPosition);
        data("TargetScale", m_targetScale);
        data("AnimationTime", m_animationTime);
        data("LoopCount", m_loopCount);
    }

 private:
    void OnCreated() override {
        m_sequence = NewSequence({.Loops = m_loopCount,
                                  .Loop = LoopKind::ThereAndBack,
                                  .Clock = FrameClock::Unscaled,
                                  .Owner = &Object()});
        m_sequence
            ->Append(MoveAnchoredTo(RectOf(*this), Axis::X, m_targetPosition, m_animationTime,
                                    {.Ease = Ease::Linear}))
            .Join(ScaleTo(GetTransform(), m_targetScale, m_animationTime, {.Ease = Ease::Linear}));
    }
    void OnEnabled() override { m_sequence->Play(); }
    void OnDisabled() override { m_sequence->Rewind(); }

    float m_targetPosition = 0;
    Vector3 m_targetScale{1};
    Seconds m_animationTime{0.45};
    int m_loopCount = kEndless;
    Ref<Sequence> m_sequence;  // none in a template, which is never created
};

const TemplateClass<GUIBattleTutorialArrowAnimation> kArrowAnimation;

}  // namespace
}  // namespace zarn::view
