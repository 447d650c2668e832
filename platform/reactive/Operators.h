#pragma once
#include <memory>
#include <optional>
#include <tuple>
#include <utility>
#include <vector>

#include "platform/reactive/Observable.h"
#include "platform/tasks/AsyncQueue.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/tasks/Timers.h"

// Streams made from others, with time or with several sources, and the way from a stream to a task.

namespace zarn {

/// Passes on only what stays the newest value for that time: a text when the typing has paused.
template <class T>
Observable<T> AfterQuiet(Observable<T> source, Seconds time, FrameClock clock = FrameClock::Game) {
    return Observable<T>([=](typename Observable<T>::Observer observer) {
        const auto timer = std::make_shared<CancellationTokenSource>();
        CompositeDisposable parts;
        parts += source.Subscribe([=](const T& value) {
            timer->Cancel();
            *timer = CancellationTokenSource();
            RunAfter(time, [observer, value] { observer(value); }, timer->Token(), clock);
        });
        parts += Subscription([timer] { timer->Cancel(); });
        return Joined(std::move(parts));
    });
}

/// The newest values of all sources, at every change of one, from when each has had a value.
template <class... T>
Observable<std::tuple<T...>> CombineLatest(Observable<T>... sources) {
    using Values = std::tuple<T...>;
    return Observable<Values>([=](typename Observable<Values>::Observer observer) {
        const auto newest = std::make_shared<std::tuple<std::optional<T>...>>();
        const auto changed = [newest, observer] {
            std::apply(
                [&](const auto&... value) {
                    if ((value.has_value() && ...)) observer(Values(*value...));
                },
                *newest);
        };
        CompositeDisposable parts;
        [&]<std::size_t... Place>(std::index_sequence<Place...>) {
            ((parts += sources.Subscribe([newest, changed](const T& value) {
                 std::get<Place>(*newest) = value;
                 changed();
             })),
             ...);
        }(std::index_sequence_for<T...>());
        return Joined(std::move(parts));
    });
}

/// The latest values of any number of sources of one type, once each has had one.
template <class T>
Observable<std::vector<T>> CombineLatest(std::vector<Observable<T>> sources) {
    return Observable<std::vector<T>>([=](typename Observable<std::vector<T>>::Observer observer) {
        const auto newest = std::make_shared<std::vector<std::optional<T>>>(sources.size());
        CompositeDisposable parts;
        for (std::size_t place = 0; place < sources.size(); ++place) {
            parts += sources[place].Subscribe([newest, observer, place](const T& value) {
                (*newest)[place] = value;
                std::vector<T> values;
                for (const std::optional<T>& known : *newest) {
                    if (known) values.push_back(*known);
                }
                if (values.size() == newest->size()) observer(values);
            });
        }
        return Joined(std::move(parts));
    });
}

/// Waits for the next value of a stream. A property gives its current one at once; `Changes()` does not.
template <class T>
Task<T> NextValue(Observable<T> source, CancellationToken token = {}) {
    token.ThrowIfCancellationRequested();
    TaskCompletionSource<T> next;
    const Subscription subscription = source.Subscribe([&next](const T& value) { next.TrySetResult(value); });
    co_return co_await WithCancellation(next.Task(), token);
}

}  // namespace zarn
