/*
 * A sequence holds tweens and callbacks sorted by their start and plays by moving m_place along
 * them. Show ends the rounds that have passed one by one, PlaceAt turns a time within a round into
 * a place, and MoveTo brings the items between the old and the new place up to date. Callbacks run
 * in the middle of this and may end or move the sequence, so each loop checks for that and stops.
 */
#include "platform/motion/Sequence.h"

#include <ranges>

namespace zarn {

Ref<Sequence> NewSequence(TweenSettings settings) {
    const Ref<Sequence> sequence = New<Sequence>(std::move(settings));
    // It plays while still empty, so its items must be added before it begins; later Insert and
    // Append throw.
    sequence->Play();
    return sequence;
}

void Sequence::ThrowIfBegun() const {
    if (m_place >= Seconds(0)) throw InvalidOperationException("The sequence has begun already");
}

void Sequence::Place(Item item) {
    m_length = std::max(m_length, item.End);
    // An item goes behind those with the same start, so callbacks of one moment run in the order
    // they were added. MoveForwards relies on this sorting to stop early.
    const auto next = std::ranges::upper_bound(m_items, item.Start, {}, &Item::Start);
    m_items.insert(next, std::move(item));
}

Sequence& Sequence::Insert(Seconds time, Ref<Tween> tween) {
    ThrowIfBegun();
    // A tween can have only one sequence to move it, and a sequence cannot contain itself.
    if (tween->m_state == State::InSequence || tween == this) {
        throw InvalidOperationException("The tween belongs to a sequence already");
    }
    tween->m_state = State::InSequence;
    m_joinTime = time + tween->Settings.Delay;
    // Braces are evaluated from left to right, so FullLength is read before the tween is moved
    // away.
    Place({time, time + tween->FullLength(), std::move(tween), nullptr});
    return *this;
}

Sequence& Sequence::AppendInterval(Seconds time) {
    ThrowIfBegun();
    // The join time is where the interval begins: with a length of 3, an interval of 2 leaves it
    // at 3 and makes the length 5.
    m_joinTime = m_length;
    m_length += std::max(time, Seconds(0));
    return *this;
}

Sequence& Sequence::Append(std::function<void()> callback) {
    ThrowIfBegun();
    m_joinTime = m_length;
    Place({m_length, m_length, nullptr, std::move(callback)});
    return *this;
}

bool Sequence::IsTargetGone() const {
    // Callbacks have no target, so a sequence without tweens never counts as gone.
    bool hasMotion = false;
    for (const Item& item : m_items) {
        if (!item.Motion) continue;
        if (!item.Motion->IsGone()) return false;
        hasMotion = true;
    }
    return hasMotion;
}

Seconds Sequence::PlaceAt(int round, Seconds time) const {
    // Such a length cannot be divided by, so direction and ease are left out.
    if (m_length == kForever || m_length <= Seconds(0)) return time;
    double part = time / m_length;
    if (IsBackwards(round)) part = 1 - part;
    // An ease that overshoots would leave the round, so it is held within it. Without one, time 1
    // of 4 in a backwards round is place 4 * 0.75 = 3.
    if (!Settings.Ease.IsDefault()) part = std::clamp(Settings.Ease(part), 0.0, 1.0);
    return m_length * part;
}

void Sequence::Show(int round, Seconds time) {
    if (round < m_round) {  // whatever plays this sequence goes back
        // Everything is first put back to before its start, without callbacks, then moved to the
        // wanted place. A negative round stays there.
        MoveTo(kBefore, false);
        m_round = std::max(round, 0);
        if (round >= 0) MoveTo(PlaceAt(round, time), false);
        return;
    }
    // From round 0 to 2, this ends round 0, begins and ends 1 and begins 2, so no callback of a
    // skipped round is lost.
    while (m_round < round) {
        const int before = m_round;
        MoveTo(PlaceAt(m_round, m_length), true);
        if (!IsActive() || m_round != before) return;  // a callback ended or rewound the sequence
        BeginRound(m_round + 1);
    }
    MoveTo(PlaceAt(round, time), true);
}

void Sequence::BeginRound(int round) {
    m_round = round;
    // Restart puts the tweens back as well. Incremental resets only the place, so they stay where
    // they ended and the next pass adds the round to them. Otherwise the place is kept and the
    // next round goes on from it.
    if (Settings.Loop == LoopKind::Restart) MoveTo(kBefore, false);
    if (Settings.Loop == LoopKind::Incremental) m_place = kBefore;
}

void Sequence::MoveTo(Seconds place, bool withCallbacks) {
    // The new place is set before any callback runs; a different m_place afterwards shows that the
    // callback moved the sequence.
    const Seconds from = std::exchange(m_place, place);
    if (place >= from) {
        MoveForwards(from, place, withCallbacks);
    } else {
        MoveBack(from, place, withCallbacks);
    }
}

void Sequence::MoveForwards(Seconds from, Seconds to, bool withCallbacks) {
    for (const Item& item : m_items) {
        if (item.Start > to) return;
        // What ended at or before the old place was dealt with when the sequence got there.
        if (item.End <= from) continue;
        if (item.Motion && item.Motion->IsActive() && !item.Motion->IsGone()) {
            item.Motion->m_added = m_added + (Settings.Loop == LoopKind::Incremental ? m_round : 0);
            // A tween from 1 to 3 is sought to 1 when the place is 2, but to kForever at 3 or
            // later, so that it ends fully.
            item.Motion->Seek(item.End <= to ? kForever : to - item.Start);
        }
        // Only what ends in this move reports it. A tween whose target is gone is not moved, yet
        // its OnComplete still runs.
        if (!withCallbacks || item.End > to) continue;
        const auto& callback = item.Motion ? item.Motion->Settings.OnComplete : item.Callback;
        if (callback) callback();
        if (item.Motion) item.Motion->ReleaseWaits();
        if (!IsActive() || m_place != to) return;  // the callback ended or moved the sequence
    }
}

void Sequence::MoveBack(Seconds from, Seconds to, bool withCallbacks) {
    // Backwards, so that where tweens share a target the earliest one is applied last and decides.
    for (const Item& item : m_items | std::views::reverse) {
        if (item.Motion) {
            // Those begun by the old place and not over by the new one. For a tween from 1 to 3,
            // going from 4 to 0 seeks -1, a time before its start.
            const bool isTouched = item.Start <= from && item.End > to;
            if (isTouched && item.Motion->IsActive() && !item.Motion->IsGone())
                item.Motion->Seek(to - item.Start);
        } else if (withCallbacks && item.Start < from && item.Start >= to) {
            // A callback at the new place runs, one at the old place does not: from 3 to 1, that
            // at 1 but not that at 3.
            item.Callback();
            if (!IsActive() || m_place != to) return;
        }
    }
}

}  // namespace zarn
