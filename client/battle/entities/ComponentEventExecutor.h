#pragma once

#include <optional>
#include <typeinfo>
#include <vector>

#include "core/tasks/SafeInvoke.h"
#include "platform/reactive/Event.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace zarn::view {

/// A handler that fails is logged, and those behind it are not called.
template <class... Arguments>
void SafeRaise(const Event<Arguments...>& event, std::type_identity_t<Arguments>... arguments) {
    HVSafeInvoke([&] { event.Raise(arguments...); });
}

/// Tells the components on an entity's own object what happens to it. The entity does not know which of them
/// there are; each implements the interfaces of ComponentEvents.h that it cares for:
///
///     m_eventExecutor.Execute(&IUnitDying::ToDeath, deathType);
///
/// A component that fails is logged, and the others still hear the event. None may raise another meanwhile.
class ComponentEventExecutor {
 public:
    void Create(const SceneObject& owner);
    void Remove(const Component& component);
    void Dispose();
    bool IsDisposed() const { return !m_components; }

    /// Whether any component had the interface.
    template <class Interface, class... Parameters, class... Arguments>
    bool Execute(void (Interface::*event)(Parameters...), Arguments&&... arguments) {
        bool isHeard = false;
        Visit<Interface>(sizeof...(Arguments) > 0, [&](Interface& component) {
            isHeard = true;
            (component.*event)(arguments...);
            return false;
        });
        return isHeard;
    }

    /// Whether any says yes; absent when none answers.
    template <class Interface>
    std::optional<bool> Test(bool (Interface::*question)()) {
        std::optional<bool> answer;
        Visit<Interface>(false, [&](Interface& component) { return *(answer = (component.*question)()); });
        return answer;
    }

 private:
    /// The components that have an interface, as pointers to that.
    struct Listeners {
        const std::type_info* Interface;
        std::vector<void*> Found;
    };

    /// Looks for them once: some events come in every frame.
    template <class Interface>
    const std::vector<void*>& ListenersTo() {
        const auto known = std::ranges::find(m_listeners, &typeid(Interface), &Listeners::Interface);
        if (known != m_listeners.end()) return known->Found;
        std::vector<void*>& found = m_listeners.emplace_back(&typeid(Interface)).Found;
        for (Component* component : *m_components) {
            if (auto* const listener = dynamic_cast<Interface*>(component)) found.push_back(listener);
        }
        return found;
    }

    template <class Interface, class Call>
    void Visit(bool hasArguments, const Call& isLast) {
        CheckIdle(&typeid(Interface), hasArguments);
        m_componentInProcessing = &typeid(Interface);
        for (void* listener : ListenersTo<Interface>()) {
            try {
                if (isLast(*static_cast<Interface*>(listener))) break;
            } catch (...) {
                HVLogger::Exception(std::current_exception());
            }
        }
        m_componentInProcessing = nullptr;
    }

    void CheckIdle(const std::type_info* wanted, bool hasArguments = false) const;

    std::optional<std::vector<Component*>> m_components;
    std::vector<Listeners> m_listeners;
    const std::type_info* m_componentInProcessing = nullptr;
};

}  // namespace zarn::view
