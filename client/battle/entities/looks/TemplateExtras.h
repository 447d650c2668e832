#pragma once

#include <string>

namespace zarn {
class SceneObject;
}

namespace zarn::view {

/// Adds what a file among the resources says to a template that was made of a model, if there is such a file.
void AddTemplateExtras(SceneObject& object, const std::string& name);

}  // namespace zarn::view
