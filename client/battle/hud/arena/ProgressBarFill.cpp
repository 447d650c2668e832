#include "client/battle/hud/arena/ProgressBarFill.h"

#include "client/battle/logic/BattleTimeUtils.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {

namespace {

const TemplateClass<ProgressBarFill> kProgressBarFill;

}  // namespace

void ProgressBarFill::GlideTo(int position, int amount) {
    m_progressPrev = Value();
    m_progressNew = amount > 0 ? std::clamp(float(position) / amount, 0.0f, 1.0f) : 0;
    m_tick = BattleTimeUtils::Tick() + 1;
}

void ProgressBarFill::Empty() {
    m_tick.reset();
    Fill().FillAmount = 0;
}

void ProgressBarFill::SetColors(const Gradient& gradient, bool isSwiped) const {
    Fill().Gradient = Shading{gradient.Evaluate(isSwiped ? 1 : 0), gradient.Evaluate(isSwiped ? 0 : 1)};
}

void ProgressBarFill::OnUpdate() {
    if (!m_tick) return;
    if (BattleTimeUtils::Tick() >= *m_tick) m_tick.reset();
    Fill().FillAmount =
        Mix(m_progressPrev, m_progressNew, m_tick ? std::clamp(BattleTimeUtils::DeltaTime(), 0.0f, 1.0f) : 1);
}

}  // namespace zarn::view
