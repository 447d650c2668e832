#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

#include "platform/reactive/Subscription.h"

namespace zarn {

/// An event without data.
struct Nothing {
    friend bool operator==(Nothing, Nothing) = default;
};

/// A stream of values that can be subscribed to. It is a small value that refers to its source; the source
/// may end first, and nothing is delivered from then on.
template <class T>
class Observable {
 public:
    using Observer = std::function<void(const T&)>;
    using Source = std::function<Subscription(Observer)>;

    explicit Observable(Source source) : m_source(std::move(source)) {}

    /// The observer runs for every value until the subscription ends.
    Subscription Subscribe(Observer observer) const { return m_source(std::move(observer)); }

    Observable Where(std::function<bool(const T&)> condition) const {
        return Observable([source = m_source, condition](Observer observer) {
            return source([condition, observer](const T& value) {
                if (condition(value)) observer(value);
            });
        });
    }

    template <class Function>
    auto Select(Function function) const {
        using Result = std::decay_t<std::invoke_result_t<Function, const T&>>;
        return Observable<Result>(
            [source = m_source, function](typename Observable<Result>::Observer observer) {
                return source([function, observer](const T& value) { observer(function(value)); });
            });
    }

    /// Leaves out the first values: `property.AsObservable().Skip(1)` leaves out the current one.
    Observable Skip(int count) const {
        return Observable([source = m_source, count](Observer observer) {
            return source([left = std::make_shared<int>(count), observer](const T& value) {
                if (*left > 0) {
                    --*left;
                } else {
                    observer(value);
                }
            });
        });
    }

 private:
    Source m_source;
};

/// A stream that its owner feeds. Observers run in the order in which they subscribed; one that subscribes
/// during a value gets the next one first, one whose subscription ends during a value does not run any more.
template <class T>
class Subject {
 public:
    using Observer = typename Observable<T>::Observer;

    Subject() = default;
    Subject(const Subject&) = delete;
    Subject& operator=(const Subject&) = delete;

    Subscription Subscribe(Observer observer) { return Subscribe(m_core, std::move(observer)); }
    Observable<T> AsObservable() {
        return Observable<T>([core = std::weak_ptr(m_core)](Observer observer) {
            const auto alive = core.lock();
            return alive ? Subscribe(alive, std::move(observer)) : Subscription();
        });
    }

    void OnNext(const T& value) {
        const auto core = m_core;  // an observer may destroy this subject
        const std::size_t count = core->Entries.size();
        const Pass pass(*core);
        for (std::size_t i = 0; i < count; ++i) {
            const std::shared_ptr<Entry> entry = core->Entries[i];
            if (!entry->Ended) entry->Call(value);
        }
    }

 private:
    struct Entry {
        Observer Call;
        bool Ended = false;
    };
    struct Core {
        std::vector<std::shared_ptr<Entry>> Entries;
        int Passes = 0;  // values being delivered now, one inside the other
    };
    /// Ended entries are taken out when no value is being delivered.
    struct Pass {
        explicit Pass(Core& core) : m_core(core) { ++core.Passes; }
        ~Pass() {
            if (--m_core.Passes == 0)
                std::erase_if(m_core.Entries, [](const auto& entry) { return entry->Ended; });
        }
        Core& m_core;
    };

    static Subscription Subscribe(const std::shared_ptr<Core>& core, Observer observer) {
        auto entry = std::make_shared<Entry>(std::move(observer));
        core->Entries.push_back(entry);
        return Subscription([core = std::weak_ptr(core), entry = std::weak_ptr(entry)] {
            const auto ended = entry.lock();
            if (ended) ended->Ended = true;
            const auto alive = core.lock();
            if (alive && alive->Passes == 0) std::erase(alive->Entries, ended);
        });
    }

    std::shared_ptr<Core> m_core = std::make_shared<Core>();
};

}  // namespace zarn
