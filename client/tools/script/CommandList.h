#pragma once
#include <functional>
#include <vector>

#include "client/gui/elements/UIToggle.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/controls/RecyclingList.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::tools {

/// A command in the list. Rows are used again for others.
class CommandRowView final : public View {
 public:
    Part<TextLabel> Tick{this, "Tick"}, Name{this, "Name"}, Summary{this, "Summary"},
        Finding{this, "Finding"};
    Part<Image> Kind{this, "Kind"}, Side{this, "Side"};
    Part<SceneObject> Chosen{this, "Chosen"};
    Part<UIButton> GroupButton{this, "Group"};
    Part<UIToggle> Enabled{this, "Enabled"}, Drawn{this, "Drawn"};
    /// As many as there are switches.
    std::vector<UIToggle*> Switches() const { return PartsNamed<UIToggle>(*this, "Switch"); }

    /// Which command it shows.
    int Index = -1;
};

class CommandListView final : public RecyclingList {
 public:
    NotCopied<std::function<void(CommandRowView&)>> Prepare;        // once for each row
    NotCopied<std::function<void(CommandRowView&, int)>> FillItem;  // with what stands at that place

 private:
    std::shared_ptr<ViewsHolder> CreateViewsHolder(int index) override;
    void UpdateViewsHolder(ViewsHolder& holder) override;
};

}  // namespace zarn::tools
