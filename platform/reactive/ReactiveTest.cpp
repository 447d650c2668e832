/*
 * Checks streams, properties, collections, events and timers by what reaches their observers. In
 * the fixture, observers mostly append short texts to a shared log, and Taken hands it over and
 * empties it, so an expectation covers just what happened since the one before. Time-dependent
 * tests run frames of a given length, so delays can be counted out.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/reactive/Event.h"
#include "platform/reactive/Operators.h"
#include "platform/reactive/ReactiveCollection.h"
#include "platform/reactive/ReactiveDictionary.h"
#include "platform/reactive/ReactiveProperty.h"

namespace zarn {
namespace {

using namespace std::literals;
using testing::ElementsAre;
using testing::IsEmpty;

class ReactiveTest : public testing::Test {
 protected:
    auto Note(std::string name) {
        return [this, name](const auto& value) { m_log.push_back(fmt::format("{}{}", name, value)); };
    }
    std::vector<std::string> Taken() { return std::exchange(m_log, {}); }

    FrameLoop m_loop{FrameLoop::RealTime::Frames};
    std::vector<std::string> m_log;
};

TEST_F(ReactiveTest, APropertyTellsItsValueAtOnceAndThenEveryChange) {
    ReactiveProperty<std::string> name("a");
    CompositeDisposable subscriptions;
    subscriptions += name.Subscribe(Note("1"));
    subscriptions += name.Subscribe(Note("2"));
    // This observer also gets the current value inside Subscribe, but Skip uses it up, so 3a first
    // shows up with the forced notification.
    subscriptions += name.AsObservable().Skip(1).Subscribe(Note("3"));
    EXPECT_THAT(Taken(), ElementsAre("1a", "2a"));
    name = "a";
    EXPECT_THAT(Taken(), IsEmpty());
    name.SetValueAndForceNotify("a");
    EXPECT_THAT(Taken(), ElementsAre("1a", "2a", "3a"));
    subscriptions.Dispose();
    name = "b";
    EXPECT_THAT(Taken(), IsEmpty());
}

TEST_F(ReactiveTest, ObserversMayComeAndGoAndSetAgainDuringAValue) {
    ReactiveProperty<int> value(0);
    Subscription second, late;
    const Subscription first = value.Changes().Subscribe([&](int now) {
        m_log.push_back(fmt::format("first {}", now));
        if (now == 1) {
            second.Dispose();
            late = value.Changes().Subscribe(Note("late "));
            // The assignment runs a second delivery inside the first. It covers all three entries:
            // first logs 2, second is marked as ended and late logs 2. The outer delivery then
            // finishes the two entries it counted at its start, so late never sees 1.
            value = 2;
        }
    });
    second = value.Changes().Subscribe(Note("second "));
    value = 1;
    EXPECT_THAT(Taken(), ElementsAre("first 1", "first 2", "late 2"));
}

TEST_F(ReactiveTest, AnEventRaisesTheHandlersThatItHadAtTheStart) {
    struct Listener : EventListener {
        Listener(Event<int>* source, std::vector<std::string>* log) : Source(source), Log(log) {}
        void First(int) {
            Log->push_back("first");
            // Both changes come too late for the raise that is running: Second of this listener
            // still runs in it, and Third waits for the next one.
            Source->Remove(this, &Listener::Second);
            Source->Add(this, &Listener::Third);
        }
        void Second(int) { Log->push_back("second"); }
        void Third(int) { Log->push_back("third"); }
        Event<int>* Source;
        std::vector<std::string>* Log;
    };
    Event<int> event;
    Listener one{&event, &m_log}, other{&event, &m_log};
    event.Add(&one, &Listener::First);
    event.Add(&one, &Listener::Second);
    event.Add(&other, &Listener::Second);
    event.Raise(1);
    EXPECT_THAT(Taken(), ElementsAre("first", "second", "second"));
    event.Remove(&one, &Listener::First);
    event.Raise(2);
    EXPECT_THAT(Taken(), ElementsAre("second", "third"));
}

TEST_F(ReactiveTest, ACollectionTellsWhatChangedAndWhere) {
    ReactiveCollection<int> numbers;
    CompositeDisposable kept;
    const auto note = [&](const char* what) {
        return
            [this, what](const auto& e) { m_log.push_back(fmt::format("{}{}:{}", what, e.Index, e.Value)); };
    };
    kept += numbers.ObserveAdd().Subscribe(note("+"));
    kept += numbers.ObserveRemove().Subscribe(note("-"));
    kept += numbers.ObserveReplace().Subscribe(
        [&](const auto& e) { m_log.push_back(fmt::format("{}:{}>{}", e.Index, e.OldValue, e.NewValue)); });
    kept += numbers.ObserveMove().Subscribe(
        [&](const auto& e) { m_log.push_back(fmt::format("{}>{}:{}", e.OldIndex, e.NewIndex, e.Value)); });
    kept += numbers.ObserveCountChanged().Subscribe(Note("#"));
    numbers.Add(5);
    numbers.Insert(0, 6);
    numbers.Move(0, 1);
    // Only the target is wrong here, which shows that a refused move leaves the items in place and
    // logs nothing.
    EXPECT_THROW(numbers.Move(0, 2), IndexOutOfRangeException);
    EXPECT_THAT(numbers.Items(), ElementsAre(5, 6));
    numbers.Replace(0, 7);
    numbers.Remove(6);
    // An item that is not there and the second Clear add nothing to the log. The first Clear shows
    // only as #0, since nobody here observes the reset.
    numbers.Remove(99);
    numbers.Clear();
    numbers.Clear();
    EXPECT_THAT(Taken(), ElementsAre("+0:5", "#1", "+0:6", "#2", "0>1:6", "0:5>7", "-1:6", "#1", "#0"));
    EXPECT_THROW(numbers.RemoveAt(0), IndexOutOfRangeException);
}

TEST_F(ReactiveTest, ADictionaryTellsAddingFromReplacing) {
    ReactiveDictionary<int, std::string> names;
    CompositeDisposable kept;
    kept += names.ObserveAdd().Subscribe([&](const auto& e) { m_log.push_back("+" + e.Value); });
    kept += names.ObserveReplace().Subscribe(
        [&](const auto& e) { m_log.push_back(e.OldValue + ">" + e.NewValue); });
    kept += names.ObserveRemove().Subscribe([&](const auto& e) { m_log.push_back("-" + e.Value); });
    names.Set(1, "a");
    names.Set(1, "b");
    // The refused Add must throw before it notifies, or +c would stand in the log.
    EXPECT_THROW(names.Add(1, "c"), ArgumentException);
    names.Remove(1);
    EXPECT_THROW(names[1], KeyNotFoundException);
    EXPECT_THAT(Taken(), ElementsAre("+a", "a>b", "-b"));
}

TEST_F(ReactiveTest, OnlyWhatStaysQuietPasses) {
    Subject<std::string> typed;
    Subscription texts = AfterQuiet(typed.AsObservable(), 100ms).Subscribe(Note(""));
    // Each text is followed by 60 ms, less than the 100 ms asked for, so the next one cancels its
    // timer. For abc another frame brings the quiet to 120 ms, and it passes.
    for (const char* text : {"a", "ab", "abc"}) {
        typed.OnNext(text);
        m_loop.RunFrame(60ms);
    }
    EXPECT_THAT(Taken(), IsEmpty());
    m_loop.RunFrame(60ms);
    EXPECT_THAT(Taken(), ElementsAre("abc"));
    typed.OnNext("abcd");
    // Ending the subscription also cancels the timer that already runs for abcd, so even 200 ms
    // bring nothing.
    texts.Dispose();
    m_loop.RunFrame(200ms);
    EXPECT_THAT(Taken(), IsEmpty());
}

TEST_F(ReactiveTest, CombinedStreamsWaitForEachOther) {
    Subject<int> number;
    ReactiveProperty<std::string> text("a");
    const Subscription pairs =
        CombineLatest(number.AsObservable(), text.AsObservable()).Subscribe([&](const auto& pair) {
            m_log.push_back(fmt::format("{}{}", std::get<0>(pair), std::get<1>(pair)));
        });
    // The number has no value yet, so this change only replaces the remembered a; the first pair
    // is 1b.
    text = "b";
    number.OnNext(1);
    text = "c";
    EXPECT_THAT(Taken(), ElementsAre("1b", "1c"));

    ReactiveProperty<int> one(1), two(2);
    const Subscription all = CombineLatest(std::vector{one.AsObservable(), two.AsObservable()})
                                 .Subscribe([&](const std::vector<int>& values) {
                                     m_log.push_back(fmt::format("{}", fmt::join(values, ",")));
                                 });
    one = 3;
    EXPECT_THAT(Taken(), ElementsAre("1,2", "3,2"));
}

TEST_F(ReactiveTest, AStreamCanBeAwaited) {
    ReactiveProperty<int> value(1);
    // Changes leaves out the 1, so next has to wait, while current is finished by the value
    // delivered inside Subscribe. The first assignment settles next at 2, and the 3 cannot alter
    // it.
    const Task<int> next = NextValue(value.Changes()), current = NextValue(value.AsObservable());
    EXPECT_EQ(current.Result(), 1);
    EXPECT_FALSE(next.IsDone());
    value = 2;
    value = 3;
    EXPECT_EQ(next.Result(), 2);
}

TEST_F(ReactiveTest, TimersRepeatUntilTheyAreStopped) {
    int timed = 0, counted = 0;
    Subscription timer;
    // The timer is declared beforehand so that its own callback can end it. Twelve frames of 50 ms
    // make 600 ms, time for six runs, yet it stays at 3. The frame counter gets 12 / 4 = 3 runs.
    timer = RunEvery(100ms, [&] {
        if (++timed == 3) timer.Dispose();
    });
    const Subscription frames = RunEveryFrames(4, [&] { ++counted; });
    m_loop.RunFrames(3, 50ms);
    EXPECT_EQ(timed, 1);
    EXPECT_EQ(counted, 0);
    for (int i = 3; i < 12; ++i) m_loop.RunFrame(50ms);
    EXPECT_EQ(timed, 3);
    EXPECT_EQ(counted, 3);
}

TEST(EventTest, WhatHasEndedIsNotCalledEvenWithinTheSameRaise) {
    struct Ear : EventListener {
        void Hear(int& calls) { calls += Step; }
        int Step = 1;
    };
    Event<int&> event;
    auto ear = std::make_unique<Ear>();
    Subscription later;
    // This handler stands before the other two and ends both. Neither may be called, though the
    // raise has begun: Hear would read Step from a destroyed object.
    const Subscription first = event.Subscribe([&](int&) {
        ear.reset();
        later.Dispose();
    });
    event.Add(ear.get(), &Ear::Hear);
    later = event.Subscribe([](int& calls) { ++calls; });

    int calls = 0;
    event.Raise(calls);
    EXPECT_EQ(calls, 0);
}

}  // namespace
}  // namespace zarn
