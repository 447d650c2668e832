/*
 * Checks the reactive helpers by recording what observers are told and comparing the whole record,
 * so an extra, missing or misplaced notification fails as surely as a wrong value. A subscription
 * to a property delivers the current value at once, so those records begin with the initial state,
 * while records of collections begin with the first change. Tasks advance only when a test runs a
 * frame, which lets it end a subscription while they are still waiting.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/reactive/ChangeTrackingProperty.h"
#include "core/reactive/HVReactiveExtensions.h"
#include "core/reactive/ReactiveComponent.h"
#include "core/reactive/ReactiveList.h"
#include "core/reactive/TransactionalReactiveProperty.h"
#include "core/testing/TestLog.h"
#include "platform/scene/Scenes.h"

namespace zarn {
namespace {

using testing::ElementsAre;

TEST(HVReactiveExtensionsTest, ElementsAreRemovedByAViewOfTheirOwnCollection) {
    ReactiveCollection<int> numbers;
    for (const int number : {1, 2, 3, 4}) AddIfNotContains(numbers, number);
    AddIfNotContains(numbers, 4);
    // The filter reads the collection lazily, so RemoveRange has to copy 2 and 4 out before the
    // first removal shifts the elements.
    RemoveRange(numbers, numbers | std::views::filter([](int number) { return number % 2 == 0; }));
    EXPECT_THAT(numbers.Items(), ElementsAre(1, 3));
}

TEST(HVReactiveExtensionsTest, EveryKindOfChangeIsToldOnce) {
    ReactiveCollection<int> numbers;
    std::vector<std::vector<int>> seen;
    Subscription changes = SubscribeToReactiveCollection(
        numbers, [&](const ReactiveCollection<int>& changed) { seen.push_back(changed.Items()); });
    numbers.Add(1);
    numbers.Add(2);
    numbers.Move(0, 1);
    numbers.Replace(0, 5);
    numbers.Remove(1);
    numbers.Clear();
    // One snapshot per call: the move turns 1, 2 into 2, 1, the replacement at index 0 makes it 5,
    // 1, and Remove takes out the value 1.
    EXPECT_THAT(seen, ElementsAre(ElementsAre(1), ElementsAre(1, 2), ElementsAre(2, 1), ElementsAre(5, 1),
                                  ElementsAre(5), ElementsAre()));
    changes.Dispose();
    numbers.Add(3);
    EXPECT_EQ(seen.size(), 6u);
}

TEST(HVReactiveExtensionsTest, TasksOfAStreamOutliveTheirSubscriptionAndFailIntoTheLog) {
    TestLog log;
    FrameLoop loop;
    Subject<int> source;
    int sum = 0;
    const auto total = std::make_shared<int>(10);
    // A coroutine lambda reads its captures from the closure, not from its own frame, so total is
    // reachable after the wait only because SubscribeHVForget keeps the closure alive.
    Subscription subscription = SubscribeHVForget(source.AsObservable(), [total, &sum](int value) -> Task<> {
        co_await NextFrame();
        if (value == 0) throw InvalidOperationException("zero");
        sum += value + *total;
    });
    source.OnNext(1);
    source.OnNext(0);
    source.OnNext(2);
    // All three tasks are still waiting for the next frame here. They finish regardless: 1 + 10
    // and 2 + 10 give 23, and the 0 adds nothing but a log entry.
    subscription.Dispose();
    loop.RunFrame();
    EXPECT_EQ(sum, 23);
    EXPECT_EQ(log.Entries.size(), 1u);
}

TEST(ReactiveComponentTest, SubscribesOnceForEachTimeItIsEnabled) {
    // A local struct cannot use automatic variables of the enclosing function, hence static; the
    // text is cleared below because it survives a repeated run.
    static std::string calls;
    struct Follower : ReactiveComponent {
        using ReactiveComponent::Subscribe;
        void SubscribeImpl() override { calls += '+'; }
        void UnsubscribeImpl() override { calls += '-'; }
    };
    calls.clear();
    FrameLoop loop;
    Scenes scenes;
    auto& follower = SceneObject::Create("object").AddComponent<Follower>();
    // Enabling has already subscribed, so this call must not add a second plus.
    follower.Subscribe();
    follower.SetEnabled(false);
    follower.SetEnabled(true);
    follower.Object().DestroyNow();
    EXPECT_EQ(calls, "+-+-");
}

TEST(TransactionalReactivePropertyTest, ChangesShowAtOnceAndAreConfirmedOrCancelledLater) {
    TransactionalReactivePropertyInt gold;
    std::vector<int> seen;
    const Subscription subscription = gold.Subscribe([&](int value) { seen.push_back(value); });
    gold.SetOriginalValue(100);
    gold.AddTransaction(-30, 1);
    gold.AddTransaction(-20, 2);
    // The original becomes 100 - 30 = 70 and the pending -20 still applies, so observers are told
    // 50 a second time.
    gold.ConfirmTransaction(1);
    EXPECT_EQ(gold.OriginalValue(), 70);
    gold.CancelTransaction(2);
    // The id is no longer pending, so nothing is told.
    gold.CancelTransaction(2);
    EXPECT_THAT(seen, ElementsAre(0, 100, 70, 50, 50, 70));

    gold.AddTransaction(5, 3);
    EXPECT_THROW(gold.AddTransaction(1, 3), ArgumentException);
    EXPECT_THROW(gold.ConfirmTransaction(9), ArgumentException);
    gold.SetOriginalValue(200);
    // The rejected duplicate left no trace: 200 plus the pending 5.
    EXPECT_EQ(gold.Value(), 205);
}

TEST(ChangeTrackingPropertyTest, TellsWhetherAnyValueDiffersUntilItsTokenEnds) {
    ReactiveProperty<std::string> name("Red");
    ReactiveProperty<int> division(1);
    const auto nameChange = std::make_shared<ChangeTrackingProperty<std::string>>(name, "Red");
    const auto divisionChange = std::make_shared<ChangeTrackingProperty<int>>(division, 1);
    std::vector<bool> seen;
    CancellationTokenSource editing;
    ChangeTrackingPropertyUtils::SubscribeOnAnyChangedState(
        [&](bool any) { seen.push_back(any); }, editing.Token(), {nameChange, divisionChange, nameChange});
    name = "Blue";
    division = 2;
    name = "Red";
    division = 1;
    // The third true comes from division, which is still 2 when the name is back to Red.
    EXPECT_THAT(seen, ElementsAre(false, true, true, true, false));

    editing.Cancel();
    name = "Blue";
    // A property can be followed only once, so even a live token does not make it notice Blue.
    nameChange->EnsureSubscribed(CancellationTokenSource().Token());
    EXPECT_FALSE(nameChange->HasChanged().Value());
    EXPECT_EQ(seen.size(), 5u);
}

TEST(ReactiveListTest, IsReplacedAsAWhole) {
    ReactiveList<int> list;
    list.Add(7);
    std::string steps;
    const Subscription reset = list.ObserveReset().Subscribe([&](Nothing) { steps += "reset "; });
    const Subscription add = list.ObserveAdd().Subscribe([&](const auto&) { steps += "add "; });
    const Subscription set = list.ObserveSet().Subscribe(
        [&](const std::vector<int>& items) { steps += "set " + std::to_string(items.size()); });
    list.Set({1, 2, 3});
    EXPECT_EQ(steps, "reset add add add set 3");
    // The view refers to the list's own elements, which Set copies before it clears them.
    list.Set(list.Items() | std::views::drop(1));
    EXPECT_THAT(list.Items(), ElementsAre(2, 3));
}

}  // namespace
}  // namespace zarn
