#pragma once

#include <functional>

#include "platform/ui/View.h"

namespace zarn {
class DataFields;
}

namespace zarn::view {

/// Fades the CanvasGroup on its object. The names are those of a cover: when that fades in, the element goes.
class UIBattleAlphaGroupFader final : public Component {
 public:
    void InstantlyFadeIn() const { SetAlpha(0); }
    void InstantlyFadeOut() const { SetAlpha(1); }
    /// The action is not called when another fade cuts this one short.
    void FadeIn(std::function<void()> onFadeAction = nullptr) const {
        Fade(0, m_fadeInDuration, std::move(onFadeAction));
    }
    void FadeOut(std::function<void()> onFadeAction = nullptr) const {
        Fade(1, m_fadeOutDuration, std::move(onFadeAction));
    }

    void DataParts(DataFields& data);

 private:
    void SetAlpha(float alpha) const;
    void Fade(float alpha, Seconds duration, std::function<void()> onFadeAction) const;

    Seconds m_fadeInDuration{0}, m_fadeOutDuration{0};
};

}  // namespace zarn::view
