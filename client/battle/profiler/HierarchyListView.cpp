#include "client/battle/profiler/HierarchyListView.h"

#include "client/battle/profiler/ProfilerRow.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {
namespace {

const TemplateClass<HierarchyListView> kHierarchyListView;

}  // namespace

void HierarchyListView::Initiate(Transform& root) {
    m_root = &root.Object();
    m_handlers += m_backButton->OnSinglePressEvent.Subscribe([this] {
        // An effect may have ended, or gone back to its pool, while it was open.
        Transform* const parent = m_current ? m_current->GetTransform().Parent() : nullptr;
        RebuildHierarchy(parent ? parent->Object() : *m_root);
    });
    RebuildHierarchy(*m_root);
}

void HierarchyListView::RebuildHierarchy(SceneObject& level) {
    for (const Live<ProfilerRow>& row : m_items) {
        row->Object().SetActive(false);
        row->Object().Destroy();
    }
    m_items.clear();
    m_current = &level;
    for (int i = 0; i < level.GetTransform().ChildCount(); ++i)
        AddRow(&level.GetTransform().Child(i).Object());
    m_backButton->SetInteractive(&level != m_root.Get());
}

void HierarchyListView::AddRow(Live<SceneObject> object) {
    ProfilerRow& row = ProfilerRow::AddTo(*m_list, object->Name);
    row.Toggle->SetIsToggled(object->IsActiveSelf());
    row.Handlers += row.Toggle->OnToggleChanged.Subscribe([object](UIToggle&, bool isOn) {
        if (object) object->SetActive(isOn);
    });
    row.Handlers += row.OpenButton->OnSinglePressEvent.Subscribe([this, object] {
        if (object) RebuildHierarchy(*object);
    });
    m_items.push_back(&row);
}

}  // namespace zarn::view
