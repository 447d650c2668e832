#pragma once
#include <deque>
#include <memory>
#include <optional>
#include <utility>

#include "platform/tasks/AsyncSequence.h"
#include "platform/tasks/Waits.h"

namespace zarn {

/// Passes values from any number of writers to one reader, who waits while there is none. A waiting reader
/// goes on inside the writing call.
template <class T>
class AsyncQueue {
 public:
    AsyncQueue() = default;
    AsyncQueue(AsyncQueue&&) = default;
    AsyncQueue& operator=(AsyncQueue&&) = default;
    ~AsyncQueue() {
        if (m_state) Complete();
    }

    /// Says whether the value is taken: none is after Complete.
    bool Write(T value) {
        if (m_state->Completed) return false;
        m_state->Values.push_back(std::move(value));
        m_state->Wake();
        return true;
    }
    /// The reader still gets what was written before.
    void Complete() {
        m_state->Completed = true;
        m_state->Wake();
    }

    /// The next value, or none once the queue is completed and empty.
    Task<std::optional<T>> Read(CancellationToken token = {}) { return Read(m_state, std::move(token)); }
    AsyncSequence<T> ReadAll(CancellationToken token = {}) { return ReadAll(m_state, std::move(token)); }

 private:
    /// Shared with the reader, who may outlive the queue.
    struct State {
        void Wake() {
            if (auto reader = std::exchange(Reader, nullptr)) reader->TrySetResult();
        }
        std::deque<T> Values;
        std::shared_ptr<TaskCompletionSource<>> Reader;
        bool Completed = false;
    };

    static Task<std::optional<T>> Read(std::shared_ptr<State> state, CancellationToken token) {
        token.ThrowIfCancellationRequested();
        while (state->Values.empty()) {
            if (state->Completed) co_return std::nullopt;
            const auto reader = state->Reader = std::make_shared<TaskCompletionSource<>>();
            co_await WithCancellation(reader->Task(), token);
        }
        T value = std::move(state->Values.front());
        state->Values.pop_front();
        co_return value;
    }
    static AsyncSequence<T> ReadAll(std::shared_ptr<State> state, CancellationToken token) {
        while (std::optional<T> value = co_await Read(state, token)) co_yield std::move(*value);
    }

    std::shared_ptr<State> m_state = std::make_shared<State>();
};

}  // namespace zarn
