// Ready, but the game does not use it yet.
#pragma once
#include "platform/scene/Component.h"

namespace zarn {

/// A component that follows others only while it is enabled. Each SubscribeImpl is followed by one
/// UnsubscribeImpl, whatever else a derived class does with Subscribe and Unsubscribe.
class ReactiveComponent : public Component {
 protected:
    virtual void SubscribeImpl() = 0;
    virtual void UnsubscribeImpl() = 0;

    virtual void Subscribe() {
        if (!std::exchange(m_subscribed, true)) SubscribeImpl();
    }
    virtual void Unsubscribe() {
        if (std::exchange(m_subscribed, false)) UnsubscribeImpl();
    }

    void OnEnabled() override { Subscribe(); }
    void OnDisabled() override { Unsubscribe(); }

 private:
    bool m_subscribed = false;
};

}  // namespace zarn
