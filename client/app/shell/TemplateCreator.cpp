/*
 * Registers the component and, in its first frame, copies each template beneath its own object.
 */
#include "client/app/shell/TemplateCreator.h"

#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {

const TemplateClass<TemplateCreator> kTemplateCreator;

}  // namespace

void TemplateCreator::DataParts(DataFields& data) { data("Templates", Templates); }

void TemplateCreator::OnFirstFrame() {
    for (const Live<SceneObject>& original : Templates)
        SceneObject::Copy(*original, {.Parent = &GetTransform()});
    // The copies stand on their own, so the references can go.
    ClearRef();
}

}  // namespace zarn
