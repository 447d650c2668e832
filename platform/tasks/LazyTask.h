#pragma once
#include <functional>
#include <utility>

#include "platform/tasks/Task.h"

namespace zarn {

/// Work that begins when somebody needs it, and is done once for everybody: later ones get the same result or
/// the same failure.
template <class T = void>
class LazyTask {
 public:
    explicit LazyTask(std::function<Task<T>()> begin) : m_begin(std::move(begin)) {}

    Task<T> Get() {
        if (const auto begin = std::exchange(m_begin, nullptr)) m_task = begin();
        return m_task;
    }

 private:
    std::function<Task<T>()> m_begin;
    Task<T> m_task;
};

}  // namespace zarn
