#pragma once
#include <coroutine>
#include <exception>
#include <optional>
#include <type_traits>
#include <utility>

#include "platform/tasks/Task.h"

namespace zarn {

/// Values that come one after the other, each made when it is asked for. A coroutine makes them and may wait
/// for anything on the way:
///
///     AsyncSequence<int> Countdown(int from, CancellationToken token) {
///         for (int left = from; left >= 0; --left) {
///             co_yield left;
///             co_await Delay(1s, token);
///         }
///     }
///     AsyncSequence<int> countdown = Countdown(10, token);
///     while (const std::optional<int> left = co_await countdown.Next()) Show(*left);
///
/// Dropping the sequence ends its maker where it stands.
template <class T>
class AsyncSequence {
 public:
    struct promise_type;
    using Maker = std::coroutine_handle<promise_type>;

    struct promise_type {
        /// Hands the value, or the end, to the one who asked for it.
        struct HandOver {
            bool await_ready() noexcept { return false; }
            std::coroutine_handle<> await_suspend(Maker maker) noexcept {
                return std::exchange(maker.promise().Asking, nullptr);
            }
            void await_resume() noexcept {}
        };

        AsyncSequence get_return_object() { return AsyncSequence(Maker::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        HandOver final_suspend() noexcept { return {}; }
        HandOver yield_value(T value) {
            Value = std::move(value);
            return {};
        }
        void return_void() {}
        void unhandled_exception() { Failure = std::current_exception(); }

        std::optional<T> Value;
        std::exception_ptr Failure;
        std::coroutine_handle<> Asking;
    };

    AsyncSequence(AsyncSequence&& other) noexcept : m_maker(std::exchange(other.m_maker, nullptr)) {}
    AsyncSequence& operator=(AsyncSequence&& other) noexcept {
        std::swap(m_maker, other.m_maker);
        return *this;
    }
    ~AsyncSequence() {
        if (m_maker) m_maker.destroy();
    }

    /// Awaiting it gives the next value, or none at the end; a failure of the maker is thrown, and is the
    /// end. One may wait at a time.
    auto Next() {
        struct Asked {
            Maker Of;
            bool await_ready() const { return Of.done(); }
            std::coroutine_handle<> await_suspend(std::coroutine_handle<> asking) const {
                Of.promise().Asking = asking;
                return Of;
            }
            std::optional<T> await_resume() const {
                promise_type& promise = Of.promise();
                if (promise.Failure) std::rethrow_exception(std::exchange(promise.Failure, nullptr));
                return std::exchange(promise.Value, std::nullopt);
            }
        };
        return Asked{m_maker};
    }

 private:
    explicit AsyncSequence(Maker maker) : m_maker(maker) {}

    Maker m_maker;
};

/// Calls the action with every value. Where it returns a task, that is awaited before the next value is asked
/// for.
template <class T, class Action>
Task<> ForEach(AsyncSequence<T> sequence, Action action) {
    while (std::optional<T> value = co_await sequence.Next()) {
        if constexpr (std::is_void_v<std::invoke_result_t<Action&, T>>) {
            action(std::move(*value));
        } else {
            co_await action(std::move(*value));
        }
    }
}

}  // namespace zarn
