#include "client/battle/hud/widgets/UIBattleAlphaGroupFader.h"

#include "client/gui/elements/CanvasGroupOf.h"
#include "platform/motion/Tweens.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::view {
namespace {

const TemplateClass<UIBattleAlphaGroupFader> kFader;

CanvasGroup& StoppedGroupOf(const Component& fader) {
    CanvasGroup& group = CanvasGroupOf(fader);
    Tweens::Current().KillAll(TargetOf(group));
    return group;
}

}  // namespace

void UIBattleAlphaGroupFader::SetAlpha(float alpha) const { StoppedGroupOf(*this).Alpha = alpha; }

void UIBattleAlphaGroupFader::Fade(float alpha, Seconds duration, std::function<void()> onFadeAction) const {
    FadeTo(StoppedGroupOf(*this), alpha, duration, {.OnComplete = std::move(onFadeAction)});
}

void UIBattleAlphaGroupFader::DataParts(DataFields& data) {
    data("FadeInDuration", m_fadeInDuration);
    data("FadeOutDuration", m_fadeOutDuration);
}

}  // namespace zarn::view
