// Ready, but the game does not use it yet.
#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "platform/reactive/ReactiveProperty.h"
#include "platform/tasks/Cancellation.h"

namespace zarn {

/// Whether the user has changed something in a form.
class IChangeTrackingProperty {
 public:
    virtual ~IChangeTrackingProperty() = default;
    virtual IReadOnlyReactiveProperty<bool>& HasChanged() const = 0;
    /// Follows the value until the token is cancelled. This works once: a new round of editing takes new
    /// properties.
    virtual void EnsureSubscribed(const CancellationToken& token) = 0;
};

/// Compares an edited value with the one that it had.
template <class T>
class ChangeTrackingProperty : public IChangeTrackingProperty {
 public:
    /// The source must outlive this property, or the token that it is followed with.
    ChangeTrackingProperty(IReadOnlyReactiveProperty<T>& source, T defaultValue)
        : m_source(source), m_defaultValue(std::move(defaultValue)) {}

    IReadOnlyReactiveProperty<bool>& HasChanged() const override { return m_hasChanged; }

    void EnsureSubscribed(const CancellationToken& token) override {
        if (m_isSubscribed || token.IsCancellationRequested()) return;
        m_isSubscribed = true;
        m_following =
            m_source.Subscribe([this](const T& value) { m_hasChanged.SetValue(!(value == m_defaultValue)); });
        m_end = token.Register([this] { m_following.Dispose(); });
    }

 private:
    IReadOnlyReactiveProperty<T>& m_source;
    T m_defaultValue;
    ReactiveProperty<bool> m_hasChanged;
    bool m_isSubscribed = false;
    Subscription m_following, m_end;
};

namespace ChangeTrackingPropertyUtils {

/// Tells at once and at every change of a property whether any of them differs from its old value, until the
/// token is cancelled.
void SubscribeOnAnyChangedState(std::function<void(bool)> onNext, const CancellationToken& token,
                                std::vector<std::shared_ptr<IChangeTrackingProperty>> properties);

}  // namespace ChangeTrackingPropertyUtils
}  // namespace zarn
