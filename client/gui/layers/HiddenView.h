#pragma once
#include "client/gui/layers/ViewLoader.h"
#include "core/scene/InjectionBindExtensions.h"

namespace zarn {

/// Makes a view from the template of that name, and binds it. It is hidden until somebody shows it.
template <class T>
T& BindHiddenView(Container& scene, const std::string& templatePath, Transform& parent) {
    T& view = BindInstantiateTemplateAsSingle<T>(scene, ViewTemplate(templatePath), parent);
    view.Hide();
    return view;
}

}  // namespace zarn
