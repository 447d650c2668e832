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
    template <class Interface, class Call>
    void Visit(bool hasArguments, const Call& isLast) {
        CheckIdle(&typeid(Interface), hasArguments);
        m_componentInProcessing = &typeid(Interface);
        for (Component* component : *m_components) {
            try {
                auto* const listener = dynamic_cast<Interface*>(component);
                if (listener && isLast(*listener)) break;
            } catch (...) {
                HVLogger::Exception(std::current_exception());
            }
        }
        m_componentInProcessing = nullptr;
    }

    void CheckIdle(const std::type_info* wanted, bool hasArguments = false) const;

    std::optional<std::vector<Component*>> m_components;
    const std::type_info* m_componentInProcessing = nullptr;
};

}  // namespace zarn::view
