#pragma once
#include <map>
#include <memory>

#include "client/battle/input/handlers/UIBattleGestureHandlers.h"
#include "client/battle/input/layouts/ListedLayout.h"
#include "client/battle/input/layouts/UIBattleDispatcher.h"

namespace zarn::view {

/// One of each layout.
class UIBattleLayouts {
 public:
    UIBattleLayouts();

    UIBattleAbstractLayout& Get(BattleLayout name) const { return *m_layouts.at(name); }

    template <class Layout = ListedLayout>
    void Add(BattleLayout name, LayoutList list) {
        m_layouts[name] = std::make_unique<Layout>(std::move(list));
    }

 private:
    std::map<BattleLayout, std::unique_ptr<UIBattleAbstractLayout>> m_layouts;
};

// Each family is in a file of its name.
void AddSelectionLayouts(UIBattleLayouts& layouts);
void AddBuilderLayouts(UIBattleLayouts& layouts);
void AddPointLayouts(UIBattleLayouts& layouts);
void AddTargetingLayouts(UIBattleLayouts& layouts);

}  // namespace zarn::view
