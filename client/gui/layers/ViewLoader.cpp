#include "client/gui/layers/ViewLoader.h"

#include "core/parameters/ParamNames.h"
#include "platform/scene/BuiltInResources.h"

namespace zarn {

const SceneObject& ViewTemplate(const std::string& templatePath) {
    if (const SceneObject* original = BuiltInResources::Current().LoadTemplate(templatePath))
        return *original;
    throw HVException("The template of a view is not found", {{CEParamNameS::TemplateName, templatePath}});
}

}  // namespace zarn
