#pragma once
#include <functional>
#include <vector>

#include "platform/motion/Tween.h"

namespace zarn {

/// Tweens, pauses and callbacks along one line of time, which is itself a tween:
///
///     const Ref<Sequence> sequence = NewSequence({.Loops = kEndless});
///     sequence->Append(FadeTo(...)).Join(ScaleTo(...)).AppendInterval(500ms).Append([] { ... });
///
/// What is put into a sequence brings its own delay, loops and ease as they are then, and moves with the
/// sequence only. Nothing can be added once the sequence has begun to move. A callback that held the sequence
/// itself would keep it for ever.
class Sequence final : public Tween {
 public:
    using Tween::Tween;

    Sequence& Append(Ref<Tween> tween) { return Insert(m_length, std::move(tween)); }
    /// Starts with what was placed just before it: after the delay of that, where it has one.
    Sequence& Join(Ref<Tween> tween) { return Insert(m_joinTime, std::move(tween)); }
    Sequence& Insert(Seconds time, Ref<Tween> tween);
    Sequence& AppendInterval(Seconds time);
    Sequence& Append(std::function<void()> callback);

    Seconds Length() const { return m_length; }

 private:
    static constexpr Seconds kBefore{-1};
    struct Item {
        Seconds Start, End;
        Ref<Tween> Motion;  // or else a callback
        std::function<void()> Callback;
    };

    Seconds RoundLength() const override { return m_length; }
    bool IsTargetGone() const override;
    void Show(int round, Seconds time) override;
    Seconds PlaceAt(int round, Seconds time) const;
    void BeginRound(int round);
    void MoveTo(Seconds place, bool withCallbacks);
    void MoveForwards(Seconds from, Seconds to, bool withCallbacks);
    void MoveBack(Seconds from, Seconds to, bool withCallbacks);
    void ThrowIfBegun() const;
    void Place(Item item);

    std::vector<Item> m_items;  // in the order of their starts
    Seconds m_length{0}, m_joinTime{0};
    Seconds m_place = kBefore;
    int m_round = 0;
};

Ref<Sequence> NewSequence(TweenSettings settings = {});

}  // namespace zarn
