#pragma once
#include <functional>

#include "platform/injection/Container.h"
#include "platform/tasks/Timers.h"

namespace zarn {

/// Calls again and again, for the first time after one interval, until the subscription ends.
class ITimerFactory {
 public:
    virtual ~ITimerFactory() = default;
    virtual Subscription Create(Seconds timeInterval, std::function<void()> callback) = 0;
    virtual Subscription Create(int frameInterval, std::function<void()> callback) = 0;
};

class ReactiveTimerFactory : public ITimerFactory {
 public:
    using Interfaces = Types<ITimerFactory>;

    Subscription Create(Seconds timeInterval, std::function<void()> callback) override {
        return RunEvery(timeInterval, std::move(callback));
    }
    Subscription Create(int frameInterval, std::function<void()> callback) override {
        return RunEveryFrames(frameInterval, std::move(callback));
    }
};

}  // namespace zarn
