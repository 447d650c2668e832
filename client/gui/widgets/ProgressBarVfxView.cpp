/*
 * Moves an effect along the edge of a progress bar. SlideAsync turns elapsed game time into a
 * place, passes it to `show` and then to SetX each frame, and switches the particles on before the
 * first step and off after the last. A slide leaves the mask fills alone, so a caller that wants
 * them to follow sets them from `show`.
 */
#include "client/gui/widgets/ProgressBarVfxView.h"

#include "platform/render/ParticleSystem.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/Waits.h"
#include "platform/ui/graphics/Image.h"

namespace zarn {
namespace {

const TemplateClass<ProgressBarVfxView> kProgressBarVfxView;
const TemplateClass<UIParticleScaler> kUIParticleScaler;

}  // namespace

void ProgressBarVfxView::SetX(float lerp) const {
    for (RectTransform* effect : PartsNamed<RectTransform>(*this, "Effect")) {
        effect->SetAnchors({std::clamp(lerp, 0.0f, 1.0f), 0.5f});
        effect->SetAnchoredPosition(Vector2(0));
    }
}

void ProgressBarVfxView::SetFill(std::string_view mask, float value) const {
    for (Image* image : PartsNamed<Image>(*this, mask)) image->FillAmount = value;
}

void ProgressBarVfxView::SetEmitting(bool isEmitting) const {
    for (ParticleSystem* particles : Object().GetComponentsInChildren<ParticleSystem>(Inactive::Include))
        particles->Emission.Enabled = isEmitting;
}

Task<> ProgressBarVfxView::SlideAsync(float from, float to, Seconds time, std::function<void(float)> show,
                                      CancellationToken token, bool isLinear) const {
    const auto put = [&](float place) {
        show(place);
        SetX(place);
    };
    SetEmitting(true);
    for (Seconds passed{0}; passed < time; passed += FrameLoop::Current().Delta(FrameClock::Game)) {
        const auto share = static_cast<float>(passed / time);
        // Eases in and out unless linear: a quarter of the time gives 0.0625 * 2.5, about 0.16 of
        // the way.
        put(std::lerp(from, to, isLinear ? share : share * share * (3 - 2 * share)));
        co_await NextFrame(token);
    }
    // The loop ends without showing the full share, so this lands exactly on `to`; with a time of
    // zero it is the only step.
    put(to);
    SetEmitting(false);
}

void UIParticleScaler::DataParts(DataFields& data) { data("SizeOfParent", SizeOfParent); }

void UIParticleScaler::OnLateUpdate() {
    // A parent of 200 by 50 with the default 100 gives a scale of 2 by 0.5.
    const Vector2 scale = RectOf(GetTransform().Parent()->Object()).Size() / SizeOfParent;
    GetTransform().SetLocalScale({scale, 1});
}

}  // namespace zarn
