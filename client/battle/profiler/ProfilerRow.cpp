#include "client/battle/profiler/ProfilerRow.h"

#include "client/layout/ManualLayout.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/controls/ScrollView.h"

namespace zarn::view {
namespace {

const TemplateClass<ProfilerRow> kProfilerRow;

}  // namespace

ProfilerRow& ProfilerRow::AddTo(ScrollView& list, std::string_view name) {
    const SceneObject& original = *BuiltInResources::Current().LoadTemplate("Profiler/Row");
    auto& row = *SceneObject::Copy(original, {.Parent = &list.Content()}).GetComponent<ProfilerRow>();
    row.NameText->SetText(name);
    LayoutOf(list.Content().Object())->MarkToRecalculateAtTheEndOfFrame();
    return row;
}

}  // namespace zarn::view
