#include "client/battle/entities/ComponentEventExecutor.h"
#include "client/battle/logic/ParamNames.h"
#include "core/parameters/ParamNames.h"

#include <boost/core/demangle.hpp>

namespace zarn::view {

namespace {

std::string NameOf(const std::type_info& type) {
    const std::string name = boost::core::demangle(type.name());
    return name.substr(name.rfind(':') + 1);
}

}  // namespace

void ComponentEventExecutor::Create(const SceneObject& owner) {
    m_components = owner.GetComponents<Component>();
    m_listeners.clear();
}

void ComponentEventExecutor::Remove(const Component& component) {
    CheckIdle(&typeid(component));
    std::erase(*m_components, &component);
    m_listeners.clear();
}

void ComponentEventExecutor::Dispose() {
    CheckIdle(nullptr);
    m_components.reset();
}

void ComponentEventExecutor::CheckIdle(const std::type_info* wanted, bool hasArguments) const {
    if (IsDisposed()) throw ObjectDisposedException("Component event executor is disposed");
    if (!m_componentInProcessing) return;
    if (hasArguments) throw HVException("Component event executor is busy");

    std::string attached;
    for (const Component* component : *m_components)
        attached += fmt::format("{}{}", attached.empty() ? "" : "\n", component->ShortTypeName());
    ParamsPairList parameters{{CEParamNameS::AttachedComponents, attached},
                              {CEParamNameS::ComponentInProcessing, NameOf(*m_componentInProcessing)}};
    if (wanted) parameters.Add(CEParamNameS::ComponentInProcessingNew, NameOf(*wanted));
    parameters.Add(CEParamNameS::SceneObjectName, m_components->front()->Object().Name);
    throw HVException("Component event executor was called recursively", parameters);
}

}  // namespace zarn::view
