#pragma once
#include <concepts>
#include <functional>
#include <type_traits>

#include "platform/motion/Tween.h"

namespace zarn {

enum class Axis { X, Y, Z };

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
///     TweenValue(slider, &Slider::Value, &Slider::SetValue, 1.0f, 300ms, {.Ease = Ease::OutCubic});
template <class Owner, class Get, class Set, class Value>
Ref<Tween> TweenValue(Owner& owner, Get get, Set set, Value end, Seconds duration,
                      TweenSettings settings = {}) {
    return TweenAlong(
        owner, std::move(get), std::move(set),
        [end = std::move(end)](const auto& start, float t) { return Mix(start, end, t); }, duration,
        std::move(settings));
}

/// Moves a public member: `TweenValue(image, &Image::FillAmount, 1.0f, 300ms)`.
template <class Owner, class Class, class Value>
    requires std::is_object_v<Value>
Ref<Tween> TweenValue(Owner& owner, Value Class::* member, std::type_identity_t<Value> end, Seconds duration,
                      TweenSettings settings = {}) {
    const auto set = [member](Owner& object, const Value& value) { object.*member = value; };
    return TweenValue(owner, member, set, std::move(end), duration, std::move(settings));
}

/// Moves one coordinate of a value and leaves the others to whoever moves them.
template <class Owner, class Get, class Set>
Ref<Tween> TweenCoordinate(Owner& owner, Get get, Set set, Axis axis, float end, Seconds duration,
                           TweenSettings settings = {}) {
    const int i = static_cast<int>(axis);
    return TweenValue(
        owner, [=](Owner& object) { return std::invoke(get, object)[i]; },
        [=](Owner& object, float coordinate) {
            auto value = std::invoke(get, object);
            value[i] = coordinate;
            std::invoke(set, object, value);
        },
        end, duration, std::move(settings));
}

/// Moves a value by an offset, on top of whatever else moves it meanwhile.
template <class Owner, class Get, class Set, class Value>
Ref<Tween> TweenBy(Owner& owner, Get get, Set set, Value offset, Seconds duration,
                   TweenSettings settings = {}) {
    return TweenValue(
        owner, [](Owner&) { return Value(0); },
        [=, moved = Value(0)](Owner& object, Value by) mutable {
            std::invoke(set, object, std::invoke(get, object) + by - std::exchange(moved, by));
        },
        offset, duration, std::move(settings));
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
