// Ready, but the game does not use it yet.
#pragma once
#include <string>
#include <vector>

#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "platform/scene/DataFields.h"

namespace zarn {

/// Templates that are asked for by the names of their objects, with one that stands in for unknown names.
template <std::derived_from<Component> T>
class AbstractTemplateCollection : public Component {
 public:
    /// Before the first copy is made.
    void Initialize() {
        if (std::exchange(m_isInitialized, true)) return;
        for (const Live<T>& original : m_templates) m_templatesByName.Add(original->Object().Name, original);
        m_templatesByName.Set(m_defaultTemplate->Object().Name, m_defaultTemplate);
    }
    T& InstantiateTemplate(const std::string& name, Transform& parent) const {
        if (!m_templatesByName.Contains(name))
            HVLogger::Error("Cannot find the visualizer template", {{CEParamNameS::SceneObjectName, name}});
        const SceneObject& original = m_templatesByName.GetOr(name, m_defaultTemplate)->Object();
        return *SceneObject::Copy(original, {.Parent = &parent}).template GetComponent<T>();
    }

    void DataParts(DataFields& data) {
        data("Templates", m_templates);
        data("DefaultTemplate", m_defaultTemplate);
    }

 private:
    std::vector<Live<T>> m_templates;
    Live<T> m_defaultTemplate;
    Map<std::string, Live<T>> m_templatesByName;
    bool m_isInitialized = false;
};

}  // namespace zarn
