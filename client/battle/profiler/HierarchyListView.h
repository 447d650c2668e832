#pragma once

#include "client/gui/elements/UIButton.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/controls/ScrollView.h"

namespace zarn::view {

class ProfilerRow;

/// Browses the objects of the scene level by level, and switches them on and off.
class HierarchyListView final : public View {
 public:
    void Initiate(Transform& root);

 private:
    void RebuildHierarchy(SceneObject& level);
    void AddRow(Live<SceneObject> object);

    Part<ScrollView> m_list{this, "List"};
    Part<UIButton> m_backButton{this, "Back"};
    Live<SceneObject> m_root, m_current;
    NotCopied<std::vector<Live<ProfilerRow>>> m_items;
    NotCopied<CompositeDisposable> m_handlers;
};

}  // namespace zarn::view
