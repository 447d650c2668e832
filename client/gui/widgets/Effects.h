#pragma once
#include <vector>

#include "platform/motion/Sequence.h"
#include "platform/scene/NotCopied.h"

namespace zarn {

class DataFields;
class Graphic;

/// While it is enabled, the graphic on its object is drawn in grey.
class UIGrayScaleSmart final : public Component {
 public:
    Color CustomEffectColor;

    /// From now on the grey is tinted with that colour.
    void SetCustomEffectColor();
    void DataParts(DataFields& data);

 protected:
    void OnEnabled() override;
    void OnDisabled() override;

 private:
    Color m_effectColor;
};

/// Lights up the graphic on its object: by hand, or from 0 to 1 by itself while it plays.
class UIAdditive final : public Component {
 public:
    bool Loop = false;
    /// One that is shorter than 0.1 s counts as that.
    Seconds Duration{1}, LoopDelay{1};
    FrameClock UpdateMode = FrameClock::Game;

    // Both go from 0 to 1.
    float EffectFactor() const { return m_effectFactor; }
    void SetEffectFactor(float value);
    float Brightness() const { return m_brightness; }
    void SetBrightness(float value);

    bool IsPlaying() const { return m_isPlaying; }
    void Play(bool reset = true);
    void Stop(bool reset = true);
    void DataParts(DataFields& data);

 protected:
    void OnEnabled() override;
    void OnDisabled() override { Show(0); }
    void OnUpdate() override;

 private:
    void Show(float light) const;

    float m_effectFactor = 0, m_brightness = 1;
    bool m_isPlaying = false;
    Seconds m_time{0};
};

/// Moves its element round and round a path of at least three points, at an even pace.
class UIParticleMover final : public Component {
 public:
    /// Read once, when it is created.
    std::vector<Vector2> ControlPoints;
    /// It takes this long for that far.
    Seconds MoveDuration{1};
    float Distance = 100;

    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

 private:
    NotCopied<Ref<Sequence>> m_sequence;
};

}  // namespace zarn
