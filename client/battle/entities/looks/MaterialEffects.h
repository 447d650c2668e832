#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "platform/math/Curve.h"
#include "platform/render/ShaderValues.h"

namespace zarn {
class DataFields;
}

namespace zarn::view {

/// Those with higher numbers write first, so the lower ones have the last word.
namespace NextRendererEffectsPriority {
inline constexpr int SIDE = -1, OUTLINE = -1, FADE = 0, HIGHLIGHT = 0, IMPACT = 0, ELF_TREE = 1, FROZEN = 101,
                     GHOST = 101, GHOST_OVERLAY = 101, SELECT = 101, SCROLL_TREE = 102, FOX_OUTLINE = 103;
}

namespace NextRendererEffectsMask {
inline constexpr int COMMON = 1;
inline constexpr int SPECIAL = 16;  // what belongs to the entity's own look
}  // namespace NextRendererEffectsMask

/// What an effect adds to the look of an entity; what it leaves out it leaves alone.
struct EffectLook {
    std::optional<Color> ToneColor, EmissionColor, OutlineColor, SideColor, SideAddColor, BaseColor,
        SoftColor, FluctuationColor;
    std::optional<float> Alpha, Offset, FluctuationSpeed, FluctuationScale;
    bool Grayscale = false;
    std::optional<int> RenderQueue;

    void DataParts(DataFields& data);
    /// Alphas multiply and emissions add up; everything else replaces what is there.
    void SetupProperties(ShaderValues& block) const;
};

/// One layer of an entity's look. This class itself stays as it is until somebody finishes it.
class AbstractMaterialEffect {
 public:
    AbstractMaterialEffect(EffectLook look, int priority, int mask = NextRendererEffectsMask::COMMON)
        : Look(std::move(look)), Priority(priority), Mask(mask) {}
    virtual ~AbstractMaterialEffect() = default;

    EffectLook Look;
    const int Priority, Mask;

    bool IsDone() const { return m_isDone; }
    /// It leaves its entity inside the call.
    void Finish();

 protected:
    /// Moves on by that many seconds, and says whether the look has changed.
    virtual bool Modify(float /*elapsed*/) { return false; }
    /// The part of a phase that has passed; all of one that has no length.
    static float Part(float time, float length) { return length > 0 ? std::min(time / length, 1.0f) : 1; }

 private:
    friend class RendererEffects;

    bool m_isDone = false;
    int m_addedInFrame = 0;
    std::function<void()> m_onEnd;
};

using MaterialEffect = std::shared_ptr<AbstractMaterialEffect>;

/// Lights up and fades again.
class ModularHighlightEffect final : public AbstractMaterialEffect {
 public:
    struct Data {
        float FadeIn = 0, FadeOut = 0, Power = 0;
        Color EmissionColor;
        void DataParts(DataFields& data);
    };

    explicit ModularHighlightEffect(const Data& data);
    /// Begins the phase again in which it is.
    void Restart() { m_time = 0; }

 private:
    bool Modify(float elapsed) override;

    Data m_data;
    float m_time = 0;
    bool m_isFadingOut = false;
};

/// Lights up, and stays so.
class ModularFrozenEffect final : public AbstractMaterialEffect {
 public:
    using Data = ModularHighlightEffect::Data;
    explicit ModularFrozenEffect(const Data& data);

 private:
    bool Modify(float elapsed) override;

    Data m_data;
    float m_time = 0;
};

/// The tint of a hit.
class ModularImpactEffect final : public AbstractMaterialEffect {
 public:
    struct Data {
        float FadeOut = 0;
        Color ToneColor;
        void DataParts(DataFields& data);
    };

    explicit ModularImpactEffect(const Data& data);
    void Restart() { m_time = 0; }

 private:
    bool Modify(float elapsed) override;

    Data m_data;
    float m_time = 0;
};

/// Turns into a glowing phantom, or back.
class ModularHollandEffect final : public AbstractMaterialEffect {
 public:
    struct Data {
        Color EmissionColor;
        float Alpha = 1, Time = 0;
        void DataParts(DataFields& data);
    };

    ModularHollandEffect(const Data& data, bool reverse);

 private:
    bool Modify(float elapsed) override;
    void Show();

    Data m_data;
    bool m_reverse;
    float m_time = 0;
};

/// When it is over the entity is opaque again, unless it has been hidden by then.
class ModularFadeEffect final : public AbstractMaterialEffect {
 public:
    /// The curve gives the alpha by the second.
    ModularFadeEffect(float startAlpha, float targetAlpha, float duration,
                      std::optional<AnimationCurve> curve);

 private:
    bool Modify(float elapsed) override;

    float m_startAlpha, m_targetAlpha, m_duration, m_time = 0;
    std::optional<AnimationCurve> m_curve;
};

/// The numbers of all effects; client/resources has them.
struct NextRendererEffectsConfig {
    EffectLook ArenaGhostEffectData, GhostEffectData, GhostOverlayBlueEffectData, GhostOverlayRedEffectData,
        ElfTreeEffectData, ScrollTreeEffectData, LightResurrectionEffectData, DarkResurrectionEffectData,
        ScrollMirrorEffectData, CommonSelectEffectData;
    ModularHighlightEffect::Data UnitHighlightEffectData, BuildingHighlightEffectData,
        TreeHighlightEffectData, GoldMineHighlightEffectData, FrozenEffectData;
    ModularHollandEffect::Data HollandEffectData;
    ModularImpactEffect::Data CommonImpactEffectData;

    void DataParts(DataFields& data);
};

}  // namespace zarn::view
