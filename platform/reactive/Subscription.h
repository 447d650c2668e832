#pragma once
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace zarn {

/// Something that goes on until it is disposed of, at the latest when its holder is destroyed.
class [[nodiscard]] Subscription {
 public:
    Subscription() = default;
    explicit Subscription(std::function<void()> end) : m_end(std::move(end)) {}
    Subscription(Subscription&& other) noexcept : m_end(std::exchange(other.m_end, nullptr)) {}
    Subscription& operator=(Subscription&& other) {
        if (this != &other) {
            Dispose();
            m_end = std::exchange(other.m_end, nullptr);
        }
        return *this;
    }
    ~Subscription() { Dispose(); }

    void Dispose() {
        if (const auto end = std::exchange(m_end, nullptr)) end();
    }
    explicit operator bool() const { return m_end != nullptr; }

 private:
    std::function<void()> m_end;
};

/// Subscriptions that end together, in the order in which they were added.
class CompositeDisposable {
 public:
    CompositeDisposable() = default;
    CompositeDisposable(CompositeDisposable&&) = default;
    CompositeDisposable& operator=(CompositeDisposable&&) = default;
    ~CompositeDisposable() { Clear(); }

    /// Once the composite is disposed of, what is added ends at once.
    void Add(Subscription subscription) {
        if (!m_disposed) m_subscriptions.push_back(std::move(subscription));
    }
    CompositeDisposable& operator+=(Subscription subscription) {
        Add(std::move(subscription));
        return *this;
    }
    /// Ends all of them; more can be added afterwards.
    void Clear() {
        for (Subscription& subscription : std::exchange(m_subscriptions, {})) subscription.Dispose();
    }
    void Dispose() {
        m_disposed = true;
        Clear();
    }
    bool IsDisposed() const { return m_disposed; }
    int Count() const { return static_cast<int>(m_subscriptions.size()); }

 private:
    std::vector<Subscription> m_subscriptions;
    bool m_disposed = false;
};

/// One subscription that stands for several.
inline Subscription Joined(CompositeDisposable parts) {
    return Subscription(
        [kept = std::make_shared<CompositeDisposable>(std::move(parts))] { kept->Dispose(); });
}

}  // namespace zarn
