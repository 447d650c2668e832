#pragma once
#include <concepts>
#include <functional>

#include "platform/motion/Tween.h"

namespace zarn {

/// Moves one value of an object, a scene object or a component, along a path from the value that it has when
/// the tween starts. It ends when the object is gone.
template <class Owner, class Get, class Set, class Path>
class ValueTween final : public Tween {
 public:
    ValueTween(Owner& owner, Get get, Set set, Path path, Seconds duration, TweenSettings settings)
        : Tween(std::move(settings)),
          m_owner(&owner),
          m_get(std::move(get)),
          m_set(std::move(set)),
          m_path(std::move(path)),
          m_duration(std::max(duration, Seconds(0))) {}

    const void* Target() const override { return m_owner ? TargetOf(*m_owner) : nullptr; }

 private:
    using Value = std::remove_cvref_t<std::invoke_result_t<Get&, Owner&>>;

    Seconds RoundLength() const override { return m_duration; }
    bool IsTargetGone() const override { return !m_owner; }

    void Show(int round, Seconds time) override {
        if (round < 0) {
            if (m_start) Move(m_added);
            if (m_added == 0) m_start.reset();
            return;
        }
        if (!m_start) m_start.emplace(std::invoke(m_get, *m_owner));
        double part = m_duration > Seconds(0) ? time / m_duration : 1;
        if (IsBackwards(round)) part = 1 - part;
        const EaseFunction& ease = Settings.Ease;
        Move((ease.IsDefault() ? kDefaultFunction(part) : ease(part)) + m_added +
             (Settings.Loop == LoopKind::Incremental ? round : 0));
    }
    void Move(double progress) {
        std::invoke(m_set, *m_owner, std::invoke(m_path, *m_start, static_cast<float>(progress)));
    }

    inline static const EaseFunction kDefaultFunction{kDefaultEase};

    Live<Owner> m_owner;
    Get m_get;
    Set m_set;
    Path m_path;
    Seconds m_duration;
    std::optional<Value> m_start;
};

/// Moves a value of an object to `end`. The getter and the setter are members of the object or functions that
/// take it:
///
///     TweenValue(group, &CanvasGroup::Alpha, &CanvasGroup::SetAlpha, 1.0f, 300ms, {.Ease = Ease::OutCubic});
template <class Owner, class Get, class Set, class Value>
Ref<Tween> TweenValue(Owner& owner, Get get, Set set, Value end, Seconds duration,
                      TweenSettings settings = {}) {
    return TweenAlong(
        owner, std::move(get), std::move(set),
        [end = std::move(end)](const auto& start, float t) { return Mix(start, end, t); }, duration,
        std::move(settings));
}

/// Moves a value along a path of its own: `path(start, progress)` is the value at a progress from 0 to 1.
template <class Owner, class Get, class Set, class Path>
Ref<Tween> TweenAlong(Owner& owner, Get get, Set set, Path path, Seconds duration,
                      TweenSettings settings = {}) {
    const Ref<Tween> tween = New<ValueTween<Owner, Get, Set, Path>>(
        owner, std::move(get), std::move(set), std::move(path), duration, std::move(settings));
    tween->Play();
    return tween;
}

}  // namespace zarn
